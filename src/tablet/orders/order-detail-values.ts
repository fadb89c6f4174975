import type { OrderScanValues } from "#library/orders/order-scan.ts";
import type { RouteMapValues } from "#library/orders/route-map.ts";
import type { ConfirmationScanValues } from "../../usecases/orders/confirmation-scan.ts";
import type { OrderPapers } from "../../usecases/orders/order-detail-values.ts";
import type { ShownOrderValues } from "../../usecases/orders/shown-order.ts";

export interface OrderDetailValues
  extends ShownOrderValues,
    OrderScanValues,
    ConfirmationScanValues,
    RouteMapValues,
    Pick<OrderPapers, "handlingUnitDamages"> {
  /** The order wants the scan of what is moved and that of a place. */
  doubleScan: boolean;
  /** A change of it is sent to the backend. */
  newQuantity?: number;
}
