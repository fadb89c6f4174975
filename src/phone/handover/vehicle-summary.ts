import { displayVin, formatDisplayName } from "#library/formatters.ts";
import { type Control, card } from "#platform";
import type { HandlingUnit } from "#services/units/handling-units.ts";

export const vehicleSummary = (unit: HandlingUnit): Control =>
  card({
    id: "vehicle-details-summary",
    identifier: displayVin(formatDisplayName(unit)),
    title: formatDisplayName(unit.makeData),
    subTitle: unit.handlingUnitStatus && `HandlingUnitStatus.${unit.handlingUnitStatus}`,
  });
