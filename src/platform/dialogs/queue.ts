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
  isOvertaken,
  noteCode,
  refuseTap,
  type ScannedCode,
  timeToLook,
} from "./gestures.ts";
import { Hole } from "./hole.ts";
import { noteGone, tellLeftOut } from "./left-out.ts";
import { runAt, runFor } from "./presses.ts";
import { isSamePlace, placeOn, scanField, seriesOn, typedInto } from "./scan-field.ts";
import { type Surface, scannedSurface } from "./surface.ts";

// What the user does faster than the backend answers: the codes that he reads, and the taps that count in order with them.
//
//     the same code again, while it waits, is at work, or has only just been shown     nothing: read twice
//     the same, some seconds after it has got its slot (`"slots"`), or gone by itself  nothing, and he hears that it has
//     the page is at work, or the screen locked                                        it waits for its turn
//     one that it builds on has got no answer (`inTurn`)                               it waits until that has gone again
//     another page has come since, or a question that nobody can have read             dropped, and heard
//     no field takes it                                                                the same, with the reason
//     the one before has led nowhere, and nobody can have heard that yet               the same, where each takes the next slot

interface Waiting {
  surface: Surface;
  /** Milliseconds since the user did it. */
  age: () => number;
  /** Where he stood then, as his page counts that. */
  stand: number;
  /** The same for the number that his codes lead on from. */
  series: number;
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
  /** The user has turned to another tab since. */
  isTurned?: boolean;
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
/** It has its turn. */
const atWork = signal<InQueue | undefined>(undefined);
/** On from the number that stands there: not when the user has chosen another one since. */
const leads = ({ surface, series }: InQueue) => series === surface.series.value;
const onFront = (all: readonly InQueue[]) =>
  all
    .filter(({ surface }) => surface === app.stack.value.at(-1))
    .map((one) => (isCode(one) ? undefined : one.tapped.id));
const ahead = computed(() => onFront(queue.value));
const aheadHere = computed(() => onFront([atWork.value ?? [], queue.value].flat().filter(leads)));
/** For what follows the answer to a code. */
export const leadsOn = () => !!atWork.peek() && leads(atWork.peek()!);
/** How far the user is ahead of the page in front: the buttons by their ids, and nothing for a code. */
export const doneAhead = new Bound(() => ahead.value);
/** The same with the one that has its turn, and without those that don't lead on from the number that stands there. */
export const doneHere = new Bound(() => aheadHere.value);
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
  noteHeard();
}

/** A code, whoever has read it; or a text that the user has typed into the scan field and sent. */
export const scan = (code: string, by: ScanInputType = "SCANNED") =>
  turn(() => {
    const surface = scannedSurface();
    if (!surface) return;
    void holes.get(surface)?.look();
    if (by !== "TYPED") isTyping = false; // he has gone on from there
    if (isSameAgain(surface, code)) return;
    const scanned = noteCode(code);
    if (!scanned) return;
    sinceRead = ageFromNow(app.clock);
    // Whoever types looks at the field, and whoever reads the same again has heard.
    if (by === "TYPED" || code === lastRun?.code) noteHeard();
    const isUnread = !!surface.isUnread?.();
    const isBlind = isTooFar(surface) || isUnread;
    const field = scanField(isUnread ? surface.dialog : surface); // he means the page that he has seen
    add({ scanned, by, surface, ...fromNow(surface), isBlind, field });
  });
/** Tells whether it would take the slot of what has just led nowhere. Where there are none he goes on, and that is named. */
function isTooFar(page: Surface) {
  if (!isUnheard()) return false;
  const inTurn = scanField(page)?.options.inTurn;
  if (inTurn === "slots") noteUnheard();
  else noteHeard();
  // What the page tells of it goes. Of a kind, the code doesn't say which piece it was; and what is booked was read again.
  if (inTurn === true && lastRun?.code && lastRun.code !== lastBooked) tellLeftOut([lastRun.code]);
  return inTurn === "slots";
}
/** Milliseconds since the last code. */
let sinceRead = () => Number.POSITIVE_INFINITY;
/**
 * Read twice; or out of doubt, since he has heard an error, or nothing: what has waited for the line goes by itself, and what
 * has its slot keeps it. Of a kind there may be another piece.
 */
function isSameAgain(page: Surface, code: string) {
  const isOfKind = scanField(page)?.options.inTurn === "each";
  const all = waitingOn(page);
  const behind = all.slice(all.indexOf(all.findLast((one) => !isCode(one))!) + 1);
  const isStill = (one: InQueue) => one === all.at(-1) || (!!one.isLate && !isOfKind);
  if (behind.some((one) => nameOf(one) === code && isStill(one))) return true;
  const same = taken.find(({ surface, scanned }) => surface === page && scanned.code === code);
  // Who has done something else since means another place.
  if (isOfKind || !same?.scanned.isStill(timeToDoubt) || isOvertaken(lastRun!)) return false;
  if (same.scanned.isStill()) return same.isLate; // for others see `noteCode`
  app.around.play("SUCCESS");
  return true;
}
/** Milliseconds in which he may do so. */
const timeToDoubt = 5000;
/** What the same again still means: the last code, if it takes a slot, or all that have waited for the line together. */
let taken: readonly WaitingCode[] = [];
/** Of the code or tap that had its turn last. It may ask the user something. */
let lastRun: Run | undefined;
/** It may wait for an answer of his. */
export const askingOn = (page: Surface) =>
  lastRun?.control?.surface === page && app.runs.has(lastRun) ? lastRun : undefined;
let lastBooked = "";
/** For this field, whichever would take the next code. */
export function scanInto({ surface, path }: ResolvedControl, code: string, by?: ScanInputType) {
  surface.focus.value = path;
  scan(code, by);
}
export const standInLine = (tapped: ResolvedControl) =>
  turn(() => {
    const { surface } = tapped;
    if (app.locks.peek() || !tapped.isEnabled) return;
    void holes.get(surface)?.look();
    const isSame = (one: InQueue) => !isCode(one) && one.tapped.path === tapped.path;
    if (tapped.options.inTurn !== "each" && (tapped.busy.peek() || waitingOn(surface).some(isSame)))
      return;
    forgetCode(); // read again behind it, one is for another place
    const isBlind = isTooFar(surface);
    add({ tapped, surface, ...fromNow(surface), run: runAt(tapped), isBlind });
  });
const fromNow = ({ stand, series }: Surface) => ({
  age: ageFromNow(app.clock),
  stand,
  series: series.peek(),
});
function add(one: InQueue) {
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
  lastRun = run;
  if (next.isLate) run.age = next.age() / 1000;
  const waited = next.isLate ? taken : [];
  const isDoubted = next.isLate || control.options.inTurn === "slots";
  taken = isCode(next) && isDoubted ? [...waited, next] : [];
  atWork.value = next;
  run.onEnd(() => {
    atWork.value = undefined;
    noteEnd(next, control, run);
  });
  if (isCode(next)) {
    const { scanned, by, isLate } = next;
    run.comesLate = !!isLate && sinceRead() < timeToLook;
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
  return !!isLate && (isBeingTyped(surface) || app.runs.has(lastRun!));
}
/** To another tab. */
export function noteTurned(page: Surface) {
  for (const one of waitingOn(page).filter(isCode)) one.isTurned = true;
}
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
  return !(one.isLate || one.isTurned) || field?.data === one.field?.data ? field : undefined;
}
function forget(some: readonly InQueue[]) {
  queue.value = queue.peek().filter((one) => !some.includes(one));
}
/** `isNamed`: the dialog says itself where he has to go back to. */
function drop(unwanted: readonly InQueue[], isNamed = false) {
  if (!unwanted.length) return;
  forget(unwanted);
  for (const one of unwanted.filter(isCode)) {
    one.scanned.showsNext();
    takeOut(one);
  }
  if (unwanted.every(isCode)) app.around.play("ERROR");
  else refuseTap();
  // Vehicle after vehicle, the page tells of the one that was refused, and of none behind it.
  const isOneOfMany = (one: InQueue) => isCode(one) && one.field?.options.inTurn;
  if (!isNamed) tellLeftOut(unwanted.filter((one) => one.isLate || isOneOfMany(one)).map(nameOf));
}
/** The user knows already what has come of it: another deed has asked. */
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
  if (isLost) return;
  drop(queue.peek());
  noteUnheard();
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
    drop(unheard, true);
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
    drop(waitingOn(page));
    close(page);
  });
  return hole;
}
function close(page: Surface) {
  holes.get(page)?.end();
  holes.delete(page);
}
/** What was read for another slot or railcar does not go. A command that was given knows its place, and a step leads on from any. */
function dropMisplaced(page: Surface) {
  const isStep = (one: InQueue) => !isCode(one) && one.tapped.options.inTurn === true;
  const misplaced = waitingOn(page).filter(
    (one) => one.stand !== page.stand && one.before?.lost !== "command" && !isStep(one),
  );
  drop(misplaced);
  if (!waitingOn(page).length) tellWaiting(page); // there is nothing to tell any more
  return misplaced.length > 0;
}
/** With what he enters or taps beside the codes, the user may go on elsewhere, whether or not there is a line. */
export const goOnWith = (page: Surface, deed: () => void) =>
  turn(() => {
    const isAhead = queue.peek().length > 0 || app.runs.has(lastRun!);
    if (!isAhead || !scanField(page)?.options.inTurn) return deed();
    const [place, series] = [placeOn(page), seriesOn(page)];
    deed();
    if (isSamePlace(place, placeOn(page))) return;
    page.stand++;
    if (!isSamePlace(series, seriesOn(page))) page.series.value++;
    dropMisplaced(page);
  });
function tellWaiting(page: Surface) {
  const hole = holes.get(page);
  if (!hole) return;
  const all = waitingOn(page);
  for (const one of all) one.isLate = true;
  tell({
    message: all.length ? textOf(text("scan.waits", all.length)) : "",
    type: "WARNING",
    sticky: new Bound(() => hole.isHeld && holes.has(page)),
    about: aboutTheLine,
  });
}

/** What got no answer goes again by itself, before all that was done behind it. */
function noteEnd(last: InQueue, control: ResolvedControl, run: Run) {
  const { surface } = last;
  const isBooked = run.given.at(-1)?.isAccepted;
  // On the page that the user has left, nobody reads why.
  const isLeft = surface.hasGone && !!control.options.inTurn && !isBooked;
  if (isCode(last) && (run.isHeldUp || isLeft)) tellLeftOut([nameOf(last)]);
  else if (isCode(last) && !hasNoAnswer(run)) noteGone(nameOf(last));
  if (!isBooked) taken = taken.filter((one) => one !== last);
  else if (isCode(last)) lastBooked = nameOf(last);
  if (!hasNoAnswer(run) || !control.options.inTurn) return close(surface);
  const again: InQueue = isCode(last)
    ? { ...last, field: control, before: run }
    : { ...last, tapped: control, before: run, run: undefined };
  if (holeOn(surface).wait(waitingOn(surface).length > 0)) {
    queue.value = [again, ...queue.peek()];
    if (!dropMisplaced(surface)) tellWaiting(surface);
    return;
  }
  close(surface);
  if (!isCode(again)) {
    // All that stands behind a step was meant for where it would have led.
    if (control.options.inTurn === true) drop([again, ...waitingOn(surface)]);
    return;
  }
  tell({ message: "", about: aboutTheLine }); // he is not to try it again, but to look
  passOver(again);
  takeOut(again);
  if (control.options.inTurn !== "slots") return;
  // The next one would take its slot.
  for (const one of waitingOn(surface)) one.isBlind = true;
  noteUnheard();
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
