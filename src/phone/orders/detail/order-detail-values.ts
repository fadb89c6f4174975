import type { PageValues } from "#library/orders/detail/paging.ts";
import type { ResourceValues } from "#library/orders/detail/resource.ts";
import type { OrderScanValues } from "#library/orders/detail/timers.ts";
import type { QuantityValues } from "#library/orders/menu/quantity.ts";
import type { ConfirmationScanValues } from "#library/orders/scan/confirmation-scan.ts";
import type { FinishOrderData, Order } from "#services/orders/orders.ts";
import type { OrderContentValues } from "./order-detail-content.ts";

export interface OrderDetailValues
  extends PageValues,
    ResourceValues,
    QuantityValues,
    OrderScanValues,
    ConfirmationScanValues,
    OrderContentValues {
  /** The orders of one unit are shown, not those of the resource. */
  vinInformationView?: boolean;
  /** Starts a finish when it turns true; unset it waits for the next one. */
  confirmed?: boolean;
  /** The same for a service order. */
  confirmedCps?: boolean;
  isGpsEnabled?: boolean;
  /** For the next finish. */
  vehicleSwapConfirmation?: FinishOrderData["vehicleSwapConfirmation"];
  /** The next finish also reports the unit full that the order ends in. */
  reportsFull?: boolean;
  /** The order that was finished last. */
  finishedOrder?: Order;
  /** A next order has been asked for: an empty list is not the end yet. */
  awaitsOrder?: boolean;
}
