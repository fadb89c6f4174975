import { displayNameOf, formatDisplayName, formatMakeAndModel } from "#library/formatters.ts";
import {
  bound,
  type DialogView,
  dialogView,
  globalValues,
  roleAccessItemsModel,
  tabView,
} from "#platform";
import type { Position } from "#services/master-data/positions.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import { shownParts } from "./vehicle-detail-config.ts";
import { vehicleDetailTabs } from "./vehicle-detail-tabs.ts";
import {
  readVehicle,
  type VehicleDetail,
  type VehicleDetailParameters,
  vehicleReads,
} from "./vehicle-detail-values.ts";

/** The workplace for one vehicle: what is to be done on it, and the steps that move it on. */
export function VehicleDetailDialog(
  values: VehicleDetail,
  parameters: VehicleDetailParameters,
): DialogView {
  const { dialogConfig, handlingUnit, selectedTab } = values;
  const isTechnician = !!parameters.isTechnician;
  readVehicle(values, parameters);
  const atWork = bound([handlingUnit], (vehicle) => vehicle && { vehicle, isTechnician, values });
  return dialogView({
    id: "vehicle-detail",
    markForGoBackAction: true,
    header: {
      title: bound([handlingUnit, globalValues.loginPosition], (vehicle, own) =>
        placeTitle(vehicle, isTechnician ? own : undefined),
      ),
      ribbon: bound(
        [handlingUnit, roleAccessItemsModel()],
        (vehicle, rights) =>
          vehicle && {
            title: formatDisplayName(vehicle),
            description: formatMakeAndModel(vehicle, rights),
            color: "dark-turquoise",
          },
      ),
    },
    reads: vehicleReads(values),
    content: bound(
      [shownParts(dialogConfig)],
      (parts) =>
        parts &&
        tabView({
          id: "vehicle-tabs",
          selectedTab,
          tabs: vehicleDetailTabs({ values, parts, atWork, isTechnician }),
        }),
    ),
  });
}

/** A technician also reads where he works himself, when that is somewhere else. */
function placeTitle(vehicle: HandlingUnit | null | undefined, own: Position | undefined): string {
  const position = vehicle?.position;
  const isElsewhere = position && own && own.code !== position.code;
  return [position, isElsewhere && own]
    .map((one) => displayNameOf(one || undefined))
    .filter(Boolean)
    .join(" - ");
}
