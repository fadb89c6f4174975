import { expect, test } from "vitest";
import { setLocalStorageValues } from "#platform";
import { drive } from "#platform/testing/drive.ts";
import type { AccessRight } from "#services/session/session.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import { yard } from "#yard";
import { HuInformationSearchDialog } from "./shared-dialogs.ts";

const rights: AccessRight[] = ["ZIB.HU_INFORMATION"];
const [first, second] = ["WTARV000000000001", "WTARV000000000002"] as const;

function worker() {
  const backend = yard({ rights });
  const app = drive({ send: backend.send, rights });
  const unit = (key: string) => backend.terminal.units.find((one) => one.key === key)!;
  return { backend, app, unit };
}

test("a unit is found by its place, put right, and sent on; its orders are counted anew", async () => {
  const { app, backend, unit } = worker();
  await app.run(setLocalStorageValues({ needsResource: true }));
  await app.open(HuInformationSearchDialog);
  await app.choose("hu-position", "Lane A1");
  await app.tap("hu-information-search-button");
  expect([app.front, app.rows("search-result-containers").length]).toEqual([
    "hu-information-result-dialog",
    4,
  ]);
  await app.tap("unit", 1);
  expect([app.ribbon?.title, app.show("open-orders", "quantity")]).toEqual([second, "1"]);

  app.openContextMenu();
  await app.chooseEntry("update-position-container");
  expect([app.show("current-position"), app.control("update-position").isEnabled]).toEqual([
    "A1",
    false,
  ]);
  await app.choose("actual-position", "Lane B2");
  await app.tap("update-position");
  expect([app.front, app.show("hu-position"), unit(second).place]).toEqual([
    "hu-information-dialog",
    "Lane B2-1",
    { position: "B2", slot: 1 },
  ]);

  app.openContextMenu();
  await app.chooseEntry("create-move-container");
  expect(app.chosen("startposition")).toEqual(["Lane B2"]);
  await app.tap("create-move");
  expect(app.toasts).toEqual(["zib.selectPosition"]);
  await app.choose("targetposition", "Lane A2");
  app.tapNow("create-and-self-assign");
  app.tapNow("create-move");
  await app.settle();
  expect([app.front, app.toasts]).toEqual([
    "hu-information-dialog",
    ["zib.orderCreatedAndAssignedToMe"],
  ]);
  const orders = () => backend.terminal.orders.filter((order) => order.unit === second);
  expect([orders().length, orders()[1]]).toMatchObject([2, { start: "B2", end: "A2" }]);
  expect(app.show("open-orders", "quantity")).toBe("2");
  orders()[1]!.status = "cancelled";
  await app.tap("open-orders");
  expect(app.rows("list")).toHaveLength(1);
});

test("who looks up one unit after the other, by code and by place, finds each of them", async () => {
  const { app } = worker();
  await app.open(HuInformationSearchDialog);
  const found: unknown[] = [];
  for (const code of [first, second]) {
    await app.scan(code);
    found.push(app.ribbon?.title);
    await app.goBack();
    await app.choose("hu-position", "Lane A2");
    await app.tap("hu-information-search-button");
    found.push(app.rows("search-result-containers").length);
    await app.goBack();
  }
  expect(found).toEqual([first, 2, second, 2]);
  // A part of a code is searched for at the place that is still chosen.
  await app.typeCode("hu-information-search-single-scan", "WTARV");
  expect(app.rows("search-result-containers").length).toBe(2);
});

test("an occupied place and a missing driver are asked back", async () => {
  const { app, backend, unit } = worker();
  await app.open(HuInformationSearchDialog);
  await app.scan(first);
  app.openContextMenu();
  await app.chooseEntry("update-position-container");
  await app.choose("actual-position", "Truck 1");
  await app.tap("update-position");
  await app.scan("D-17");
  expect([app.front, unit(first).place]).toEqual(["hu-information-dialog", { position: "L1" }]);

  app.openContextMenu();
  await app.chooseEntry("update-position-container");
  await app.choose("actual-position", "Lane B1");
  const change = HandlingUnitApi.handlingUnitPositionChange;
  backend.next(change).fails({ code: "CONFIRMOCCUPIED", message: "B1 is full" });
  await app.tap("update-position");
  await app.answer(true);
  expect([app.front, unit(first).place]).toEqual([
    "hu-information-dialog",
    { position: "B1", slot: 1 },
  ]);
  expect(backend.sent(change).map((sent) => sent.positionChangeParameter)).toEqual([
    { newPosition: "L1" },
    { newPosition: "L1", driver: "D-17" },
    { newPosition: "B1" },
    { newPosition: "B1", confirmationCode: "CONFIRMOCCUPIED" },
  ]);
});

test.each([
  [first, "hu-information-dialog"],
  ["CON-1", "hu-Container-information-dialog"],
  ["RC-1", "hu-railcar-information-dialog"],
])("a scan of %s opens the page of its kind", async (code, dialog) => {
  const { app } = worker();
  await app.open(HuInformationSearchDialog);
  await app.scan(code);
  expect([app.front, app.ribbon?.title]).toEqual([dialog, code]);
});
