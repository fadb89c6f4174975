import {
  type Action,
  bound,
  button,
  type Control,
  conditionalAction,
  type DialogValues,
  type Nothing,
  observeActive,
  type Readable,
  reloadDialogValue,
  setDialogValue,
} from "#platform";
import type { Order } from "#services/orders/orders.ts";
import type { ResourceInformation } from "#services/resources/resources.ts";
import {
  currentOrderFromList,
  indexOfOrder,
  nextOrderIndex,
  orderAtIndex,
  previousOrderIndex,
} from "./paging.ts";

export interface ShownOrderValues {
  resourceInformation?: ResourceInformation | null;
  assignedOrders?: Order[];
  /** Always one of the full list; paging writes it. */
  currentIndex: number;
  currentOrder?: Order;
  /** Of the order on screen; before the first list has come, of the one to begin with. */
  orderKey?: string;
}

/** Shows one order of the list, and keeps to it however often the list is read again. */
export function showOneOrder(
  values: DialogValues<ShownOrderValues>,
  {
    whenGone,
    onEmpty,
    onOther,
  }: {
    /** What takes the place of an order that is no longer in the list. */
    whenGone: "first" | "neighbour";
    onEmpty: () => Action | Nothing;
    /** Another order has come on the screen. */
    onOther: () => Action | Nothing;
  },
) {
  const { assignedOrders, currentIndex, currentOrder, orderKey } = values;
  currentIndex.value = -1;
  observeActive([assignedOrders, orderKey, currentIndex], (orders, key, index) => {
    const order = currentOrderFromList(orders, key, whenGone === "first" ? -1 : index);
    return [
      setDialogValue(currentOrder, order),
      setDialogValue(currentIndex, indexOfOrder(order, orders)),
      !orders?.length && onEmpty(),
    ];
  });
  observeActive([currentIndex, assignedOrders], (index, orders) => {
    const order = orderAtIndex(index, orders);
    return order && setDialogValue(currentOrder, order);
  });
  observeActive([currentOrder, orderKey], (order, before) => [
    order?.key !== before && onOther(),
    order && setDialogValue(orderKey, order.key),
  ]);
}

/** What stands on the screen. Until the orders have been read it is the one that was known before. */
export const orderOnScreen = ({
  assignedOrders,
  currentOrder,
  orderKey,
}: DialogValues<ShownOrderValues>): Readable<Order | undefined> =>
  bound(
    [currentOrder, assignedOrders, orderKey],
    (order, orders, key) => order ?? currentOrderFromList(orders, key, -1),
  );

/** The resource comes first: its status may lead away from the orders. */
export const readAgain = (values: DialogValues<ShownOrderValues>): Action => [
  reloadDialogValue(values.resourceInformation),
  reloadDialogValue(values.assignedOrders),
];

/** To the next order that is shown in one direction; off where there is none. */
export const orderPageButton = (
  {
    assignedOrders,
    currentIndex,
  }: DialogValues<Pick<ShownOrderValues, "assignedOrders" | "currentIndex">>,
  id: string,
  direction: "previous" | "next",
): Control => {
  const step = direction === "next" ? nextOrderIndex : previousOrderIndex;
  return button({
    id,
    icon: direction,
    label: `zib.${direction}Order`,
    isEnabled: bound(
      [currentIndex, assignedOrders],
      (index, orders) => step(index, orders) !== index,
    ),
    action: conditionalAction([currentIndex, assignedOrders], (index, orders) =>
      setDialogValue(currentIndex, step(index, orders)),
    ),
  });
};
