// Giving work back, mostly with a reason.
import {
  type Action,
  actionBar,
  bound,
  conditionalAction,
  type DialogValues,
  type DialogView,
  dialogView,
  type Failure,
  readBeside,
  reportFailure,
  runRequest,
  select,
  textInput,
} from "#platform";
import type {
  CancelReason,
  Order,
  OrderCancellation,
  OrderCommandAnswer,
} from "#services/orders/orders.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import { refusalOf } from "../../commands.ts";

export interface CancelBranches {
  onSuccess: (answer: OrderCommandAnswer | null) => Action;
  /** Of a refusal. Without an answer all stays as it is, to be done again. */
  onError?: (failure: Failure) => Action;
}
/** Without a reason `cancelReason` is empty. */
export const cancelOrder = (
  key: string,
  cancelReason: OrderCancellation["cancelReason"],
  { onSuccess, onError }: CancelBranches,
): Action =>
  runRequest({
    request: ResourceApi.cancelOrder({ key, cancelOrderRequest: [{ key, cancelReason }] }),
    // Somebody else may be done with the order.
    onSuccess: (answer) => [refusalOf(answer, "results") && readBeside, onSuccess(answer)],
    onError:
      onError && ((failure) => (failure.unreachable ? reportFailure(failure) : onError(failure))),
  });

/** The reason that takes the place of the whole menu. */
export function onlyOptionOf({ cancelReasons }: Order): CancelReason | undefined {
  const [only, ...others] = cancelReasons?.filter((one) => one.onlyOptionForOrder) ?? [];
  return others.length ? undefined : only;
}

// ---- With a reason

interface CancelReasonValues {
  selectedCancelReason?: CancelReason | null;
  remark?: string | null;
  remarkValid?: boolean;
}

/**
 * Asks why the work can't be done; where the backend knows no reasons, only whether it is so. The phone opens it as a page,
 * the tablet as a popover.
 */
export function CancelWithReason(
  values: DialogValues<CancelReasonValues>,
  {
    id,
    buttonId,
    cancelReasons,
    presetsOnlyReason = true,
    cancel,
  }: {
    id: string;
    buttonId: string;
    cancelReasons: readonly CancelReason[];
    presetsOnlyReason?: boolean;
    cancel: (reason: OrderCancellation["cancelReason"]) => Action;
  },
): DialogView {
  const { selectedCancelReason, remark, remarkValid } = values;
  if (presetsOnlyReason && cancelReasons.length === 1)
    selectedCancelReason.value = cancelReasons[0];
  return dialogView({
    id,
    header: { title: "zib.dialog.workOrderCancel.title" },
    content: [
      select<CancelReason>({
        id: "cancelreason",
        label: "zib.cancelReason",
        items: cancelReasons,
        title: "displayText",
        data: selectedCancelReason,
        required: true,
        hidden: !cancelReasons.length,
      }),
      textInput({
        id: "cancelremark",
        label: "zib.remark",
        data: remark,
        required: selectedCancelReason.member("requiresRemark"),
        isValid: remarkValid,
      }),
    ],
    footer: actionBar({
      id: "popover-actions",
      actions: [
        {
          id: buttonId,
          label: "zib.cancelOrder",
          primary: true,
          isEnabled: bound(
            [selectedCancelReason, remarkValid],
            (reason, isValid) => (!!reason || !cancelReasons.length) && isValid,
          ),
          action: conditionalAction([selectedCancelReason, remark], (reason, words) =>
            cancel({ code: reason?.code, remark: words || undefined }),
          ),
        },
      ],
    }),
  });
}
