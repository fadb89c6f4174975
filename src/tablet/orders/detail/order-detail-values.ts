import type { PageValues } from "#library/orders/detail/paging.ts";
import type { ResourceValues } from "#library/orders/detail/resource.ts";
import type { OrderScanValues } from "#library/orders/detail/timers.ts";
import type { QuantityValues } from "#library/orders/menu/quantity.ts";
import type { ConfirmationScanValues } from "#library/orders/scan/confirmation-scan.ts";
import type { DamagesAndHolds } from "#library/orders/sections/damages-and-holds.ts";
import type { RouteMapValues } from "#library/orders/sections/route-map.ts";

export interface OrderDetailValues
  extends PageValues,
    ResourceValues,
    QuantityValues,
    OrderScanValues,
    ConfirmationScanValues,
    RouteMapValues,
    Pick<DamagesAndHolds, "handlingUnitDamages"> {
  /** The order wants the scan of what is moved and that of a place. */
  doubleScan: boolean;
}
