// While a command is in flight, and when its answer got lost, nobody knows whether it was carried out. Until the user can see
// that, the same press, code or form is a retry: the same command, under the id that it had. It is idempotent: the backend
// carries nothing out twice, and answers as it would have.
//
//     out ─┬─► refused ────────────────────────────────────────────────────────────────────────────────► over
//          ├─► accepted: see `unseen.ts`
//          └─► no answer: "held". No push, poll or way back changes what its page shows
//                ├─► a look: the page is pulled, opened anew, or read behind a refusal
//                │     ├─► it shows what has come ───────────────────────────────────────────────────► over
//                │     ├─► it can't be read ─────────────────────────────────────────────────────────► "held"
//                │     └─► it shows no such thing: "looked at"
//                └─► another command comes through, or five minutes: "passed" ──► its page is read ──► over
//
// None of that ends what has been entered in a form, nor a deed that others build on, while it stands there: only an answer
// does. A form is passed five minutes after it was left, and by no other command. Nor does a look, or time, end what goes
// again by itself (`inTurn`).
//
// Dialogs need nothing for all this. What a command can say of itself stands in `Repeatable`. Each arrow has its case in
// `unanswered.test.ts`.
import { app } from "../app.ts";
import { changesOrders, isMeantAnew } from "../backend/order.ts";
import { askedFor, type BackendRequest, type Outcome, resolveRecord } from "../backend/request.ts";
import { ageFromNow } from "../clock.ts";
import { resetAtLogout } from "../dialogs/resets.ts";
import type { Place, Surface } from "../dialogs/surface.ts";
import type { DataModel } from "../models/model.ts";
import { read } from "../models/readable.ts";
import { newId } from "../new-id.ts";
import { isSameItem } from "../views/matching.ts";
import { shownModels, showsState, subjectOf } from "../views/reads.ts";
import { currentStrand, type Run, turn } from "./runs.ts";
import { type Action, type Branch, calling, follow, perform, type Step, step } from "./step.ts";
import { forgetUnseen, noteAsked, noteRead, patience, unseenFor } from "./unseen.ts";

/** What a command says of itself, in case that nobody can see what has come of it. */
export interface Repeatable {
  /**
   * What the user does, in his eyes: a record, or a name. Then `toRepeat` gives the very same again, with all that he was
   * asked for it, and `onceAnswered` lets nothing pass that builds on it.
   */
  deed?: unknown;
  /**
   * No page shows whether it was carried out: a look does not end it. Where what the user does next builds on its `deed`, it
   * is asked about first.
   */
  isBuiltOn?: boolean;
  /** The message of an answer that says no. Nothing can be built on that. */
  refusal?: (answer: never) => string | undefined;
  /**
   * Follows a look at the present state, perhaps on a page that was opened anew; it gets the record that is shown there.
   * Where that tells that the command was carried out, it leads on as the answer would.
   */
  onLook?: Branch<[record: never]>;
  /** More is to be sent behind it: whatever the office does meanwhile waits, so that this can be gone on with. */
  isInSeries?: boolean;
  /**
   * It is about nothing that stands there: the app gives it by itself behind what the user has done, or it asks for the next
   * order, or for a free place. No page is held for it, nor read behind it.
   */
  isByItself?: boolean;
  /**
   * The record that nobody does it to twice, as it was read: for a scan, whose code may stand for another piece, and for
   * what is asked on several pages.
   */
  once?: unknown;
  /** Its press takes it back where no answer comes: the next one means it anew, and all that was asked for with it. */
  isTakenBack?: boolean;
}

/** The button that has sent a form. */
export interface FormLock {
  id: string;
  /** No answer has come. */
  isLost?: boolean;
}
/** What has been entered to create something. While nobody knows whether it is there, nothing else can be sent. */
export interface Form {
  id: string;
  lock: DataModel<FormLock | undefined>;
  /** A part of it was accepted, and what belongs to it was not. */
  isHalfDone: DataModel<boolean | undefined>;
}

/** "given up": a code that the user has taken out of the way; nothing waits for it any more. Else see above. */
type State = "out" | "held" | "looked at" | "passed" | "given up";

/** A command, as a press has given it. */
export class Given {
  state: State = "out";
  isAccepted = false;
  /** What its page was about. */
  readonly record: unknown;
  /** In milliseconds. */
  readonly age = ageFromNow(app.clock);

  constructor(
    readonly request: BackendRequest<unknown>,
    readonly commandId: string,
    readonly how: Repeatable,
    /** The very same once more. */
    readonly again: Action,
    readonly run: Run,
    /** Where the user has given it: a page, or a popover above it. */
    readonly surface?: Surface,
    /** Given before, and not over yet: this is the same. */
    readonly before?: Given,
  ) {
    this.record = this.page && subjectOf(this.page)?.record;
  }
  get page() {
    return this.surface?.dialog;
  }
  get isHeld() {
    return this.state === "held";
  }
  /** All that the press had sent by then: repeated, it begins with the first. */
  get sent() {
    const { given } = this.run;
    return given.slice(0, given.indexOf(this) + 1);
  }
  /** Whether its page, once that is read, tells what has come of it. */
  get isShown() {
    const { state, how, run, page } = this;
    if (state === "out" || state === "passed") return state === "passed";
    return showsState(page?.view.reads) && !how.isBuiltOn && !run.form && !this.goesAgain;
  }
  /** By itself, in its turn: the answer to that tells what has come of it, however long the line is away. */
  get goesAgain() {
    return !!this.run.control?.options.inTurn && !this.page?.hasGone;
  }
  /** Others build on it where it was given, and wait for its answer. */
  get isAwaited() {
    return !!this.how.isBuiltOn && !this.surface?.hasGone;
  }
  /** What has been entered still stands there, on whichever page of the form. */
  get isEntered() {
    const { form } = this.run;
    const lockOf = ({ view }: Surface) => read(view.readonly) as FormLock | undefined;
    const isLocked = (page: Surface) => lockOf(page)?.id === form!.id;
    return !!form && (!this.surface?.hasGone || app.stack.peek().some(isLocked));
  }
}
/** Those that are not over, in their order. */
const unanswered = new Set<Given>();
resetAtLogout(() => unanswered.clear());

function hold(one: Given) {
  one.state = "held";
  unanswered.add(one);
  const wait = () =>
    app.clock.after(patience, () => {
      if (!unanswered.has(one)) return;
      if (one.isAwaited || one.isEntered || one.goesAgain) wait();
      else turn(() => pass(one));
    });
  wait();
}
/** The same words mean something new, and its page is read: at once, or when the user comes back to it. */
function pass(one: Given) {
  one.state = "passed";
  if (one.page) app.outdated.set(one.page, undefined);
}

let deeds = 0;
/** Commands so far with which the user has changed his orders, and that were not refused. */
export const numberOfDeeds = () => deeds;

// ---- A command on its way

/** Gives a command the id that belongs to it, and a function for its outcome. */
export function give<Answer>(
  request: BackendRequest<Answer>,
  again: (command: BackendRequest<Answer>) => Action,
  how: Repeatable,
) {
  const { run, place } = currentStrand()!;
  const { form } = run;
  if (form) form.lock.value = { id: form.id };
  const asked = { ...request, record: askedFor(request.record) };
  const before = givenBefore(asked, how);
  const commandId = request.commandId ?? before?.commandId ?? newId();
  const { age } = run;
  const command = { ...request, record: resolveRecord(request.record), commandId, age };
  const isUsers = run.by === "user" && !how.isByItself;
  const surface = isUsers ? whereOf(place) : undefined;
  const mine = new Given(asked, commandId, how, again(command), run, surface, before);
  run.given.push(mine);
  unanswered.add(mine);
  const isDeed = isUsers && changesOrders(request);
  if (isDeed) deeds++; // what others read meanwhile may show it already

  const settle = (outcome: Outcome<Answer>) => {
    run.noteOutcome("command", outcome);
    const isAnswered = "answer" in outcome;
    if (isAnswered && isUsers) run.noteUnread();
    const isAccepted =
      isAnswered && !how.refusal?.(outcome.answer as never) && !saysNo(outcome.answer);
    for (const one of unanswered) {
      if (one.commandId !== commandId) continue;
      one.isAccepted = isAccepted;
      unanswered.delete(one);
    }
    if (form)
      form.isHalfDone.value =
        !isAccepted && (form.isHalfDone.value || run.given.some((one) => one.isAccepted));
    const isLost = "failure" in outcome && outcome.failure.unreachable;
    if (isDeed) deeds += isAccepted || isLost ? 1 : -1;
    if (isLost && !how.isTakenBack && !isMeantAnew(request)) {
      if (form) form.lock.value = { id: form.id, isLost };
      return hold(mine);
    }
    if (form && ![...unanswered].some((one) => one.run.form?.lock === form.lock))
      form.lock.value = undefined;
    // Who has gone on before the answer came sees where he is now what has come of it.
    if (surface?.hasGone) run.onEnd(() => turn(() => lookOn(run)));
    if (isAccepted && isUsers && !before) moveOn(run);
  };
  return { command, settle };
}
/** Another command has come through. A press that goes on behind a lost answer has not moved on from it. */
function moveOn(run: Run) {
  forgetUnseen();
  for (const one of unanswered) {
    const isKept = one.state === "out" || one.isAwaited || one.run.form;
    if (one.run !== run && !isKept) pass(one);
  }
}
const lookOn = (run: Run) => {
  const front = app.stack.peek().at(-1);
  if (front) app.outdated.set(front, run);
};
/** A question that has closed by now has only led to it. */
const whereOf = ({ popover, dialog }: Place) => (popover?.hasGone === false ? popover : dialog);
/** Equal commands of one press stand for as many deeds, unless one was lost: each is the same as one given before. */
function givenBefore(asked: BackendRequest<unknown>, how?: Repeatable): Given | undefined {
  const { run } = currentStrand()!;
  const lost = [...unanswered].filter(({ state }) => state !== "passed");
  const unseen = unseenFor(how).filter((one) => one.run !== run);
  return [...lost.flatMap(({ sent }) => sent), ...unseen]
    .filter((one) => !run.given.some(({ before }) => before === one))
    .find((one) => isSame(one.request, asked));
}
/** Whether one of its kind has got no answer, and this is not the same once more. */
export function isOneMore(request: BackendRequest<unknown>): boolean {
  const { operation, record } = request;
  return (
    [...unanswered].some((one) => one.request.operation === operation) &&
    !givenBefore({ ...request, record: askedFor(record) })
  );
}
/** It refuses, whoever judges that, or asks back. */
function saysNo(answer: unknown) {
  const { responsetype, result } = (answer ?? {}) as { responsetype?: string; result?: unknown };
  const results = Array.isArray(result)
    ? (result as { code?: number; confirmation?: unknown }[])
    : [];
  const isDone =
    !results.length || results.some(({ code = 0, confirmation }) => code <= 0 && !confirmation);
  return !isDone || responsetype === "ERROR" || responsetype === "WARNING";
}
/** Written as text only when there is something to compare: a command may carry megabytes of photos. */
const isSame = (one: BackendRequest<unknown>, other: BackendRequest<unknown>) =>
  one.service === other.service &&
  one.operation === other.operation &&
  JSON.stringify(one.record) === JSON.stringify(other.record);

// ---- What a code has asked before its command

interface Answered {
  request: BackendRequest<unknown>;
  answer: unknown;
}
const questions = new WeakMap<Run, Answered[]>();

/** For a question of a step: as `give` for a command. */
export function ask<Answer>(request: BackendRequest<Answer>) {
  noteAsked(request);
  const settle = (outcome: Outcome<Answer>) => {
    const { run } = currentStrand()!;
    if (run.code && "answer" in outcome) {
      const asked = { ...request, record: askedFor(request.record) };
      questions.set(run, [
        ...(questions.get(run) ?? []),
        { request: asked, answer: outcome.answer },
      ]);
    }
    noteRead("question", request, outcome);
  };
  return { command: request, settle };
}
/**
 * The same code once more goes the way that it went before, up to the command whose answer got lost. The backend may have
 * carried that out, and would not find any more what it was about.
 */
export function answeredBefore<Answer>(
  request: BackendRequest<Answer>,
): Outcome<Answer> | undefined {
  const { run, place } = currentStrand()!;
  if (!run.code || !place.dialog) return;
  const asked = { ...request, record: askedFor(request.record) };
  const known = givenOn(place.dialog)
    .filter((one) => one.run.code === run.code)
    .flatMap((one) => questions.get(one.run) ?? [])
    .find((one) => isSame(one.request, asked));
  return known && { answer: structuredClone(known.answer) as Answer };
}

// ---- The page

/** A model that could be read again. */
interface Shown {
  catchUp(): void;
}
/** What would have been read while its page was held. */
const postponed = new Set<Shown>();
export function catchUp() {
  for (const model of postponed) {
    if (postpones(model)) continue;
    postponed.delete(model);
    model.catchUp();
  }
}
/**
 * Tells whether a page that shows the model keeps it as it is. It is read once that may change. While a press is still at
 * work, nobody knows yet whether its answer gets lost. The next code of a scanner never means what stands there.
 */
export function postpones(model: Shown): boolean {
  const isPressOut = (page: Surface) =>
    [...app.runs].some(
      (run) =>
        run.by === "user" && run.hasRequestOut && !run.control?.kind.submit && run.worksFor(page),
    );
  const isKept = app.stack
    .peek()
    .some(
      (page) =>
        shownModels(page.view.reads).includes(model as never) && (holds(page) || isPressOut(page)),
    );
  if (isKept) postponed.add(model);
  return isKept;
}
/** What a page has given, or its like that has gone, for the same record. */
function givenOn(page: Surface) {
  const record = subjectOf(page)?.record;
  return [...unanswered].filter((one) => {
    if (!one.page?.hasGone) return one.page === page;
    return one.page.view.id === page.view.id && isSameItem(one.record, record);
  });
}
/** Who has paged on to another record hears of that as ever. */
const heldAt = (page: Surface) =>
  [...unanswered].filter(
    (one) => one.isHeld && one.page === page && isSameItem(one.record, subjectOf(page)?.record),
  );
/** Whether a command of this page is out, or not over yet. */
export const isWaiting = (page: Surface) => givenOn(page).length > 0;
/** Whether what it shows stays as it is for that. */
export const holds = (page: Surface) => heldAt(page).length > 0;
export const isHalfSent = (page: Surface) => heldAt(page).some(({ how }) => how.isInSeries);
/** For what the app would do by itself, after a push or a poll: while the page is held it does nothing. */
export const unlessHeld = (action: Action): Step =>
  calling(() => {
    const { dialog } = currentStrand()!.place;
    return !(dialog && holds(dialog)) && action;
  });

/** Whether one like it has gone without an answer. */
export const isOpenedAnew = ({ view }: Surface) =>
  [...unanswered].some(({ page }) => page?.hasGone && page.view.id === view.id);
/** Gives a function that ends what the page was held for once it has been read. */
export function lookAt(page: Surface) {
  const { run } = currentStrand()!;
  const given = new Set(unanswered);
  const looked = givenOn(page).filter((one) => one.isHeld);
  for (const one of looked) one.state = "looked at";
  return (isRead: boolean): Action => {
    if (!isRead) for (const one of looked) if (one.state === "looked at") one.state = "held";
    // Only now a page that was opened anew says what it is about. What a command's own run has read was perhaps too early for it.
    const ended = givenOn(page).filter(
      (one) => isRead && one.isShown && given.has(one) && one.run !== run,
    );
    for (const one of ended) unanswered.delete(one);
    catchUp();
    const now = subjectOf(page)?.record as never;
    return ended.map(({ how }) => step(() => follow(how.onLook, now)));
  };
}
/** A popover has closed. Tells whether what it has given is still to be seen on the page below. */
export const hasGivenUnseen = (popover: Surface) =>
  [...unanswered].some(({ surface }) => surface === popover);

// ---- For what goes beyond the same press

/** Creates something of what has been entered in a form: from now on only an answer opens that again. */
export const creates = (form: Form, action: Action): Step =>
  step(function* () {
    const { run, place } = currentStrand()!;
    run.form = form;
    const surface = whereOf(place);
    if (surface) surface.form = form;
    const { control } = run;
    const sent = control?.entriesBeside;
    run.onEnd(() => {
      const isThere = (one: unknown, at: number) => isSameItem(one, sent![at]);
      run.hasLeftForm = !!control?.surface.hasGone || !control?.entriesBeside.every(isThere);
    });
    return yield* perform(action);
  });

/** Within a step: what sends the same again, as it was, while nobody can see what has come of this `deed`. */
export const toRepeat = (deed: unknown, once?: unknown): Action | undefined => {
  const unseen = unseenFor({ once }).filter(({ how }) => how.once);
  // The last one counts: an order may have been given another place since, and got no answer again.
  return [...unseen, ...openHere()].findLast(({ how }) => isSameItem(how.deed, deed))?.again;
};

/**
 * For what builds on the deeds before: those of this page that have got no answer are asked about first, each under its
 * id, and with all that follows its answer. Where one is refused, or gets none again, `next` does not run.
 */
export const onceAnswered = (next: Action): Step =>
  step(function* () {
    const { run } = currentStrand()!;
    for (const one of openHere()) {
      const { codeForList } = run;
      if (typeof one.how.deed === "string") run.codeForList = one.how.deed; // what is told now is about that
      yield* perform(one.again);
      run.codeForList = codeForList;
      run.isHeldUp = !one.isAccepted && !run.lost;
      if (!one.isAccepted) return false;
    }
    return yield* perform(next);
  });
/**
 * A code without an answer is out of its field: those that come next wait for it no longer. Read again, it is still the same
 * command. Gives the codes.
 */
export function giveUp(page: Surface): string[] {
  const given = openOn(page).filter(({ how }) => how.isBuiltOn);
  for (const one of given) one.state = "given up";
  catchUp();
  return given.flatMap(({ run }) => run.code ?? []);
}
/** What a press has sent last has got its answer since. */
export function isSettled({ given, lost }: Run) {
  const last = given.at(-1);
  const isOver = ![...unanswered].some((one) => one.commandId === last?.commandId);
  return lost === "command" && isOver && last!.state !== "passed";
}
const openOn = (page: Surface) =>
  givenOn(page).filter(({ how, state }) => how.deed && (state === "held" || state === "looked at"));
const openHere = () => {
  const { dialog } = currentStrand()!.place;
  return dialog ? openOn(dialog) : [];
};
