// How the phone comes to the next order: taken by the driver, after a call, and after the last finish.

import {
  type Assignment,
  assignSelf,
  onceAssigned,
  tellNoOrder,
} from "#library/orders/assignment.ts";
import { callOrderAfterFinish, type NextOrderRoutes } from "#library/orders/finish/finish-order.ts";
import { readForNewOrder } from "#library/orders/lists/assigned-orders.ts";
import { isResourceInSelection } from "#library/shell/status-routing.ts";
import {
  type Action,
  conditionalAction,
  type DataModel,
  hasAccessRight,
  localStorageValue,
  log,
  logoutAction,
  roleAccessItemsModel,
  runRequest,
  showToast,
} from "#platform";
import type { AssignAnswer, Order, OrderCommandAnswer } from "#services/orders/orders.ts";
import { afterAssignRouting, afterRefusedCommand, openOrder, openSelection } from "../routing.ts";

export const afterRefusedAssign = afterRefusedCommand("SELECTION", "FREE");
export const assignOrderToSelf = (orderkey: string, how: Assignment): Action =>
  runRequest({
    request: assignSelf(orderkey, how),
    onSuccess: afterAssignRouting,
    onError: afterRefusedAssign,
    onLook: onceAssigned(orderkey, afterAssignRouting),
  });

/** A single order that is new opens by itself. */
export const readAssignedOrders = (
  assignedOrders: DataModel<Order[] | undefined>,
  whenEmpty?: Action,
): Action => readForNewOrder(assignedOrders, (order) => openOrder(order, true), whenEmpty);

/** After a call, whoever has asked for it. */
export function assignedOrdersCallOrderRouting(
  answer: AssignAnswer | null,
  assignedOrders: DataModel<Order[] | undefined>,
): Action {
  const information = answer?.resourceInformation;
  return information && isResourceInSelection(information)
    ? openSelection(information)
    : readAssignedOrders(assignedOrders, tellNoOrder(answer));
}

/** Where the phone leads when a finish has left no order. */
export interface LastOrderRoutes {
  /** Tells the user that it is done. */
  finished: Action;
  /** The answer does not say what the resource does now, or only has words for the user. */
  unknown: Action;
  /** For those who are given no order by themselves. */
  withoutCall: Action;
  nextOrder: NextOrderRoutes;
}

/** `place` names the dialog in the log. */
export const afterLastOrder = (
  { resourceInformation, result, message }: OrderCommandAnswer,
  place: string,
  { finished, unknown, withoutCall, nextOrder }: LastOrderRoutes,
): Action =>
  conditionalAction(
    [localStorageValue("logout.request", false), roleAccessItemsModel()],
    (wantsLogout, rights) => {
      if (!resourceInformation && wantsLogout) {
        log.info(`Trigger logout because of logout request, after order finish (${place})`);
        return [
          showToast({ message: "zib.noResourceAndLogoutRequest", type: "INFO" }),
          logoutAction,
        ];
      }
      if (message) return [showToast({ message, type: "ERROR" }), unknown];
      if (!resourceInformation) return [!!result?.length && finished, unknown];
      return hasAccessRight(rights, "ZIB.NO_AUTOMATIC_CALL")
        ? withoutCall
        : callOrderAfterFinish(nextOrder);
    },
  );
