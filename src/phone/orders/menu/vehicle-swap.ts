import { cancelOrder } from "#library/orders/menu/cancel-order.ts";
import {
  type Action,
  button,
  closePopover,
  type DialogValues,
  openPopover,
  popoverView,
  setDialogValue,
  showToast,
} from "#platform";
import type { Order, OrderCommandAnswer } from "#services/orders/orders.ts";
import type { OrderDetailValues } from "../detail/order-detail-values.ts";

/** The vehicle to be taken along is not there: another one is, or none. */
export const vehicleSwapDisturbancePopover = (
  values: DialogValues<OrderDetailValues>,
  { key }: Order,
  onCancelled: (answer: OrderCommandAnswer | null) => Action,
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
            action: cancelOrder(key, { code: "VEHICLESWAP_WRONG_VEHICLE" }, (answer) => [
              closePopover(),
              showToast({ message: "zib.order.cancel.toast.success.message" }),
              onCancelled(answer),
            ]),
          }),
          button({
            id: "vehicle-swap-disturbance-empty-slot",
            label: "zib.vehicle-swap-disturbance-empty-slot",
            action: [
              setDialogValue(values.vehicleSwapConfirmation, { type: "NOSWAPEMPTYSLOT" }),
              setDialogValue(values.confirmed, true),
              closePopover(),
            ],
          }),
        ],
      }),
  });
