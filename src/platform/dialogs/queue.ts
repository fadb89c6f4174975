import { computed, signal } from "@preact/signals-core";
import { currentStrand, isAtWorkFor, type Run, turn } from "../actions/runs.ts";
import { type Branch, does, follow, perform, type Step, step } from "../actions/step.ts";
import { giveUp, isSettled } from "../actions/unanswered.ts";
import { app } from "../app.ts";
import { ageFromNow } from "../clock.ts";
import { aboutTheLine, tell } from "../feedback.ts";
import { Bound, text, textOf } from "../models/bound.ts";
import type { ScanInputType } from "../views/control.ts";
import { controlsOf, type ResolvedControl } from "../views/resolve.ts";
import {
  comingUp,
  forgetCode,
  noteCode,
  refuseTap,
  repeatCode,
  type ScannedCode,
  timeToLook,
} from "./gestures.ts";
import { Hole } from "./hole.ts";
import { noteGone, tellLeftOut } from "./left-out.ts";
import { runAt, runFor } from "./presses.ts";
import { scanField, typedInto } from "./scan-field.ts";
import { type Surface, scannedSurface } from "./surface.ts";

// What the user does faster than the backend answers: the codes that he reads, and the taps that count in order with them.
//
//     the same code again, while it waits, is at work, or has only just been shown     nothing: read twice
//     the page is at work, or the screen locked                                        it waits for its turn
//     one that it builds on has got no answer (`inTurn`)                               it waits until that has gone again
//     another page has come since, or a question that nobody can have read             dropped, and heard
//     no field takes it                                                                the same, with the reason
//     the one before has led nowhere, and nobody can have heard that yet               the same, where the place follows them

interface Waiting {
  surface: Surface;
  /** Milliseconds since the user did it. */
  age: () => number;
  /** Nobody can have known what it would be taken for. */
  isBlind?: boolean;
  /** That got no answer. */
  before?: Run;
  /** The user has long gone on: one sound doesn't tell him which it was. */
  isLate?: boolean;
}
interface WaitingCode extends Waiting {
  scanned: ScannedCode;
  by: ScanInputType;
  /** Where it was meant to go. */
  field?: ResolvedControl;
}
interface WaitingTap extends Waiting {
  tapped: ResolvedControl;
  /** Begun with the tap: what is typed behind that is about something else. */
  run?: Run;
}
type InQueue = WaitingCode | WaitingTap;
const queue = signal<readonly InQueue[]>([]);
const isCode = (one: InQueue): one is WaitingCode => "scanned" in one;
const waitingOn = (page: Surface) => queue.value.filter(({ surface }) => surface === page);
const nameOf = (one: InQueue) => (isCode(one) ? one.scanned.code : one.tapped.text("label"));
/** What waits there, as the user knows it. */
export const namesOn = (page: Surface) => waitingOn(page).map(nameOf);
const ahead = computed(() => {
  const front = app.stack.value.at(-1);
  return front ? waitingOn(front).map((one) => (isCode(one) ? undefined : one.tapped.id)) : [];
});
/** How far the user is ahead of the page in front: the buttons by their ids, and nothing for a code. */
export const doneAhead = new Bound(() => ahead.value);
/** All that the user has begun, or tapped and has to wait for. */
export const givenRuns = () =>
  new Set([...app.runs, ...queue.peek().flatMap((one) => (isCode(one) ? [] : (one.run ?? [])))]);

/** What came before has just led nowhere, and the user takes himself to be further on. */
let isUnheard = () => false;
const noteUnheard = () => {
  isUnheard = comingUp(timeToStop);
};
/** Milliseconds from an error's sound until somebody who walks on has stopped. */
const timeToStop = 1000;
/** The user has gone on from there. */
export function noteHeard() {
  isUnheard = () => false;
}
export function emptyQueue() {
  queue.value = [];
  goneLate.clear();
  noteHeard();
}

/** A code, whoever has read it; or a text that the user has typed into the scan field and sent. */
export const scan = (code: string, by: ScanInputType = "SCANNED") =>
  turn(() => {
    const surface = scannedSurface();
    if (!surface) return;
    void holes.get(surface)?.look();
    if (by !== "TYPED") isTyping = false; // he has gone on from there
    if (isDoubted(surface, code)) return;
    const scanned = noteCode(code);
    if (!scanned) return;
    sinceRead = ageFromNow(app.clock);
    // Whoever types looks at the field.
    const isTooLate = by !== "TYPED" && isUnheard();
    if (isTooLate) noteUnheard();
    const isBlind = isTooLate || !!surface.isUnread?.();
    const age = ageFromNow(app.clock);
    add({ scanned, by, surface, age, isBlind, field: scanField(surface) });
  });
/** Milliseconds since the last code. */
let sinceRead = () => Number.POSITIVE_INFINITY;
/** The same once more, since he has heard an error and nothing else has happened: it goes by itself. */
function isDoubted(page: Surface, code: string) {
  const all = waitingOn(page);
  const tapped = all.findLast((one) => !isCode(one));
  const isWaiting = all.slice(all.indexOf(tapped!) + 1).some((one) => nameOf(one) === code);
  return (holes.has(page) && isWaiting) || !!goneLate.get(code)?.();
}
/** For this field, whichever would take the next code. */
export function scanInto({ surface, path }: ResolvedControl, code: string, by?: ScanInputType) {
  surface.focus.value = path;
  scan(code, by);
}
export const standInLine = (tapped: ResolvedControl) =>
  turn(() => {
    const { surface } = tapped;
    if (app.locks.peek() || !tapped.isEnabled) return;
    const isSame = (one: InQueue) => !isCode(one) && one.tapped.path === tapped.path;
    if (tapped.options.inTurn !== "each" && (tapped.busy.peek() || waitingOn(surface).some(isSame)))
      return;
    void holes.get(surface)?.look();
    // Read again behind it, a code is for another place.
    goneLate.clear();
    forgetCode();
    const isBlind = isUnheard();
    if (isBlind) noteUnheard();
    add({ tapped, surface, age: ageFromNow(app.clock), run: runAt(tapped), isBlind });
  });
function add(one: InQueue) {
  dropMisplaced(one.surface);
  queue.value = [...queue.peek(), one];
  tellWaiting(one.surface);
}

/** After each turn. */
export function takeNext() {
  const next = queue.peek().find((one) => !isHeld(one));
  if (!next || app.locks.peek() > 0) return false;
  const { surface } = next;
  if (isAtWorkFor(surface.dialog)) return false;
  if (forgetSettled(next) || dropMisplaced(surface)) return true;
  // When the scan before has ended in a question or another dialog, this was not meant for it.
  const isMeant = surface === scannedSurface() && !next.isBlind;
  forget([next]); // the page must not count it as waiting any more
  const control = isMeant ? takerOf(next) : undefined;
  if (!control) {
    drop([next]);
    if (isMeant && isCode(next)) tellWhyOff(surface);
    return true;
  }
  const run = (!isCode(next) && next.run) || runAt(control);
  if (next.isLate) {
    lateRun = run;
    run.age = next.age() / 1000;
  }
  run.onEnd(() => noteEnd(next, control, run));
  if (isCode(next)) {
    const { scanned, by, isLate } = next;
    run.comesLate = !!isLate && sinceRead() < timeToLook;
    if (isLate) goneLate.set(scanned.code, () => run.isWorking);
    surface.sight.value = { path: control.path };
    runFor(control, control.kind.submit!(control, scanned.code, by), scanned, run);
  } else runFor(control, perform(control.options.action), undefined, run);
  return true;
}
/**
 * What has waited long does not go into a text that is being typed, nor between a question and what follows its answer: it
 * goes behind that.
 */
function isHeld({ surface, isLate }: InQueue) {
  if (holes.get(surface)?.isHeld) return true;
  return !!isLate && (isBeingTyped(surface) || app.runs.has(lateRun!));
}
/** The last one that has waited. It may ask the user something. */
let lateRun: Run | undefined;
let isTyping = false;
export function noteTyping() {
  isTyping = true;
}
function isBeingTyped(page: Surface) {
  const typed = isTyping && typedInto(page);
  const names = namesOn(page);
  if (!typed || names.includes(typed)) return false;
  const message = textOf(text("scan.notSent", names.join(", ")));
  const isTold = app.toasts.peek().some((toast) => toast.message === message);
  if (!isTold)
    tell({ message, type: "WARNING", sticky: new Bound(() => isTyping && typedInto(page)) });
  return true;
}
/**
 * Another tab may take other codes by now. What is tapped may have been done already: a full railcar has led on to the next by
 * itself.
 */
function takerOf(one: InQueue) {
  if (!isCode(one)) return one.tapped.isEnabled ? one.tapped : undefined;
  const field = scanField(one.surface);
  return !one.isLate || field?.data === one.field?.data ? field : undefined;
}
function forget(some: readonly InQueue[]) {
  queue.value = queue.peek().filter((one) => !some.includes(one));
  for (const { scanned } of some.filter(isCode)) scanned.isWaiting = false;
}
function drop(unwanted: readonly InQueue[]) {
  if (!unwanted.length) return;
  forget(unwanted);
  for (const one of unwanted.filter(isCode)) {
    one.scanned.showsNext();
    takeOut(one);
  }
  if (unwanted.every(isCode)) app.around.play("ERROR");
  else refuseTap();
  tellLeftOut(unwanted.filter(({ isLate }) => isLate).map(nameOf));
}
/** The user knows already what has come of it: another deed has asked, or the page shows it. */
function forgetSettled(one: InQueue) {
  if (!one.before || !isSettled(one.before)) return false;
  forget([one]);
  close(one.surface);
  return true;
}
function takeOut({ scanned, field }: WaitingCode) {
  if (field?.data.value === scanned.code) field.data.value = undefined;
}
/** Whoever scans looks at the goods: why nothing is taken has to be told, too. */
function tellWhyOff(surface: Surface) {
  const field = [...controlsOf(surface, { rows: false })].find(({ kind }) => kind.submit);
  const message = textOf(field?.options.disabledDescription);
  if (message) tell({ message, type: "ERROR" });
}

// ---- Behind one that has failed

const hasNoAnswer = ({ lost }: Run) => !!lost && lost !== "news";
/** Codes that were read behind one that has led nowhere: they would be taken for what stands there. */
export const dropWaitingScans: Step = does(() => {
  const { run } = currentStrand()!;
  // One without an answer goes again, and they behind it; or past it.
  const isLost = [run, run.behind].some((one) => one?.control?.options.inTurn && hasNoAnswer(one));
  if (!isLost) drop(queue.peek());
});
/**
 * The same, once its run has ended, where each scan and tap takes the next place: until that is heard, the user takes
 * himself to be further on. `next` learns how many places are left out, and names them.
 */
export const dropUnheard = (next: Branch<[number]>): Step =>
  step(function* () {
    const { dialog } = currentStrand()!.place;
    if (holes.get(dialog!)?.isOpen) return true;
    const unheard = queue.peek();
    for (const one of unheard) one.isLate = false;
    drop(unheard);
    // What has led to another page has not failed.
    if (!unheard.length && !isUnheard() && dialog === scannedSurface()) app.around.play("ERROR");
    noteUnheard();
    return yield* follow(next, unheard.length);
  });

// ---- While the line is away

const holes = new Map<Surface, Hole>();
function holeOn(page: Surface) {
  const known = holes.get(page);
  if (known) return known;
  const hole = new Hole(page);
  holes.set(page, hole);
  page.scope.own(() => {
    if (holes.get(page) !== hole) return;
    drop(waitingOn(page));
    close(page);
  });
  return hole;
}
function close(page: Surface) {
  holes.get(page)?.end();
  holes.delete(page);
}
/** What was read for another slot or railcar does not go. A command that was given knows its place. */
function dropMisplaced(page: Surface) {
  if (!holes.get(page)?.hasMoved()) return false;
  drop(waitingOn(page).filter(({ before }) => before?.lost !== "command"));
  return true;
}
function tellWaiting(page: Surface) {
  const hole = holes.get(page);
  if (!hole) return;
  const all = waitingOn(page);
  for (const one of all) one.isLate = true;
  tell({
    message: textOf(text("scan.waits", all.length)),
    type: "WARNING",
    sticky: new Bound(() => hole.isHeld && holes.has(page)),
    about: aboutTheLine,
  });
}

/** What got no answer goes again by itself, before all that was done behind it. */
function noteEnd(last: InQueue, control: ResolvedControl, run: Run) {
  const { surface } = last;
  if (isCode(last) && run.isHeldUp) tellLeftOut([nameOf(last)]);
  else if (isCode(last) && !hasNoAnswer(run) && !run.hasFailed) noteDone(last);
  if (!hasNoAnswer(run) || !control.options.inTurn) return close(surface);
  const again: InQueue = isCode(last)
    ? { ...last, scanned: repeatCode(last.scanned.code), field: control, before: run }
    : { ...last, tapped: control, before: run, run: undefined };
  if (holeOn(surface).wait(waitingOn(surface).length > 0)) {
    queue.value = [again, ...queue.peek()];
    return tellWaiting(surface);
  }
  close(surface);
  if (!isCode(again)) return;
  tell({ message: "", about: aboutTheLine }); // he is not to try it again, but to look
  passOver(again);
  takeOut(again);
}
/** Milliseconds in which somebody who has heard an error may read the same again, though it goes by itself. */
const timeToDoubt = 5000;
const goneLate = new Map<string, () => boolean>();
function noteDone({ scanned: { code }, isLate }: WaitingCode) {
  const age = ageFromNow(app.clock);
  if (isLate) goneLate.set(code, () => age() < timeToDoubt);
  noteGone(code);
}
/** A code without an answer is not in its field any more: what is typed there goes behind it, and who clears it wants it gone. */
export function takeBack(page: Surface, code: string, isCleared: boolean) {
  const given = waitingOn(page).find((one) => isCode(one) && one.scanned.code === code);
  if (given && !isCleared) return;
  if (given) passOver(given);
  else for (const one of giveUp(page.dialog)) tellUnknown(one);
}
const tellUnknown = (code: string) =>
  tell({ message: textOf(text("bxl.connection.unknown", code)), type: "WARNING" });
/** Perhaps it was carried out: repeated, it is still the same. */
function passOver(one: InQueue) {
  forget([one]);
  giveUp(one.surface.dialog);
  tellLeftOut([nameOf(one)]);
}
