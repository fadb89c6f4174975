import { refusalOf } from "#library/commands.ts";
import { Logger } from "#library/logger.ts";
import {
  type CancelReasonValues,
  cancelOrder,
  cancelReasonButton,
  cancelReasonFields,
} from "#library/orders/menu/cancel-order.ts";
import {
  type Action,
  actionBar,
  closePopover,
  conditionalAction,
  type DialogValues,
  localStorageValue,
  logoutAction,
  type Popover,
  popoverView,
  reloadDialogValue,
  returnToDialog,
  runRequest,
  showToast,
  text,
} from "#platform";
import { JobApi } from "#services/jobs/job-api.ts";
import type { Job } from "#services/jobs/jobs.ts";
import type { Order, OrderCommandAnswer } from "#services/orders/orders.ts";
import {
  isResourceInSelection,
  isResourcePaused,
  isResourceWaiting,
  openDialogForResourceStatus,
  pushEndBreakActions,
} from "../../routing.ts";

type Answer = OrderCommandAnswer | null;
/** Of the dialog that shows the order. */
type Caller = DialogValues<{ assignedOrders?: Order[]; currentOrder?: Order }>;

/** Gives back the caller's current order, or the job. `onCancelled` takes the place of the usual routing. */
export const CancelOrderPopover =
  (caller: Caller, job?: Job, onCancelled?: (answer: Answer) => Action): Popover<object> =>
  (values: DialogValues<CancelReasonValues>) => {
    // Kept: a push may bring another order on the screen below.
    const order = caller.currentOrder.value;
    const cancelReasons = (job ?? order)?.cancelReasons ?? [];
    if (!job && cancelReasons.length === 1) values.selectedCancelReason.value = cancelReasons[0];
    const routing =
      onCancelled ??
      ((answer: Answer) => cancelResultRouting(answer, caller, job ? job.key : order?.nr));
    return popoverView({
      id: "cancel-order-popover",
      header: { title: "zib.dialog.workOrderCancel.title" },
      resizable: false,
      content: cancelReasonFields(values, cancelReasons),
      footer: actionBar({
        id: "popover-actions",
        actions: [
          cancelReasonButton("cancel-order-button", values, (cancelReason) =>
            job
              ? runRequest({
                  request: JobApi.cancelJob({
                    jobKey: job.key,
                    request: { jobClassification: job.jobClassification, cancelReason },
                  }),
                  onSuccess: routing,
                })
              : cancelOrder(order?.key ?? "", cancelReason, routing),
          ),
        ],
      }),
    });
  };

/** Closes the popover, tells what has become of the work with this number, and goes on with what is next. */
export function cancelResultRouting(
  answer: Answer,
  { assignedOrders }: Caller,
  number: string | undefined,
): Action {
  const { result, resourceInformation: information } = answer ?? {};
  const reload = reloadDialogValue(assignedOrders);
  const refusal = refusalOf(answer, "results");
  const refused =
    refusal && showToast({ message: text("zib.cancelNotPossible", refusal), type: "ERROR" });
  if (isResourcePaused(information))
    return [closePopover(), refused, pushEndBreakActions([], information)];
  const isElsewhere = isResourceWaiting(information) || isResourceInSelection(information);
  const goOn: Action = [
    !refused && showToast({ message: text("zib.orderCancelSuccess", number) }),
    result && isElsewhere ? openDialogForResourceStatus(information) : reload,
    answer && !result && returnToDialog(),
  ];
  return [closePopover(), refused, answer && !information ? unlessResourceIsLost(goOn) : goOn];
}

/** Who works without a resource has no information about one; everybody else is signed out. */
const unlessResourceIsLost = (goOn: Action): Action =>
  conditionalAction([localStorageValue<boolean>("needsResource")], (needsResource) => {
    if (!needsResource) return goOn;
    Logger.warn("Trigger logout because of missing resource information in cancel order response");
    return logoutAction;
  });
