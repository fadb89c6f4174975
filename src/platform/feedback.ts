import { currentStrand } from "./actions/runs.ts";
import { app, type Toast, type Tone } from "./app.ts";

/** Long enough to be read while walking. */
const durations: Record<Tone, number> = { SUCCESS: 3000, INFO: 5000, WARNING: 6000, ERROR: 8000 };

/**
 * Shows a text, already looked up, over whatever dialog is in front. A message belongs to one deed of the user: it
 * goes when the next one has a word of its own, or has come through without one.
 */
export function tell({
  message,
  type = "SUCCESS",
  onDismiss,
  ...how
}: Omit<Toast, "type" | "since" | "deed"> & { type?: Tone }) {
  const run = currentStrand()?.run;
  if (run && type === "ERROR") run.hasFailed = true;
  const shown = app.toasts.peek();
  const equal = shown.find((toast) => toast.message === message && toast.type === type);
  const isOutdated = (toast: Toast) =>
    toast === equal || (how.about && toast.about === how.about) || isAnswered(toast);
  const toast: Toast = {
    message,
    type,
    since: app.clock.now(),
    deed: app.lastDeed.peek(),
    onDismiss: bothOf(equal?.onDismiss, onDismiss),
    ...how,
  };
  const stand = shown.filter((one) => !isOutdated(one));
  app.toasts.value = message ? [...stand, toast] : stand;
  if (!how.sticky) app.clock.after(how.duration ?? durations[type], () => takeAway(toast));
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

const isAnswered = ({ sticky, deed }: Toast) => !sticky && deed !== app.lastDeed.peek();
/** After a turn: the last deed has come through, or waits for the user's answer. */
export function dropAnswered() {
  const shown = app.toasts.peek();
  if (app.lastDeed.peek()?.isWorking || !shown.some(isAnswered)) return false;
  app.toasts.value = shown.filter((toast) => !isAnswered(toast));
  return true;
}

/** Diagnostic lines, kept for the log that a user may send. Never requests, passwords or PINs. */
export const log = {
  info: (line: string) => app.log("info", line),
  warn: (line: string) => app.log("warn", line),
};
