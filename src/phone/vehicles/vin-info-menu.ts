import { type ButtonOptions, hasAccessRight, openDialog, type RoleAccessItem } from "#platform";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import { VinDetailsDialog } from "../openers.ts";

/** For the menu of whatever dialog has a vehicle before it. */
export const vinInfoContextMenu = (
  rights: readonly RoleAccessItem[] | undefined,
  handlingUnit: HandlingUnit,
): ButtonOptions[] =>
  hasAccessRight(rights, "ZIB.GLOBAL_CONTEXT_MENU.VIN_INFO")
    ? [
        {
          id: "show-vin-details",
          label: "zib.vin-details-dialog.title",
          action: openDialog({ dialog: VinDetailsDialog, parameter: { handlingUnit } }),
        },
      ]
    : [];
