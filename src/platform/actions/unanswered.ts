// Nobody knows what became of a command whose answer got lost. Until that is known, the page that has given it holds it:
//
//     the same once more: goes out under its first id. The backend does nothing twice, and answers as it would have.
//     a push, a poll, a way back: leave alone what the page shows, so that the same press still means the same.
//     a look (the page is pulled, or opened anew): reads the state, and ends it. `onLook` leads on where the answer would have.
//     another command of the user's that comes through, or five minutes: the work has moved on. The state is read, too.
//
// Dialogs need nothing for it. What a command can say of itself stands in `Repeatable`.
import { signal } from "@preact/signals-core";
import { app } from "../app.ts";
import { askedFor, type BackendRequest, type Outcome, resolveRecord } from "../backend/request.ts";
import { lookBeside } from "../dialogs/reading.ts";
import { resetAtLogout } from "../dialogs/resets.ts";
import type { Surface } from "../dialogs/surface.ts";
import type { DataModel } from "../models/model.ts";
import { read } from "../models/readable.ts";
import { newId } from "../new-id.ts";
import { isSameItem } from "../views/matching.ts";
import { shownModels } from "../views/reads.ts";
import { subjectOf } from "../views/resolve.ts";
import { currentStrand, type Run, turn } from "./runs.ts";
import { type Action, type Branch, calling, follow, perform, type Step, step } from "./step.ts";

/** What a command says of itself, in case that its answer gets lost. */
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
   * order. No page is held for it.
   */
  isByItself?: boolean;
  /** Its press takes it back where no answer comes: the next one means it anew, and all that was asked for with it. */
  isTakenBack?: boolean;
}

/** The backend carries a command out once, however often it comes under its id. */
interface Sent {
  request: BackendRequest<unknown>;
  commandId: string;
  isAccepted?: boolean;
}
/** By the run of the press, in their order. */
const presses = new WeakMap<Run, Sent[]>();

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

class Unanswered {
  /** Its page is being read for the user. */
  isLookedAt = false;
  /** What its page shows has been read since: nothing has to stay as it was. */
  isRead = false;
  /** The work has moved on. It is left for `onLook`, until its page is in front. */
  isOver = false;
  isAccepted = false;
  /** It was accepted, for this record, and the user can't see that yet. */
  unseenOf?: unknown;
  readonly record: unknown;
  #stopWaiting = () => {};

  constructor(
    readonly lost: Sent,
    /** All that the press had sent: repeated, it begins with the first. */
    public sent: readonly Sent[],
    readonly page: Surface | undefined,
    readonly again: Action,
    readonly how: Repeatable,
    readonly form: Form | undefined,
    readonly run: Run,
  ) {
    this.record = page && subjectOf(page)?.record;
    this.#wait();
  }
  #wait() {
    this.#stopWaiting = app.clock.after(patience, () => {
      if (this.isLocked) this.#wait();
      else turn(() => moveOn([this]));
    });
  }
  get isHeld() {
    return !this.isOver && !this.isLookedAt && !this.isRead;
  }
  /** The user may have gone on to another record. */
  get isShown() {
    return !!this.page && isSameItem(this.record, subjectOf(this.page)?.record);
  }
  /** What creates something is known by what has been entered, for as long as that stands there. */
  get isLocked() {
    const { form, how } = this;
    const open = [...app.stack.peek(), ...app.popovers.peek()];
    if (how.isBuiltOn) return open.some((one) => one === this.page);
    const locks = (page: Surface) => (read(page.view.readonly) as FormLock | undefined)?.id;
    return !!form && open.some((one) => one === this.page || locks(one) === form.id);
  }
  forget() {
    this.#stopWaiting();
    this.sent = [];
  }
}
const all = signal<readonly Unanswered[]>([]);

function end(ended: readonly Unanswered[]) {
  for (const one of ended) one.forget();
  if (ended.length) all.value = all.peek().filter((one) => !ended.includes(one));
  catchUp();
}
resetAtLogout(() => {
  postponed.clear();
  end(all.peek());
});
/** The state of its page is read: at once, or when the user comes back to it. */
function moveOn(since: readonly Unanswered[]) {
  const passed = since.filter(({ isLocked, isOver }) => !isLocked && !isOver);
  for (const one of passed) {
    one.forget();
    one.isOver = true;
  }
  end(passed.filter(({ page }) => !page));
  catchUp();
  const { page } = passed.find((one) => one.page?.isInFront) ?? {};
  if (page) lookBeside(page);
}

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
  const before = sentBefore(request, asked);
  // Equal commands of one press stand for as many deeds.
  for (const one of all.peek()) one.sent = one.sent.filter((other) => other !== before);
  const commandId = request.commandId ?? before?.commandId ?? newId();
  const mine: Sent = { request: asked, commandId };
  const sent = [...(presses.get(run) ?? []), mine];
  presses.set(run, sent);
  const command = { ...request, record: resolveRecord(request.record), commandId };

  const settle = (outcome: Outcome<Answer>) => {
    const isAccepted =
      "answer" in outcome && !how.refusal?.(outcome.answer as never) && !asksBack(outcome.answer);
    mine.isAccepted = isAccepted;
    if (form && !how.isByItself)
      form.isHalfDone.value =
        !isAccepted && (form.isHalfDone.value || sent.some((one) => one.isAccepted));
    const isUsers = run.by === "user" && !how.isByItself;
    const known = all.peek().filter(({ lost }) => lost.commandId === commandId);
    for (const one of known) one.isAccepted = isAccepted;
    end(known);
    if ("failure" in outcome && outcome.failure.unreachable) {
      if (how.isTakenBack) return;
      const page = isUsers ? place.dialog : undefined;
      if (form) form.lock.value = { id: form.id, isLost: true };
      all.value = [new Unanswered(mine, sent, page, again(command), how, form, run), ...all.peek()];
      return;
    }
    if (form && !all.peek().some((one) => one.form?.lock === form.lock))
      form.lock.value = undefined;
    // A press that goes on behind a lost answer has not moved on from it.
    if ("answer" in outcome && !before && isUsers)
      moveOn(all.peek().filter(({ lost }) => !sent.includes(lost)));
  };
  return { command, settle };
}
const sentBefore = (
  { commandId }: BackendRequest<unknown>,
  asked: BackendRequest<unknown>,
): Sent | undefined =>
  all
    .peek()
    .filter(({ unseenOf }) => !unseenOf || unseenOf === currentStrand()!.run.subject?.record)
    .flatMap(({ sent }) => sent)
    .find((one) => one.commandId === commandId || isSame(one.request, asked));
/** Whether one of its kind has got no answer, and this is not the same once more. */
export function comesBeside(request: BackendRequest<unknown>): boolean {
  const { operation, record } = request;
  return (
    all.peek().some(({ lost, isHeld }) => isHeld && lost.request.operation === operation) &&
    !sentBefore(request, { ...request, record: askedFor(record) })
  );
}
/**
 * A press has been accepted, and the page could not be read behind it: as long as the very record stands there that it was
 * about, the same press is the same command. A code that is read twice may stand for two pieces.
 */
export function noteUnseen(run: Run) {
  const { by, control, subject } = run;
  const sent = presses.get(run)?.filter(({ isAccepted }) => isAccepted) ?? [];
  const last = sent.at(-1);
  if (by !== "user" || !last || !control || control.kind.submit || !subject) return;
  if (all.peek().some(({ lost }) => lost === last)) return;
  const unseen = new Unanswered(last, sent, control.surface.dialog, [], {}, undefined, run);
  unseen.isRead = true;
  unseen.unseenOf = subject.record;
  all.value = [unseen, ...all.peek()];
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
export function noteAnswer(request: BackendRequest<unknown>, outcome: Outcome<unknown>) {
  const { run } = currentStrand()!;
  if (!run.code || run.lost || !("answer" in outcome)) return;
  const asked = { ...request, record: askedFor(request.record) };
  const { answer } = outcome;
  questions.set(run, [...(questions.get(run) ?? []), { request: asked, answer }]);
}
const asksBack = (answer: unknown) =>
  (answer as { responsetype?: string } | null)?.responsetype === "WARNING";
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
    if (isHeld(model)) continue;
    postponed.delete(model);
    model.catchUp();
  }
}
/**
 * Tells whether a page that shows the model keeps it as it is. It is read once that may change. While a press is still at
 * work, nobody knows yet whether its answer gets lost. The next code of a scanner never means what stands there.
 */
export function isHeld(model: Shown): boolean {
  const isPressOut = (page: Surface) =>
    [...app.runs].some(
      (run) =>
        run.by === "user" && run.hasCommandOut && !run.control?.kind.submit && run.worksFor(page),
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
  all.peek().filter((one) => one.page === page && one.isHeld && one.isShown);
/** Whether a command of this page has got no answer, and the user has not looked since. */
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
  all.peek().some(({ page }) => page?.hasGone && page.view.id === view.id);
/** What a page has given, or its like that has gone, for the same record. */
function givenOn(page: Surface) {
  const record = subjectOf(page)?.record;
  return all.peek().filter((one) => {
    if (!one.page?.hasGone) return one.page === page;
    return one.page.view.id === page.view.id && isSameItem(one.record, record);
  });
}
/** Gives a function that ends what the page was held for once it has been read. */
export function lookAt(page: Surface) {
  const mine = givenOn(page);
  const ownSent = presses.get(currentStrand()!.run) ?? [];
  for (const one of mine) one.isLookedAt = true;
  return (isRead: boolean): Action => {
    for (const one of mine) {
      one.isLookedAt = false;
      one.isRead ||= isRead;
    }
    // What the command's own run has read was perhaps too early for it.
    const ended = mine.filter(
      (one) => isRead && !one.isLocked && !one.how.isBuiltOn && !ownSent.includes(one.lost),
    );
    end(ended);
    const now = subjectOf(page)?.record as never;
    return ended.map(({ how }) => step(() => follow(how.onLook, now)));
  };
}

// ---- For what goes beyond the same press

/** Creates something of what has been entered in a form: from now on only an answer opens that again. */
export const creates = (form: Form, action: Action): Step =>
  step(function* () {
    const { run, place } = currentStrand()!;
    run.form = form;
    if (place.dialog) place.dialog.form = form;
    return yield* perform(action);
  });

/** Within a step: what sends the same again, as it was, while this `deed` has got no answer on its page. */
export const toRepeat = (deed: unknown): Action | undefined =>
  openHere().find(({ how }) => isSameItem(how.deed, deed))?.again;

/**
 * For what builds on the deeds before: those of this page that have got no answer are asked about first, each under its
 * id, and with all that follows its answer. Where one is refused, or gets none again, `next` does not run.
 */
export const onceAnswered = (next: Action): Step =>
  step(function* () {
    for (const one of openHere().toReversed()) {
      yield* perform(one.again);
      if (!one.isAccepted) return false;
    }
    return yield* perform(next);
  });
const openHere = () => {
  const { dialog } = currentStrand()!.place;
  const given = dialog ? givenOn(dialog) : [];
  return given.filter(
    ({ how, isHeld, isOver }) => how.deed && (isHeld || (how.isBuiltOn && !isOver)),
  );
};
