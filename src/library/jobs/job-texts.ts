import { type TextSource, text } from "#platform";
import type { Job } from "#services/jobs/jobs.ts";
import { hasValue } from "../search.ts";

/** How long the work takes, and how much of that is over. */
export function timeWorkedText({ duration, workedTime }: Job): TextSource {
  if (!hasValue(duration)) return "";
  return hasValue(workedTime)
    ? text("zib.workedTimeOfNetDuration", duration, workedTime)
    : text("zib.timeMinutes", duration);
}
