// Dialogs that both builds have. What is said here is the phone's own.

import {
  collectiveOrderNextDialog,
  collectiveOrderStartDialog,
} from "#library/orders/collective-orders.ts";
import { CallAssistAtPosition } from "#library/orders/menu/assistance.ts";
import {
  type CancelBranches,
  CancelWithReason,
  cancelOrder,
} from "#library/orders/menu/cancel-order.ts";
import { ChangeTrailer, type ChangeTrailerValues } from "#library/orders/menu/trailer.ts";
import { secondaryDescription } from "#library/orders/presentation.ts";
import { standingOrderGroupSelectDialog } from "#library/orders/standing-orders/standing-order-groups.ts";
import { storageDialog } from "#library/orders/storage-dialog.ts";
import {
  type Action,
  closeDialog,
  type DialogValues,
  type DialogView,
  listItem,
  openDialog,
} from "#platform";
import type { CancelReason, Order } from "#services/orders/orders.ts";
import { AssignedOrdersDialog, OrderDetailDialog } from "../openers.ts";
import {
  afterRefusedCommand,
  goToWorkHome,
  refreshOnResourceInformationUpdate,
} from "../routing.ts";

const closePage = closeDialog({ closeModalSession: true });

export const StorageDialog = storageDialog({
  assignedOrdersDialog: AssignedOrdersDialog,
  follow: refreshOnResourceInformationUpdate,
  refused: afterRefusedCommand("SELECTION"),
});
export const CollectiveOrderNextDialog = collectiveOrderNextDialog(OrderDetailDialog);
export const CollectiveOrderStartDialog = collectiveOrderStartDialog(OrderDetailDialog);
export const StandingOrderGroupSelectDialog = standingOrderGroupSelectDialog({
  row: (order) => listItem({ title: order.nr, shortText: secondaryDescription(order) }),
  goOn: goToWorkHome,
});

export const ChangeTrailerDialog = (
  values: DialogValues<ChangeTrailerValues>,
  { order }: { order: Order },
): DialogView => ChangeTrailer(values, { id: "change-trailer-dialog", order, changed: closePage });

export const callAssistAtPosition = (order: Order): Action =>
  openDialog({
    dialog: CallAssistAtPosition,
    transition: "modal",
    parameter: { order, close: closePage },
  });

type Work = Pick<Order, "key" | "cancelReasons"> & { nr?: string };

const cancelWithReason = (
  { key, nr }: Work,
  cancelReasons: readonly CancelReason[],
  branches: CancelBranches,
): Action =>
  openDialog({
    dialog: CancelWithReason,
    transition: "modal",
    parameter: {
      id: "cancelOrder",
      buttonId: "save",
      number: nr ?? key,
      cancelReasons,
      cancel: (reason) => cancelOrder(key, reason, { ...branches, answered: closePage }),
    },
  });
/** Of any work, jobs and inventories, too. With reasons a page asks for one, else the order is given back at once. */
export const giveBack = (work: Work, branches: CancelBranches): Action =>
  work.cancelReasons?.length
    ? cancelWithReason(work, work.cancelReasons, branches)
    : cancelOrder(work.key, {}, branches);
