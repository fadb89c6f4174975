import { callNextOrder, tellNoOrder } from "#library/orders/assignment.ts";
import { shownOf } from "#library/orders/detail/paging.ts";
import { withoutResource } from "#library/orders/detail/resource.ts";
import { finishFromList } from "#library/orders/finish/finish-order.ts";
import {
  type AssignedOrdersValues,
  assignedOrdersContent,
  prepareAssignedOrders,
  readForNewOrder,
} from "#library/orders/lists/assigned-orders.ts";
import { threeColumnOrderRow } from "#library/orders/lists/order-rows.ts";
import {
  type OrderListScan,
  type OrderListScanValues,
  orderListScan,
} from "#library/orders/scan/list-scan.ts";
import {
  type Action,
  actionBar,
  bound,
  conditionalAction,
  type DialogValues,
  type DialogView,
  dialogView,
  hasAccessRight,
  reloadDialogValue,
  roleAccessItemsModel,
  unlessHeld,
  whileMissing,
} from "#platform";
import type { AssignAnswer, FinishOrderData, Order } from "#services/orders/orders.ts";
import {
  isResourceInSelection,
  openOrder,
  openSelection,
  refreshOnResourceInformationUpdate,
} from "../../routing.ts";
import { tabletFinishHandler } from "../finish-order.ts";

type Values = DialogValues<AssignedOrdersValues & OrderListScanValues>;

/** All orders of the resource: to choose from, to finish by scan, and, when there are none, to call new ones. */
export function AssignedOrdersDialog(values: Values): DialogView {
  const { assignedOrders } = values;
  prepareAssignedOrders(values);
  const finish = (listed: Order, records: FinishOrderData[], finished = listed) =>
    finishFromList(
      assignedOrders,
      listed,
      records,
      tabletFinishHandler(values, listed, { finished, reloaded: scan.leavePosition }),
    );
  const scan: OrderListScan = orderListScan(values, (order, record) => finish(order, [record]));
  const refresh = refreshAssignedOrders(values);

  return dialogView({
    id: "assignedordersdialog",
    header: { title: "zib.assignedorders.title" },
    reads: [assignedOrders, values.resourceInformation, whileMissing(values.dialogConfigResponse)],
    refreshAction: refresh,
    onEntityUpdate: (entity) => {
      switch (entity) {
        case "NEWORDERSAVAILABLE":
          return reloadDialogValue(values.resourceInformation);
        case "RESOURCEINFORMATION":
          return refreshOnResourceInformationUpdate(["BUSY", "FREE"], unlessHeld(refresh));
        case "CALLORDER":
          return unlessHeld(callOrders(values));
      }
    },
    content: assignedOrdersContent(values, {
      listItem: (order) =>
        threeColumnOrderRow(order, {
          highlighted: true,
          highlightColor: "dark-turquoise",
          action: openAtOnce(order),
        }),
      finish,
    }),
    footer: bound([assignedOrders, roleAccessItemsModel()], (orders, rights) => {
      if (!orders?.length)
        return actionBar({
          id: "assigned-orders-button-bar",
          actions: [
            {
              id: "assigned-orders-call-orders",
              label: "zib.callOrders",
              primary: true,
              action: refresh,
            },
          ],
        });
      const field = scan.assignedOrdersScanControl(shownOf(orders)[0]);
      return (
        hasAccessRight(rights, "ZIB.ZJ.EXTENDED_ASSIGNEDORDERS_DIALOG") &&
        actionBar({ id: "assigned-orders-scan", scan: field })
      );
    }),
  });
}

const openAtOnce = (order: Order) => openOrder(order, true);

/** Without any order the next ones are called. */
const refreshAssignedOrders = (values: Values): Action =>
  conditionalAction([values.resourceInformation], (information) => {
    const read = readForNewOrder(values.assignedOrders, openAtOnce, callOrders(values));
    return information
      ? read
      : withoutResource(
          "Trigger logout because of missing resource information (assigned orders)",
          read,
        );
  });

const callOrders = (values: Values): Action =>
  callNextOrder({
    onSuccess: (answer) => routeAfterCallOrder(answer, values),
  });
function routeAfterCallOrder(
  answer: AssignAnswer | null,
  { assignedOrders, resourceInformation }: Values,
) {
  const information = answer?.resourceInformation;
  return information && isResourceInSelection(information)
    ? openSelection(information)
    : [
        reloadDialogValue(resourceInformation),
        readForNewOrder(assignedOrders, openAtOnce, tellNoOrder(answer)),
      ];
}
