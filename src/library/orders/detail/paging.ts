// Stepping through the orders of a resource. An index is always one of the full list.
import type { Order } from "#services/orders/orders.ts";

type Orders = readonly Order[] | null | undefined;
type IsHidden = (order: Order, orders: readonly Order[]) => boolean;

/** The unit is loaded before it is unloaded: the second half of its order waits. */
export const isHiddenOrder = (order: Order, orders: Orders): boolean =>
  order.subOrderType === "UNLOAD" &&
  !!orders?.some(({ nr, subOrderType }) => nr === order.nr && subOrderType === "LOAD");

/** The next order that is shown in one direction; without one the index stays, and the button is off. */
function step(index: number, by: 1 | -1, orders: Orders, isHidden: IsHidden): number {
  const list = orders ?? [];
  for (let next = index + by; next >= 0 && next < list.length; next += by)
    if (!isHidden(list[next]!, list)) return next;
  return index;
}
export const previousOrderIndex = (index: number, orders: Orders, isHidden = isHiddenOrder) =>
  step(index, -1, orders, isHidden);
export const nextOrderIndex = (index: number, orders: Orders, isHidden = isHiddenOrder) =>
  step(index, 1, orders, isHidden);

/** The very record of the list: a copy would count as another order. */
export const orderAtIndex = (index: number, orders: Orders): Order | undefined => orders?.[index];

export const indexOfOrder = (
  order: Pick<Order, "key"> | null | undefined,
  orders: Orders,
): number => orders?.findIndex(({ key }) => key === order?.key) ?? -1;

/**
 * Which order to show of a list that may be new: the one asked for by key, number or record, else the one in
 * its place, else the first.
 */
export function currentOrderFromList(
  orders: Orders,
  wanted: string | Pick<Order, "key"> | null | undefined,
  index: number,
): Order | undefined {
  const key = typeof wanted === "string" ? wanted : wanted?.key;
  const isShown = (order: Order | undefined) => order && !isHiddenOrder(order, orders);
  const found = key
    ? (orders?.find((order) => order.key === key) ?? orders?.find((order) => order.nr === key))
    : undefined;
  const inPlace = orderAtIndex(index, orders);
  return found ?? (isShown(inPlace) ? inPlace : orders?.find(isShown));
}
