// How many an order really moves.
import {
  type Action,
  type ButtonOptions,
  bound,
  callbackAction,
  type DataModel,
  modelOf,
  type Nothing,
  quantityInput,
  reportFailure,
  runRequest,
  showToast,
} from "#platform";
import type { Order } from "#services/orders/orders.ts";
import { TransportOrderApi } from "#services/orders/transport-order-api.ts";

export const canChangeQuantity = ({ quantity }: Order): boolean => (quantity ?? 0) > 1;

type AssignedOrders = DataModel<Order[] | undefined>;

export const changeQuantityEntry = (
  order: Order,
  assignedOrders: AssignedOrders,
): ButtonOptions | Nothing =>
  canChangeQuantity(order) && {
    id: "changequantity-button",
    label: "zib.changeLoadedQuantity",
    action: askForQuantity(order, assignedOrders),
  };

/** The office may change the planned quantity while the user counts. */
const askForQuantity = (order: Order, assignedOrders: AssignedOrders): Action =>
  callbackAction(() => {
    const planned = bound(
      [assignedOrders],
      (orders) => (orders?.find(({ key }) => key === order.key) ?? order).quantity,
    );
    const before = planned.value;
    const newQuantity = modelOf<number | undefined>(before);
    return [
      quantityInput({
        id: "changequantity-input",
        label: "zib.changeQuantity.label",
        instruction: "zib.changeQuantity.instruction",
        data: newQuantity,
        decimals: 0,
        min: 1,
        max: planned,
      }),
      callbackAction(() => {
        const { value } = newQuantity;
        return !!value && value !== before && changeQuantity(order, value);
      }),
    ];
  });

const changeQuantity = ({ key }: Order, newQuantity: number) =>
  runRequest({
    request: TransportOrderApi.changeQuantity({
      key,
      changeQuantityRequest: { newQuantity, reason: "FULL" },
    }),
    onSuccess: showToast({ message: "zib.changeQuantity.successMessage" }),
    onError: ({ message, ...failure }) =>
      reportFailure({ ...failure, message: message || "zib.changeQuantity.errorMessage" }),
  });
