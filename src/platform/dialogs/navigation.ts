import { showToast, type ToastOptions } from "../actions/feedback.ts";
import { currentStrand, endOf, Run, start, type Wait, wait, workOfUser } from "../actions/runs.ts";
import { type Action, follow, type Nothing, perform, type Step, step } from "../actions/step.ts";
import { app } from "../app.ts";
import { reportMissingFile } from "../backend/door.ts";
import type { DialogValues } from "../models/values.ts";
import type { DialogView } from "../views/view.ts";
import { noteMove } from "./news.ts";
import { closeFrom, frontDialog, type Place, Surface } from "./surface.ts";

/** One record for each stack, shared by its dialogs. Modules declare the members that they own. */
// biome-ignore lint/suspicious/noEmptyInterface: filled by the modules that use it
export interface DialogContext {}

/** A dialog is a function that fills its values, registers its observers and returns its view. */
export type Dialog<Parameter> = (
  values: DialogValues<never>,
  parameter: Parameter,
  context: DialogContext,
) => DialogView;

interface LateDialog<Parameter> {
  load: () => Promise<Dialog<Parameter>>;
  /** Once it has come. It then opens in the turn of the tap, so that the screen changes but once. */
  dialog?: Dialog<Parameter>;
}
const lateDialogs = new WeakMap<object, LateDialog<never>>();
/** Fetched with its first use, so that no family of dialogs waits for another. */
export function lazyDialog<Parameter>(load: () => Promise<Dialog<Parameter>>): Dialog<Parameter> {
  const dialog: Dialog<Parameter> = () => {
    throw new Error("A late dialog is opened by openDialog");
  };
  lateDialogs.set(dialog, { load } as LateDialog<never>);
  return dialog;
}

type LateDialogs<Module> = {
  [Name in keyof Module]: Module[Name] extends Dialog<infer Parameter> ? Dialog<Parameter> : never;
};
/** Those of one module: `const { EndBreakDialog } = lazyDialogs(() => import("./end-break-dialog.ts"))`. */
export const lazyDialogs = <Module extends object>(load: () => Promise<Module>) =>
  new Proxy({} as LateDialogs<Module>, {
    get: (_, name) => lazyDialog(async () => (await load())[name as keyof Module] as Dialog<never>),
  });

/** Dialogs on their way. */
export const arriving = new Set<Promise<unknown>>();

/** The dialog itself, or on its way. */
export function fetched<Parameter>(
  dialog: Dialog<Parameter>,
): Dialog<Parameter> | Promise<Dialog<Parameter>> {
  const late = lateDialogs.get(dialog) as LateDialog<Parameter> | undefined;
  if (!late) return dialog;
  if (late.dialog) return late.dialog;
  const coming = late.load();
  const arrived = () => arriving.delete(coming);
  arriving.add(coming);
  coming.then((found) => {
    late.dialog = found;
    arrived();
  }, arrived);
  return coming;
}

/** Without a connection the dialog may be out of reach. The user stays where he is and reads what he can do. */
export function* fetchedOrReported<Parameter>(
  dialog: Dialog<Parameter>,
): Generator<Wait, Dialog<Parameter> | undefined, unknown> {
  const found = fetched(dialog);
  if (!(found instanceof Promise)) return found;
  try {
    return yield* wait(found);
  } catch (error) {
    app.log("warn", `A dialog could not be fetched: ${error}`);
    yield* wait(reportMissingFile());
  }
}

/** An action that is fetched with its first run. */
export function lazyAction(load: () => Promise<Action>): Step {
  const late = lazyDialog(load as never);
  return step(function* () {
    const action = (yield* fetchedOrReported(late)) as Action | undefined;
    return !!action && (yield* perform(action));
  });
}

/** No push or poll pulls a dialog away while a command of the user is under way. */
function* letCommandsEnd(): Generator<Wait, void, unknown> {
  const { run } = currentStrand()!;
  for (let command = workOfUser(); run.by === "update" && command; command = workOfUser())
    yield* wait(endOf(command));
}
/** For a push or a poll that may lead away: it decides by what the user's command has left behind. */
export const whenIdle = (decide: () => Action | Nothing): Step =>
  step(function* () {
    yield* letCommandsEnd();
    return yield* follow(decide);
  });

/** A run navigates only while the dialog where it stands is there. */
function* mayNavigate(): Generator<Wait, boolean, unknown> {
  yield* letCommandsEnd();
  const { run, place } = currentStrand()!;
  noteMove(run);
  return !place.dialog?.hasGone;
}

export type Transition = "forward" | "replace" | "modal" | "root";
export type OpenDialogOptions<Parameter> = {
  dialog: Dialog<Parameter>;
  /** "forward" when left out. */
  transition?: Transition;
  /** Changes the record that the dialogs of the stack share. */
  contextManipulator?: (context: DialogContext) => void;
  /** Shown once the dialog stands. */
  userFeedback?: ToastOptions;
} & (object extends Parameter
  ? { parameter?: NoInfer<Parameter> }
  : { parameter: NoInfer<Parameter> });

export const openDialog = <Parameter = object>({
  dialog,
  transition = "forward",
  parameter,
  contextManipulator,
  userFeedback,
}: OpenDialogOptions<Parameter>): Step =>
  step(function* () {
    const { place, run } = currentStrand()!;
    const build = yield* fetchedOrReported(dialog);
    if (!build || !(yield* mayNavigate())) return true;

    const isNewStack = transition === "root" || !frontDialog();
    const context = isNewStack ? {} : app.context;
    contextManipulator?.(context);
    const startsSession = isNewStack || transition === "modal";
    const surface = new Surface(startsSession ? {} : frontDialog()!.session);
    // Built before anything closes, so that a dialog that can't be built leaves the user where he is.
    buildApart(surface, () =>
      build(surface.values as never, (parameter ?? {}) as Parameter, context),
    );
    if (!surface.view) return true;
    surface.openedBy = run;
    // What is over asks nothing more; kept, it would keep the dialog that it came from, and that one the one before.
    run.onEnd(() => {
      surface.openedBy = undefined;
    });

    if (isNewStack) closeFrom(0);
    else if (transition === "replace") closeFrom(app.stack.peek().length - 1);
    app.context = context as Record<string, unknown>;
    app.stack.value = [...app.stack.peek(), surface];
    if (place.dialog?.hasGone) Object.assign(place, { began: surface, dialog: surface });
    return userFeedback ? yield* perform(showToast(userFeedback)) : true;
  });

/** What a dialog loads at first is a run of its own, or the button that opened it stays busy until all has come. */
function buildApart(surface: Surface, build: () => unknown) {
  const steps = (function* () {
    surface.build(build);
    return true;
  })();
  void start(steps, new Run("view"), surface.place());
}

const below = (stack: readonly Surface[], index: number) => stack[Math.max(0, index)];

/** Closes the dialog where the run stands, with all above it. The only one of its stack stays. */
export const closeDialog = ({
  closeModalSession,
  userFeedback,
}: {
  closeModalSession?: boolean;
  userFeedback?: ToastOptions;
} = {}): Step =>
  step(function* () {
    const { place } = currentStrand()!;
    if (yield* mayNavigate()) closeAt(place, closeModalSession);
    return userFeedback ? yield* perform(showToast(userFeedback)) : true;
  });

function closeAt(place: Place, closesSession = false) {
  const stack = app.stack.peek();
  const dialog = place.dialog ?? frontDialog()!;
  let index = stack.indexOf(dialog);
  if (closesSession) {
    const first = stack.findIndex(({ session }) => session === dialog.session);
    if (first > 0) index = first; // a session that begins at the root is no modal one
  }
  if (index <= 0) return;
  closeFrom(index);
  place.dialog = below(stack, index - 1);
}

/**
 * With an id: to the nearest dialog of that id. Without one: to the nearest marked dialog below the place
 * where the run began, else to the one directly below. Its `onShow` gets the hint.
 */
export const returnToDialog = ({
  dialogId,
  reloadHint,
  elseBelow = !dialogId,
}: {
  dialogId?: string;
  reloadHint?: string;
  /** Goes as without an id where no such dialog is open. Else the user then stays where he is. */
  elseBelow?: boolean;
} = {}): Step =>
  step(function* () {
    const { place } = currentStrand()!;
    if (!(yield* mayNavigate()) && elseBelow) return true;
    const stack = app.stack.peek();
    const named = stack.findLast(({ view }) => view.id === dialogId);
    const target = named ?? (elseBelow ? markedBelow(stack, place) : undefined);
    if (!target) return true;
    closeFrom(stack.indexOf(target) + 1);
    target.reloadHint = reloadHint;
    app.shown = undefined; // shown again, also when it was in front already
    place.dialog = target;
    return true;
  });

function markedBelow(stack: readonly Surface[], place: Place) {
  // When the run has closed the dialog where it began, "below" counts from where it stands now.
  const began = stack.indexOf(place.began!);
  const candidates = stack.slice(0, began >= 0 ? began : stack.indexOf(place.dialog!) + 1);
  return candidates.findLast(({ view }) => view.markForGoBackAction) ?? candidates.at(-1);
}
