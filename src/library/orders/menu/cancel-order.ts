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
  showToast,
  textInput,
} from "#platform";
import type { GenericResult } from "#services/basics.ts";
import type {
  CancelReason,
  Order,
  OrderCancellation,
  OrderCommandAnswer,
} from "#services/orders/orders.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import { refusalOf, refusalText } from "../../commands.ts";

type Answer = OrderCommandAnswer | null;

/** What a cancel or a finish may be answered with, of whatever work. */
type Said = Partial<OrderCommandAnswer & Pick<GenericResult, "responsetype">> | null | undefined;
/**
 * Why work was neither given back nor finished, as the user reads it; nothing when it was. An answer of words alone is
 * no success: they show as they are.
 */
export function whyNotDone(
  answer: Said,
  sentence: "zib.cancelNotPossible" | "zib.finishNotPossible",
): string | undefined {
  const refusal = refusalOf(answer, "results");
  if (refusal) return refusalText(sentence, refusal);
  const { result, resourceInformation, responsetype, message } = answer ?? {};
  return result?.length || resourceInformation || responsetype ? undefined : message || undefined;
}

export interface CancelBranches {
  /** Closes what has asked for the reason, whatever the answer is. */
  answered?: Action;
  /** The work is given back. */
  onSuccess: (answer: Answer) => Action;
  /** Of a refusal. Without an answer all stays as it is, to be done again. */
  onError?: (failure: Failure) => Action;
}
/** Without a reason `cancelReason` is empty. */
export const cancelOrder = (
  key: string,
  cancelReason: OrderCancellation["cancelReason"],
  { onError, ...branches }: CancelBranches,
): Action =>
  runRequest({
    request: ResourceApi.cancelOrder({ key, cancelOrderRequest: [{ key, cancelReason }] }),
    onSuccess: onceCancelled(branches),
    onError:
      onError && ((failure) => (failure.unreachable ? reportFailure(failure) : onError(failure))),
  });

/** For the answer to any cancel. What was refused stays on its page: somebody else may be done with it. */
export const onceCancelled =
  ({ answered, onSuccess }: Pick<CancelBranches, "answered" | "onSuccess">) =>
  (answer: Answer): Action => {
    const refusal = whyNotDone(answer, "zib.cancelNotPossible");
    return [
      answered,
      refusal ? [showToast({ message: refusal, type: "ERROR" }), readBeside] : onSuccess(answer),
    ];
  };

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
    number,
    cancelReasons,
    presetsOnlyReason = true,
    cancel,
  }: {
    id: string;
    buttonId: string;
    /** Of the work, for a page: a popover is named after what it was opened for. */
    number?: string;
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
    header: { title: "zib.dialog.workOrderCancel.title", subTitle: number },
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
          destructive: true,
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
