import {
  type Action,
  type Branch,
  bound,
  button,
  closeDialog,
  conditionalAction,
  type DialogValues,
  type DialogView,
  dialogView,
  runRequest,
  select,
  textInput,
} from "#platform";
import type {
  CancelReason,
  OrderCancellation,
  OrderCommandAnswer,
} from "#platform/backend/services/records/orders.ts";
import { ResourceApi } from "#platform/backend/services/resource-api.ts";

type Answer = OrderCommandAnswer | null;

/** Gives an order back. Without a reason `cancelReason` is empty. */
export const cancelOrder = (
  key: string,
  cancelReason: OrderCancellation["cancelReason"],
  onSuccess: Branch<[Answer]>,
): Action =>
  runRequest({
    request: ResourceApi.cancelOrder({ key, cancelOrderRequest: [{ key, cancelReason }] }),
    onSuccess,
  });

interface CancelOrderValues {
  selectedCancelReason?: CancelReason | null;
  remark?: string | null;
  remarkValid?: boolean;
}
export interface CancelOrderParameters {
  workOrderKey: string;
  cancelReasons: readonly CancelReason[];
  /** Follows once the dialog has closed. */
  onCancelled: (answer: Answer) => Action;
}

/** Why can't the order be done? */
export function CancelOrderDialog(
  { selectedCancelReason, remark, remarkValid }: DialogValues<CancelOrderValues>,
  { workOrderKey, cancelReasons, onCancelled }: CancelOrderParameters,
): DialogView {
  if (cancelReasons.length === 1) selectedCancelReason.value = cancelReasons[0];
  return dialogView({
    id: "cancelOrder",
    header: { title: "zib.dialog.workOrderCancel.title" },
    content: [
      select<CancelReason>({
        id: "cancelreason",
        label: "zib.cancelReason",
        items: cancelReasons,
        title: "displayText",
        data: selectedCancelReason,
        required: true,
      }),
      textInput({
        id: "cancelremark",
        label: "zib.remark",
        data: remark,
        required: selectedCancelReason.member("requiresRemark"),
        isValid: remarkValid,
      }),
    ],
    footer: button({
      id: "save",
      label: "zib.cancelOrder",
      primary: true,
      isEnabled: bound(
        [selectedCancelReason, remarkValid],
        (reason, isValid) => !!reason && isValid,
      ),
      action: conditionalAction([selectedCancelReason, remark], (reason, words) =>
        cancelOrder(workOrderKey, { code: reason?.code, remark: words || undefined }, (answer) => [
          closeDialog({ closeModalSession: true }),
          onCancelled(answer),
        ]),
      ),
    }),
  });
}
