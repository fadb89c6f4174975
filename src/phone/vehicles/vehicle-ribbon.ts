import { bound, type Readable } from "#platform";
import type { HandlingUnit } from "#services/units/handling-units.ts";

/** Which vehicle the sheet is about. */
export const handlingUnitRibbon = ({
  selectedHandlingUnit,
}: {
  selectedHandlingUnit: Readable<HandlingUnit | null | undefined>;
}) =>
  bound([selectedHandlingUnit], (unit) => {
    const names = [unit?.makeData?.name, unit?.modelData?.name];
    return {
      title: unit?.key,
      description: names.every(Boolean) ? names.join(" ") : "",
      color: "dark-blue" as const,
      monospaced: { title: true, description: true },
    };
  });
