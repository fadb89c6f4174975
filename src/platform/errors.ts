import { app } from "./app.ts";

export const describeError = (error: unknown) =>
  error instanceof Error ? (error.stack ?? error.message) : String(error);

/** What one dialog, row or rule does wrong is written down, and must not keep the others from their work. */
export function guarded<T>(work: () => T, otherwise: T): T {
  try {
    return work();
  } catch (error) {
    app.log("error", describeError(error));
    return otherwise;
  }
}
