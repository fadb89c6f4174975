// The order on the screen is the work of a resource: the office may let it wait, give it a break, or take it away.

import {
  type Action,
  type DialogValues,
  logoutAction,
  type Nothing,
  observeActive,
  reloadDialogValue,
  type Source,
  whenIdle,
} from "#platform";
import type { Order } from "#services/orders/orders.ts";
import type { ResourceInformation } from "#services/resources/resources.ts";
import { Logger } from "../../logger.ts";

export interface ResourceValues {
  resourceInformation?: ResourceInformation | null;
  assignedOrders?: Order[];
}
type Values = DialogValues<ResourceValues>;

/** The resource comes first: its status may lead away from the orders. */
export const readAgain = (values: Values): Action => [
  reloadDialogValue(values.resourceInformation),
  reloadDialogValue(values.assignedOrders),
];

/** `leave` tells where a resource belongs that does something else now. */
export function followResourceInformation(
  { resourceInformation }: Values,
  {
    isNeeded,
    leave,
  }: {
    /** Who needs a resource is signed out for want of one. */
    isNeeded: Source<boolean | undefined>;
    leave: (information: ResourceInformation) => Action | Nothing;
  },
) {
  observeActive([resourceInformation, isNeeded], (information, needed) => {
    if (information) return leave(information);
    if (!needed) return;
    Logger.warn(
      "Trigger logout because of missing resource information in getResourceInformation call (detail order)",
    );
    return logoutAction;
  });
}

/** Decided late: what the user has just done may have brought an order. */
export const leaveWhenEmpty = (
  { assignedOrders }: Pick<Values, "assignedOrders">,
  leave: () => Action | Nothing,
): Action => whenIdle(() => assignedOrders.value?.length === 0 && leave());
