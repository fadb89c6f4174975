import {
  type Action,
  type DataModel,
  reloadDialogValue,
  returnToDialog,
  runRequest,
  showToast,
} from "#platform";
import type { Order } from "#services/orders/orders.ts";
import { ServiceOrderApi } from "#services/orders/service-order-api.ts";

export type OrderFinishMode = "COMPLETE" | "CANCEL";

/**
 * Ends a service order and goes back to the unit's orders. `returnTo` is a dialog to pass on the way; where
 * neither lies below, `assignedOrders` is read again.
 */
export const serviceOrderCompleteOrCancel = (
  { key }: Order,
  mode: OrderFinishMode,
  {
    returnTo,
    assignedOrders,
  }: { returnTo?: string; assignedOrders?: DataModel<Order[] | undefined> } = {},
): Action =>
  runRequest({
    request:
      mode === "CANCEL"
        ? ServiceOrderApi.cancelServiceOrder({ serviceOrderCancelRequest: { serviceOrder: key } })
        : ServiceOrderApi.completeServiceOrder({
            serviceOrderCompleteRequest: { serviceOrder: key },
          }),
    onSuccess: [
      returnTo && returnToDialog({ dialogId: returnTo }),
      returnToDialog({ dialogId: "vin-details-orders-dialog" }),
      assignedOrders && reloadDialogValue(assignedOrders),
      showToast({ message: `zib.${mode.toLowerCase()}-service-order.toast.success.message` }),
    ],
  });
