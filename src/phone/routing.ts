// Where the phone leads next. Every use case ends through one of these.

import { assignmentToast, tellNoOrder } from "#library/orders/assignment.ts";
import { startDialogErrorAction } from "#library/session/steps.ts";
import {
  afterRefusal,
  byStatus,
  currentOrderAction,
  currentWorkAction,
  followResource,
  isResourceInSelection,
  isResourcePaused,
  openInformed,
  restBeginner,
  statusOf,
} from "#library/shell/status-routing.ts";
import {
  type Action,
  conditionalAction,
  type DataModel,
  type Failure,
  globalValues,
  hasAccessRight,
  openDialog,
  openStartDialog,
  readAgain,
  reloadDialogValue,
  reportFailure,
  returnToDialog,
  roleAccessItemsModel,
  runRequest,
} from "#platform";
import type { AssignAnswer, Order, OrderCommandAnswer } from "#services/orders/orders.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import type { ResourceInformation } from "#services/resources/resources.ts";
import {
  AssignedOrdersDialog,
  AssignOrderScanHuDialog,
  EndBreakDialog,
  EndWaitDialog,
  FreeLoadOrdersDialog,
  OrderDetailDialog,
  PositionScanDialog,
  StorageDialog,
} from "./openers.ts";

export { isResourcePaused };

const openList = openDialog({ dialog: AssignedOrdersDialog, transition: "root" });

export function openOrder(order: Order, asRoot: boolean): Action {
  const transition = asRoot ? "root" : "forward";
  if (order.orderType?.orderMask !== "POSITIONSCAN")
    return openDialog({
      dialog: OrderDetailDialog,
      transition,
      parameter: { orderKey: order.key },
    });
  return runRequest({
    request: ResourceApi.getPositionScanInformation({ order: order.key }),
    onSuccess: (positionScanInfo) =>
      openDialog({
        dialog: PositionScanDialog,
        transition,
        parameter: {
          direction: null,
          startPosition: order.startPosition,
          startSlot: null,
          maxSlot: null,
          positionScanInfo,
          order: order.key,
        },
      }),
  });
}

export const openCurrentOrder: Action = currentOrderAction({
  list: AssignedOrdersDialog,
  openOrder,
});

/** Back to the current work. */
export const goToWorkHome: Action = currentWorkAction({
  endBreak: EndBreakDialog,
  endWait: EndWaitDialog,
  currentOrder: openCurrentOrder,
  start: openStartDialog({ onError: startDialogErrorAction }),
});

export const openDialogForResourceStatus = (
  information: ResourceInformation | null | undefined,
): Action =>
  byStatus(statusOf(information), {
    WAITING: openInformed(EndWaitDialog, information),
    PAUSED: openInformed(EndBreakDialog, information),
    otherwise: information?.assignedOrders?.length
      ? openInformed(OrderDetailDialog, information)
      : openList,
  });

/**
 * For the `onEntityUpdate` of dialogs that follow their resource: `refresh` runs while its status is one of
 * `kept`, any other leads to the current work.
 */
export const refreshOnResourceInformationUpdate = followResource(() => goToWorkHome);
/** The `onError` of commands that are given only while the resource has one of these statuses. */
export const afterRefusedCommand = afterRefusal(() => goToWorkHome);
export const beginRest = restBeginner(openDialogForResourceStatus);

// ---- After an assignment

export const afterAssignRouting = (answer: AssignAnswer | null | undefined): Action => [
  assignmentToast(answer),
  isResourceInSelection(answer?.resourceInformation)
    ? backToChoice
    : afterFinishLoadingRouting(answer),
];
/** The resource may take further orders. */
const backToChoice: Action = [returnToDialog(), readAgain];
/** To the orders that the resource has taken. */
export const afterFinishLoadingRouting = (answer: AssignAnswer | null | undefined): Action => {
  const { resourceInformation: information } = answer ?? {};
  return statusOf(information) === "BUSY"
    ? openAssigned(information?.assignedOrders)
    : openStartDialog();
};
function openAssigned([first, ...others]: readonly Order[] = []): Action {
  if (!first) return openStartDialog();
  return others.length ? openList : openDetail({ orderKey: first.key });
}
const openDetail = (parameter: { orderKey?: string }) =>
  openDialog({ dialog: OrderDetailDialog, transition: "root", parameter });

/** Orders that a resource in selection may choose from. */
export const openFreeLoadOrders: Action = conditionalAction(
  [globalValues.reloadInfo],
  (reloadInfo) =>
    openDialog({ dialog: FreeLoadOrdersDialog, transition: "root", parameter: { reloadInfo } }),
);
export function openSelection(information: ResourceInformation | undefined): Action {
  switch (information?.selectionInformation?.type) {
    case "SCANHU":
    case "MOVE":
      return openDialog({ dialog: AssignOrderScanHuDialog, transition: "root" });
    case "STORAGE":
      return openDialog({ dialog: StorageDialog, transition: "root" });
    default:
      return openFreeLoadOrders;
  }
}

/** After the menu has called the next order. Without an answer: this role is not given one. */
export function menuCallOrderRouting(answer: AssignAnswer | null): Action {
  const information = answer?.resourceInformation;
  return byStatus(statusOf(information), {
    PAUSED: openInformed(EndBreakDialog, information),
    SELECTION: openSelection(information),
    otherwise: conditionalAction([ResourceApi.getAssignedOrders({})], (orders) =>
      orders?.length === 1 ? openDetail({}) : [openList, !orders?.length && tellNoOrder(answer)],
    ),
  });
}

/** The next order was refused: who still has one in hand must get back to it. */
export const afterRefusedCall = (failure: Failure): Action => [
  reportFailure(failure),
  conditionalAction(
    [ResourceApi.getAssignedOrders({})],
    (orders) => !!orders?.length && openAssigned(orders),
  ),
];

// ---- After a cancel

type OrderList = DataModel<Order[] | undefined> | DataModel<Order[]>;

/** Nothing when no rule applies: the caller knows better where to go. */
export function afterCancelOrderRouting(
  answer: OrderCommandAnswer | null | undefined,
  orders: OrderList | null,
): Action | undefined {
  if (!answer) return reloadOrdersOrGoToStart(orders, answer);
  const { resourceInformation: information } = answer;
  if (isResourcePaused(information)) return openInformed(EndBreakDialog, information);
  if (information?.assignedOrders?.length && orders) return reloadOrdersOrGoToStart(orders, answer);
}

export const reloadOrdersOrGoToStart = (
  orders: OrderList | null,
  answer: OrderCommandAnswer | null | undefined,
): Action =>
  conditionalAction([roleAccessItemsModel()], (rights) =>
    answer && hasAccessRight(rights, "ZIB.NO_AUTOMATIC_CALL")
      ? openStartDialog()
      : orders && reloadDialogValue(orders),
  );
