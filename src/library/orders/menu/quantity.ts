// How many an order really moves.
import {
  type ButtonOptions,
  type DataModel,
  type DialogValues,
  type Nothing,
  observe,
  quantityInput,
  reloadDialogValue,
  runRequest,
  setDialogValue,
  showToast,
} from "#platform";
import type { Order } from "#services/orders/orders.ts";
import { TransportOrderApi } from "#services/orders/transport-order-api.ts";

export const canChangeQuantity = ({ quantity }: Order): boolean => (quantity ?? 0) > 1;

export interface QuantityValues {
  /** What has been entered. `sendNewQuantity` follows it. */
  newQuantity?: number;
}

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

/** Tells the backend how many there are of the order on screen. */
export const sendNewQuantity = ({
  newQuantity,
  currentOrder,
  assignedOrders,
}: DialogValues<QuantityValues & { currentOrder?: Order; assignedOrders?: Order[] }>) =>
  observe([newQuantity, currentOrder], (quantity, order) => {
    if (!order || !quantity || quantity <= 0 || quantity === order.quantity) return;
    return runRequest({
      request: TransportOrderApi.changeQuantity({
        key: order.key,
        changeQuantityRequest: { newQuantity: quantity, reason: "FULL" },
      }),
      onSuccess: [
        showToast({ message: "zib.changeQuantity.successMessage" }),
        reloadDialogValue(assignedOrders),
      ],
      onError: showToast({ message: "zib.changeQuantity.errorMessage", type: "ERROR" }),
    });
  });
