// Where an order ends, and what is still open about it.
import type { Order } from "#services/orders/orders.ts";

type Maybe = Order | null | undefined;

export const isUnloadType = (order: Maybe): boolean =>
  order?.subOrderType === "UNLOAD" || order?.subOrderType === "LOADUNLOAD";
export const hasVirtualEndPosition = (order: Maybe): boolean => !!order?.endPosition?.virtual;
/** The backend finds the slot within the block. */
export const hasSlotManagementBlockEndPosition = (order: Maybe): boolean =>
  order?.endPosition?.type === "Block";
/** The lane is known, the slot has to be told. */
export const hasRequiredSlotInput = (order: Maybe): boolean =>
  !!order?.endPosition?.slotRequired && !order.endSlot;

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
