import { isResourceInSelection } from "#library/shell/status-routing.ts";
import { type Action, type DataModel, type Nothing, reloadDialogValue } from "#platform";
import type { AssignAnswer, Order } from "#services/orders/orders.ts";
import { openOrder, openSelection } from "../routing.ts";

export const openSingleAssignedOrder = (orders: readonly Order[] | undefined): Action | Nothing =>
  orders?.length === 1 && openOrder(orders[0]!, true);

/** After a call that the office has asked for. */
export function assignedOrdersCallOrderRouting(
  answer: AssignAnswer | null,
  assignedOrders: DataModel<Order[] | undefined>,
): Action {
  const information = answer?.resourceInformation;
  return information && isResourceInSelection(information)
    ? openSelection(information)
    : reloadDialogValue(assignedOrders, { onSuccess: openSingleAssignedOrder });
}
