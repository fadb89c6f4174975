// Dialogs that both builds have. What is said here is the phone's own.

import { collectiveOrderNextDialog } from "#library/orders/finish/collective-order-next-dialog.ts";
import { CallAssistAtPosition } from "#library/orders/menu/assistance.ts";
import { CancelWithReason, cancelOrder } from "#library/orders/menu/cancel-order.ts";
import { type Action, closeDialog, openDialog, showToast } from "#platform";
import type { CancelReason, Order, OrderCommandAnswer } from "#services/orders/orders.ts";
import { OrderDetailDialog } from "../openers.ts";

const closePage = closeDialog({ closeModalSession: true });

export const CollectiveOrderNextDialog = collectiveOrderNextDialog(OrderDetailDialog);

export const callAssistAtPosition = (order: Order): Action =>
  openDialog({
    dialog: CallAssistAtPosition,
    transition: "modal",
    parameter: { order, close: closePage },
  });

type OnCancelled = (answer: OrderCommandAnswer | null) => Action;
/** `onCancelled` follows once the page has closed. */
export const cancelWithReason = (
  key: string,
  cancelReasons: readonly CancelReason[],
  onCancelled: OnCancelled,
): Action =>
  openDialog({
    dialog: CancelWithReason,
    transition: "modal",
    parameter: {
      id: "cancelOrder",
      buttonId: "save",
      cancelReasons,
      cancel: (reason) => cancelOrder(key, reason, (answer) => [closePage, onCancelled(answer)]),
    },
  });
/** With reasons a page asks for one, else the order is given back at once. */
export const giveBack = (
  { key, cancelReasons }: Pick<Order, "key" | "cancelReasons">,
  onCancelled: OnCancelled,
): Action =>
  cancelReasons?.length
    ? cancelWithReason(key, cancelReasons, onCancelled)
    : cancelOrder(key, {}, onCancelled, showToast({ message: "zib.serverError", type: "ERROR" }));
