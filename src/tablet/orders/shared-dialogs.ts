// Dialogs that both builds have. What is said here is the tablet's own.

import {
  collectiveOrderNextDialog,
  collectiveOrderStartDialog,
} from "#library/orders/collective-orders.ts";
import { startLoadingDialog } from "#library/orders/loading/start-loading-dialog.ts";
import { CallAssistAtPosition } from "#library/orders/menu/assistance.ts";
import { ChangeTrailer } from "#library/orders/menu/trailer.ts";
import { secondaryDescription } from "#library/orders/presentation.ts";
import { standingOrderGroupSelectDialog } from "#library/orders/standing-orders/standing-order-groups.ts";
import { storageDialog } from "#library/orders/storage-dialog.ts";
import { type Action, closePopover, openPopover, threeColumnListItem } from "#platform";
import type { Order } from "#services/orders/orders.ts";
import { AssignedOrdersDialog, OrderDetailDialog } from "../openers.ts";
import {
  afterRefusedCommand,
  refreshOnResourceInformationUpdate,
  startWithBestOrder,
} from "../routing.ts";

export const StorageDialog = storageDialog({
  assignedOrdersDialog: AssignedOrdersDialog,
  follow: refreshOnResourceInformationUpdate,
  refused: afterRefusedCommand("SELECTION"),
});
export const CollectiveOrderNextDialog = collectiveOrderNextDialog(OrderDetailDialog);
export const CollectiveOrderStartDialog = collectiveOrderStartDialog(OrderDetailDialog);
export const StandingOrderGroupSelectDialog = standingOrderGroupSelectDialog({
  row: (order) =>
    threeColumnListItem({
      titleLeft: { text: order.nr },
      titleCenter: { text: secondaryDescription(order) },
    }),
  goOn: startWithBestOrder(),
});

export const StartLoadingHandlingUnitDialog = startLoadingDialog("LOADING");
export const StartUnloadingHandlingUnitDialog = startLoadingDialog("UNLOADING");

export const callAssistAtPosition = (order: Order): Action =>
  openPopover({ popover: CallAssistAtPosition, parameters: { order, close: closePopover() } });
export const changeTrailer = (order: Order): Action =>
  openPopover({
    popover: ChangeTrailer,
    parameters: {
      id: "change-trailer-popover",
      order,
      changed: closePopover(),
    },
  });
