import { expect, test } from "vitest";
import { drive } from "#platform/testing/drive.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import type { AccessRight, FeatureFlag } from "#services/session/session.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import { yard } from "#yard";
import { VinDetailsDialog } from "./vin-details-dialog.ts";
import { VinInformationDialog } from "./vin-information-dialog.ts";

const [first, third, seventh] = [1, 3, 7].map((number) => `WTARV00000000000${number}`) as [
  string,
  string,
  string,
];

function clerk({
  rights = [],
  flags = [],
}: {
  rights?: AccessRight[];
  flags?: FeatureFlag[];
} = {}) {
  const backend = yard({ rights, flags });
  const app = drive({ send: backend.send, rights, flags });
  const counts = () =>
    ["orders-details", "Damages-list", "holds-details"].map((id) => app.show(id, "quantity"));
  return { backend, app, counts };
}

test("a scan opens the vehicle's sheet, and its counts are new whenever the user comes back", async () => {
  const { backend, app, counts } = clerk();
  await app.open(VinInformationDialog);
  await app.scan(third);
  expect([app.front, app.ribbon, counts()]).toEqual([
    "vin-details-dialog",
    { title: third, description: "Velin Nova" },
    ["1", "0", "1"],
  ]);
  await app.tap("holds-details");
  backend.change(({ units }) => {
    units.find(({ key }) => key === third)!.holds[0]!.released = true;
  });
  await app.goBack();
  expect(counts()).toEqual(["1", "0", "0"]);
  // The same one again.
  await app.goBack();
  await app.scan(third);
  expect(app.front).toBe("vin-details-dialog");
});

test("the backend replaces one block of the sheet and leaves the other", async () => {
  const { backend, app } = clerk();
  backend.next(HandlingUnitApi.getAdditionalData).answers({
    additionalData: [{ key: "handling-unit-color", name: "Dealer", value: "Nordline" }],
  });
  await app.open(VinDetailsDialog, {
    handlingUnit: { key: first, dealer: { key: "D", name: "Oak" } },
  });
  expect(app.textIn("handling-unit-color")).toBe("Nordline");
  expect([app.controls("handling-unit-eta").length, app.show("handling-unit-dealer")]).toEqual([
    0,
    "Oak",
  ]);
});

test("all orders of the vehicle are listed with their state, the open ones by themselves", async () => {
  const { backend, app } = clerk({ rights: ["ZIB.CREATE_ORDER"] });
  backend.change(({ orders }) => {
    const [order] = orders;
    for (const key of ["10", "9"])
      orders.push({ ...order!, key, nr: key, unit: third, status: "completed" });
  });
  await app.open(VinDetailsDialog, { handlingUnit: { key: third } });
  await app.tap("orders-details");
  expect(app.rows("list")).toHaveLength(1);
  await app.openTab("all-orders-tab");
  const listed = app
    .rows("list")
    .map((row) => [
      row.text("identifier" as never),
      (row.get("tags" as never) as { value: string }[])[0]?.value,
    ]);
  expect(listed).toEqual([
    ["9", "zib.orderstatus.completed"],
    ["10", "zib.orderstatus.completed"],
    ["1003", "open"],
  ]);
  await app.tap("order", 2);
  expect([app.front, app.ribbon?.title]).toEqual(["detailorderdialog", third]);
  await app.goBack();

  await app.tap("create-order");
  await app.tap("create-move-order");
  await app.choose("start-position", "Lane A1");
  await app.choose("end-position", "Lane B1");
  await app.tap("save");
  expect([app.front, app.rows("list").length]).toEqual(["vin-details-orders-dialog", 4]);
});

test("whoever finishes an order of the vehicle goes back to it, and is given no other one", async () => {
  const { backend, app } = clerk({ rights: [] });
  backend.change(({ orders }) => {
    orders.splice(0, orders.length, {
      ...orders[0]!,
      unit: third,
      status: "assigned",
      resource: "TRK-1",
    });
  });
  await app.open(VinDetailsDialog, { handlingUnit: { key: third } });
  await app.tap("orders-details");
  await app.openTab("all-orders-tab");
  await app.tap("order");
  await app.tap("complete"); // loaded
  await app.tap("complete");
  expect([app.front, app.toasts]).toEqual(["vin-details-orders-dialog", ["zib.orderIsFinished"]]);
  expect(backend.sent(ResourceApi.callOrder)).toEqual([]);
});

test("the vehicles of a vessel are fetched once and looked up without a connection", async () => {
  const { backend, app } = clerk({ flags: ["OFFLINEVININFORMATION"] });
  await app.open(VinInformationDialog);
  await app.openTab("OFFLINE_MODE_TAB");
  expect(app.control("start-offline-search").isEnabled).toBe(false);
  // It brings vehicles and takes others.
  expect(app.offered("visit-key")).toEqual(["VS1"]);
  await app.choose("visit-key", "VS1");
  await app.tap("start-offline-search");
  backend.isReachable = false;
  await app.scan("0007");
  expect([app.front, app.ribbon?.title]).toEqual(["search-offline-vin-details", seventh]);
  await app.goBack();
  await app.scan("0007");
  expect(app.ribbon?.title).toBe(seventh);
  await app.goBack();
  await app.scan("0001");
  expect(app.toasts).toEqual(["zib.unknownVin"]);
  await app.scan("WTARV");
  expect(app.rows("handling-units")).toHaveLength(5);
  await app.tap("handling-unit", 0);
  expect(app.ribbon?.title).toBe(third);
});
