import { signal, untracked } from "@preact/signals-core";
import { currentStrand, Run, type Steps, start, turn } from "../actions/runs.ts";
import { postpones } from "../actions/unanswered.ts";
import { noteAsked, noteAskedInstead, noteRead } from "../actions/unseen.ts";
import { app } from "../app.ts";
import { afterLoss, isBehind, report, send, whenCaughtUp } from "../backend/door.ts";
import { askedFor, type BackendRequest, type Outcome, resolveRecord } from "../backend/request.ts";
import { withRefusedSearch } from "../backend/wire.ts";
import { longer } from "../clock.ts";
import { shows } from "../views/reads.ts";
import { type AnyModel, Cell, type DataModel, isModel } from "./model.ts";
import type { LoadState, Readable } from "./readable.ts";
import { BuilderScope, currentScope } from "./scope.ts";

type ValuesOf<Models extends readonly AnyModel[]> = {
  -readonly [Index in keyof Models]: Models[Index] extends Readable<infer Value> ? Value : never;
};
export interface RequestModelOptions<Models extends readonly AnyModel[]> {
  /** Asks again when one of them changes. */
  dependsOn?: Models;
  /** Sends nothing while it gives something false. */
  loadDataCondition?: (...values: ValuesOf<Models>) => unknown;
  /** Until the first answer: shows the last one that the same question has had, whoever asked. */
  showsLastAnswer?: boolean;
  /** Whoever asks goes on without it: its failure is not told. */
  isOptional?: boolean;
}
interface Fallback<Answer> {
  fallbackValue: Answer;
  /** It has just been read, with a list perhaps: nothing is asked before the page reads again. */
  isKnown?: boolean;
}

interface AnyOptions {
  dependsOn?: readonly Readable<unknown>[];
  loadDataCondition?: (...values: never) => unknown;
  showsLastAnswer?: boolean;
  isOptional?: boolean;
  isKnown?: boolean;
}

/** Of the session. An empty list is none: nobody says that there is nothing before he knows. */
const lastAnswers = new Map<string, unknown>();
export const forgetLastAnswers = () => lastAnswers.clear();
function noteLastAnswer(question: string, answer: unknown) {
  if (Array.isArray(answer) && !answer.length) lastAnswers.delete(question);
  else lastAnswers.set(question, answer);
}

export const questionOf = (request: BackendRequest<unknown>) =>
  untracked(() => JSON.stringify([request.service, request.operation, askedFor(request.record)]));

function deferred<T>() {
  let resolve!: (value: T) => void;
  const promise = new Promise<T>((done) => {
    resolve = done;
  });
  return { promise, resolve };
}

/**
 * The answer to a request as a value. It lives while somebody keeps it: a slot, an observer, the screen.
 *
 *     kept, reloaded, or another question ──► held back ──condition──► due ──end of the turn──► asked
 *       ▲                                         (refused: ends at once, and well)               │
 *       ├── interval ◄─────────────── answered ◄──────────────────────────────────────────────────┤
 *       └── pause, or connection back ◄── failed ◄────────────────────────────────────────────────┘
 *
 * When nobody keeps it any more, whatever is on its way is dropped. From "held back" to "asked" it is settling, and
 * runs may wait for it.
 */
export class RequestModel<T> extends Cell<T> {
  #keepers = 0;
  #settling?: { promise: Promise<boolean>; resolve(answered: boolean): void };
  /** The runs that wait. */
  #holds: { run: Run; release(): void }[] = [];
  /** The question that has gone out last, and its number: the answer to an older one is dropped. */
  #asked?: string;
  #ticket = 0;
  #isAsking = false;
  hasFailed = false;
  /** Milliseconds before it is asked again, should it be lost once more. */
  #pause = 0;
  /** The user knows already that it fails. */
  #hasReported = false;
  /** For the screen. */
  readonly #load = signal<LoadState>(undefined);
  /** What calls off listening to `dependsOn`, the next poll, and the repeat when the connection is back. */
  #stops: (() => void)[] = [];
  #cancelInterval?: () => void;
  #cancelRepeat?: () => void;
  /** Where it was written down. */
  readonly #home = currentScope();

  constructor(
    readonly request: BackendRequest<unknown>,
    readonly fallback: T,
    readonly options: AnyOptions,
  ) {
    super(fallback, true);
    this.hasAnswer = !!options.isKnown;
    const question = options.showsLastAnswer ? questionOf(request) : "";
    if (lastAnswers.has(question)) this.put(lastAnswers.get(question) as T, "quiet", question);
  }

  /** Shown without standing in a slot, it lives as long as the dialog or builder that made it. */
  override get value(): T {
    const home = this.#home;
    if (home?.hasEnded) return super.value;
    if (!this.#keepers && home) home.own(this.keep());
    else if (!this.#keepers && !this.#asked) this.#warn("nobody keeps it, as in a row of a list");
    return super.value;
  }
  #warn(reason: string) {
    app.log("warn", `${this.request.service}.${this.request.operation} was never sent: ${reason}`);
  }
  /** Stands until the next answer. */
  override set value(next: T) {
    this.amend(next);
  }
  protected override outdate() {
    currentStrand()?.run.noteLook();
    if (this.#isAsking) app.due.add(this);
  }
  override get load(): LoadState {
    return this.#load.value;
  }
  override get nextQuestion() {
    return questionOf(this.request);
  }
  override get reading() {
    return this.#settling?.promise;
  }
  showUntilAnswered(before: Cell<T>) {
    if (before.question !== undefined && before.question === this.nextQuestion)
      this.put(before.peek(), "quiet", before.question);
  }

  /** What is to be seen, for another request that takes its place. */
  get shown(): Cell<T | undefined> {
    const isKnown = this.hasAnswer || this.question !== undefined;
    const cell = new Cell(isKnown ? this.peek() : undefined);
    cell.question = this.question;
    return cell;
  }

  override keep() {
    if (!this.#keepers++) this.#begin();
    return () => {
      if (!--this.#keepers) this.#end();
    };
  }
  #begin() {
    this.#stops = (this.options.dependsOn ?? []).filter(isModel).map((model) =>
      model.listen({
        hear: () => void this.reload(),
        reacts: () => this.isObserved,
        givesUp: () => {
          if (this.options.loadDataCondition && this.#settling) void this.reload();
        },
      }),
    );
    if (!this.hasAnswer) void this.reload();
  }
  #end() {
    if (this.#settling && !this.#asked) this.#warn("what it depends on has never answered");
    for (const stop of this.#stops.splice(0)) stop();
    this.#callOff();
    this.#settle(false);
    this.giveUp();
  }
  /** Whatever is still on its way is not wanted any more. */
  #callOff() {
    this.#ticket++;
    this.#isAsking = false;
    app.due.delete(this);
    this.#cancelInterval?.();
    this.#cancelRepeat?.();
  }
  override succeededBy(next: Cell<T>) {
    const settling = this.#settling;
    if (!settling || next === this || !(next instanceof RequestModel)) return;
    this.#settling = undefined;
    void next.#answer().then(settling.resolve);
  }

  #settle(answered: boolean) {
    this.#letGo();
    this.#load.value = !answered && this.hasFailed ? "failed" : undefined;
    const settling = this.#settling;
    this.#settling = undefined;
    settling?.resolve(answered);
  }
  #letGo() {
    for (const { release } of this.#holds.splice(0)) release();
  }

  /** A condition on other loads is not asked before they have answered or failed. */
  get #clearance(): "given" | "refused" | "awaited" {
    const { dependsOn = [], loadDataCondition } = this.options;
    if (!loadDataCondition) return "given";
    const unanswered = dependsOn.flatMap((model) => unansweredLoad(model) ?? []);
    if (unanswered.length) return unanswered.some((load) => load.#settling) ? "awaited" : "refused";
    const values = untracked(() => dependsOn.map((model) => model.value));
    const isGiven = (loadDataCondition as (...values: unknown[]) => unknown)(...values);
    return isGiven ? "given" : "refused";
  }
  override reload(isPoll = false): Promise<boolean> {
    return turn(() => {
      const strand = currentStrand();
      const clearance = this.#clearance;
      if (strand && clearance === "given") {
        if (this.#keepers) strand.run.noteLook();
        if (this.#isShown) noteAsked(this.request);
      }
      if (this.#asked === this.nextQuestion && this.#isPostponedFor(strand?.run))
        return Promise.resolve(false);
      if (clearance === "given") app.due.add(this);
      else {
        this.#callOff();
        this.#forgetOtherQuestion(this.nextQuestion);
      }
      if (clearance === "refused") {
        this.#settle(true);
        this.giveUp();
        return Promise.resolve(true);
      }
      if (strand) {
        const { run, place } = strand;
        this.#holds.push({ run, release: run.keepGoing(place).release });
      }
      if (!isPoll) this.#load.value = "loading";
      this.#settling ??= deferred();
      return this.#settling.promise;
    });
  }
  get #isShown() {
    return app.stack.peek().some(({ view }) => shows(view.reads, this));
  }
  /** What the user does himself is read in any case. */
  #isPostponedFor(run: Run | undefined) {
    return this.hasAnswer && run?.by !== "user" && postpones(this);
  }
  /** What was left out while a page had to stay as it was. */
  catchUp() {
    if (this.#keepers) void this.reload(true);
  }
  #answer() {
    return this.#settling?.promise ?? (this.hasAnswer ? Promise.resolve(true) : this.reload());
  }
  override ready(): true | Promise<boolean> {
    if (!this.#keepers) return this.reload(); // written down in the action itself
    if (this.hasAnswer || this.fallback !== undefined) return true;
    if (this.#clearance === "refused") return true;
    return this.hasFailed && !this.#settling ? this.reload() : this.#answer();
  }
  /** An old answer must not stand under a new question. */
  #forgetOtherQuestion(question: string) {
    if (this.#asked !== question) this.hasFailed = false;
    if (this.question !== undefined && this.question !== question) this.put(this.fallback, "quiet");
  }

  /** What it depends on is asked in the same breath: with that answer it is asked anyway, and by itself only without one. */
  follows(asked: ReadonlySet<unknown>): boolean {
    const first = (this.options.dependsOn ?? [])
      .map((model) => isModel(model) && model.origin)
      .find((origin) => origin instanceof RequestModel && origin !== this && asked.has(origin));
    const answer = first ? (first as RequestModel<unknown>).#settling?.promise : undefined;
    void answer?.then((isAnswered) => !isAnswered && this.#settling && this.reload());
    return !!answer;
  }
  /** Called at the end of the turn, once for all that asked for it. */
  send() {
    this.#cancelInterval?.();
    this.#cancelRepeat?.();
    const question = this.nextQuestion;
    this.#forgetOtherQuestion(question);
    if (this.#asked && this.#asked !== question) noteAskedInstead(this.#asked, question);
    this.#asked = question;
    this.#isAsking = true;
    const ticket = ++this.#ticket;
    const run = this.#holds.at(-1)?.run ?? new Run("update");
    // A load that only feeds the view keeps no button busy and no scan waiting.
    if (!this.isObserved) this.#letGo();
    const request = { ...this.request, record: resolveRecord(this.request.record) };
    const ask = () => {
      if (ticket !== this.#ticket) return;
      void send(request).then((answered) =>
        turn(() => {
          if (ticket !== this.#ticket) return;
          this.#isAsking = false;
          if (this.#isPostponedFor(run)) {
            this.#settle(false);
            return;
          }
          const outcome = withRefusedSearch(request, answered);
          void start(this.#take(outcome), run, {});
          this.#askAgainLater();
          this.#repeat(outcome);
        }),
      );
    };
    // News for what can be seen already gives way to what the user has just done.
    const hasPicture = this.question !== undefined || this.fallback !== undefined;
    if (hasPicture) app.around.afterPicture(ask);
    else ask();
  }
  #askAgainLater() {
    const seconds = Math.trunc(this.request.interval ?? 0);
    if (seconds && this.#keepers)
      this.#cancelInterval = app.clock.after(seconds * 1000, () =>
        whenAwake(() => {
          if (this.#keepers) void this.reload(true);
        }),
      );
  }
  /**
   * What could not be asked, and what the backend could not know yet. An answer that somebody reacts to stands: nothing
   * happens twice because of a second one. But what a page shows may be read again at any time.
   */
  #repeat(outcome: Outcome<unknown>) {
    const hasFailed = "failure" in outcome;
    const isLost = !!(hasFailed ? outcome.failure : outcome).unreachable;
    const pause = this.#pause;
    this.#pause = isLost ? longer(pause) : 0;
    if (!this.#keepers || (!hasFailed && this.isObserved && !this.#isShown)) return;
    const again = () => {
      this.#hasReported = true;
      void this.reload(true);
    };
    if (isLost)
      this.#cancelRepeat = afterLoss(pause, (isBack) => {
        if (isBack) this.#pause = 0;
        whenAwake(() => this.#keepers && again());
      });
    else if (!hasFailed && isBehind()) this.#cancelRepeat = whenCaughtUp(again);
  }
  *#take(outcome: Outcome<unknown>): Steps {
    const isAnswered = "answer" in outcome;
    noteRead("load", this.request, outcome);
    this.hasFailed = !isAnswered;
    if (isAnswered) {
      if (this.options.showsLastAnswer) noteLastAnswer(this.#asked!, outcome.answer);
      // Who has said what stands in for an answer is never given nothing.
      const isMissing = outcome.answer === null && this.fallback !== undefined;
      this.put(isMissing ? this.fallback : (outcome.answer as T), "answer", this.#asked);
    } else {
      if (!this.#hasReported && !this.options.isOptional) report(outcome.failure);
      if (!this.hasAnswer) {
        if (this.fallback === undefined) this.giveUp();
        else this.put(this.fallback, "answer", this.#asked);
      }
    }
    // A polled model speaks of its first failure only, until it has answered again.
    this.#hasReported = !isAnswered && !!this.request.interval;
    this.#settle(isAnswered);
    return true;
  }
}

function unansweredLoad(model: Readable<unknown>) {
  if (!isModel(model) || model.hasAnswer) return;
  const { origin } = model;
  if (origin instanceof RequestModel && !origin.hasFailed) return origin;
}

// ---- Polling rests while the app is in the background.

let isAsleep = false;
let postponed: (() => void)[] = [];
const whenAwake = (work: () => void) => {
  if (isAsleep) postponed.push(work);
  else work();
};
export function setAsleep(asleep: boolean) {
  isAsleep = asleep;
  if (asleep) return;
  const works = postponed;
  postponed = [];
  turn(() => {
    for (const work of works) work();
  });
}

/** Its value is the newest answer. Without a `fallbackValue` it may be empty. */
export function requestModel<Answer, const Models extends readonly AnyModel[]>(
  request: BackendRequest<Answer | null>,
  options: RequestModelOptions<Models> & Fallback<Answer>,
): DataModel<Answer>;
export function requestModel<Answer, const Models extends readonly AnyModel[]>(
  request: BackendRequest<Answer>,
  options?: RequestModelOptions<Models>,
): DataModel<Answer | undefined>;
export function requestModel(
  request: BackendRequest<unknown>,
  { fallbackValue, ...options }: { fallbackValue?: unknown } & AnyOptions = {},
): DataModel<never> {
  const scope = currentScope();
  const builder = scope instanceof BuilderScope ? scope : undefined;
  const question = questionOf(request);
  const twin = builder?.before?.requests.find((one) => one.nextQuestion === question);
  if (twin && builder?.isForOwnAnswer) {
    builder.requests.push(twin);
    return twin as never;
  }
  const model = new RequestModel<unknown>(request, fallbackValue, options);
  if (twin) {
    model.showUntilAnswered(twin);
    twin.succeededBy(model);
  }
  builder?.requests.push(model);
  return model as never;
}
