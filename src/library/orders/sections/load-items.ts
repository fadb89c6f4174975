import type { LoadItem } from "#services/orders/transport-order-api.ts";

/** Every place of the load is confirmed or empty. An order without load items has nothing to check. */
export const areLoadItemsChecked = (
  information: { loaditems?: readonly LoadItem[] } | null | undefined,
): boolean =>
  !information?.loaditems?.some(({ status }) => status !== "CHECK_OK" && status !== "EMPTY");
