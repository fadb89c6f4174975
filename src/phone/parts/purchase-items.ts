import { getColor } from "#library/icons.ts";
import type { Tag } from "#platform";
import type { PurchaseOrderItem } from "#services/parts/purchase-order-api.ts";

/** What has still to come. */
export const openPurchaseQuantity = ({
  orderedQuantitySum,
  receivedQuantitySum,
}: PurchaseOrderItem): number => Math.max(0, orderedQuantitySum - receivedQuantitySum);

export const purchaseStatusTag = (status: string | undefined): Tag => ({
  id: `state-${status}`,
  value: status,
  color: getColor("PurchaseOrderStatus", status),
});
