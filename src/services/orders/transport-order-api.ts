/*
 * Declares calls around transport orders: quantities, collective orders, documents, alternative
 * targets and trailers, dialog settings, load checks and the route. Each entry pairs an input type
 * with an answer type; these exist only for the compiler, so the real shape of an answer isn't
 * checked here. A collective order begins with `collectiveOrderStart` and moves on with
 * `collectiveOrderNext`, and both give an assignment key. A load check reads its items with
 * `getLoadItem` and sends them back with `setLoadItem`.
 */
import { type NoInput, operation, service } from "#platform/backend/request.ts";
import type {
  DialogConfiguration,
  DocumentationType,
  GenericResult,
  GpsCoordinates,
} from "../basics.ts";
import { members, type Value } from "../enumeration.ts";
import type { Position } from "../master-data/positions.ts";
import type { HandlingUnit } from "../units/handling-units.ts";
import type { ConfirmationCode, OrderDocument, SubOrderType } from "./orders.ts";

export const ChangeQuantityReason = members("FULL");
export type ChangeQuantityReason = Value<typeof ChangeQuantityReason>;

/**
 * Like `NewOrderAnswer`, this has two places for the key, at the top or inside `result`. Read
 * both, and expect that neither is filled.
 */
export interface AssignmentAnswer {
  assignmentKey?: string;
  result?: { assignmentKey?: string };
}

/**
 * Items carry no key, so the results of `setLoadItem` are matched by index: the second entry that
 * comes back belongs to the second one sent. Sorting or filtering the list in between would put
 * errors on the wrong items.
 */
export interface LoadItem {
  location: string;
  ident?: string;
  status?: LoadItemStatus;
  errorText?: string;
  confirmationCodes?: { codes: ConfirmationCode[] };
}

/**
 * READYTOCHECK and CHECKOK have values with underscores, so received text has to be compared with
 * the values, not the keys.
 */
export const LoadItemStatus = {
  UNCHECKED: "UNCHECKED",
  READYTOCHECK: "READY_TO_CHECK",
  CHECKOK: "CHECK_OK",
  ERROR: "ERROR",
  EMPTY: "EMPTY",
} as const;
export type LoadItemStatus = Value<typeof LoadItemStatus>;

export const AssignedOrdersDialogControl = members("ROUTEPOSITIONS");
export type AssignedOrdersDialogControl = Value<typeof AssignedOrdersDialogControl>;

export interface CreateDocumentationForOrderRequest {
  key?: string;
  content?: string | null;
  documentationType: DocumentationType;
  message?: string;
}

/**
 * The lists are plain strings, so names that no enumeration knows still type-check and have to be
 * tolerated. Each list may be missing.
 */
export interface AssignedOrdersDialogConfigAnswer {
  tabs?: string[];
  actions?: string[];
  dynamicContols?: string[];
}

export interface LoadItemAnswer {
  loaditems: LoadItem[];
  locationDescription?: string;
  identDescription?: string;
}

export const TransportOrderApi = service("TransportOrderApi", {
  changeQuantity: operation<
    { key: string; changeQuantityRequest: { newQuantity: number; reason: ChangeQuantityReason } },
    void
  >(),
  collectiveOrderStart: operation<
    { collectiveOrderStartRequest: { end: string } },
    AssignmentAnswer
  >(),
  collectiveOrderNext: operation<
    { key: string; collectiveOrderNextRequest: { nextposition: string } },
    AssignmentAnswer
  >(),
  createDocumentationForOrder: operation<
    { key: string; documentation: CreateDocumentationForOrderRequest },
    { code?: number }
  >(),
  getAlternativeTarget: operation<{ key: string }, { positions: Position[] }>(),
  getAlternativeTrailer: operation<{ key: string }, { trailer?: HandlingUnit[] }>(),
  setAlternativeTrailer: operation<
    { key: string; alternativeTrailerRequest: { handlingUnitKey: string } },
    GenericResult
  >(),
  /** `dynamicContols` is spelt so in this answer alone; it names `AssignedOrdersDialogControl`s. */
  getAssignedOrdersDialogConfig: operation<NoInput, AssignedOrdersDialogConfigAnswer>(),
  getTransportDetailsForStorage: operation<NoInput, DialogConfiguration>(),
  getDocumentationsForOrder: operation<{ key: string; type: DocumentationType }, OrderDocument[]>(),
  getLoadItem: operation<{ key: string }, LoadItemAnswer>(),
  /**
   * Sends location and ident of every item; `status` and `errorText` come back in the same order.
   */
  setLoadItem: operation<
    { key: string; loaditems: { loaditems: LoadItem[] } },
    { loaditems: LoadItem[] }
  >(),
  /** `key` is the order's `nr`. */
  getRoute: operation<{ key: string; subOrderType: SubOrderType }, { points: GpsCoordinates[] }>(),
});
