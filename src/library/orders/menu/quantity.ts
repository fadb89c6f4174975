// How many an order really moves.
import {
  type Action,
  type ButtonOptions,
  type DataModel,
  type Nothing,
  quantityInput,
  reloadDialogValue,
  runRequest,
  setDialogValue,
  showToast,
} from "#platform";
import type { Order } from "#services/orders/orders.ts";
import { TransportOrderApi } from "#services/orders/transport-order-api.ts";

export const canChangeQuantity = ({ quantity }: Order): boolean => (quantity ?? 0) > 1;

/** Asks how many there are; `changeQuantityAction` follows what is entered. */
export const changeQuantityEntry = (
  newQuantity: DataModel<number | undefined>,
  order: Order,
): ButtonOptions | Nothing =>
  canChangeQuantity(order) && {
    id: "changequantity-button",
    label: "zib.changeLoadedQuantity",
    action: [
      setDialogValue(newQuantity, order.quantity),
      quantityInput({
        id: "changequantity-input",
        label: "zib.changeQuantity.label",
        instruction: "zib.changeQuantity.instruction",
        data: newQuantity,
        decimals: 0,
        min: 1,
        max: order.quantity,
      }),
    ],
  };

/** The reaction to `newQuantity`. */
export const changeQuantityAction = (
  { assignedOrders }: { assignedOrders: DataModel<Order[] | undefined> },
  order: Order | undefined,
  newQuantity: number | undefined,
): Action | Nothing =>
  order &&
  (newQuantity ?? 0) > 0 &&
  newQuantity !== order.quantity &&
  runRequest({
    request: TransportOrderApi.changeQuantity({
      key: order.key,
      changeQuantityRequest: { newQuantity: newQuantity!, reason: "FULL" },
    }),
    onSuccess: [
      showToast({ message: "zib.changeQuantity.successMessage" }),
      reloadDialogValue(assignedOrders),
    ],
    onError: showToast({ message: "zib.changeQuantity.errorMessage", type: "ERROR" }),
  });
