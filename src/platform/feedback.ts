import { app, type Toast, type Tone } from "./app.ts";

/** Milliseconds within which an equal message counts as the same one. */
const moment = 300;

/** Shows a text, already looked up, over whatever dialog is in front. */
export function tell({
  message,
  type = "SUCCESS",
  ...how
}: {
  message: string;
  type?: Tone;
  sticky?: boolean;
  duration?: number;
}) {
  const since = app.clock.now();
  const stands = app.toasts.peek();
  const isRepeated = stands.some(
    (toast) => toast.message === message && toast.type === type && since - toast.since < moment,
  );
  if (message && !isRepeated) app.toasts.value = [...stands, { message, type, since, ...how }];
}
export function dismissToast(toast: Toast) {
  app.toasts.value = app.toasts.peek().filter((one) => one !== toast);
}

/** Diagnostic lines, kept for the log that a user may send. Never requests, passwords or PINs. */
export const log = {
  info: (line: string) => app.log("info", line),
  warn: (line: string) => app.log("warn", line),
};
