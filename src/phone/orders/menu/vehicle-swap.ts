import { type CancelBranches, cancelOrder } from "#library/orders/menu/cancel-order.ts";
import {
  type Action,
  button,
  closePopover,
  type DialogValues,
  openPopover,
  popoverView,
  showToast,
  unlessAtWork,
} from "#platform";
import type { Order } from "#services/orders/orders.ts";
import { confirmOrder } from "../detail/order-detail-finish.ts";
import type { OrderDetailValues } from "../detail/order-detail-values.ts";

/** The vehicle to be taken along is not there: another one is, or none. */
export const vehicleSwapDisturbancePopover = (
  values: DialogValues<OrderDetailValues>,
  order: Order,
  { onSuccess, onError }: CancelBranches,
): Action =>
  openPopover({
    popover: () =>
      popoverView({
        id: "vehicle-swap-disturbance-popover",
        header: { title: "zib.vehicle-swap-disturbance" },
        content: [
          button({
            id: "vehicle-swap-disturbance-wrong-vehicle",
            label: "zib.vehicle-swap-disturbance-wrong-vehicle",
            action: cancelOrder(
              order.key,
              { code: "VEHICLESWAP_WRONG_VEHICLE" },
              {
                answered: closePopover(),
                onSuccess: (answer) => [
                  showToast({ message: "zib.order.cancel.toast.success.message" }),
                  onSuccess(answer),
                ],
                onError,
              },
            ),
          }),
          button({
            id: "vehicle-swap-disturbance-empty-slot",
            label: "zib.vehicle-swap-disturbance-empty-slot",
            // Not after the other answer, which gives the order back.
            action: unlessAtWork([
              closePopover(),
              confirmOrder(values, order, { vehicleSwapConfirmation: { type: "NOSWAPEMPTYSLOT" } }),
            ]),
          }),
        ],
      }),
  });
