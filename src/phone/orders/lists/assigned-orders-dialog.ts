import { refusalText } from "#library/commands.ts";
import { callNextOrder } from "#library/orders/assignment.ts";
import { shownOf } from "#library/orders/detail/paging.ts";
import {
  type FinishRoutes,
  finishFromList,
  finishHandler,
} from "#library/orders/finish/finish-order.ts";
import {
  type AssignedOrdersValues,
  assignedOrdersContent,
  prepareAssignedOrders,
} from "#library/orders/lists/assigned-orders.ts";
import { orderRow } from "#library/orders/lists/order-rows.ts";
import {
  type OrderListScan,
  type OrderListScanValues,
  orderListScan,
} from "#library/orders/scan/list-scan.ts";
import type { ReloadIntervals } from "#library/session/session-values.ts";
import { isResourcePaused, openInformed } from "#library/shell/status-routing.ts";
import {
  type Action,
  actionBar,
  bound,
  type Control,
  column,
  conditionalAction,
  type DialogValues,
  type DialogView,
  dialogView,
  hasAccessRight,
  heading,
  openDialog,
  openStartDialog,
  readBeside,
  reloadDialogValue,
  roleAccessItemsModel,
  setDialogValue,
  showToast,
  textLabel,
  unlessHeld,
  whileMissing,
} from "#platform";
import type { FinishOrderData, Order, SubOrderType } from "#services/orders/orders.ts";
import { EndBreakDialog } from "../../openers.ts";
import {
  afterRefusedCommand,
  openFreeLoadOrders,
  openOrder,
  refreshOnResourceInformationUpdate,
} from "../../routing.ts";
import {
  afterLastOrder,
  assignedOrdersCallOrderRouting,
  readAssignedOrders,
} from "../next-order.ts";
import { ChangeEndPositionRouteDialog } from "./change-end-position-route-dialog.ts";

type Values = DialogValues<AssignedOrdersValues & OrderListScanValues>;

const extendedRight = "ZIB.ZJ.EXTENDED_ASSIGNEDORDERS_DIALOG";

/** All orders of the resource, to choose from, and to finish without opening each. */
export function AssignedOrdersDialog(
  values: Values,
  { reloadInfo }: { reloadInfo?: ReloadIntervals },
): DialogView {
  const { assignedOrders } = values;
  const rights = roleAccessItemsModel();
  prepareAssignedOrders(values, reloadInfo?.PASSIGNEDORDERS);
  const scan: OrderListScan = orderListScan(values, (order, data) =>
    finishListed(values, scan, order, [data]),
  );

  return dialogView({
    id: "assignedordersdialog",
    header: { title: "zib.assignedorders.title" },
    reads: [assignedOrders, values.resourceInformation, whileMissing(values.dialogConfigResponse)],
    refreshAction: readOrCall(values),
    onEntityUpdate: (entity) => {
      switch (entity) {
        case "NEWORDERSAVAILABLE":
          return reloadDialogValue(values.resourceInformation);
        case "RESOURCEINFORMATION":
          return refreshOnResourceInformationUpdate(
            ["BUSY", "FREE"],
            unlessHeld([
              reloadDialogValue(values.resourceInformation),
              conditionalAction([rights], (items) =>
                hasAccessRight(items, "ZIB.NO_AUTOMATIC_CALL")
                  ? reloadDialogValue(assignedOrders)
                  : readOrCall(values),
              ),
            ]),
          );
        case "CALLORDER":
          return unlessHeld(
            callNextOrder({
              onSuccess: (answer) => assignedOrdersCallOrderRouting(answer, assignedOrders),
            }),
          );
      }
    },
    content: assignedOrdersContent(values, {
      listItem: assignedOrderListItem,
      finish: (listed, records, finished) => finishListed(values, scan, listed, records, finished),
      above: routeInformation(values),
      searchesPosition: true,
    }),
    footer: bound([assignedOrders, rights], (all, items) => {
      const orders = shownOf(all);
      const [first] = orders;
      if (first?.routeInformations) return routeActions(values, scan, first, orders);
      const field = scan.assignedOrdersScanControl(first);
      return hasAccessRight(items, extendedRight) && field;
    }),
  });
}

// ---- The list

export const assignedOrderListItem = (order: Order): Control =>
  orderRow(order, { action: openOrder(order, true) });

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

/** On a tour all orders of a stop are finished together: those that the user has before him. */
function routeActions(
  values: Values,
  scan: OrderListScan,
  first: Order,
  orders: readonly Order[],
): Control {
  const { subOrderType = "LOADUNLOAD", routeInformations } = first;
  const options = routeInformations?.options ?? [];
  const finishAll = (ending: readonly Order[], more: Partial<FinishOrderData> = {}) =>
    ending[0] &&
    finishListed(
      values,
      scan,
      ending[0],
      ending.map(({ key }) => ({ key, ...more })),
    );
  return actionBar({
    id: "assignedorders_actionbar",
    actions: [
      subOrderType === "UNLOAD" &&
        options.includes("ALTERNATIVETARGET") && {
          id: "assignedorders-alternative-target",
          label: "zib.assignedorders.alternative-target.label",
          isEnabled: values.isRead,
          action: openDialog({
            dialog: ChangeEndPositionRouteDialog,
            transition: "modal",
            parameter: {
              order: first,
              // The office may have withdrawn some of them meanwhile.
              onChosen: (position, slot) =>
                conditionalAction([values.assignedOrders], (now) =>
                  finishAll(
                    orders.filter(({ key }) => now?.some((one) => one.key === key)),
                    {
                      alternativeTarget: position.code,
                      alternativeSlot: slot,
                      lastStep: false,
                    },
                  ),
                ),
            },
          }),
        },
      {
        id: "assignedorders-finish-all",
        label: allLabels[subOrderType] ?? "zib.subOrder.loadUnload.plural",
        primary: true,
        isEnabled: bound(
          [values.isRead],
          (isRead) => isRead && !options.includes("FINISHORDERDISABLED"),
        ),
        action: finishAll(orders),
      },
    ],
  });
}

/** `listed` gives its key to the command, and `finished` tells whether the orders were loaded. */
const finishListed = (
  values: Values,
  scan: OrderListScan,
  listed: Order,
  records: FinishOrderData[],
  finished = listed,
): Action =>
  finishFromList(
    values.assignedOrders,
    listed,
    records,
    finishHandler(afterListFinishRouting(values, scan, finished)),
  );

function afterListFinishRouting(
  { assignedOrders, search }: Values,
  scan: OrderListScan,
  order: Order,
): FinishRoutes {
  const finished = showToast({
    about: order.key,
    message: order.subOrderType === "LOAD" ? "zib.orderIsLoaded" : "zib.orderIsFinished",
  });
  const reload = [reloadDialogValue(assignedOrders), scan.leavePosition];
  const begin = [setDialogValue(search, ""), reloadDialogValue(assignedOrders)];
  return {
    order,
    // Asked in the order's own dialog: here nobody knows which of the orders is meant.
    confirm: ({ message }) => [
      showToast({ message: refusalText("zib.finishNotPossible", message), type: "ERROR" }),
      readBeside,
    ],
    afterRefusal: afterRefusedCommand("BUSY", "FREE"),
    finished,
    reload,
    leave: (information) =>
      isResourcePaused(information) && [openInformed(EndBreakDialog, information), finished],
    withoutOrders: (last) =>
      afterLastOrder(last, "assigned orders", {
        finished,
        unknown: reload,
        withoutCall: [finished, begin],
        nextOrder: {
          selection: () => [openFreeLoadOrders, finished],
          none: [openStartDialog(), finished],
          otherwise: [finished, begin],
        },
      }),
  };
}

// ---- The next order

/** Without any order the next one is called. */
const readOrCall = ({ assignedOrders, resourceInformation }: Values): Action =>
  readAssignedOrders(
    assignedOrders,
    callNextOrder({
      onSuccess: (answer) => [
        reloadDialogValue(resourceInformation),
        assignedOrdersCallOrderRouting(answer, assignedOrders),
      ],
    }),
  );
