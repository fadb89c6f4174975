import { batch } from "@preact/signals-core";
import { app } from "../app.ts";
import type { Outcome } from "../backend/request.ts";
import type { Place } from "../dialogs/surface.ts";
import { describeError, guarded } from "../errors.ts";
import { within } from "../models/scope.ts";
import type { ResolvedControl } from "../views/resolve.ts";
import type { Subject } from "../views/subject.ts";
import type { Form, Given } from "./unanswered.ts";

/** What a run asks for: the more it weighs, the less can be lost behind it. */
const weight = { load: 0, question: 1, command: 2 };

/**
 * All that follows from one tap, scan, push or tick: its steps, the reactions to what they write, and the
 * loads that those reactions wait for.
 */
export class Run {
  /** Its strands, and the loads that they have begun. */
  readonly #work = new Set<{ place: Place; waitsFor: Wait["isFor"] }>();
  #ends: (() => void)[] = [];
  #listeners: (() => void)[] = [];
  #locks = 0;
  /** It has told the user that something went wrong. */
  hasFailed = false;
  /** Nobody has asked for it: what fails is not told, over the words that the user has still to read. */
  isQuiet = false;
  /** What was entered, for a run that creates something of it. */
  form?: Form;
  /** In the end that was closed or emptied: who enters the same again means another one. */
  hasLeftForm = false;
  /** Its commands, in their order. */
  readonly given: Given[] = [];
  /** Operations of all that it has sent for its steps. */
  readonly requested = new Set<string>();
  #unanswered = 0;
  #answered = -1;
  #lost = -1;
  #failed = -1;
  #hasUnreadOutcome = false;
  /** Its last command has led on: the next record may stand where that one was. */
  hasMovedOn = false;
  /** The record that it is about. */
  readonly subject?: Subject;
  /** What its page was about when it began. */
  readonly pageRecord?: unknown;
  /** That was scanned, or typed and sent. */
  code?: string;
  /** Its code has waited for the line, and the user scans on: he looks elsewhere. */
  comesLate = false;
  /** Seconds that it has waited for the line: others may have been there since. */
  age?: number;
  /** What had to be asked about first was refused: this one's own command did not go out. */
  isHeldUp = false;
  /** Of a field whose codes fill a list. */
  codeForList?: string;
  /** What the user has done that it follows from: he has closed the page above, or answered its question. */
  behind?: Run;

  constructor(
    /**
     * "user": he has asked for it; scans and pushes wait for it. "update": the office, or the layer; it leads away only once his
     * work has ended, and the next push waits for it. "view": what a dialog does when it opens or shows, and what goes on beside
     * the work; nothing waits for it.
     */
    readonly by: "user" | "update" | "view",
    /** What the user has tapped, or the field that took his scan. */
    readonly control?: ResolvedControl,
    behind = currentStrand()?.run,
  ) {
    this.behind = behind?.by === "user" ? behind : behind?.behind;
    this.subject = control?.subject;
    this.pageRecord = control?.pageRecord;
  }

  /** The other one has led on to it, too, unless that follows from this one itself. */
  followFrom(other: Run | undefined) {
    let first = other;
    while (first && first !== this) first = first.behind;
    if (!first) this.behind = other ?? this.behind;
  }
  /** Gives a function to call with the outcome. */
  request(operation: string) {
    this.requested.add(operation);
    this.#unanswered++;
    return (hasMovedOn: boolean) => {
      this.#unanswered--;
      this.hasMovedOn = hasMovedOn;
      this.#tellOutcome();
    };
  }
  noteOutcome(of: keyof typeof weight, outcome: Outcome<unknown>) {
    const mine = weight[of];
    if ("answer" in outcome) {
      this.#answered = Math.max(this.#answered, mine);
      if (mine >= this.#lost) this.#lost = -1;
    } else {
      this.#failed = mine;
      this.noteLook();
      if (outcome.failure.unreachable) this.#lost = Math.max(this.#lost, mine);
    }
  }
  /**
   * Its command was answered, and what has failed last was only to show what has come of that. Where nothing has failed, it is
   * the answer that says no.
   */
  get isDone() {
    return this.hasGiven && this.#failed >= 0 && this.#failed < weight.command;
  }
  /** A command that was answered, or what it follows from has. */
  get hasGiven(): boolean {
    return this.#answered === weight.command || !!this.behind?.hasGiven;
  }
  /**
   * What got no answer: a question, so that nothing has been done, or a command, of which nobody knows. "news" were asked
   * for behind the deed, which is done.
   */
  get lost(): "question" | "command" | "news" | undefined {
    if (this.#lost < 0) return undefined;
    if (this.#lost < this.#answered) return "news";
    return this.#lost === weight.command ? "command" : "question";
  }
  /** Since its last command was answered, nothing that the backend knows was read, or written by the dialog itself. */
  get hasUnreadOutcome(): boolean {
    return this.#hasUnreadOutcome || !!this.behind?.hasUnreadOutcome;
  }
  noteUnread() {
    this.#hasUnreadOutcome = true;
  }
  noteLook() {
    this.#hasUnreadOutcome = false;
    this.behind?.noteLook();
  }
  get hasRequestOut() {
    return this.#unanswered > 0;
  }
  /** Calls it with each outcome, when the user is asked, and in the end: he may want to see that. */
  onOutcome(hear: () => void) {
    this.#listeners.push(hear);
  }
  #tellOutcome() {
    for (const hear of this.#listeners) hear();
  }

  /** What only waits for the user is not at work: a scan or a push may come in. */
  get isWorking() {
    return [...this.#work].some(({ waitsFor }) => waitsFor === "work");
  }
  /** A run works for the dialog where it stands now, wherever it began. */
  worksFor(dialog: object) {
    return [...this.#work].some(
      ({ place, waitsFor }) => waitsFor === "work" && place.dialog === dialog,
    );
  }
  /** Its own questions stay usable. */
  get locksScreen() {
    return this.#locks > 0 && ![...this.#work].some(({ waitsFor }) => waitsFor === "user");
  }
  changeLocks(by: 1 | -1) {
    this.#locks += by;
    countLocks();
  }
  /** Keeps the run going until `release` is called. */
  keepGoing(place: Place) {
    const mine: { place: Place; waitsFor: Wait["isFor"] } = { place, waitsFor: "work" };
    this.#work.add(mine);
    app.runs.add(this);
    const { runs } = app;
    return {
      waitFor: (whom: Wait["isFor"]) => {
        mine.waitsFor = whom;
        countLocks();
        if (whom === "user") this.#tellOutcome();
      },
      release: () => {
        this.#work.delete(mine);
        if (this.#work.size) return;
        runs.delete(this);
        for (const end of this.#ends.splice(0)) end();
        this.#tellOutcome();
      },
    };
  }
  onEnd(end: () => void) {
    this.#ends.push(end);
  }
}

const countLocks = () => {
  app.locks.value = [...app.runs].filter((run) => run.locksScreen).length;
};

/** Something that the user has begun and that is still being worked on for this dialog. */
export const workFor = (dialog: object, except?: Run) =>
  [...app.runs].find((run) => run !== except && run.by === "user" && run.worksFor(dialog));
export const isAtWorkFor = (dialog: object, except?: Run) => !!workFor(dialog, except);

/** A command of the user that is still being worked on. */
export const workOfUser = () => [...app.runs].find((run) => run.by === "user" && run.isWorking);

export const endOf = (run: Run) => new Promise<void>((done) => run.onEnd(done));

export interface Wait {
  promise: Promise<unknown>;
  /** The user has to decide, or other strands of the run do the work. */
  isFor: "work" | "user" | "strands";
}
/** Yields only where it must wait. Ends with false when a command has failed and nobody handled it. */
export type Steps = Generator<Wait, boolean, unknown>;

export function* wait<T>(
  promise: Promise<T>,
  isFor: Wait["isFor"] = "work",
): Generator<Wait, T, unknown> {
  return (yield { promise, isFor }) as T;
}

/** One line of steps. Reactions get strands of their own in the same run. */
export interface Strand {
  run: Run;
  place: Place;
  session: object;
}
let current: Strand | undefined;
/** The strand whose step is running now. */
export const currentStrand = () => current;

let isInTurn = false;
/** Does `work` and all that follows from it without waiting: requests, the showing of a dialog, the next scan. */
export function turn<T>(work: () => T): T {
  if (isInTurn) return work();
  isInTurn = true;
  try {
    return batch(() => {
      const result = work();
      for (let rounds = 0; app.afterTurn.some((job) => guarded(job, false)); ) {
        if (++rounds > 1000) {
          app.log("error", "A turn does not come to rest");
          break;
        }
      }
      return result;
    });
  } finally {
    isInTurn = false;
  }
}

/** Starts a strand. What needs no waiting has happened when this returns. */
export function start(steps: Steps, run: Run, place: Place): Promise<boolean> {
  const mine: Strand = { run, place, session: app.session };
  const hold = run.keepGoing(place);
  return new Promise((resolve) => {
    const end = (result: boolean) => {
      hold.release();
      resolve(result);
    };
    const advance = (proceed: () => IteratorResult<Wait, boolean>): void =>
      turn(() => {
        if (mine.session !== app.session) return end(false);
        const outer = current;
        current = mine;
        try {
          const scope = (place.popover ?? place.dialog)?.scope;
          const next = within(scope, proceed);
          if (next.done) return end(next.value);
          const { promise, isFor } = next.value;
          hold.waitFor(isFor);
          const goOn = (proceed: () => IteratorResult<Wait, boolean>) => {
            hold.waitFor("work");
            advance(proceed);
          };
          promise.then(
            (value) => goOn(() => steps.next(value)),
            (error) => goOn(() => steps.throw(error)),
          );
        } catch (error) {
          app.log("error", describeError(error));
          end(false);
        } finally {
          current = outer;
        }
      });
    advance(() => steps.next());
  });
}

/** The session is over, and with it whatever else is being worked on. Only the present strand goes on. */
export function outliveSession() {
  const mine = current!;
  mine.session = app.session = {};
  for (const run of app.runs) if (run !== mine.run) app.runs.delete(run);
  countLocks();
}

/** Nothing but the questions of this run can be touched until the steps have ended, however they end. */
export function* whileLocked(steps: Steps): Steps {
  const { run } = currentStrand()!;
  run.changeLocks(1);
  try {
    return yield* steps;
  } finally {
    run.changeLocks(-1);
  }
}
