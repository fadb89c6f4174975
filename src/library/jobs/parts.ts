import type { JobPart } from "#services/jobs/jobs.ts";

/** Neither fitted nor found to be superfluous. */
export const isPartOpen = ({ status }: JobPart): boolean =>
  status !== "CONFIRMED" && status !== "NOT_NEEDED";

/** Whether the job may end without another word about this part. */
export const isPartDone = (part: JobPart): boolean => {
  const { status, scanProcess, scanRequired, serialNumberRequired, serialNumber } = part;
  if (status === "NOT_NEEDED") return true;
  if (status !== "CONFIRMED") return !scanProcess && !scanRequired;
  return !scanRequired || !serialNumberRequired || !!serialNumber;
};
export const hasUnconfirmedParts = (parts: readonly JobPart[]): boolean => !parts.every(isPartDone);
