import type { Order } from "#services/orders/orders.ts";

/** An order as tests need it: they name only what matters to them. */
export const order = (more: Partial<Order> = {}): Order => ({
  key: "501",
  nr: "1001",
  status: "assigned",
  subOrderType: "UNLOAD",
  ...more,
});
