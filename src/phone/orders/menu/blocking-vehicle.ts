import { type DialogValues, type DialogView, dialogView, iconButton, openDialog } from "#platform";
import { ChangeBlockingVehiclePositionsDialog, MoveBlockingVehicleDialog } from "../../openers.ts";

/** Another vehicle stands in the way. */
export function vehicleBlockedModal(_: DialogValues<object>): DialogView {
  return dialogView({
    id: "vehicle-blocked-modal",
    header: { title: "zib.vehicle-blocked.title" },
    content: [
      iconButton({
        id: "change-vehicle-position",
        label: "zib.change-vehicle-position",
        icon: { id: "btn-icon", glyph: "place" },
        action: openDialog({
          dialog: ChangeBlockingVehiclePositionsDialog,
          transition: "modal",
        }),
      }),
      iconButton({
        id: "move-blocking-vehicle",
        label: "zib.move-blocking-vehicle",
        icon: { id: "btn-icon", glyph: "car" },
        action: openDialog({ dialog: MoveBlockingVehicleDialog, transition: "modal" }),
      }),
    ],
  });
}
