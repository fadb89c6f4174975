/*
 * Declares the calls for ordered parts and for parts in storage. Purchase orders and their items
 * are found by `orderReference`; stored parts are looked up, moved or reported as damaged by
 * `partNo`. Photos come second, because they need a number from an earlier answer:
 * `editPurchaseItem` gives the one for `uploadDamagePhotos`, and `reportPartsDamage` the one for
 * `uploadPartsDamagePhotos`. Either number may be missing, and then the photos have nothing to be
 * attached to.
 */
import { operation, service } from "#platform/backend/request.ts";
import { members, type Value } from "../enumeration.ts";

export interface PurchaseOrder {
  orderReference: string;
  pendingOrderedQuantity: number;
  orderStatus?: string;
}

export interface PurchaseOrderItem {
  nr: string;
  partNr: string;
  purchaseOrderNumber: string;
  itemStatus: PurchaseItemStatus;
  orderedQuantitySum: number;
  receivedQuantitySum: number;
  changed: boolean;
}

export const PurchaseItemStatus = members("ORDERED", "REQUESTED", "RECEIVED");
export type PurchaseItemStatus = Value<typeof PurchaseItemStatus>;

export interface StoragePart {
  quantity: number;
  /**
   * May be missing while `quantity` is there, so don't rely on this list to work out a total.
   */
  storagePositions?: StoredQuantity[];
}

export interface StoredQuantity {
  /** A code. */
  position: string;
  quantity: number;
}

export interface EditPurchaseItemRequest {
  actualorderedQuantitySum: number;
  storagePosition: string;
  /**
   * The damage fields are optional because an item can be edited without any damage.
   * `ReportPartsDamageRequest` requires position, reason and count, so the compiler catches a gap
   * there but not here.
   */
  damagePosition?: string;
  damageReason?: string;
  damageCount?: number;
  remark?: string;
}

export interface ChangePartsStoragePositionRequest {
  currentStoragePosition: string;
  newStoragePosition: string;
  quantity?: number;
}

export interface ReportPartsDamageRequest {
  storagePosition: string;
  damagePosition: string;
  damageReason: string;
  damageCount: number;
  remark?: string;
}

export const PurchaseOrderApi = service("PurchaseOrderApi", {
  /** "" asks for all. */
  getPurchaseOrders: operation<{ orderReference: string }, { purchaseOrders: PurchaseOrder[] }>(),
  getPurchaseOrderItems: operation<
    { orderReference: string },
    { purchaseOrderItems: PurchaseOrderItem[] }
  >(),
  editPurchaseItem: operation<
    { purchaseItemNr: string; editPurchaseItemRequest: EditPurchaseItemRequest },
    { purchaseItemDetailNr?: string }
  >(),
  /** One upload for each photo. */
  uploadDamagePhotos: operation<{ purchaseItemDetailNr: string; photo: { photo: string } }, void>(),
  receivePurchaseItems: operation<
    { orderReference: string; receivePurchaseItemsRequest: { purchaseItemsIds: string[] } },
    void
  >(),
  getStoragePart: operation<{ partNo: string }, { part: StoragePart }>(),
  changePartsStoragePosition: operation<
    { partNo: string; changeStoragePositionRequest: ChangePartsStoragePositionRequest },
    void
  >(),
  reportPartsDamage: operation<
    { partNo: string; partsDamageRequest: ReportPartsDamageRequest },
    { reportedDamageNo?: string }
  >(),
  /** One upload for each photo. */
  uploadPartsDamagePhotos: operation<
    { reportedDamageNo: string; photo: { photo: string } },
    void
  >(),
});
