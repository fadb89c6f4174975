import { currentStrand, type Run, type Strand } from "./actions/runs.ts";
import { app, type Toast, type ToastOwner, type Tone } from "./app.ts";
import { textOf } from "./models/bound.ts";
import { read, type Source } from "./models/readable.ts";
import { isSameItem } from "./views/matching.ts";

// A message stands as long as what it speaks of, and no dialog takes one down. It belongs to
//
//     it is done, or was refused ─► the user's deed: for its time, or until a later one has come through
//     others have brought it ─────► the same, however long that takes
//     no answer, "Try again" ─────► the button: the same, and no longer than that stands there for the same record
//     one that stays (`sticky`) ──► the page on which its deed has ended: until that closes, or the deed comes through
//     a kept command ─────────────► the device: until it is tapped away, or made good

/** Long enough to be read while walking. */
const durations: Record<Tone, number> = { SUCCESS: 3000, INFO: 5000, WARNING: 6000, ERROR: 8000 };
/** Nothing else tells later which of many codes a list lacks: the next good one must not hide it at once. */
const refusalInList = 3000;

/** Whether what the user does in its turn gets through: the newest word on that counts. */
export const aboutTheLine = "the line";

export interface Told extends Omit<Toast, "type" | "code" | "since" | "owner"> {
  type?: Tone;
  /** The user is to press again. */
  isUnanswered?: boolean;
}
/** Shows a text, already looked up, over whatever dialog is in front. */
export function tell({ type = "SUCCESS", isUnanswered, onDismiss, ...how }: Told) {
  const strand = currentStrand();
  if (strand && type === "ERROR") strand.run.hasFailed = true;
  const code = type === "ERROR" ? strand?.run.codeForList : undefined;
  const readable = code ? refusalInList : 0;
  const passing = isUnanswered ? theButton(strand, readable) : theDeed(readable);
  const since = how.isNews ? { place: strand?.place } : strand;
  const owner = how.sticky ? ownerThatStays(how.sticky, since) : passing;
  if (isUnanswered && owner.isDone()) return tellLeftBehind(strand?.run);
  const shown = app.toasts.peek();
  const equal = shown.find((toast) => toast.message === how.message && toast.code === code);
  if (equal && stays(equal) && !stays(how) && !equal.owner.isDone()) return; // it says so already
  const isOutdated = (toast: Toast) =>
    toast === equal ||
    (how.about && toast.about === how.about) ||
    toast.owner.isDone(!!how.message);
  const toast: Toast = {
    ...how,
    type,
    code,
    owner,
    since: app.clock.steady(),
    onDismiss: bothOf(equal?.onDismiss, onDismiss),
  };
  const stand = shown.filter((one) => !isOutdated(one));
  app.toasts.value = how.message ? [...stand, toast] : stand;
  const count = () => app.clock.after(how.duration ?? durations[type], () => takeAway(toast));
  // Until the page shows it, too, nothing else says that it is done.
  if (!stays(how) && strand?.run.hasUnreadOutcome) strand.run.onEnd(count);
  else if (!stays(how)) count();
  if (code) app.clock.after(refusalInList, dropDone);
}
const stays = ({ sticky, isNews }: Pick<Toast, "sticky" | "isNews">) => !!sticky || !!isNews;
/** The user has gone on meanwhile. Nothing here is to be pressed again, but what he did there may be lost. */
function tellLeftBehind({ control }: Partial<Run> = {}) {
  const name = control && (control.text("label") || control.text("title" as never));
  // "Save" alone tells nobody what.
  const page = control && textOf(control.surface.view.header.title);
  const deed = [...new Set([page, name])].filter(Boolean).join(": ");
  if (name)
    tell({ message: app.around.texts.translate("bxl.connection.unknown", deed), type: "ERROR" });
}
/** Whoever waits for an equal message to be read learns it, too. */
const bothOf = (one?: () => void, other?: () => void) =>
  one && other
    ? () => {
        one();
        other();
      }
    : (one ?? other);
function takeAway(toast: Toast) {
  app.toasts.value = app.toasts.peek().filter((one) => one !== toast);
}
export function dismissToast(toast: Toast) {
  takeAway(toast);
  toast.onDismiss?.();
}
/** After each turn. */
export function dropDone() {
  const shown = app.toasts.peek();
  const stand = shown.filter(({ owner }) => !owner.isDone());
  if (stand.length === shown.length) return false;
  app.toasts.value = stand;
  return true;
}

// ---- What messages belong to

const frontDialog = () => app.stack.peek().at(-1);

const theDevice: ToastOwner = { isDone: () => false };
const ownerThatStays = (sticky: NonNullable<Toast["sticky"]>, strand?: Partial<Strand>) =>
  sticky === "everywhere" ? theDevice : thePage(sticky, strand);

/** The user's last one: a message answers this one, or comes after it. */
function theDeed(atLeast = 0): ToastOwner {
  const deed = app.lastPress.peek();
  const readUntil = app.clock.steady() + atLeast;
  return {
    isDone(isTold) {
      const last = app.lastPress.peek();
      // It has come through, or waits for the user's answer.
      return last !== deed && (isTold || !last?.isWorking) && app.clock.steady() >= readUntil;
    },
  };
}

/** Whoever presses it again is to give the same command: another record may stand there, or another step of the same. */
function theButton({ run, place }: Partial<Strand> = {}, atLeast?: number): ToastOwner {
  const deed = theDeed(atLeast);
  const page = place?.dialog ?? frontDialog();
  const button = run?.control?.surface.dialog === page ? run?.control : undefined;
  const words = button?.wordsThere;
  const meansAnother = ({ surface, pageRecord, wordsThere }: NonNullable<typeof button>) =>
    (pageRecord !== undefined && !isSameItem(pageRecord, run?.pageRecord)) ||
    (!surface.hasGone && wordsThere !== words);
  return {
    page,
    isDone: (isTold) =>
      deed.isDone(isTold) || page !== frontDialog() || (!!button && meansAnother(button)),
  };
}

function thePage(isSo: Source<unknown>, { run, place }: Partial<Strand> = {}): ToastOwner {
  const owner = {
    page: run?.by === "user" ? undefined : (place?.dialog ?? frontDialog()),
    isDone() {
      if (!run?.isWorking) owner.page ??= frontDialog();
      return !!owner.page?.hasGone || !read(isSo) || (!!run && isMadeGood(run));
    },
  };
  return owner;
}
function isMadeGood({ control }: Run) {
  const last = app.lastPress.peek();
  if (!control || !last?.requested.size || last.isWorking || last.hasFailed) return false;
  return last.control?.surface === control.surface && last.control.path === control.path;
}

/** Diagnostic lines, kept for the log that a user may send. Never requests, passwords or PINs. */
export const log = {
  info: (line: string) => app.log("info", line),
  warn: (line: string) => app.log("warn", line),
};
