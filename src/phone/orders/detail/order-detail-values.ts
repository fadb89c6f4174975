import type { PageValues } from "#library/orders/detail/paging.ts";
import type { ResourceValues } from "#library/orders/detail/resource.ts";
import type { OrderScanValues } from "#library/orders/detail/timers.ts";
import type { ConfirmationScanValues } from "#library/orders/scan/confirmation-scan.ts";
import type { Order } from "#services/orders/orders.ts";
import type { OrderContentValues } from "./order-detail-content.ts";

export interface OrderDetailValues
  extends PageValues,
    ResourceValues,
    OrderScanValues,
    ConfirmationScanValues,
    OrderContentValues {
  /** The orders of one unit are shown, not those of the resource. */
  vinInformationView?: boolean;
  isGpsEnabled?: boolean;
  /** The order that was finished last. */
  finishedOrder?: Order;
  /** A next order has been asked for: an empty list is not the end yet. */
  awaitsOrder?: boolean;
}
