// The list of all orders that a resource has, as far as the dialogs of both builds show it alike.
import {
  type Action,
  bound,
  type Control,
  callbackAction,
  connectionInfoModel,
  type DataModel,
  type DialogValues,
  emptyState,
  hiddenUnlessRight,
  list,
  type Nothing,
  observeActive,
  reloadDialogValue,
  requestModel,
  searchField,
  setDialogValue,
} from "#platform";
import type { FinishOrderData, Order, SubOrderType } from "#services/orders/orders.ts";
import {
  type AssignedOrdersDialogConfigAnswer,
  AssignedOrdersDialogControl,
  TransportOrderApi,
} from "#services/orders/transport-order-api.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import type { ResourceInformation } from "#services/resources/resources.ts";
import { buildDialogConfig } from "../../dialog-config.ts";
import { belongsInList } from "../../shell/status-routing.ts";
import { shownOf } from "../detail/paging.ts";
import { tellChanges, tellWithdrawn } from "../news.ts";
import { assignedOrdersNoDataInfo, matchesOrderSearch } from "./order-rows.ts";
import { ordersHere, routePositionSection, showsRoutePositions } from "./route-positions.ts";

export interface AssignedOrdersValues {
  assignedOrders?: Order[];
  /** What stands in the list is more than what was known before: it may be finished from here. */
  isRead?: boolean;
  resourceInformation?: ResourceInformation | null;
  dialogConfigResponse: AssignedOrdersDialogConfigAnswer;
  search?: string | null;
}
type Values = DialogValues<AssignedOrdersValues>;

/** Reads the orders, every `interval` seconds if there is one, and how they are to be shown. */
export function prepareAssignedOrders(values: Values, interval?: number) {
  values.assignedOrders = requestModel(ResourceApi.getAssignedOrders({}, interval), {
    showsLastAnswer: true,
  });
  tellChanges(
    values.assignedOrders,
    undefined,
    (order, orders) =>
      isByPlace(values.dialogConfigResponse.value) && ordersHere(orders).here.includes(order),
  );
  tellWithdrawn(values.assignedOrders);
  values.resourceInformation = requestModel(ResourceApi.getResourceInformation({}), {
    showsLastAnswer: true,
  });
  values.dialogConfigResponse = requestModel(TransportOrderApi.getAssignedOrdersDialogConfig({}), {
    fallbackValue: { tabs: [], actions: [], dynamicContols: [] },
  });
  // The backend may want other orders to be shown otherwise. It has been asked for the first ones already.
  observeActive([values.assignedOrders, values.isRead], (_, isRead) =>
    isRead ? reloadDialogValue(values.dialogConfigResponse) : setDialogValue(values.isRead, true),
  );
}

const isByPlace = (answer: AssignedOrdersDialogConfigAnswer) =>
  showsRoutePositions(buildDialogConfig(answer, undefined, undefined, AssignedOrdersDialogControl));

/** Reads the orders. A single one opens by itself if the list did not have it before: whoever is at work there keeps his place. */
export const readForNewOrder = (
  assignedOrders: DataModel<Order[] | undefined>,
  open: (order: Order) => Action,
  whenEmpty?: Action,
): Action =>
  callbackAction(() => {
    const known = assignedOrders.value?.map(({ key }) => key);
    return reloadDialogValue(assignedOrders, {
      onSuccess: (orders) => {
        const [only, ...others] = orders ?? [];
        if (!only) return whenEmpty;
        const isNew = !others.length && !known?.includes(only.key);
        return isNew && !belongsInList(only) && open(only);
      },
    });
  });

export interface AssignedOrdersOptions {
  listItem: (order: Order) => Control;
  /** Finishes several orders with one command, which bears the key of `listed`. `finished`, the first of them, speaks for all. */
  finish: (listed: Order, records: FinishOrderData[], finished: Order) => Action | Nothing;
  /** Stands above the list. */
  above?: Control;
  /** The search also filters the orders of the current route position. */
  searchesPosition?: boolean;
}

export const assignedOrdersContent = (
  values: Values,
  { listItem, finish, above, searchesPosition }: AssignedOrdersOptions,
) => {
  const { assignedOrders, search } = values;
  const isEmpty = bound([assignedOrders], (orders) => !orders?.length);
  const isOffline = bound([connectionInfoModel()], ({ connected }) => !connected);
  const isEmptyOffline = bound([isOffline, isEmpty], (offline, empty) => offline && empty);
  const byPosition = bound([values.dialogConfigResponse], isByPlace);
  return bound([byPosition], (showsPositions) => [
    emptyState({
      id: "offline-empty-state",
      icon: { id: "offline-icon", glyph: "offline" },
      title: "zib.assignOrders.emptystate.offline.title",
      subTitle: "zib.assignOrders.emptystate.offline.subtitle",
      hidden: bound([isEmptyOffline], (shows) => !shows),
    }),
    above,
    showsPositions &&
      routePositionSection(values, (listed, here) =>
        finish(
          listed,
          here.map(({ key }) => ({ key })),
          here[0]!,
        ),
      ),
    searchField({
      id: "assignedorders-search",
      data: search,
      placeholder: "select.filterItems",
      hidden: bound(
        [isEmpty, hiddenUnlessRight("ZIB.ZJ.EXTENDED_ASSIGNEDORDERS_DIALOG")],
        (empty, isForbidden) => empty || isForbidden,
      ),
    }),
    list({
      id: "assignedorderslist",
      data: assignedOrders,
      listItem,
      filter: showsPositions
        ? showing(values, (orders) => ordersHere(orders).here, !!searchesPosition)
        : showing(values, shownOf),
      ...(showsPositions && {
        groupBy: ({ subOrderType }: Order) => subOrderType,
        groupTitle: (type: SubOrderType) => groupTitles[type] ?? "",
      }),
      noDataInfo: assignedOrdersNoDataInfo,
      hidden: isEmptyOffline,
    }),
  ]);
};

const groupTitles: Record<SubOrderType, string> = {
  LOAD: "zib.subOrder.load",
  UNLOAD: "zib.subOrder.unload",
  LOADUNLOAD: "zib.subOrder.loadUnload",
  SUPPLY: "zib.subOrder.supply",
};

const matching = (search: string | null | undefined) => (order: Order) =>
  !search || matchesOrderSearch(search, order);
/** `shown` is asked once for each list, not for each keystroke. */
const showing = (
  { assignedOrders, search }: Values,
  shown: (orders: Order[] | undefined) => readonly Order[],
  searches = true,
) =>
  bound([bound([assignedOrders], (orders) => new Set(shown(orders))), search], (orders, words) => {
    const isFound = matching(searches ? words : "");
    return (order: Order) => orders.has(order) && isFound(order);
  });
