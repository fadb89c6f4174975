/*
 * Opens the order detail against a simulated yard and moves from an order without a map to one
 * that has it. It compares the drawn features with the positions the backend holds.
 */
import { expect, test } from "vitest";
import type { MapFeature } from "#platform";
import { drive } from "#platform/testing/drive.ts";
import { TransportOrderApi } from "#services/orders/transport-order-api.ts";
import { yard } from "#yard";
import { OrderDetailDialog } from "../../../phone/orders/detail/order-detail-dialog.ts";

test("an order that asks for it shows its way and the resource on a map", async () => {
  const backend = yard({
    change({ orders }) {
      // Only 501 and 507 belong to TRK-1; the other orders are taken from it.
      for (const order of orders)
        order.resource = ["501", "507"].includes(order.key) ? "TRK-1" : "";
      orders.find(({ key }) => key === "507")!.status = "assigned";
    },
  });
  const app = drive({ send: backend.send });
  await app.open(OrderDetailDialog);
  // The first order has no tabs, and its route must not even have been requested.
  expect([app.title, app.controls("order-tab"), backend.sent(TransportOrderApi.getRoute)]).toEqual([
    "1001",
    [],
    [],
  ]);
  await app.tap("nextorderbutton");
  expect([app.title, app.show("hu-code")]).toEqual(["1007", "WTARV000000000005"]);
  await app.openTab("map-tab");
  const [way, resource]: MapFeature[] = app.control("order-map").get("features");
  // Coordinates come from the backend's own positions, so the test repeats none.
  const gpsOf = (code: string) => backend.terminal.positions.find((one) => one.code === code)!.gps;
  expect(way).toMatchObject({ kind: "line", start: gpsOf("A1"), end: gpsOf("A2") });
  expect(resource).toMatchObject({ kind: "point", ...gpsOf("A1") });
  expect(app.errors).toEqual([]);
});
