// Until the user can see what has come of a command, the same press, code or form is the same command: it goes out under the
// id that it had. The backend carries nothing out twice, and answers as it would have.
//
//     out ─┬─► refused ──────────────────────────────────────────────────────────────────────────────► over
//          ├─► accepted, and nothing is read behind it ──────────────────────────────────────────────► over
//          ├─► accepted: "unseen" ──► what is read behind it is there, or another command is given ──► over
//          └─► no answer: "held". No push, poll or way back changes what its page shows
//                ├─► a look: the page is pulled, opened anew, or read behind a refusal. "looked at"
//                │     ├─► it shows what has come ───────────────────────────────────────────────────► over
//                │     ├─► it can't be read ─────────────────────────────────────────────────────────► "held"
//                │     └─► it shows no such thing: "read"
//                ├─► another command comes through: "passed" ──► its page is read ───────────────────► over
//                └─► a form, or a deed that others build on: none of that ends it, only an answer ───► over
//
// Whatever nobody sees to is over after five minutes, a form only once its page was left. Dialogs need nothing for all this.
// What a command can say of itself stands in `Repeatable`.
import { signal } from "@preact/signals-core";
import { app } from "../app.ts";
import { changesOrders, isMeantAnew, isOfSession } from "../backend/order.ts";
import { askedFor, type BackendRequest, type Outcome, resolveRecord } from "../backend/request.ts";
import { resetAtLogout } from "../dialogs/resets.ts";
import type { Place, Surface } from "../dialogs/surface.ts";
import type { DataModel } from "../models/model.ts";
import { read } from "../models/readable.ts";
import { newId } from "../new-id.ts";
import { isSameItem } from "../views/matching.ts";
import { shownModels, showsState, subjectOf } from "../views/reads.ts";
import { currentStrand, type Run, turn } from "./runs.ts";
import { type Action, type Branch, calling, follow, perform, type Step, step } from "./step.ts";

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

interface Given {
  request: BackendRequest<unknown>;
  commandId: string;
  how: Repeatable;
  /** The very same once more. */
  again: Action;
  run: Run;
  /** Given before, and not seen yet: this is the same. */
  before?: Given;
  isAccepted?: boolean;
}
/** By the run of the press, in their order. */
const presses = new WeakMap<Run, Given[]>();
/** In a run, and in those of the user that it follows from. */
const acceptedBehind = (run: Run | undefined): Given[] =>
  run
    ? [
        ...acceptedBehind(run.behind),
        ...(presses.get(run) ?? []).filter(({ isAccepted }) => isAccepted),
      ]
    : [];

interface Answered {
  request: BackendRequest<unknown>;
  answer: unknown;
}
/** What a scan has asked before its command. */
const questions = new WeakMap<Run, Answered[]>();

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

const patience = 5 * 60_000;

/** "given up": the user has taken it out of the way, and nothing waits for it any more. Else see above. */
type State = "out" | "held" | "looked at" | "read" | "passed" | "given up" | "unseen";

/** A command of which the user can't see yet what has come. */
class Open {
  state: State;
  isAccepted = false;
  readonly how: Repeatable;
  readonly run: Run;
  /** What its page was about. */
  readonly record: unknown;
  #stopWaiting = () => {};

  constructor(
    readonly last: Given,
    /** All that the press had sent: repeated, it begins with the first. Empty once the same words mean something new. */
    public sent: readonly Given[],
    /** Where the user has given it: a page, or a popover above it. */
    readonly surface?: Surface,
    /** For what was accepted: the questions that would tell what has come of it. */
    readonly missing?: Set<string>,
  ) {
    this.how = last.how;
    this.run = last.run;
    this.record = this.page && subjectOf(this.page)?.record;
    this.state = missing ? "unseen" : "out";
    if (missing) this.#wait();
  }
  hold() {
    this.state = "held";
    this.#wait();
  }
  #wait() {
    this.#stopWaiting = app.clock.after(patience, () => {
      if (this.isLocked) this.#wait();
      else turn(() => (this.isShown ? moveOn([this]) : end([this])));
    });
  }
  get page() {
    return this.surface?.dialog;
  }
  get isHeld() {
    return this.state === "held";
  }
  get isUnseen() {
    return this.state === "unseen";
  }
  /** Whether its page tells what has come of it. A form says nothing, but the page below a popover does. */
  get isShown() {
    const isForm = this.run.form && !this.surface?.under;
    return showsState(this.page?.view.reads) && !this.how.isBuiltOn && !isForm && !this.isUnseen;
  }
  /** What creates something is known by what has been entered, for as long as that stands there. */
  get isLocked() {
    const { surface, how, run, state } = this;
    if (state === "out") return true;
    if (state === "given up" || state === "unseen") return false;
    const stands = !!surface && !surface.hasGone;
    if (how.isBuiltOn || !run.form) return stands && !!how.isBuiltOn;
    const locks = ({ view }: Surface) => (read(view.readonly) as FormLock | undefined)?.id;
    return stands || app.stack.peek().some((page) => locks(page) === run.form!.id);
  }
  /** Whether the same words still mean it. */
  isMeantBy(how: Repeatable = {}) {
    const { last, run, surface } = this;
    const isThere = !surface?.hasGone;
    if (!this.isUnseen) return isThere || !isMeantAnew(last.request);
    // Repeated after a lost answer, it still names the record as that was read before.
    if (this.how.once) return [this.how.once, run.subject?.record].includes(how.once);
    // A form that has closed has said that it is done.
    if (run.form) return isThere;
    // Else what it was done to must stand there as it was.
    const record = run.subject?.record;
    return !record || record === currentStrand()!.run.subject?.record;
  }
  /** Whether its id outlives another command: else that has changed what the same words would mean. */
  outlives({ request }: Given) {
    const areOfSession = isOfSession(this.last.request) && isOfSession(request);
    return !!this.how.once || (!!this.run.form && !areOfSession);
  }
  forget() {
    this.#stopWaiting();
    this.sent = [];
  }
}
const all = signal<readonly Open[]>([]);

function end(ended: readonly Open[]) {
  for (const one of ended) one.forget();
  if (ended.length) all.value = all.peek().filter((one) => !ended.includes(one));
  catchUp();
}
resetAtLogout(() => {
  postponed.clear();
  end(all.peek());
});
/** The state of their pages is read: at once, or when the user comes back to one. */
function moveOn(since: readonly Open[], next?: Given) {
  const passed = since.filter(({ isLocked, isUnseen }) => !isLocked && !isUnseen);
  for (const one of passed) {
    one.state = "passed";
    if (!next || !one.outlives(next)) one.forget();
  }
  end(passed.filter(({ page }) => !page));
  const { page } = passed.find(({ page }) => page?.isInFront) ?? {};
  if (page) app.outdated.set(page, next?.run);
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
  const command = { ...request, record: resolveRecord(request.record), commandId };
  const mine: Given = { request: asked, commandId, how, again: again(command), run, before };
  const sent = [...(presses.get(run) ?? []), mine];
  presses.set(run, sent);
  const isUsers = run.by === "user" && !how.isByItself;
  const surface = isUsers ? whereOf(place) : undefined;
  const open = new Open(mine, sent, surface);
  if (isUsers) all.value = [open, ...all.peek()];
  if (isUsers && !before)
    end(all.peek().filter((one) => one.isUnseen && one.run !== run && !one.outlives(mine)));

  const settle = (outcome: Outcome<Answer>) => {
    run.noteOutcome("command", outcome);
    if (isUsers && !how.isBuiltOn && "answer" in outcome) run.noteUnread();
    const isAccepted =
      "answer" in outcome && !how.refusal?.(outcome.answer as never) && !saysNo(outcome.answer);
    mine.isAccepted = isAccepted;
    if (form && !how.isByItself)
      form.isHalfDone.value =
        !isAccepted && (form.isHalfDone.value || sent.some((one) => one.isAccepted));
    const same = all.peek().filter(({ last }) => last.commandId === commandId && last !== mine);
    for (const one of [open, ...same]) one.isAccepted = isAccepted;
    const isLost = "failure" in outcome && outcome.failure.unreachable;
    if (isUsers && (isAccepted || isLost) && changesOrders(request)) deeds++;
    const isOpen = isLost && !how.isTakenBack && (form || !isMeantAnew(request));
    if (isOpen) {
      if (form) form.lock.value = { id: form.id, isLost };
      open.hold();
      if (!all.peek().includes(open)) all.value = [open, ...all.peek()];
    }
    end(isOpen ? same : [open, ...same]);
    if (isLost) return;
    if (form && !all.peek().some((one) => !one.isUnseen && one.run.form?.lock === form.lock))
      form.lock.value = undefined;
    // Who has gone on before the answer came sees where he is now what has come of it.
    if (surface?.hasGone) run.onEnd(() => turn(() => lookOn(run)));
    // A press that goes on behind a lost answer has not moved on from it.
    if ("answer" in outcome && !before && isUsers)
      moveOn(
        all.peek().filter(({ last }) => !sent.includes(last)),
        mine,
      );
  };
  return { command, settle };
}
const lookOn = (run: Run) => {
  const front = app.stack.peek().at(-1);
  if (front && !holds(front)) app.outdated.set(front, run);
};
/** A question that has closed by now has only led to it. */
const whereOf = ({ popover, dialog }: Place) => (popover?.hasGone === false ? popover : dialog);
const givenBefore = (asked: BackendRequest<unknown>, how?: Repeatable): Given | undefined => {
  const { run } = currentStrand()!;
  const mine = presses.get(run) ?? [];
  // Equal commands of one press stand for as many deeds, unless one was lost.
  const isOther = (one: Open) => one.run !== run || (one.state !== "out" && !one.isUnseen);
  return all
    .peek()
    .filter((one) => isOther(one) && one.isMeantBy(how))
    .flatMap(({ sent }) => sent)
    .filter((one) => !mine.some(({ before }) => before === one))
    .find((one) => one.commandId === asked.commandId || isSame(one.request, asked));
};
/** A form that was emptied has said that it is done: what is entered now is the next, though its words may be the same. */
export const noteEntered = (surface: Surface) =>
  end(
    all.peek().filter((one) => {
      const isForm = one.isUnseen && !!one.run.form && one.surface === surface;
      return isForm && !one.run.control!.isEnabled;
    }),
  );
/** Whether one of its kind has got no answer, and this is not the same once more. */
export function isOneMore(request: BackendRequest<unknown>): boolean {
  const { operation, record } = request;
  return (
    all.peek().some(({ last, isHeld }) => isHeld && last.request.operation === operation) &&
    !givenBefore({ ...request, record: askedFor(record) })
  );
}
/** The outcome of whatever was read. The user sees what he has asked for, and what a page shows. */
export function noteRead(
  what: "load" | "question",
  request: BackendRequest<unknown>,
  outcome: Outcome<unknown>,
  isShown = currentStrand()!.run.by === "user",
) {
  currentStrand()!.run.noteOutcome(what, outcome);
  if ("failure" in outcome || !isShown) return;
  const unseen = all.peek().filter(({ isUnseen }) => isUnseen);
  if (!unseen.length) return;
  const question = nameOf(request);
  for (const { missing } of unseen) missing!.delete(question);
  end(unseen.filter(({ missing }) => !missing!.size));
}
/**
 * Behind an accepted command: nobody can see what has come of it before this is answered. A code that is read twice may
 * stand for two pieces, unless `once` says that it doesn't. What is asked beside the work, as for a label, shows nothing.
 */
export function noteAsked(
  request: BackendRequest<unknown>,
  isShown = currentStrand()!.run.by === "user",
) {
  if (!isShown) return;
  const accepted = acceptedBehind(currentStrand()!.run).filter(
    ({ how, request, run }) =>
      run.control &&
      !how.isBuiltOn &&
      !isMeantAnew(request) &&
      (how.once || !run.control.kind.submit),
  );
  const last = accepted.findLast(({ how }) => how.once) ?? accepted.at(-1);
  if (!last) return;
  const known = all.peek().find((one) => one.isUnseen && one.last === last);
  const missing = known?.missing ?? new Set();
  missing.add(nameOf(request));
  if (!known)
    all.value = [new Open(last, accepted, last.run.control!.surface, missing), ...all.peek()];
}
const nameOf = ({ service, operation, record }: BackendRequest<unknown>) =>
  JSON.stringify([service, operation, askedFor(record)]);

/** The record that it is about has changed before it was answered: what it asks now tells as much. */
export function noteAskedInstead(before: string, now: string) {
  for (const { missing } of all.peek()) if (missing?.delete(before)) missing.add(now);
}
/** The same for what a step asks. */
export function ask<Answer>(request: BackendRequest<Answer>) {
  noteAsked(request);
  const settle = (outcome: Outcome<Answer>) => {
    noteAnswer(request, outcome);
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
  if (!run.code) return;
  const asked = { ...request, record: askedFor(request.record) };
  const known = all
    .peek()
    .filter((one) => one.isHeld && one.page === place.dialog && one.run.code === run.code)
    .flatMap((one) => questions.get(one.run) ?? [])
    .find((one) => isSame(one.request, asked));
  return known && { answer: structuredClone(known.answer) as Answer };
}
function noteAnswer(request: BackendRequest<unknown>, outcome: Outcome<unknown>) {
  const { run } = currentStrand()!;
  if (!run.code || run.lost || !("answer" in outcome)) return;
  const asked = { ...request, record: askedFor(request.record) };
  const { answer } = outcome;
  questions.set(run, [...(questions.get(run) ?? []), { request: asked, answer }]);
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
const heldAt = (page: Surface) =>
  all.peek().filter((one) => {
    const isThere = one.page === page && !one.surface!.hasGone;
    // The user may have gone on to another record.
    return isThere && one.isHeld && isSameItem(one.record, subjectOf(page)?.record);
  });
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
  all
    .peek()
    .some(
      ({ page, isUnseen, state }) =>
        !isUnseen && state !== "out" && page?.hasGone && page.view.id === view.id,
    );
/** What a page has given, or its like that has gone, for the same record. */
function givenOn(page: Surface) {
  const record = subjectOf(page)?.record;
  return all.peek().filter((one) => {
    if (one.isUnseen) return false;
    if (!one.page?.hasGone) return one.page === page;
    return one.page.view.id === page.view.id && isSameItem(one.record, record);
  });
}
/** Gives a function that ends what the page was held for once it has been read. */
export function lookAt(page: Surface) {
  const given = all.peek();
  const ownSent = presses.get(currentStrand()!.run) ?? [];
  for (const one of givenOn(page)) if (one.isHeld) one.state = "looked at";
  return (isRead: boolean): Action => {
    // Only now a page that was opened anew says what it is about.
    const mine = givenOn(page).filter((one) => given.includes(one));
    for (const one of mine) if (one.state === "looked at") one.state = isRead ? "read" : "held";
    const isTold = (one: Open) => !one.sent.length || (one.isShown && !one.isLocked);
    // What the command's own run has read was perhaps too early for it.
    const ended = mine.filter((one) => isRead && isTold(one) && !ownSent.includes(one.last));
    end(ended);
    const now = subjectOf(page)?.record as never;
    return ended.map(({ how }) => step(() => follow(how.onLook, now)));
  };
}
/** A popover has closed. Tells whether what it has given is still to be seen on the page below. */
export const hasGivenUnseen = (popover: Surface) =>
  all.peek().some(({ surface }) => surface === popover);

// ---- For what goes beyond the same press

/** Creates something of what has been entered in a form: from now on only an answer opens that again. */
export const creates = (form: Form, action: Action): Step =>
  step(function* () {
    const { run, place } = currentStrand()!;
    run.form = form;
    const surface = whereOf(place);
    if (surface) surface.form = form;
    return yield* perform(action);
  });

/** Within a step: what sends the same again, as it was, while nobody can see what has come of this `deed`. */
export const toRepeat = (deed: unknown, once?: unknown): Action | undefined => {
  const isSameDeed = ({ how }: Open) => isSameItem(how.deed, deed);
  const unseen = all
    .peek()
    .filter((one) => one.isUnseen && one.how.once && one.isMeantBy({ once }));
  return [...openHere(), ...unseen].find(isSameDeed)?.last.again;
};

/**
 * For what builds on the deeds before: those of this page that have got no answer are asked about first, each under its
 * id, and with all that follows its answer. Where one is refused, or gets none again, `next` does not run.
 */
export const onceAnswered = (next: Action): Step =>
  step(function* () {
    for (const one of openHere().toReversed()) {
      yield* perform(one.last.again);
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
/** A deed that others build on has got its answer: one of them has asked for it. */
export function isAnsweredSince(press: Run) {
  const last = presses.get(press)?.at(-1);
  return !!last?.how.isBuiltOn && !all.peek().some((one) => one.last.commandId === last.commandId);
}
const openOn = (page: Surface) =>
  givenOn(page).filter(
    ({ how, state }) =>
      how.deed &&
      (state === "held" || (how.isBuiltOn && (state === "looked at" || state === "read"))),
  );
const openHere = () => {
  const { dialog } = currentStrand()!.place;
  return dialog ? openOn(dialog) : [];
};
