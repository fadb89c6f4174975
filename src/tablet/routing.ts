// Where the tablet leads next: the backend says what the resource works on.

import { withoutResource } from "#library/orders/detail/resource.ts";
import {
  afterRefusal,
  byStatus,
  currentOrderAction,
  currentWorkAction,
  followResource,
  type InformedDialog,
  openInformed,
  restBeginner,
} from "#library/shell/status-routing.ts";
import {
  type Action,
  openDialog,
  openStartDialog,
  runRequest,
  setLocalStorageValues,
  showToast,
} from "#platform";
import type { Order } from "#services/orders/orders.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import type { ResourceInformation } from "#services/resources/resources.ts";
import {
  AssignedOrdersDialog,
  AvailableOrdersDialog,
  EndBreakDialog,
  EndWaitDialog,
  OrderDetailDialog,
  StorageDialog,
} from "./openers.ts";

export {
  isResourceInSelection,
  isResourcePaused,
  isResourceWaiting,
} from "#library/shell/status-routing.ts";

const selectionDialog = ({ selectionInformation }: ResourceInformation) =>
  selectionInformation?.type === "STORAGE" ? StorageDialog : AvailableOrdersDialog;
/** For a resource that chooses its work itself. */
export const openSelection = (information: ResourceInformation): Action =>
  openDialog({ dialog: selectionDialog(information), transition: "root" });

export const dialogForResourceStatus = (information: ResourceInformation): InformedDialog =>
  byStatus(information.resourceStatus, {
    WAITING: EndWaitDialog,
    PAUSED: EndBreakDialog,
    SELECTION: selectionDialog(information),
    otherwise: information.assignedOrders?.length ? OrderDetailDialog : AssignedOrdersDialog,
  });
/** Who has no resource any more is signed out; who works without one stays where he is. */
export const openDialogForResourceStatus = (
  information: ResourceInformation | null | undefined,
): Action =>
  information
    ? openInformed(dialogForResourceStatus(information), information)
    : withoutResource(
        "Trigger logout because of missing resource information (tablet routing)",
        showToast({ message: "zib.withoutResource", type: "INFO" }),
      );

/** For the `onEntityUpdate` of dialogs that follow their resource: `refresh` runs while its status is one of `kept`. */
export const refreshOnResourceInformationUpdate = followResource(openDialogForResourceStatus);
/** The `onError` of commands that are given only while the resource has one of these statuses. */
export const afterRefusedCommand = afterRefusal(openDialogForResourceStatus);
export const beginRest = restBeginner(openDialogForResourceStatus);

/** Adds what a resource that is paused after an order step needs. */
export const pushEndBreakActions = (
  actions: readonly Action[],
  information: ResourceInformation | undefined,
): Action => [
  ...actions,
  setLocalStorageValues({ ispaused: true }),
  openInformed(EndBreakDialog, information),
];

/** The list of all orders, above the one on screen or in its place. */
export const openAssignedOrdersDialog = (asRoot = false): Action =>
  openDialog({ dialog: AssignedOrdersDialog, transition: asRoot ? "root" : "forward" });

export const openOrder = (order: Order, asRoot: boolean): Action =>
  order.orderType?.orderMask === "POSITIONSCAN"
    ? runRequest({
        request: ResourceApi.getPositionScanInformation({ order: order.key }),
        // There is no position scan on the tablet.
        onSuccess: showToast({ message: "Show me the Position Scan" }),
      })
    : openDialog({
        dialog: OrderDetailDialog,
        transition: asRoot ? "root" : "forward",
        parameter: { orderKey: order.key },
      });

/** After a wait, or a call of standing orders. */
export const startWithBestOrder = (): Action =>
  currentWorkAction({
    endBreak: EndBreakDialog,
    endWait: EndWaitDialog,
    currentOrder: currentOrderAction({ list: AssignedOrdersDialog, openOrder }),
    start: openStartDialog(),
  });
