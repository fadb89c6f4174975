import { furtherEntries } from "#library/deliveries/steps.ts";
import {
  type ButtonOptions,
  type Nothing,
  openDialog,
  openUrl,
  type RoleAccessItem,
} from "#platform";
import { currentDeliveryAction } from "#services/deliveries/allowed-actions.ts";
import type { Delivery } from "#services/deliveries/deliveries.ts";
import { DeliveryCommentsDialog } from "../openers.ts";
import { type DeliveryPage, openArrival } from "./delivery-action-bar.ts";
import { GateTaskStep } from "./delivery-rows.ts";

/** What else can be done with a delivery, beside the next step of the work. */
export function deliveryMenu(
  delivery: Delivery,
  page: DeliveryPage,
  { showsLoadingScheme, rights }: { showsLoadingScheme: boolean; rights: RoleAccessItem[] },
): (ButtonOptions | Nothing)[] {
  const { key, deliveryState, loadingSchemeUrl, actions } = delivery;
  return [
    page.clientState === GateTaskStep.ACTIONHANDLING &&
      ["CALLED", "ATPOSITION", "ATPLANT"].includes(deliveryState) && {
        id: "arrival-at-other-position",
        label: "zib.arrivalAtOtherPosition",
        action: openArrival(page, currentDeliveryAction(actions)),
      },
    {
      id: "delivery-show-comments-and-photos",
      label: "zib.photos",
      action: openDialog({ dialog: DeliveryCommentsDialog, parameter: { deliveryKey: key } }),
    },
    showsLoadingScheme && {
      id: "delivery-show-loading-scheme",
      label: "zib.delivery-detail.context-menu.show-loading-scheme",
      isEnabled: !!loadingSchemeUrl,
      action: openUrl({ url: loadingSchemeUrl ?? "" }),
    },
    ...furtherEntries(page.delivery, delivery, rights),
  ];
}
