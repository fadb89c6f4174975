// What the pages of the loading-site board have in common.

import {
  asRelativeTime,
  deliveryStateColor,
  dueTimeOf,
  loadingSiteName,
  positionOfState,
} from "#library/deliveries/presentation.ts";
import {
  bound,
  button,
  type Control,
  type DataModel,
  type Dialog,
  type Glyph,
  type Icon,
  logoutAction,
  openDialog,
  type TextSource,
  text,
} from "#platform";
import type { Delivery, DeliveryState, LoadingSite } from "#services/deliveries/deliveries.ts";
import { DeliveryListDialog, DeliveryOverviewDialog } from "../openers.ts";
import type { DeliveryOverviewParameters } from "./delivery-overview-dialog.ts";

export type LoadingSites = DataModel<LoadingSite[] | undefined>;

// ---- From one page to the other

export const titles = { list: "Fahrtenliste", overview: "Stellplatzansicht" };

const switchTo = <Parameter extends object>(
  id: string,
  label: string,
  icon: Icon,
  dialog: Dialog<Parameter>,
  parameter: Parameter,
): Control =>
  button({
    id,
    label,
    icon,
    action: openDialog({
      dialog: dialog as Dialog<object>,
      transition: "root",
      parameter,
    }),
  });
export const switchToList = (): Control =>
  switchTo(
    "switch-to-list",
    titles.list,
    { id: "list-icon", glyph: "list" },
    DeliveryListDialog,
    {},
  );
export const switchToOverview = (parameter: DeliveryOverviewParameters = {}): Control =>
  switchTo(
    "switch-to-overview",
    titles.overview,
    { id: "overview-icon", glyph: "board" },
    DeliveryOverviewDialog,
    parameter,
  );
export const logoutHeaderButton = (): Control =>
  button({
    id: "logout",
    label: "zib.logOut",
    icon: { id: "logout-icon", glyph: "logout" },
    destructive: true,
    action: logoutAction,
  });

// ---- How a delivery reads

export const deliveryRelevantTimeText = (delivery: Delivery): TextSource =>
  asRelativeTime(dueTimeOf(delivery));

const withPosition: readonly DeliveryState[] = [
  "ACTIONFINISHED",
  "ACTIONINPROGRESS",
  "ATPOSITION",
  "CALLED",
];
export const deliveryStateWithPositionText = (
  delivery: Delivery,
  loadingSites: LoadingSites,
): TextSource => {
  const { deliveryState: state } = delivery;
  return text(
    `DeliveryState.${state}${withPosition.includes(state) ? ".WithPosition" : ""}`,
    bound([loadingSites], (sites) => loadingSiteName(positionOfState(delivery), sites)),
  );
};

const signs: Partial<Record<DeliveryState, Glyph>> = {
  CALLED: "forward",
  ACTIONFINISHED: "check",
  ACTIONINPROGRESS: "play",
};
/** A truck in the colour of its state, with a sign for it. One that lets wait after its call stands out. */
export function deliveryStateIcon(delivery: Delivery): Icon {
  const { key, deliveryState, showWarning } = delivery;
  const isAwaited = deliveryState === "CALLED" && showWarning;
  const sign = isAwaited ? "warning" : signs[deliveryState];
  return {
    id: `${key}-icon`,
    glyph: "truck",
    color: isAwaited ? "orange" : deliveryStateColor(delivery),
    over: sign && { glyph: sign },
  };
}

/** A truck that was called has its place where it is to go. */
export const placeOnBoard = ({
  deliveryState,
  nextPositionRef,
  nextSlot,
  currentPositionRef,
  currentSlot,
}: Delivery) =>
  deliveryState === "CALLED"
    ? { positionCode: nextPositionRef?.code, slot: nextSlot }
    : { positionCode: currentPositionRef?.code, slot: currentSlot };
