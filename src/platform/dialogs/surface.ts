import { type Signal, signal } from "@preact/signals-core";
import { currentStrand, Run, start } from "../actions/runs.ts";
import { type Action, follow, type Nothing, perform, step } from "../actions/step.ts";
import type { Form } from "../actions/unanswered.ts";
import { app } from "../app.ts";
import type { Model } from "../models/model.ts";
import type { Observer } from "../models/observers.ts";
import { Scope, within } from "../models/scope.ts";
import { closeValues, type DialogValues, dialogValues } from "../models/values.ts";
import type { PlacedRow } from "../views/resolve.ts";
import type { Subject } from "../views/subject.ts";
import type { ContextMenu, DialogView, PopoverView } from "../views/view.ts";

/**
 * Where a strand stands. Closing its own dialog moves it down, opening a new root moves it there; when the
 * dialog is taken away by somebody else, it navigates no more.
 */
export interface Place {
  began?: Surface;
  dialog?: Surface;
  popover?: Surface;
}

export interface OpenMenu {
  /** Of the row that it belongs to; "menu" for the dialog's own. */
  path: string;
  /** The record that it was opened for. */
  subject?: Subject;
  /** As it was while that record could still be seen. Nothing where the dialog only offers to read again. */
  menu?: ContextMenu;
}

/** An open dialog or popover. */
export class Surface {
  readonly scope = new Scope(this);
  readonly values = dialogValues<object>();
  view!: DialogView & Pick<PopoverView, "header" | "isMenu">;
  readonly observers = new Set<Observer>();
  hasBeenShown = false;
  hasGone = false;
  /** What it shows is being read while the user works on. More may have happened since that was asked. */
  readsBeside?: { run: Run; isOutdated?: boolean };
  /** What the user creates here. */
  form?: Form;
  /** Counts on when he turns to another slot, section or railcar: what still waits was read for the one before. */
  stand = 0;
  /** The same when he chooses the number that the next code gets: those before lead on to it no longer. */
  readonly series = signal(0);
  /** For the next `onShow`. */
  reloadHint?: string;
  /** What the user has done last above it, until it is shown again. */
  ledBackBy?: Run;
  /** What controls keep for themselves, by their place in the view: their value when they were given no model. */
  readonly ownData = new Map<string, DialogValues<Record<string, unknown>>>();
  /** By the `path` of the control whose run is going on. */
  readonly busy = new Map<string, Signal<boolean>>();
  /** As they stand on the screen, by the path of their list. */
  readonly rows = new Map<string, readonly PlacedRow[]>();
  /** So many places of controls are kept before somebody looks which rows have gone. */
  roomForRows = 1000;
  /** The context menu that lies over the view. A step back closes it first. */
  readonly openMenu = signal<OpenMenu | undefined>(undefined);
  /** The `path` of the control that has the focus: the drawing writes it and follows it. */
  readonly focus = signal<string | undefined>(undefined);
  /** The field that the user has to see now, wherever he has scrolled to. */
  readonly sight = signal<{ path: string; takesFocus?: boolean } | undefined>(undefined);
  /** So many presses were refused because something is missing: the controls that are not valid say so. */
  readonly marksInvalid = signal(0);
  /** The deed that has led here may ask here, too. */
  openedBy?: Run;
  /** The record that a popover was opened for. */
  subject?: Subject;
  /** It is about no page: what is scanned is for the one below. */
  isAnywhere?: boolean;
  /** The run that has asked with a popover. */
  askedBy?: Run;
  /** The one that has closed it. */
  closedBy?: Run;
  /** A scan has brought it up, and nobody can have read it yet: the next code was not meant for it. */
  isUnread?: () => boolean;
  /** The run that gives back what was reserved for a popover, once that is dismissed. */
  givesBack?: Run;
  /** Validity models that its controls have written. */
  reported: ReadonlySet<Model<unknown>> = new Set();

  constructor(
    /** Dialogs of one modal session share it. */
    readonly session: object,
    /** The dialog below a popover. */
    readonly under?: Surface,
    readonly onEnd?: (isConfirmed: boolean) => void,
  ) {}

  get dialog(): Surface {
    return this.under ?? this;
  }
  get isInFront() {
    return frontDialog() === this.dialog;
  }
  place(): Place {
    return { began: this.dialog, dialog: this.dialog, popover: this.under && this };
  }

  /** Throws when the view can't be built, and leaves nothing behind. */
  build(build: () => unknown) {
    try {
      this.view = within(this.scope, build) as DialogView;
    } catch (error) {
      this.end();
      throw error;
    }
  }
  end() {
    this.hasGone = true;
    this.scope.end();
    closeValues(this.values);
    this.observers.clear();
    if (this.view?.onClosed)
      begin(
        "view",
        this.place(),
        step(() => follow(this.view.onClosed)),
      );
  }
}

/** Begins a run of its own. */
export function begin(by: Run["by"], place: Place, action: Action | Nothing, behind?: Run) {
  const run = new Run(by, undefined, behind);
  void start(perform(action), run, place);
  return run;
}

export const frontDialog = () => app.stack.peek().at(-1);
/** A popover belongs to its dialog: one that opens above covers it too. */
export const topPopover = () =>
  app.popovers.peek().findLast(({ under }) => under === frontDialog());
/** What takes taps now. */
export const topSurface = () => topPopover() ?? frontDialog();
/** What takes scans. */
export const scannedSurface = () =>
  app.popovers.peek().findLast(({ under, isAnywhere }) => under === frontDialog() && !isAnywhere) ??
  frontDialog();

/** While a command that was given in it is under way, nobody else closes a popover: what it has reserved is in use. */
export const hasRequestOut = (popover: Surface, except?: Run) =>
  [...app.runs].some(
    (run) => run !== except && run.hasRequestOut && run.control?.surface === popover,
  );

/** Exactly one of the opener's branches follows, once. */
export function endPopover(popover: Surface | undefined, isConfirmed: boolean) {
  if (!popover || popover.hasGone) return;
  app.popovers.value = app.popovers.peek().filter((one) => one !== popover);
  popover.closedBy = currentStrand()?.run;
  popover.end();
  popover.onEnd!(isConfirmed);
}

/** Closes the dialogs from `index` of the stack upwards, with their popovers. */
export function closeFrom(index: number) {
  const stack = app.stack.peek();
  if (index >= stack.length) return;
  const gone = stack.slice(index).reverse();
  for (const popover of app.popovers.peek().toReversed())
    if (gone.includes(popover.under!)) endPopover(popover, false);
  app.stack.value = stack.slice(0, index);
  const front = frontDialog();
  const press = app.lastPress.peek();
  const isHere = !!press?.control && gone.includes(press.control.surface.dialog);
  if (front) front.ledBackBy = currentStrand()?.run ?? (isHere ? press : undefined);
  for (const dialog of gone) dialog.end();
}
