import { orderRow } from "#library/orders/lists/order-rows.ts";
import { hasStatus, orderStatusText } from "#library/orders/presentation.ts";
import { compareNumericKeys } from "#library/search.ts";
import { ordersOfUnit } from "#library/yard/unit-information.ts";
import {
  actionBar,
  bound,
  type Control,
  type DialogValues,
  type DialogView,
  dialogView,
  hasAccessRight,
  list,
  openDialog,
  roleAccessItemsModel,
  type Tag,
  tabView,
} from "#platform";
import type { Color } from "#services/basics.ts";
import type { Order, WorkOrderStatus } from "#services/orders/orders.ts";
import type { AccessRight } from "#services/session/session.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import { ChooseCreateOrderTypeDialog, OrderDetailDialog } from "../openers.ts";

interface VinDetailsOrdersValues {
  selectedHandlingUnit: HandlingUnit;
  orders?: Order[];
}

export const isNewOrder = (order: Order) => hasStatus(order, "new");

/** Any of them opens the creation of orders. */
const creation: AccessRight[] = [
  "ZIB.CREATE_ORDER",
  "ZIB.CREATE_HANDLING_ORDER",
  "ZIB.CREATE_SERVICE_ORDER",
];
const statusColors: Partial<Record<WorkOrderStatus, Color>> = {
  new: "grey",
  blocked: "red",
  cancelled: "red",
  assigned: "light-blue",
  started: "light-blue",
  completed: "green",
};
const statusTag = (order: Order): Tag | undefined =>
  statusColors[order.status] && {
    value: order.status === "new" ? "open" : orderStatusText(order),
    color: statusColors[order.status],
  };

/** What is to be done with a vehicle, and what was done. */
export function VinDetailsOrdersDialog(
  values: DialogValues<VinDetailsOrdersValues>,
  { handlingUnit }: { handlingUnit: HandlingUnit },
): DialogView {
  values.selectedHandlingUnit.value = handlingUnit;
  values.orders = ordersOfUnit(handlingUnit);
  const openOrder = ({ key: orderKey }: Order, allOrders: boolean) =>
    openDialog({
      dialog: OrderDetailDialog,
      parameter: {
        vinInformationView: true,
        allOrders,
        selectedHandlingUnit: handlingUnit,
        orderKey,
      },
    });
  const orderList = (allOrders: boolean): Control =>
    list<Order>({
      id: "list",
      data: bound([values.orders], (orders) => (allOrders ? orders : orders?.filter(isNewOrder))),
      noDataInfo: { title: "zib.order-list.nodatainfo.title" },
      sort: (one, other) => compareNumericKeys(one.key, other.key),
      listItem: (order) =>
        orderRow(order, {
          id: "order",
          tags: allOrders ? [statusTag(order)] : [],
          action: openOrder(order, allOrders),
        }),
    });
  return dialogView({
    id: "vin-details-orders-dialog",
    header: { title: "zib.vin-details-orders-dialog.title" },
    reads: [values.orders],
    content: tabView({
      tabs: [
        {
          id: "open-orders-tab",
          title: "zib.vin-details-orders-dialog.open-orders.title",
          content: orderList(false),
        },
        {
          id: "all-orders-tab",
          title: "zib.vin-details-orders-dialog.all-orders.title",
          content: orderList(true),
        },
      ],
    }),
    footer: actionBar({
      id: "footer-actions",
      hidden: bound(
        [roleAccessItemsModel()],
        (rights) => !creation.some((right) => hasAccessRight(rights, right)),
      ),
      actions: [
        {
          id: "create-order",
          label: "zib.vin-details-orders-dialog.create-new-order.button",
          primary: true,
          action: openDialog({
            dialog: ChooseCreateOrderTypeDialog,
            parameter: { selectedHandlingUnit: handlingUnit, vinInformationView: true },
          }),
        },
      ],
    }),
  });
}
