/*
 * Declares the calls that work through a part picking list. `getPartPickingList` reads it, its
 * items go back through `pickPartPickingItems` or `returnPartPickingItems`, and the list is then
 * completed or postponed. `setContainerBin` alone takes the list's own key instead of the order's
 * number; both are strings, so the compiler can't tell them apart.
 */
import { type NoInput, operation, service } from "#platform/backend/request.ts";
import type { GenericResult } from "../basics.ts";
import type { Value } from "../enumeration.ts";
import type { ContainerBin } from "../jobs/jobs.ts";
import type { Position } from "../master-data/positions.ts";

export interface PartPickingList {
  key: string;
  displayCode?: string;
  couldSetContainerBin?: boolean;
  containerBinToSet?: ContainerBin;
  items: PartPickingItem[];
}

/**
 * Travels both ways: the items of the list and those of a pick or return request have this type,
 * so a request repeats the part and its pickup position.
 */
export interface PartPickingItem {
  status: PartPickingItemStatus;
  part: {
    partNumber: string;
    name?: string;
    quantity: number;
    measurementUnitDisplayCode?: string;
    specificSerialNumber?: boolean;
    serialNumber?: string;
  };
  pickupPosition: Position;
  /** Only sent. */
  reportedStockQuantity?: number;
}

export const PartPickingItemStatus = {
  INSTORAGE: "IN_STORAGE",
  MISSING: "MISSING",
  PICKED: "PICKED",
  DELIVERED: "DELIVERED",
} as const;
export type PartPickingItemStatus = Value<typeof PartPickingItemStatus>;

export const PartPickingListApi = service("PartPickingListApi", {
  /** `key` is the order's `nr`, here and below. */
  getPartPickingList: operation<{ key: string }, { partPickingList: PartPickingList }>(),
  pickPartPickingItems: operation<
    { key: string; request: { items: PartPickingItem[] } },
    GenericResult
  >(),
  returnPartPickingItems: operation<
    { key: string; request: { items: PartPickingItem[] } },
    GenericResult
  >(),
  completePartPickingList: operation<{ key: string; request: NoInput }, GenericResult>(),
  postponePartPickingList: operation<{ key: string; request: NoInput }, GenericResult>(),
  /** `key` is the list's own. */
  setContainerBin: operation<{ key: string; request: { containerKey?: string } }, void>(),
});
