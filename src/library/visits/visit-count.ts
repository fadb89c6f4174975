import { bound, type Control, type DataModel, outputField, progressBar } from "#platform";
import type { Visit } from "#services/visits/visits.ts";

const counts = {
  load: { current: "currentLoadCount", total: "totalLoadCount", label: "zib.load" },
  unload: { current: "currentUnloadCount", total: "totalUnloadCount", label: "zib.unloadProgress" },
} as const;

/** How much of the visit is done; of a visit that nobody has planned, how many it were so far. */
export function visitCount(
  visit: DataModel<Visit | undefined>,
  direction: keyof typeof counts,
): Control[] {
  const { current, total, label } = counts[direction];
  const done = bound([visit], (now) => now?.[current] ?? 0);
  const planned = bound([visit], (now) => now?.[total] ?? 0);
  return [
    outputField({
      id: `${direction}-count`,
      label,
      value: done,
      hidden: bound([planned], (number) => number > 0),
    }),
    progressBar({
      id: `${direction}-progress`,
      label: `zib.${direction}Progress`,
      value: done,
      maximum: planned,
      hidden: bound([planned], (number) => number <= 0),
    }),
  ];
}
