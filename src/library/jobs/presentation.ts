import { type TextSource, text } from "#platform";
import type { Job, JobStatus } from "#services/jobs/jobs.ts";
import { formatDisplayName } from "../formatters.ts";
import { compareStrings, hasValue } from "../search.ts";

/** How long the work takes, and how much of that is over. */
export function timeWorkedText({
  duration,
  workedTime,
}: Pick<Job, "duration" | "workedTime">): TextSource {
  if (!hasValue(duration)) return "";
  return hasValue(workedTime)
    ? text("zib.workedTimeOfNetDuration", duration, workedTime)
    : text("zib.timeMinutes", duration);
}

export const jobStatusText = (status: JobStatus): string => `zib.jobStatus.${status}`;
/** Technicians know the work by its code. */
export const jobTypeText = ({ jobType }: Job): string =>
  jobType?.code || formatDisplayName(jobType);

// ---- In a list

export const compareByService = (one: Job, other: Job): number =>
  compareStrings(one.service, other.service);

const stateOrder: readonly JobStatus[] = ["STARTED", "PAUSED", "NEW", "BLOCKED"];
const placeOf = ({ jobStatus }: Job) => {
  const place = stateOrder.indexOf(jobStatus);
  return place < 0 ? stateOrder.length : place;
};
/** What is still to do comes first, then what was finished last. */
export function compareUnfinishedFirst(one: Job, other: Job): number {
  if (one.finishTime && other.finishTime)
    return Date.parse(other.finishTime) - Date.parse(one.finishTime);
  if (one.finishTime || other.finishTime) return one.finishTime ? 1 : -1;
  return placeOf(one) - placeOf(other) || compareByService(one, other);
}
