import type { EntityUpdate } from "#services/resources/resources.ts";
import { start, turn } from "../actions/runs.ts";
import { calling, does, perform } from "../actions/step.ts";
import { hasGivenUnseen, isHalfSent, isOpenedAnew } from "../actions/unanswered.ts";
import { app } from "../app.ts";
import { afterLoss } from "../backend/door.ts";
import { longer } from "../clock.ts";
import { dropDone, tell } from "../feedback.ts";
import { text, textOf } from "../models/bound.ts";
import { passMinutes } from "../models/minutes.ts";
import { setAsleep } from "../models/request-model.ts";
import { controlsOf, type ResolvedControl, settleControls } from "../views/resolve.ts";
import { hasLeft, spokenName } from "../views/subject.ts";
import { forgetGestures, noteOwnTurn } from "./gestures.ts";
import { arriving } from "./navigation.ts";
import { forgetNews, holdsBack, noteMove, noteNews } from "./news.ts";
import { confirmation } from "./popovers.ts";
import { isFree, runAt, runFor } from "./presses.ts";
import { emptyQueue, goOnWith, noteHeard, standInLine, takeNext } from "./queue.ts";
import { lookBeside, readAgain, readOutdated } from "./reading.ts";
import { resetAtLogout } from "./resets.ts";
import {
  begin,
  closeFrom,
  endPopover,
  frontDialog,
  hasRequestOut,
  type Surface,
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
/**
 * Runs an action of a control. Nothing happens while the control is off or its last run is still going on, unless each tap
 * counts in its turn.
 */
export function press(control: ResolvedControl) {
  if (control.options.inTurn && !control.kind.submit) return standInLine(control);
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
  noteHeard();
  goOnWith(control.surface, () => runFor(control, perform(action)));
}
const isComplete = (surface: Surface) =>
  controlsOf(surface, { rows: false }).every((control) => control.isValid);

/** What the user has typed, chosen or ticked. Its observers belong to a run of his. */
export function enter(control: ResolvedControl, value: unknown, model = control.data) {
  if (app.locks.peek() > 0 || !control.isEnabled || control.isReadonly) return;
  const write = does(() => {
    model.value = value;
  });
  goOnWith(control.surface, () => {
    void start(perform(write), runAt(control), control.surface.place());
  });
}
/** The whole text of a field after a keystroke. */
export function typeInto(control: ResolvedControl, text: string) {
  if (control.kind.takeText) control.kind.takeText(control, text);
  else enter(control, text);
}

// ---- Updates from the backend

interface Update {
  entity: EntityUpdate;
  id?: string;
  /** What was asked behind it got no answer: after so many milliseconds it is heard again, unless one of its kind comes first. */
  pause?: number;
  isResting?: boolean;
}
let updates: Update[] = [];
resetAtLogout(() => {
  updates = [];
});
export const update = (entity: string, id?: string) =>
  turn(() => {
    updates.push({ entity: entity.toUpperCase() as EntityUpdate, id });
  });

/** The page that hears them, in front or not. */
const listening = () => app.stack.peek().findLast(({ view }) => view.onEntityUpdate);

function takeNextUpdate() {
  if ([...app.runs].some((run) => run.by !== "view" && run.isWorking)) return false;
  const dialog = listening();
  if (dialog && isHalfSent(dialog)) return false;
  // What the office does with the resource waits for a dialog that follows it: a break must not pass unnoticed.
  const next = updates.find(
    ({ entity, isResting }) => !isResting && (dialog || entity !== "RESOURCEINFORMATION"),
  );
  if (!next) return false;
  updates = updates.filter(({ entity }) => entity !== next.entity);
  if (!dialog) return true;
  const hear = calling(dialog.view.onEntityUpdate, next.entity, next.id);
  const run = begin("update", dialog.place(), hear);
  run.isQuiet = !!next.pause;
  run.onEnd(() => {
    if (run.lost !== "question") return;
    // The office has no reason to push once more.
    const again: Update = { ...next, pause: longer(next.pause ?? 1000), isResting: true };
    updates.push(again);
    afterLoss(again.pause!, () =>
      turn(() => {
        again.isResting = false;
      }),
    );
  });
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
    // It may have slept for hours, and updates have passed it by: the page shows what holds now, and so does the one that hears
    // them. Its line may wake later; then that is asked again.
    for (const page of new Set([front, listening() ?? front]))
      begin("update", page.place(), readAgain).isQuiet = true;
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
  emptyQueue();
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
