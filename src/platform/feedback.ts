import { app, type Toast, type Tone } from "./app.ts";

/** Milliseconds. Toasts that came closer together belong to one event. */
const together = 1000;

/**
 * Shows a text, already looked up, over whatever dialog is in front. It takes the place of an equal one, of older
 * ones of its kind, of those that had nothing to worry about, and of what the user has answered with his next tap
 * or scan: the last verdict stands there alone, and what lies below can still be read.
 */
export function tell({
  message,
  type = "SUCCESS",
  ...how
}: Omit<Toast, "type" | "since"> & { type?: Tone }) {
  const since = app.clock.now();
  const isOutdated = (toast: Toast) => {
    if (toast.message === message && toast.type === type) return true;
    if (how.about && toast.about === how.about) return true;
    const isPassing = [type, "SUCCESS"].includes(toast.type) && since - toast.since >= together;
    return !toast.sticky && (isPassing || toast.since < app.lastDeed);
  };
  const stands = app.toasts.peek().filter((toast) => !isOutdated(toast));
  if (message) app.toasts.value = [...stands, { message, type, since, ...how }];
}
export function dismissToast(toast: Toast) {
  app.toasts.value = app.toasts.peek().filter((one) => one !== toast);
}

/** Diagnostic lines, kept for the log that a user may send. Never requests, passwords or PINs. */
export const log = {
  info: (line: string) => app.log("info", line),
  warn: (line: string) => app.log("warn", line),
};
