import {
  bound,
  button,
  closeDialog,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  row,
  setDialogValue,
  whileMissing,
} from "#platform";
import type { Position } from "#services/master-data/positions.ts";
import type { CurrentShuttleRoute } from "#services/shuttle-api.ts";
import { routePositionSelect } from "./route-position-select.ts";
import type { Destination } from "./shuttle-route.ts";

export interface UpdateShuttleRouteParameters {
  currentShuttleRoute: DataModel<CurrentShuttleRoute | null | undefined>;
  /** Takes the choice. */
  destination: DataModel<Destination>;
}

/** The present run ends elsewhere. */
export function UpdateShuttleRouteDialog(
  values: DialogValues<{ selectedPosition?: Position | null }>,
  { currentShuttleRoute, destination }: UpdateShuttleRouteParameters,
): DialogView {
  const { selectedPosition } = values;
  const standsAt = currentShuttleRoute.member("position");
  selectedPosition.value = standsAt.value;
  return dialogView({
    id: "update-shuttle-route-dialog",
    reads: [whileMissing(currentShuttleRoute)],
    header: { title: "zib.update-shuttle-route.dialog.title" },
    content: routePositionSelect({
      id: "update-select-position",
      label: "zib.update-shuttle-route.dialog.select-position.label",
      items: currentShuttleRoute.member("route").member("positions"),
      data: selectedPosition,
      required: true,
    }),
    footer: row({
      justify: "space-around",
      paddedItems: false,
      content: button({
        id: "button-update",
        label: "zib.update-shuttle-route.dialog.button-update.label",
        primary: true,
        // The field begins with where the shuttle stands: nobody means to go there.
        isEnabled: bound([selectedPosition, standsAt], (to, from) => to && to.code !== from?.code),
        disabledDescription: "zib.update-shuttle-route.dialog.button-update.is-there",
        action: [setDialogValue(destination, selectedPosition), closeDialog()],
      }),
    }),
  });
}
