// How a job reads in a list, whoever shows it.
import { getColor, getIcon } from "#library/icons.ts";
import { jobStatusText } from "#library/jobs/presentation.ts";
import type { Icon, Nothing, Tag } from "#platform";
import type { Job } from "#services/jobs/jobs.ts";

/** Room is for two: of more the first and the last. */
export function jobIcons({
  key,
  canJoin,
  states = [],
  jobStatus,
  priority,
  vehicleInspection,
}: Job): Icon[] {
  if (vehicleInspection) return [];
  const all: (Icon | Nothing)[] = [
    canJoin === false && { id: `cannot-join-${key}`, glyph: "lock", color: "red" },
    ...states.map(
      (state): Icon => ({
        id: `${key}-${state}`,
        glyph: getIcon("JobState", state),
        color: getColor("JobState", state),
      }),
    ),
    jobStatus === "STARTED" && {
      id: `priority-${key}`,
      glyph: getIcon("JobStatus", jobStatus),
      color: getColor("JobStatus", jobStatus),
    },
    priority && {
      id: `priority-${key}`,
      glyph: getIcon("Priority", priority),
      color: getColor("Priority", priority),
    },
  ];
  const icons = all.filter((icon) => !!icon);
  return icons.length > 2 ? [icons[0]!, icons.at(-1)!] : icons;
}

/** What its stripe says, in words. Whoever may begin needs none. */
export const jobStatusTag = (
  { jobStatus }: Job,
  color = getColor("JobStatus", jobStatus),
): Tag | Nothing =>
  jobStatus !== "NEW" && { id: "job-status", value: jobStatusText(jobStatus), color };

const warnings: Partial<Record<string, Tag>> = {
  OPEN_PICKING_ORDER: {
    id: "open-picking-order-badge",
    value: "zib.job-warnings.open-picking-order.badge",
    color: "error",
  },
  SPECIAL_INSTRUCTIONS: {
    id: "special-instructions-badge",
    value: "zib.job-warnings.special-instructions.badge",
    color: "primary",
  },
};
/** Others mean nothing to a technician. */
export const jobWarningTag = (warning: string): Tag | Nothing =>
  Object.hasOwn(warnings, warning) && warnings[warning];
