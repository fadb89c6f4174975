import type { PageValues } from "#library/orders/detail/paging.ts";
import type { ResourceValues } from "#library/orders/detail/resource.ts";
import type { OrderScanValues } from "#library/orders/detail/timers.ts";
import type { ConfirmationScanValues } from "#library/orders/scan/confirmation-scan.ts";
import type { RouteMapValues } from "#library/orders/sections/route-map.ts";

export interface OrderDetailValues
  extends PageValues,
    ResourceValues,
    OrderScanValues,
    ConfirmationScanValues,
    RouteMapValues {}
