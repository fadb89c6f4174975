import { displayVin, formatDisplayName } from "#library/formatters.ts";
import { getColor } from "#library/icons.ts";
import { badge, type Control, outputField, row } from "#platform";
import type { HandlingUnit } from "#services/units/handling-units.ts";

export const statusBadge = (
  id: string,
  { handlingUnitStatus: status }: HandlingUnit,
  label = "zib.status.label",
): Control =>
  badge({
    id,
    label,
    value: status ? `HandlingUnitStatus.${status}` : "...",
    color: getColor("HandlingUnitStatus", status),
  });

/** Which vehicle stands before the user. `isWhole` adds its state and where it goes. */
export function vehicleBlock(unit: HandlingUnit, isWhole: boolean): Control[] {
  const makeAndModel = outputField({
    id: "makeAndModel",
    label: "zib.makeAndModel",
    value: [unit.make, unit.model].filter(Boolean).join(" "),
  });
  const destination = (id: "nextDestination" | "finalDestination", label: string) =>
    outputField({ id, label, value: formatDisplayName(unit[id]) });
  return [
    outputField({ id: "vin", label: "zib.vin", value: displayVin(unit) }),
    ...(isWhole
      ? [
          row({ content: [makeAndModel, statusBadge("handling-unit-status", unit)] }),
          row({
            content: [
              destination("nextDestination", "zib.next-location.label"),
              destination("finalDestination", "zib.final-destination.label"),
            ],
          }),
        ]
      : [makeAndModel]),
  ];
}
