// Where an order ends, and what is still open about it.
import type { Order } from "#platform/backend/services/records/orders.ts";

type Maybe = Order | null | undefined;

export const isUnloadType = (order: Maybe): boolean =>
  order?.subOrderType === "UNLOAD" || order?.subOrderType === "LOADUNLOAD";
export const hasVirtualEndPosition = (order: Maybe): boolean => !!order?.endPosition?.virtual;
/** The backend finds the slot within the block. */
export const hasSlotManagementBlockEndPosition = (order: Maybe): boolean =>
  order?.endPosition?.type?.toUpperCase() === "BLOCK";
/** The lane is known, the slot has to be told. */
export const hasRequiredSlotInput = (order: Maybe): boolean =>
  !!order?.endPosition?.slotRequired && !order.endSlot;

type EndsAt = "END" | "INTERIM";
const forbids = {
  END: "DISABLEFINISHATFINALEND",
  INTERIM: "DISABLEFINISHATINTERMEDIATEEND",
} as const;
/** Whether the order may end elsewhere, for good or until somebody goes on from there. */
export const mayEndElsewhere = ({ orderDisplayOptions }: Order, endsAt: EndsAt): boolean =>
  !orderDisplayOptions?.includes(forbids[endsAt]);
