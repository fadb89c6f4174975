import { bound, hasAccessRight, openDialog, roleAccessItemsModel } from "#platform";
import { DamageCaptureDialog } from "../openers.ts";
import type { VehicleAction } from "./vehicle-detail-values.ts";

export const addDamage: VehicleAction = ({ vehicle }) => ({
  id: "add-damage",
  label: "zib.vehicle-details.damages.add-damage.label",
  hidden: bound(
    [roleAccessItemsModel()],
    (rights) => !hasAccessRight(rights, "ZIB.YMT.JOBS.CAPTURE_DAMAGE"),
  ),
  action: openDialog({ dialog: DamageCaptureDialog, parameter: { vin: vehicle } }),
});

/** The backend may list them; there are none to choose from. */
export const damageOptions: VehicleAction = () => ({
  id: "options",
  label: "zib.vehicle-details.damages.options.label",
  isEnabled: false,
});
