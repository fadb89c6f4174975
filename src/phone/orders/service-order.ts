import { type Action, reportFailure, returnToDialog, runRequest, showToast } from "#platform";
import type { Order } from "#services/orders/orders.ts";
import { ServiceOrderApi } from "#services/orders/service-order-api.ts";

export type OrderFinishMode = "COMPLETE" | "CANCEL";

/**
 * Ends a service order and goes back to the unit's orders. `returnTo` is a dialog to pass on the way; where
 * neither lies below, the page is read again.
 */
export const serviceOrderCompleteOrCancel = (
  order: Order,
  mode: OrderFinishMode,
  returnTo?: string,
): Action => {
  const { key: serviceOrder } = order;
  return runRequest({
    request:
      mode === "CANCEL"
        ? ServiceOrderApi.cancelServiceOrder({ serviceOrderCancelRequest: { serviceOrder } })
        : ServiceOrderApi.completeServiceOrder({ serviceOrderCompleteRequest: { serviceOrder } }),
    onSuccess: [
      returnTo && returnToDialog({ dialogId: returnTo }),
      returnToDialog({ dialogId: "vin-details-orders-dialog" }),
      showToast({ message: `zib.${mode.toLowerCase()}-service-order.toast.success.message` }),
    ],
    onError: reportFailure,
  });
};
