import {
  type CancelReasonValues,
  cancelOrder,
  cancelReasonButton,
  cancelReasonFields,
} from "#library/orders/menu/cancel-order.ts";
import {
  type Action,
  button,
  closeDialog,
  type DialogValues,
  type DialogView,
  dialogView,
} from "#platform";
import type { CancelReason, OrderCommandAnswer } from "#services/orders/orders.ts";

export interface CancelOrderParameters {
  workOrderKey: string;
  cancelReasons: readonly CancelReason[];
  /** Follows once the dialog has closed. */
  onCancelled: (answer: OrderCommandAnswer | null) => Action;
}

export function CancelOrderDialog(
  values: DialogValues<CancelReasonValues>,
  { workOrderKey, cancelReasons, onCancelled }: CancelOrderParameters,
): DialogView {
  if (cancelReasons.length === 1) values.selectedCancelReason.value = cancelReasons[0];
  return dialogView({
    id: "cancelOrder",
    header: { title: "zib.dialog.workOrderCancel.title" },
    content: cancelReasonFields(values, cancelReasons),
    footer: button(
      cancelReasonButton("save", values, (reason) =>
        cancelOrder(workOrderKey, reason, (answer) => [
          closeDialog({ closeModalSession: true }),
          onCancelled(answer),
        ]),
      ),
    ),
  });
}
