// Giving work back, mostly with a reason.
import {
  type Action,
  type Branch,
  type ButtonOptions,
  bound,
  type Control,
  conditionalAction,
  type DialogValues,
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

/** Without a reason `cancelReason` is empty. */
export const cancelOrder = (
  key: string,
  cancelReason: OrderCancellation["cancelReason"],
  onSuccess: Branch<[OrderCommandAnswer | null]>,
): Action =>
  runRequest({
    request: ResourceApi.cancelOrder({ key, cancelOrderRequest: [{ key, cancelReason }] }),
    onSuccess,
  });

/** The reason that takes the place of the whole menu. */
export function onlyOptionOf({ cancelReasons }: Order): CancelReason | undefined {
  const [only, ...others] = cancelReasons?.filter((one) => one.onlyOptionForOrder) ?? [];
  return others.length ? undefined : only;
}

export interface CancelReasonValues {
  selectedCancelReason?: CancelReason | null;
  remark?: string | null;
  remarkValid?: boolean;
}
type Values = DialogValues<CancelReasonValues>;

/** Why can't it be done? Some reasons want to be explained. */
export const cancelReasonFields = (
  { selectedCancelReason, remark, remarkValid }: Values,
  cancelReasons: readonly CancelReason[],
): Control[] => [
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
];
export const cancelReasonButton = (
  id: string,
  { selectedCancelReason, remark, remarkValid }: Values,
  cancel: (reason: { code: string; remark?: string }) => Action,
): ButtonOptions => ({
  id,
  label: "zib.cancelOrder",
  primary: true,
  isEnabled: bound([selectedCancelReason, remarkValid], (reason, isValid) => !!reason && isValid),
  action: conditionalAction(
    [selectedCancelReason, remark],
    (reason, words) => reason && cancel({ code: reason.code, remark: words || undefined }),
  ),
});
