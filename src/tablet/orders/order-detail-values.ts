import type { OrderScanValues } from "../../library/orders/order-scan.ts";
import type { RouteMapValues } from "../../library/orders/route-map.ts";
import type { ConfirmationScanValues } from "../../usecases/orders/confirmation-scan.ts";
import type { ShownOrderValues } from "../../usecases/orders/shown-order.ts";

export interface OrderDetailValues
  extends ShownOrderValues,
    OrderScanValues,
    ConfirmationScanValues,
    RouteMapValues {
  /** A change of it is sent to the backend. */
  newQuantity?: number;
}
