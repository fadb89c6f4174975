// The order on the screen is the work of a resource: the office may let it wait, give it a break, or take it away.

import {
  type Action,
  callbackAction,
  conditionalAction,
  type DialogValues,
  localStorageValue,
  type Nothing,
  observeActive,
  reloadDialogValue,
  whenIdle,
} from "#platform";
import type { Order } from "#services/orders/orders.ts";
import type { ResourceInformation } from "#services/resources/resources.ts";
import { signOutWithoutResource } from "../../shell/status-routing.ts";

export interface ResourceValues {
  resourceInformation?: ResourceInformation | null;
  assignedOrders?: Order[];
}
type Values = DialogValues<ResourceValues>;

/**
 * For an answer that knows of no resource: who needs one is signed out, with a warning in the log, and who works without
 * one goes on.
 */
export const withoutResource = (warning: string, goOn?: Action | Nothing): Action =>
  conditionalAction([localStorageValue<boolean>("needsResource")], (isNeeded) =>
    isNeeded ? signOutWithoutResource(warning) : goOn,
  );

/** `leave` tells where a resource belongs that does something else now. */
export const followResourceInformation = (
  { resourceInformation }: Values,
  leave: (information: ResourceInformation) => Action | Nothing,
) =>
  observeActive([resourceInformation], (information) =>
    information
      ? leave(information)
      : withoutResource(
          "Trigger logout because of missing resource information in getResourceInformation call (detail order)",
        ),
  );

/**
 * Decided late: what the user has just done may have brought an order. A break or a wait that has begun comes before
 * whatever follows an empty list.
 */
export function leaveWhenEmpty(
  { assignedOrders, resourceInformation }: Values,
  leaveForStatus: (information: ResourceInformation) => Action | Nothing,
  leave: () => Action | Nothing,
): Action {
  const isEmpty = () => assignedOrders.value?.length === 0;
  const leaveEmpty = callbackAction(() => {
    const { value: information } = resourceInformation;
    return isEmpty() && ((information && leaveForStatus(information)) || leave());
  });
  return whenIdle(() => isEmpty() && [reloadDialogValue(resourceInformation), leaveEmpty]);
}
