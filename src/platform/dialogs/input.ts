import { signal } from "@preact/signals-core";
import type { EntityUpdate } from "#services/resources/resources.ts";
import { currentStrand, isAtWorkFor, Run, type Steps, start, turn } from "../actions/runs.ts";
import { calling, does, perform, type Step } from "../actions/step.ts";
import { hasGivenUnseen, isHalfSent, isOpenedAnew, noteEntered } from "../actions/unanswered.ts";
import { app } from "../app.ts";
import { dropDone, tell } from "../feedback.ts";
import { Bound, text, textOf } from "../models/bound.ts";
import { passMinutes } from "../models/minutes.ts";
import { setAsleep } from "../models/request-model.ts";
import type { ButtonOptions } from "../views/buttons.ts";
import type { ScanInputType } from "../views/control.ts";
import { controlsOf, type ResolvedControl, settleControls } from "../views/resolve.ts";
import { hasLeft, spokenName } from "../views/subject.ts";
import {
  comingUp,
  followGesture,
  forgetGestures,
  isOvertaken,
  noteCode,
  noteOwnTurn,
  refuseTap,
  repeatCode,
  type ScannedCode,
} from "./gestures.ts";
import { arriving } from "./navigation.ts";
import { forgetNews, holdsBack, noteMove, noteNews } from "./news.ts";
import { confirmation } from "./popovers.ts";
import { lookBeside, readAgain, readOutdated } from "./reading.ts";
import { resetAtLogout } from "./resets.ts";
import {
  begin,
  closeFrom,
  endPopover,
  frontDialog,
  hasRequestOut,
  type Surface,
  scannedSurface,
  topPopover,
  topSurface,
} from "./surface.ts";

// What comes from outside. The drawing and the driver call the same functions.

/** A finger, a mouse or a key has come down on a control. Nobody can have meant what has only just come there. */
export function tapOn(control: ResolvedControl) {
  if (holdsBack(control)) return;
  control.surface.openMenu.value = undefined; // only its entries can be tapped now, and it closes first
  press(control);
}
const countsInTurn = ({ options }: ResolvedControl) => !!(options as ButtonOptions).inTurn;
/**
 * Runs an action of a control. Nothing happens while the control is off or its last run is still going on, unless each tap
 * counts in its turn.
 */
export function press(control: ResolvedControl) {
  if (countsInTurn(control)) return standInLine(control);
  if (!isFree(control)) return;
  const action = control.options.action || control.kind.tap?.(control);
  if (!action) return;
  if (control.get("useDialogValidation")) {
    const { marksInvalid } = control.surface;
    const mayRun = isComplete(control.surface);
    // A form that was sent and emptied has no faults yet.
    marksInvalid.value = mayRun ? 0 : marksInvalid.value + 1;
    if (!mayRun) return;
  }
  isUnheard = () => false; // he has gone on from there
  runFor(control, perform(action));
}
export const isFree = (control: ResolvedControl) =>
  !app.locks.peek() && control.isEnabled && !control.busy.peek();

function runAt(control: ResolvedControl) {
  const run = new Run("user", control);
  followGesture(run);
  return run;
}
/**
 * Behind a command its page is read, unless what follows leads away, has failed, or reads or writes itself what has come of it.
 * A question has two runs, that of who asked and that of the answer: the last one reads.
 */
function* thenRead(surface: Surface, steps: Steps): Steps {
  const isDone = yield* steps;
  const { run } = currentStrand()!;
  const { dialog: page, askedBy, under, hasGone } = surface;
  const isLast = !app.runs.has((under ? askedBy : run.behind)!) && (!under || hasGone);
  const hasLedAway = page.hasGone || (!page.isInFront && !isOvertaken(run));
  return isDone && (yield* perform(isLast && !hasLedAway && run.hasUnreadOutcome && readAgain));
}
/** For a scan its dialog says whether the page is read behind it: the next one waits for that. */
export function runFor(
  control: ResolvedControl,
  steps: Steps,
  scanned?: ScannedCode,
  run = runAt(control),
) {
  const { busy } = control;
  scanned?.follow(run);
  busy.value = true;
  app.lastPress.value = run;
  run.onEnd(() => {
    busy.value = false;
  }); // before the start: most runs end in their first turn
  void start(scanned ? steps : thenRead(control.surface, steps), run, control.surface.place());
}
const isComplete = (surface: Surface) =>
  controlsOf(surface, { rows: false }).every((control) => control.isValid);

/** What the user has typed, chosen or ticked. Its observers belong to a run of his. */
export function enter(control: ResolvedControl, value: unknown, model = control.data) {
  if (app.locks.peek() > 0 || !control.isEnabled || control.isReadonly) return;
  const write = does(() => {
    model.value = value;
  });
  noteEntered(control.surface);
  turn(() => start(perform(write), runAt(control), control.surface.place()));
}
/** The whole text of a field after a keystroke. */
export function typeInto(control: ResolvedControl, text: string) {
  if (control.kind.takeText) control.kind.takeText(control, text);
  else enter(control, text);
}

// ---- Scans, and the taps that count in order with them
//
//     the same code again, while it waits, is at work, or has only just been shown     nothing: read twice
//     the page is at work, or the screen locked                                        it waits for its turn
//     another page has come since, or a question that nobody can have read             dropped, and heard
//     no field takes it                                                                the same, with the reason
//     the one before has led nowhere, and nobody can have heard that yet               the same, where the place follows them

interface Waiting {
  surface: Surface;
  /** Nobody can have known what it would be taken for. */
  isBlind: boolean;
}
interface WaitingCode extends Waiting {
  scanned: ScannedCode;
  by: ScanInputType;
  isLate?: boolean;
}
interface WaitingTap extends Waiting {
  tapped: ResolvedControl;
  run: Run;
}
const line = signal<readonly (WaitingCode | WaitingTap)[]>([]);
/** So many codes and taps of the user still wait. */
export const numberWaiting = new Bound(() => line.value.length);
const isCode = (one: WaitingCode | WaitingTap): one is WaitingCode => "scanned" in one;
const isLate = (one: WaitingCode | WaitingTap): one is WaitingCode => isCode(one) && !!one.isLate;
/** What came before has just led nowhere. */
let isUnheard = () => false;

/** Of a scan field, to be sent again. */
export interface ReadCode {
  text: string;
  by: ScanInputType;
  /** The user has long gone on: where it leads nowhere, he has to read which one it was. */
  isLate?: boolean;
}
const standInLine = (tapped: ResolvedControl) =>
  turn(() => {
    if (app.locks.peek() || !tapped.isEnabled) return;
    const { surface } = tapped;
    const tap = { tapped, surface, run: runAt(tapped), isBlind: isUnheard() };
    line.value = [...line.peek(), tap];
  });
/** All that the user has begun, or tapped and has to wait for. */
export const givenRuns = () =>
  new Set([...app.runs, ...line.peek().flatMap((one) => (isCode(one) ? [] : [one.run]))]);
/** A code, whoever has read it; or a text that the user has typed into the scan field and sent. */
export const scan = (code: string, by: ScanInputType = "SCANNED") =>
  turn(() => {
    const surface = scannedSurface();
    const scanned = surface && noteCode(code);
    // Whoever types looks at the field.
    const isBlind = !!surface?.isUnread?.() || (by !== "TYPED" && isUnheard());
    if (scanned) line.value = [...line.peek(), { scanned, by, surface, isBlind }];
  });
/** For this field, whichever would take the next code. */
export function scanInto({ surface, path }: ResolvedControl, code: string, by?: ScanInputType) {
  surface.focus.value = path;
  scan(code, by);
}

/** As if they were read again now, before those that wait. */
export function scanFirst({ surface, path }: ResolvedControl, codes: readonly ReadCode[]) {
  surface.focus.value = path;
  const again = codes.map(({ text, by, isLate }) => ({
    scanned: repeatCode(text),
    by,
    surface,
    isBlind: false,
    isLate,
  }));
  line.value = [...again, ...line.peek()];
}

function takeNext() {
  const [next] = line.peek();
  if (!next || app.locks.peek() > 0) return false;
  if (isAtWorkFor(next.surface.dialog)) return false;
  // When the scan before has ended in a question or another dialog, this was not meant for it.
  const isMeant = next.surface === scannedSurface() && !next.isBlind;
  const control = isMeant ? (isCode(next) ? scanField(next.surface) : next.tapped) : undefined;
  if (!control) {
    drop(isLate(next) ? line.peek().filter(isLate) : [next]);
    if (isMeant) tellWhyOff(next.surface);
    return true;
  }
  line.value = line.peek().slice(1);
  if (isCode(next)) {
    const { scanned, by } = next;
    scanned.isWaiting = false;
    control.surface.sight.value = { path: control.path };
    runFor(control, control.kind.submit!(control, scanned.code, by), scanned);
  } else runFor(control, perform(control.options.action), undefined, next.run);
  return true;
}
function drop(unwanted: readonly (WaitingCode | WaitingTap)[]) {
  line.value = line.peek().filter((one) => !unwanted.includes(one));
  for (const { scanned } of unwanted.filter(isCode)) {
    scanned.isWaiting = false;
    scanned.showsNext();
  }
  if (!unwanted.every(isCode)) refuseTap();
  else if (unwanted.length) app.around.play("ERROR");
  tellNotSent(unwanted.filter(isLate).map(({ scanned }) => scanned.code));
}
export function tellNotSent(codes: readonly string[]) {
  const message = textOf(text("scan.notSent", codes.join(", ")));
  if (codes.length) tell({ message, type: "WARNING", sticky: true });
}
/** Whoever scans looks at the goods: why nothing is taken has to be told, too. */
function tellWhyOff(surface: Surface) {
  const field = [...controlsOf(surface, { rows: false })].find(({ kind }) => kind.submit);
  const message = textOf(field?.options.disabledDescription);
  if (message) tell({ message, type: "ERROR" });
}
export const dropScans = () => drop(line.peek());
/** Those that wait are to go behind one that has got no answer. */
export function holdScans(): ReadCode[] {
  const held = line.peek().filter(isCode);
  for (const { scanned } of held) scanned.isWaiting = false;
  line.value = line.peek().filter((one) => !isCode(one));
  return held.map(({ scanned, by }) => ({ text: scanned.code, by, isLate: true }));
}
/** Codes that were read behind one that has led nowhere: they would be taken for what stands there. */
export const dropWaitingScans: Step = does(dropScans);
/** The same where each scan and tap takes the next place: until that is heard, the user takes himself to be further on. */
export const dropUnheard: Step = does(() => {
  dropScans();
  isUnheard = comingUp();
});

/**
 * Takes the next scan: the one with the focus, else the first that wants to keep it, else the first that would keep the
 * code and has none yet, else the first.
 */
export function scanField(surface: Surface) {
  const fields = controlsOf(surface, { rows: false }).filter(
    (control) => control.kind.submit && control.isEnabled && !control.isReadonly,
  );
  return (
    fields.find(({ path }) => path === surface.focus.value) ??
    fields.find((control) => control.get("keepFocus")) ??
    fields.find((control) => control.get("keepScannedValue") && control.isEmpty) ??
    fields[0]
  );
}

/** Beside one, a search takes no codes: they would run together there. */
export const hasScanField = (surface: Surface) =>
  [...controlsOf(surface, { rows: false })].some(({ kind }) => kind.submit);

/** While the user types into a field that would take the code, no scan field stands out. */
export const takesNextScan = ({ surface, path }: ResolvedControl) =>
  (codesGoTo(surface) ?? path) === path && scanField(surface)?.path === path;

function codesGoTo(surface: Surface) {
  const focus = surface.focus.value;
  const field = controlsOf(surface, { rows: false }).find(({ path }) => path === focus);
  return field?.kind.takesNoCodes?.(field) ? undefined : focus;
}

// ---- Updates from the backend

let updates: { entity: EntityUpdate; id?: string }[] = [];
resetAtLogout(() => {
  updates = [];
});
export const update = (entity: string, id?: string) =>
  turn(() => {
    updates.push({ entity: entity.toUpperCase() as EntityUpdate, id });
  });

function takeNextUpdate() {
  if ([...app.runs].some((run) => run.by !== "view" && run.isWorking)) return false;
  const dialog = app.stack.peek().findLast(({ view }) => view.onEntityUpdate);
  if (dialog && isHalfSent(dialog)) return false;
  // What the office does with the resource waits for a dialog that follows it: a break must not pass unnoticed.
  const next = updates.find(({ entity }) => dialog || entity !== "RESOURCEINFORMATION");
  if (!next) return false;
  updates = updates.filter(({ entity }) => entity !== next.entity);
  if (dialog)
    begin("update", dialog.place(), calling(dialog.view.onEntityUpdate, next.entity, next.id));
  return true;
}

// ---- Going back

/** A tap beside it, or a step back. */
export function dismissPopover(popover: Surface) {
  if (!app.locks.peek() && !hasRequestOut(popover)) turn(() => endPopover(popover, false));
}

/** Header button, device and gesture alike. Tells whether there was something to go back from. */
export const goBack = () =>
  turn(() => {
    noteOwnTurn();
    if (app.locks.peek() > 0) return true;
    const top = topSurface();
    if (top?.openMenu.peek()) {
      top.openMenu.value = undefined;
      return true;
    }
    const popover = topPopover();
    if (popover) {
      dismissPopover(popover);
      return true;
    }
    const front = frontDialog();
    if (!front) return false;
    const { hideBackButton, disableMenu, backAction, onCancel } = front.view;
    if (hideBackButton || disableMenu) return true;
    const place = front.place();
    const { form } = front;
    if (form?.isHalfDone.value) {
      const leave = does(() => {
        form.isHalfDone.value = false;
        goBack();
      });
      begin("user", place, confirmation({ message: "form.leaveHalfDone", onSuccess: leave }));
      return true;
    }
    if (app.stack.peek().length === 1) {
      const { closeApp } = app.around;
      if (closeApp) begin("user", place, askToClose(closeApp));
      return !!closeApp;
    }
    const coming = new Set(arriving);
    begin("user", place, backAction ?? onCancel);
    const closeUnlessLeft = () => {
      if (frontDialog() !== front) return; // it has navigated itself
      closeFrom(app.stack.peek().length - 1);
      place.dialog = frontDialog();
    };
    // A dialog that it opens may still have to be fetched.
    const late = [...arriving].filter((one) => !coming.has(one));
    if (late.length) void Promise.allSettled(late).then(() => turn(closeUnlessLeft));
    else closeUnlessLeft();
    return true;
  });

const askToClose = (close: () => void) =>
  confirmation({ message: "bxl.confirmCloseMessage", onSuccess: does(close) });

/** The app is in the foreground again, or no longer. */
export const setForeground = (isInForeground: boolean) =>
  turn(() => {
    setAsleep(!isInForeground);
    if (isInForeground) passMinutes();
    const front = frontDialog();
    if (!isInForeground || !front) return;
    const { onResume } = front.view;
    // It may have slept for hours: the page shows what holds now.
    if (onResume) begin("view", front.place(), calling(onResume));
    else begin("update", front.place(), readAgain);
  });

// ---- After each turn

/** The record has left its list: what was opened for it has nothing more to say. */
function closeWithdrawn() {
  const gone = app.popovers
    .peek()
    .findLast((one) => one.subject && hasLeft(one.subject) && !hasRequestOut(one));
  const top = topSurface();
  const menu = top?.openMenu.peek()?.subject;
  if (gone) endPopover(gone, false);
  else if (menu && hasLeft(menu)) top.openMenu.value = undefined;
  else return false;
  noteMove();
  tell({
    message: textOf(text("zib.noLongerAvailable", spokenName(gone?.subject ?? menu!))),
    type: "INFO",
  });
  return true;
}

let seen: Surface | undefined;
/** Another dialog or popover lies on top. */
function noteTop() {
  const before = seen;
  seen = topSurface();
  // The page below tells what has come of it.
  if (before?.hasGone && before.under?.isInFront && hasGivenUnseen(before))
    lookBeside(before.under);
  return false;
}

/** What the layer knew before the dialog stood counts as a first change. */
function handOutFirstValues() {
  const observers = app.first.splice(0);
  for (const observer of observers) observer.handOutFirst();
  return observers.length > 0;
}

/** The dialog in front when the turn ends; one that a run only passed on its way is not shown. */
function showFront() {
  const front = frontDialog();
  if (!front || front === app.shown) return false;
  app.shown = front;
  const popovers = app.popovers.peek().filter(({ under }) => under === front);
  for (const { observers } of [front, ...popovers])
    for (const observer of [...observers]) observer.makeUp();
  if (frontDialog() !== front) return true;
  const { reloadHint, ledBackBy, hasBeenShown, view } = front;
  front.reloadHint = undefined;
  front.ledBackBy = undefined;
  front.hasBeenShown = true;
  begin("view", front.place(), calling(view.onShow, !hasBeenShown, reloadHint));
  if (frontDialog() !== front) return true;
  if (hasBeenShown || isOpenedAnew(front)) begin("update", front.place(), readAgain, ledBackBy);
  return true;
}

const settleFront = () =>
  [frontDialog(), topPopover()].some((surface) => surface && settleControls(surface));

function sendDue() {
  const due = new Set(app.due);
  app.due.clear();
  for (const model of due) if (!model.follows(due)) model.send();
  return due.size > 0;
}

export function startInput() {
  line.value = [];
  isUnheard = () => false;
  updates = [];
  forgetGestures();
  forgetNews();
  app.afterTurn = [
    handOutFirstValues,
    showFront,
    settleFront,
    closeWithdrawn,
    noteTop,
    readOutdated,
    sendDue,
    takeNextUpdate,
    takeNext,
    dropDone,
    noteNews,
  ];
}
