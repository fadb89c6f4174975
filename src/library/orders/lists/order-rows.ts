// Orders in lists.
import {
  type Control,
  type ListItemOptions,
  listItem,
  matchesSearch,
  momentText,
  type NoDataInfo,
  type ThreeColumnOptions,
  threeColumnListItem,
} from "#platform";
import type { Order } from "#services/orders/orders.ts";
import {
  additionalDescription,
  getOrderTags,
  getSubOrderTypeTag,
  mainDescription,
  secondaryDescription,
} from "../presentation.ts";
import { isKnownPositionCode } from "../scan/confirmation-codes.ts";

export const matchesOrderSearch = (search: string | null | undefined, order: Order): boolean =>
  matchesSearch(
    search,
    order.nr,
    order.handlingUnit?.key,
    secondaryDescription(order),
    mainDescription(order),
    additionalDescription(order),
  ) ||
  // A scanned place stands in the search as the code that was scanned, which its name may not hold.
  isKnownPositionCode(search, [order]);

/** Several may share a code: it means one that can be seen. */
export const inSightFirst = (search: string | null | undefined, orders: readonly Order[] = []) => [
  ...orders.filter((order) => matchesOrderSearch(search, order)),
  ...orders,
];

export const assignedOrdersNoDataInfo: NoDataInfo = {
  title: "zib.noAssignedOrders",
  subTitle: "zib.noAssignedOrdersSubtitle",
  icon: "order",
};

/** A row of the phone's lists. */
export const orderRow = (order: Order, more: ListItemOptions = {}): Control =>
  listItem({
    identifier: order.nr,
    title: secondaryDescription(order),
    subTitle: mainDescription(order),
    timeInfo: momentText(order.dueTime),
    shortText: additionalDescription(order),
    tags: getOrderTags(order),
    ...more,
  });

/** A row of the tablet's lists. */
export const threeColumnOrderRow = (order: Order, more: ThreeColumnOptions = {}): Control =>
  threeColumnListItem({
    titleLeft: getSubOrderTypeTag(order),
    subtitleLeft: { text: mainDescription(order) },
    titleCenter: { text: secondaryDescription(order) },
    subtitleCenter: { text: additionalDescription(order) },
    titleRight: { text: momentText(order.dueTime), monospace: true },
    subtitleRight: { text: order.nr, monospace: true },
    ...more,
  });
