import { type DataModel, does, type Step } from "#platform";
import type { JobPart } from "#services/jobs/jobs.ts";

export type JobParts = { parts?: JobPart[] } | undefined;
/** What has been said of a part is not asked again, whatever becomes of the next read. */
export const notePart = (
  list: DataModel<JobParts>,
  { key }: JobPart,
  status: "CONFIRMED" | "NOT_NEEDED",
): Step =>
  does(() => {
    const parts = list.value?.parts ?? [];
    list.value = {
      ...list.value,
      parts: parts.map((one) => (one.key === key ? { ...one, status } : one)),
    };
  });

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
