import { hasAccessRight, type RoleAccessItem } from "#platform";
import type { Order } from "#services/orders/orders.ts";

export const canChangeTrailer = (rights: readonly RoleAccessItem[], order: Order): boolean =>
  hasAccessRight(rights, "ZIB.TRAILER_CHANGE") && order.handlingUnit?.type === "TRAILER";
