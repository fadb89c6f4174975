import { withoutResource } from "#library/orders/detail/resource.ts";
import {
  type CancelBranches,
  CancelWithReason,
  cancelOrder,
  onceCancelled,
} from "#library/orders/menu/cancel-order.ts";
import {
  type Action,
  closePopover,
  type Popover,
  returnToDialog,
  runRequest,
  showToast,
  text,
} from "#platform";
import { JobApi } from "#services/jobs/job-api.ts";
import type { Job } from "#services/jobs/jobs.ts";
import type { Order, OrderCommandAnswer } from "#services/orders/orders.ts";
import {
  afterRefusedCommand,
  isResourceInSelection,
  isResourcePaused,
  isResourceWaiting,
  openDialogForResourceStatus,
  pushEndBreakActions,
} from "../../routing.ts";

type Answer = OrderCommandAnswer | null;

/** Gives back an order. `onCancelled` takes the place of the usual routing. */
export const CancelOrderPopover =
  (
    order: Order,
    onCancelled = (answer: Answer) => cancelResultRouting(answer, order.nr),
  ): Popover<object> =>
  (values) =>
    CancelWithReason(values, {
      ...popoverIds,
      cancelReasons: order.cancelReasons ?? [],
      cancel: (cancelReason) =>
        cancelOrder(order.key, cancelReason, {
          ...cancelBranches(order, onCancelled),
          answered: closePopover(),
        }),
    });

/** Gives back a job. */
export const CancelJobPopover =
  (
    { key, jobClassification, cancelReasons = [] }: Job,
    onCancelled = (answer: Answer) => cancelResultRouting(answer, key),
  ): Popover<object> =>
  (values) =>
    CancelWithReason(values, {
      ...popoverIds,
      cancelReasons,
      presetsOnlyReason: false,
      cancel: (cancelReason) =>
        runRequest({
          request: JobApi.cancelJob({ jobKey: key, request: { jobClassification, cancelReason } }),
          onSuccess: onceCancelled({ answered: closePopover(), onSuccess: onCancelled }),
        }),
    });
const popoverIds = { id: "cancel-order-popover", buttonId: "cancel-order-button" };

export const cancelBranches = (
  order: Order,
  onSuccess = (answer: Answer) => cancelResultRouting(answer, order.nr),
): CancelBranches => ({ onSuccess, onError: afterRefusedCommand("BUSY", "FREE") });

/** Tells that the work with this number is given back, and goes on with what is next. */
function cancelResultRouting(answer: Answer, number: string | undefined): Action {
  const { result, resourceInformation: information } = answer ?? {};
  if (isResourcePaused(information)) return pushEndBreakActions([], information);
  const isElsewhere = isResourceWaiting(information) || isResourceInSelection(information);
  const goOn: Action = [
    showToast({ message: text("zib.orderCancelSuccess", number) }),
    result && isElsewhere && openDialogForResourceStatus(information),
    answer && !result && returnToDialog(),
  ];
  return answer && !information
    ? withoutResource(
        "Trigger logout because of missing resource information in cancel order response",
        goOn,
      )
    : goOn;
}
