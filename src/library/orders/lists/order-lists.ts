// Orders beyond the user's own work: looked up, changed and cancelled in lists that the backend keeps.
import {
  type Action,
  type ButtonOptions,
  bound,
  type Content,
  type ContextMenu,
  type Control,
  type DataModel,
  type Dialog,
  type DialogValues,
  dialogView,
  featureFlagModel,
  hasAccessRight,
  iconButton,
  list,
  localStorageValue,
  openDialog,
  type RoleAccessItem,
  requestModel,
  roleAccessItemsModel,
  type Source,
  searchField,
  type Tab,
  tabView,
} from "#platform";
import type { Order, OrderListAnswer, OrderListType } from "#services/orders/orders.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import type { AccessRight } from "#services/session/session.ts";
import { isOpenOrder } from "../../yard/unit-information.ts";
import { formatOrderRibbon, hasStatus } from "../presentation.ts";
import { EditOrderDialog } from "./edit-order-dialog.ts";
import { matchesOrderSearch } from "./order-rows.ts";

const nameOf = (type: OrderListType) =>
  `zib.select-orderlists-dialog.button-orders-${type.toLowerCase()}`;

/** Whoever works without a resource has no orders of his own. */
export const selectOrderListsDialog =
  (orderListDialog: Dialog<OrderListParameters>): Dialog<object> =>
  () => {
    const hasOwn = localStorageValue<boolean>("needsResource");
    const listButton = (orderListType: OrderListType, hidden?: Source<boolean>) =>
      iconButton({
        id: `order-list-${orderListType}`,
        label: nameOf(orderListType),
        icon: "list",
        hidden,
        action: openDialog({ dialog: orderListDialog, parameter: { orderListType } }),
      });
    return dialogView({
      id: "select-orderlists-dialog",
      header: { title: "zib.select-orderlists.title" },
      content: [
        listButton(
          "OWN",
          bound([hasOwn], (has) => !has),
        ),
        listButton("ALL"),
      ],
    });
  };

export interface OrderListParameters {
  orderListType: OrderListType;
  /** Who may see what is done; left out, everybody. */
  finishedAccess?: AccessRight;
}
interface OrderListValues {
  orderListResponse?: OrderListAnswer;
  search?: string | null;
}
/** What the builds do in their own way. */
export interface OrderListOptions {
  row: (order: Order, contextMenu: ContextMenu) => Control;
  /** `orders` are those of the list. */
  cancel: (order: Order, orders: DataModel<Order[] | undefined>) => Action;
  detailsDialog: Dialog<{ order: Order }>;
}

export const orderListDialog =
  ({ row, cancel, detailsDialog }: OrderListOptions): Dialog<OrderListParameters> =>
  (values: DialogValues<OrderListValues>, { orderListType, finishedAccess }) => {
    const { orderListResponse: response, search } = values;
    values.orderListResponse = requestModel(ResourceApi.getOrderList({ orderListType }));
    const orders = response.member("orders");

    const entriesFor = (order: Order): ButtonOptions[] => {
      const details: ButtonOptions = {
        id: "details",
        label: "zib.order-list-order-details.label",
        action: openDialog({ dialog: detailsDialog, parameter: { order } }),
      };
      if (!isOpenOrder(order)) return [details];
      const edit: ButtonOptions = {
        id: "edit",
        label: "zib.edit-order.title",
        action: openDialog({ dialog: EditOrderDialog, parameter: { order } }),
      };
      const cancelIt: ButtonOptions = {
        id: "cancel",
        label: "zib.order-lists.cancelOrder.label",
        destructive: true,
        action: cancel(order, orders),
      };
      return [
        ...(hasStatus(order, "new", "assigned") ? [edit] : []),
        ...(orderListType === "OWN" ? [cancelIt] : []),
        details,
      ];
    };
    const ordersTab = (id: string, listId: string, belongs: (order: Order) => boolean): Tab => ({
      id,
      title: `zib.order-list.${id}`,
      content: list<Order>({
        id: listId,
        data: orders,
        filter: bound(
          [search],
          (wanted) => (order: Order) => belongs(order) && matchesOrderSearch(wanted, order),
        ),
        noDataInfo: {
          title: "zib.order-list.nodatainfo.title",
          subTitle: "zib.order-list.nodatainfo.subtitle",
          icon: { id: "no-data-icon", glyph: "order" },
        },
        listItem: (order) => row(order, { title: order.nr, actions: entriesFor(order) }),
      }),
    });

    return dialogView({
      id: "orderlist-dialog",
      header: {
        title: bound([response], (answer) => answer?.caption || nameOf(orderListType)),
      },
      reads: [response],
      content: [
        searchField({ id: "order-search", data: search }),
        tabView({
          tabs: bound([roleAccessItemsModel()], (rights) => [
            ordersTab("segment-open", "available-orders-list", isOpenOrder),
            (!finishedAccess || hasAccessRight(rights, finishedAccess)) &&
              ordersTab("segment-finished", "finished-orders-list", (order) => !isOpenOrder(order)),
          ]),
        }),
      ],
    });
  };

/** What a list knows of an order. The builds lay it out. */
export const orderListOrderDetailsDialog =
  (
    detailsOf: (order: Order, rights: RoleAccessItem[], hidesTransportHeader: boolean) => Content,
  ): Dialog<{ order: Order }> =>
  (_, { order }) =>
    dialogView({
      id: "orderlistorderdetailsdialog",
      header: { title: order.nr, ribbon: formatOrderRibbon(order) },
      content: bound(
        [roleAccessItemsModel(), featureFlagModel("ORDERDETAILSHIDETRANPORTDETAILHEADER")],
        (rights, hidesHeader) => detailsOf(order, rights, hidesHeader),
      ),
    });
