// Where an order ends, and what is still open about it.
import type { Order } from "#services/orders/orders.ts";

type Maybe = Order | null | undefined;

export const isUnloadType = (order: Maybe): boolean =>
  order?.subOrderType === "UNLOAD" || order?.subOrderType === "LOADUNLOAD";
export const hasVirtualEndPosition = (order: Maybe): boolean => !!order?.endPosition?.virtual;
/** The lane is known, the slot has to be told. */
export const hasRequiredSlotInput = (order: Maybe): boolean =>
  !!order?.endPosition?.slotRequired && !order.endSlot;

/** Of the planned end only the yard or a block is known. */
export const isEndFoundLater = (order: Maybe): boolean =>
  isUnloadType(order) && (hasVirtualEndPosition(order) || order?.endPosition?.type === "Block");
/** Who finishes the order has to tell where exactly it ends. */
export const isEndToBeTold = (order: Maybe): boolean =>
  isEndFoundLater(order) || (isUnloadType(order) && hasRequiredSlotInput(order));

// ---- Another end

export const hasChangeEndpositionOption = (order: Maybe): boolean =>
  isUnloadType(order) && !!order?.endPosition;

/** An order that ends elsewhere than planned is done there, or somebody goes on from there. */
export type EndPositionType = "FINAL" | "INTERIM";
const forbids = {
  FINAL: "DISABLEFINISHATFINALEND",
  INTERIM: "DISABLEFINISHATINTERMEDIATEEND",
} as const;
export const mayEndElsewhere = (
  { orderDisplayOptions }: Order,
  endPositionType: EndPositionType,
): boolean => !orderDisplayOptions?.includes(forbids[endPositionType]);
