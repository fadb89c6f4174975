/*
 * Declares two calls, one listing the picking tours of a status and one reading a single item by
 * its key, whose answer may come without the item and with only a code or message.
 */
import { operation, service } from "#platform/backend/request.ts";
import { members, type Value } from "../enumeration.ts";
import type { PickingItem, PickingTour } from "./orders.ts";

export const PickingTourStatus = members("OPEN");
export type PickingTourStatus = Value<typeof PickingTourStatus>;

export interface PickingItemAnswer {
  code?: number;
  message?: string;
  pickingItem?: PickingItem;
}

export const PickingTourApi = service("PickingTourApi", {
  getPickingTours: operation<{ status: PickingTourStatus }, { pickingTours: PickingTour[] }>(),
  getPickingItem: operation<{ key: string }, PickingItemAnswer>(),
});
