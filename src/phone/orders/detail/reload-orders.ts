// Reading the orders again, and leaving when there is none left.
import { callNextOrder, tellNoOrder } from "#library/orders/assignment.ts";
import { leaveWhenEmpty } from "#library/orders/detail/resource.ts";
import { isResourceWaiting } from "#library/shell/status-routing.ts";
import {
  type Action,
  conditionalAction,
  type DialogValues,
  type Failure,
  hasAccessRight,
  type Nothing,
  openStartDialog,
  reloadDialogValue,
  reportFailure,
  returnToDialog,
  roleAccessItemsModel,
  setDialogValue,
  unlessHeld,
} from "#platform";
import type { ResourceInformation } from "#services/resources/resources.ts";
import { afterRefusedCommand, openDialogForResourceStatus } from "../../routing.ts";
import type { OrderDetailValues } from "./order-detail-values.ts";

type Values = DialogValues<OrderDetailValues>;

export const reloadOrders = (values: Values): Action => [
  reloadDialogValue(values.assignedOrders),
  reloadDialogValue(values.operationsResponse),
];

/** What comes of it is read from the list. */
export const callOrder = ({ assignedOrders }: Pick<Values, "assignedOrders">): Action =>
  callNextOrder({
    onSuccess: (answer) =>
      reloadDialogValue(assignedOrders, {
        onSuccess: (orders) => !orders?.length && tellNoOrder(answer),
      }),
    onError: reportFailure,
  });

/** Reads the orders and asks for the next one when there is none. The list read after that decides. */
export const orderDetailRefreshAction = (values: Values): Action => [
  setDialogValue(values.awaitsOrder, true),
  reloadDialogValue(values.assignedOrders, {
    onSuccess: (orders) => [
      reloadDialogValue(values.operationsResponse),
      !orders?.length && !values.vinInformationView.value && callOrder(values),
    ],
  }),
  setDialogValue(values.awaitsOrder, false),
  leaveWithoutOrder(values),
];
/** The same when the office has changed something: it costs no half scan, and calls no order for who is not to be called. */
export const refresh = (values: Values): Action =>
  unlessHeld(
    conditionalAction([roleAccessItemsModel()], (rights) =>
      hasAccessRight(rights, "ZIB.NO_AUTOMATIC_CALL")
        ? reloadDialogValue(values.assignedOrders)
        : orderDetailRefreshAction(values),
    ),
  );

/** For commands on the order. The orders of a unit are no work of the resource: its status says nothing about them. */
export const afterRefusedOrderCommand =
  ({ vinInformationView }: Values) =>
  (failure: Failure): Action =>
    vinInformationView.value
      ? reportFailure(failure)
      : afterRefusedCommand("BUSY", "FREE")(failure);

/** The office lets the resource wait. */
export const leaveForStatus = (information: ResourceInformation): Action | Nothing =>
  isResourceWaiting(information) && openDialogForResourceStatus(information);
/** Without an order there is nothing to do here. */
export const leaveWithoutOrder = (values: Values): Action =>
  leaveWhenEmpty(values, leaveForStatus, () => {
    if (values.awaitsOrder.value) return;
    return values.vinInformationView.value
      ? returnToDialog({ dialogId: "vin-details-orders-dialog" })
      : openStartDialog();
  });
