// How an order reads, the same in the detail, in lists and in titles.

import { type Control, type Icon, type Ribbon, type Tag, tagBar } from "#platform";
import type { Color } from "#services/basics.ts";
import type { Order, SubOrderType, WorkOrderStatus } from "#services/orders/orders.ts";
import { displayNameOf, displayVin } from "../formatters.ts";
import { getColor, getIcon } from "../icons.ts";

type Maybe = Order | null | undefined;

// ---- Texts

/** What is moved. */
export function secondaryDescription(order: Maybe): string {
  const unit = order?.handlingUnit;
  if (!unit) return order?.orderType?.name ?? "";
  return unit.type === "VEHICLE" ? displayVin(unit) : displayNameOf(unit);
}
export const startOf = (order: Maybe): string =>
  order?.startName || displayNameOf(order?.startPosition);
export const endOf = (order: Maybe): string => order?.endName || displayNameOf(order?.endPosition);
/** Where from and where to. */
export const mainDescription = (order: Maybe): string =>
  [startOf(order), endOf(order)].filter(Boolean).join(" → ");
export const additionalDescription = (order: Maybe): string =>
  order?.remark || String(order?.additionalDetail?.value ?? "");

const subOrderTypes: Record<SubOrderType, { text: string; color: Color }> = {
  LOAD: { text: "zib.subOrder.load", color: "green" },
  UNLOAD: { text: "zib.subOrder.unload", color: "blue" },
  LOADUNLOAD: { text: "zib.subOrder.loadUnload", color: "turquoise" },
  SUPPLY: { text: "zib.subOrder.supply", color: "orange" },
};
const subOrderType = (order: Maybe) =>
  subOrderTypes[order?.subOrderType ?? "LOAD"] ?? subOrderTypes.LOAD;
/** A text key; with ".button" it reads as done. */
export const subOrderTypeText = (order: Maybe): string => subOrderType(order).text;
export const subOrderTypeColor = (order: Maybe): Color =>
  order?.subOrderType ? subOrderType(order).color : "grey";

export const orderStatusText = (order: Maybe): string =>
  order?.status ? `zib.orderstatus.${order.status}` : "";

/** The strip below the title. An order without a key is none. */
export const formatOrderRibbon = (order: Maybe): Ribbon | undefined =>
  order?.key
    ? {
        title: secondaryDescription(order) || order.nr,
        description: mainDescription(order),
        color: subOrderTypeColor(order),
      }
    : undefined;

// ---- Tags and icons

export const getSubOrderTypeTag = (order: Maybe): Tag => ({
  id: "suborderbadge",
  value: subOrderTypeText(order),
  color: subOrderTypeColor(order),
});
/** What is special about an order. */
export const getOrderTags = (order: Maybe): Tag[] => {
  const special = [
    [order?.collective, "zib.orderTag.collectiveOrder"],
    [order?.multipleTour, "zib.orderTag.multipletourOrder"],
    [order?.orderRetourOption, "zib.orderTag.retourOrder"],
    [order?.vehicleSwapOrder, "zib.orderTag.vehicleSwap"],
    [documentationIsMissing(order), "zib.ordertag.documentationDetails"],
  ] as const;
  return [
    getSubOrderTypeTag(order),
    ...special.flatMap(([holds, value]) => (holds ? { value } : [])),
  ];
};
export const getStatusTag = (order: Maybe): Tag => ({
  id: "orderstatus",
  value: orderStatusText(order),
  color: getColor("OrderStatus", order?.status),
});
/** Without badges only the status. */
export const getTagBarRow = (order: Maybe, showBadges: boolean): Control =>
  tagBar({ tags: [getStatusTag(order), ...(showBadges ? getOrderTags(order) : [])] });

export const priorityIcon = (order: Maybe): Icon | undefined =>
  order?.priority && {
    id: "icon-order-priority",
    glyph: getIcon("Priority", order.priority),
    color: getColor("Priority", order.priority),
  };
/** Of the orders that can be taken only one that must wait stands out. */
export const blockedIcon = (order: Maybe): Icon | undefined =>
  hasStatus(order, "blocked")
    ? { id: "icon-order-blocked", glyph: "pause", color: "red" }
    : undefined;

// ---- What holds for an order

export const hasStatus = (order: Maybe, ...statuses: readonly WorkOrderStatus[]): boolean =>
  !!order && statuses.includes(order.status);
/** A document that has to be there before the order may end. */
export const documentationIsMissing = (order: Maybe): boolean =>
  !!order?.documentationDetails?.documentationsFields?.some(
    ({ mandatory, dataAvailable }) => mandatory && !dataAvailable,
  );
