import {
  type Action,
  actionBar,
  bound,
  type Control,
  column,
  conditionalAction,
  connectionInfoModel,
  type DialogValues,
  type DialogView,
  dialogView,
  emptyState,
  hasAccessRight,
  heading,
  list,
  type Nothing,
  observeActive,
  openDialog,
  openStartDialog,
  reloadDialogValue,
  requestModel,
  roleAccessItemsModel,
  runRequest,
  searchField,
  setDialogValue,
  showToast,
  text,
  textLabel,
} from "#platform";
import type {
  FinishOrderData,
  Order,
  SubOrderType,
} from "#platform/backend/services/records/orders.ts";
import type { ResourceInformation } from "#platform/backend/services/records/resources.ts";
import { ResourceApi } from "#platform/backend/services/resource-api.ts";
import {
  type AssignedOrdersDialogConfigAnswer,
  AssignedOrdersDialogControl,
  TransportOrderApi,
} from "#platform/backend/services/transport-order-api.ts";
import { buildDialogConfig } from "../../library/orders/dialog-config.ts";
import {
  assignedOrdersNoDataInfo,
  matchesOrderSearch,
  orderRow,
} from "../../library/orders/order-lists.ts";
import { isHiddenOrder } from "../../library/orders/paging.ts";
import {
  currentRoutePosition,
  isAtCurrentRoutePosition,
  routePositionSection,
  showsRoutePositions,
} from "../../library/orders/route-positions.ts";
import type { ReloadIntervals } from "../../library/session/session-values.ts";
import { EndBreakDialog } from "../../shell/openers.ts";
import {
  openFreeLoadOrders,
  openOrder,
  refreshOnResourceInformationUpdate,
} from "../../shell/routing.ts";
import { isResourcePaused, openInformed } from "../../shell/status-routing.ts";
import { assignedOrdersCallOrderRouting, openSingleAssignedOrder } from "./call-order-routing.ts";
import { ChangeEndPositionRouteDialog } from "./change-end-position-route-dialog.ts";
import { afterFinish, type FinishHandler, finishOrdersAction } from "./finish-order.ts";
import { afterLastOrder } from "./last-order.ts";
import { type OrderListScan, type OrderListScanValues, orderListScan } from "./order-list-scan.ts";

interface AssignedOrdersValues extends OrderListScanValues {
  resourceInformation?: ResourceInformation | null;
  dialogConfigResponse: AssignedOrdersDialogConfigAnswer;
}
type Values = DialogValues<AssignedOrdersValues>;

const extendedRight = "ZIB.ZJ.EXTENDED_ASSIGNEDORDERS_DIALOG";

/** All orders of the resource, to choose from, and to finish without opening each. */
export function AssignedOrdersDialog(
  values: Values,
  { reloadInfo }: { reloadInfo?: ReloadIntervals },
): DialogView {
  const { assignedOrders, search } = values;
  const rights = roleAccessItemsModel();
  values.assignedOrders = requestModel(
    ResourceApi.getAssignedOrders({}, reloadInfo?.PASSIGNEDORDERS),
  );
  values.resourceInformation = requestModel(ResourceApi.getResourceInformation({}));
  values.dialogConfigResponse = requestModel(TransportOrderApi.getAssignedOrdersDialogConfig({}), {
    fallbackValue: { tabs: [], actions: [], dynamicContols: [] },
  });
  const scan: OrderListScan = orderListScan(values, (order, data) =>
    finishListed(values, scan, order, [data]),
  );
  // The backend may want other orders to be shown otherwise. It has been asked for the first ones already.
  let hasBegun = false;
  observeActive([assignedOrders], () => {
    const isFirst = !hasBegun;
    hasBegun = true;
    return !isFirst && reloadDialogValue(values.dialogConfigResponse);
  });

  const byPosition = bound([values.dialogConfigResponse], (answer) =>
    showsRoutePositions(
      buildDialogConfig(answer, undefined, undefined, AssignedOrdersDialogControl),
    ),
  );
  const isEmpty = bound([assignedOrders], (orders) => !orders?.length);
  const isOffline = bound([connectionInfoModel()], ({ connected }) => !connected);
  const finishAtPosition = (type: SubOrderType) =>
    conditionalAction([assignedOrders], (orders) => {
      const position = currentRoutePosition(orders);
      const here = orders?.filter(
        (order) => order.subOrderType === type && isAtCurrentRoutePosition(order, position),
      );
      return finishListed(
        values,
        scan,
        orders?.[0],
        here?.map(({ key }) => ({ key })),
      );
    });

  return dialogView({
    id: "assignedordersdialog",
    header: { title: "zib.assignedorders.title" },
    refreshAction: reloadDialogValue(assignedOrders, {
      onSuccess: (orders) => callOrderWhenListEmpty(values, orders),
    }),
    onResume: () => reloadDialogValue(assignedOrders),
    onEntityUpdate: (entity) => {
      switch (entity) {
        case "NEWORDERSAVAILABLE":
          return reloadDialogValue(values.resourceInformation);
        case "RESOURCEINFORMATION":
          return refreshOnResourceInformationUpdate(
            ["BUSY", "FREE"],
            [
              reloadDialogValue(values.resourceInformation),
              conditionalAction([rights], (items) =>
                reloadDialogValue(assignedOrders, {
                  onSuccess: (orders) =>
                    !hasAccessRight(items, "ZIB.NO_AUTOMATIC_CALL") &&
                    callOrderWhenListEmpty(values, orders),
                }),
              ),
            ],
          );
        case "CALLORDER":
          return runRequest({
            request: ResourceApi.callOrder({}),
            onSuccess: (answer) => assignedOrdersCallOrderRouting(answer, assignedOrders),
          });
      }
    },
    content: bound([byPosition], (showsPositions) => [
      emptyState({
        id: "offline-empty-state",
        icon: { id: "offline-icon", glyph: "offline" },
        title: "zib.assignOrders.emptystate.offline.title",
        subTitle: "zib.assignOrders.emptystate.offline.subtitle",
        hidden: bound([isOffline, isEmpty], (offline, empty) => !offline || !empty),
      }),
      routeInformation(values),
      showsPositions && routePositionSection(values, finishAtPosition),
      searchField({
        id: "assignedorders-search",
        data: search,
        placeholder: "select.filterItems",
        hidden: bound(
          [isEmpty, rights],
          (empty, items) => empty || !hasAccessRight(items, extendedRight),
        ),
      }),
      list({
        id: "assignedorderslist",
        data: assignedOrders,
        listItem: assignedOrderListItem,
        filter: showsPositions ? atCurrentPosition(values) : visible(values),
        ...(showsPositions && {
          groupBy: ({ subOrderType }: Order) => subOrderType,
          groupTitle: (type: SubOrderType) => groupTitles[type] ?? "",
        }),
        noDataInfo: assignedOrdersNoDataInfo,
        hidden: bound([isOffline, isEmpty], (offline, empty) => offline && empty),
      }),
    ]),
    footer: bound([assignedOrders, rights], (orders, items) => {
      const first = orders?.[0];
      if (first?.routeInformations) return routeActions(values, scan, first);
      const field = scan.field(first);
      return hasAccessRight(items, extendedRight) && field;
    }),
  });
}

// ---- The list

const groupTitles: Record<SubOrderType, string> = {
  LOAD: "zib.subOrder.load",
  UNLOAD: "zib.subOrder.unload",
  LOADUNLOAD: "zib.subOrder.loadUnload",
  SUPPLY: "zib.subOrder.supply",
};

export const assignedOrderListItem = (order: Order): Control =>
  orderRow(order, { action: openOrder(order, true) });

const matching = (search: string | null | undefined) => (order: Order) =>
  !search || matchesOrderSearch(search, order);
function visible({ assignedOrders, search }: Values) {
  // Once for each list, not for each keystroke.
  const shown = bound(
    [assignedOrders],
    (orders) => new Set(orders?.filter((order) => !isHiddenOrder(order, orders))),
  );
  return bound([shown, search], (orders, words) => {
    const isFound = matching(words);
    return (order: Order) => orders.has(order) && isFound(order);
  });
}
const atCurrentPosition = ({ assignedOrders, search }: Values) =>
  bound([assignedOrders, search], (orders, words) => {
    const position = currentRoutePosition(orders);
    const isFound = matching(words);
    return (order: Order) => isAtCurrentRoutePosition(order, position) && isFound(order);
  });

/** The tour that the orders belong to, and how far it has come. */
const routeInformation = ({ assignedOrders }: Values): Control => {
  const route = assignedOrders.member(0).member("routeInformations");
  return column({
    hidden: bound([route], (found) => !found),
    content: [
      heading({
        id: "assignedorders_route_info",
        text: bound([route], (found) =>
          [found?.name, found?.currentStep].filter(Boolean).join(" - "),
        ),
      }),
      textLabel({ id: "assignedorders_route_position", text: route.member("currentPosition") }),
    ],
  });
};

// ---- Finishing

const allLabels: Partial<Record<SubOrderType, string>> = {
  LOAD: "zib.subOrder.load.plural",
  UNLOAD: "zib.subOrder.Unload.plural",
};

/** On a tour all orders of a stop are finished together. */
function routeActions(values: Values, scan: OrderListScan, first: Order): Control {
  const { subOrderType = "LOADUNLOAD", routeInformations } = first;
  const options = routeInformations?.options ?? [];
  const finishAll = (more: Partial<FinishOrderData> = {}) =>
    conditionalAction([values.assignedOrders], (orders) =>
      finishListed(
        values,
        scan,
        orders?.[0],
        orders?.map(({ key }) => ({ key, ...more })),
      ),
    );
  return actionBar({
    id: "assignedorders_actionbar",
    actions: [
      subOrderType === "UNLOAD" &&
        options.includes("ALTERNATIVETARGET") && {
          id: "assignedorders-alternative-target",
          label: "zib.assignedorders.alternative-target.label",
          action: openDialog({
            dialog: ChangeEndPositionRouteDialog,
            transition: "modal",
            parameter: {
              order: first,
              onChosen: (position, slot) =>
                finishAll({
                  alternativeTarget: position.code,
                  alternativeSlot: slot,
                  lastStep: false,
                }),
            },
          }),
        },
      {
        id: "assignedorders-finish-all",
        label: allLabels[subOrderType] ?? "zib.subOrder.loadUnload.plural",
        primary: true,
        isEnabled: !options.includes("FINISHORDERDISABLED"),
        action: finishAll(),
      },
    ],
  });
}

/** `first` gives its key to the command. */
const finishListed = (
  values: Values,
  scan: OrderListScan,
  first: Order | undefined,
  records: FinishOrderData[] = [],
): Action | Nothing =>
  first &&
  records.length > 0 &&
  finishOrdersAction(first, records, afterListFinishRouting(values, scan, first));

function afterListFinishRouting(
  { assignedOrders, search }: Values,
  scan: OrderListScan,
  { subOrderType }: Order,
): FinishHandler {
  const finished = showToast({
    message: subOrderType === "LOAD" ? "zib.orderIsLoaded" : "zib.orderIsFinished",
  });
  const reload = [reloadDialogValue(assignedOrders), scan.leavePosition];
  return {
    answered: (answer) =>
      afterFinish(answer, {
        // Asked in the order's own dialog: here nobody knows which of the orders is meant.
        confirm: ({ message }) => [
          showToast({ message: text("zib.finishNotPossible", message), type: "ERROR" }),
          reload,
        ],
        finished,
        reload,
        leave: (information) =>
          isResourcePaused(information) && [openInformed(EndBreakDialog, information), finished],
        withoutOrders: (last) =>
          afterLastOrder(last, "assigned orders", {
            unknown: reload,
            withoutCall: [finished, setDialogValue(search, ""), reload],
            nextOrder: {
              selection: () => [openFreeLoadOrders, finished],
              assigned: [finished, reload],
              none: [openStartDialog(), finished],
              unknown: [finished, reload],
              failed: [finished, reload],
            },
          }),
      }),
  };
}

// ---- The next order

/** One order is opened at once; without any the next one is called. */
const callOrderWhenListEmpty = (
  { assignedOrders, resourceInformation }: Values,
  orders: readonly Order[] | undefined,
): Action | Nothing =>
  orders?.length
    ? openSingleAssignedOrder(orders)
    : runRequest({
        request: ResourceApi.callOrder({}),
        onSuccess: (answer) => [
          reloadDialogValue(resourceInformation),
          assignedOrdersCallOrderRouting(answer, assignedOrders),
        ],
      });
