import { expect, test } from "vitest";
import { openDialog, setGlobalValues } from "#platform";
import { beginSession } from "#platform/dialogs/session.ts";
import { drive } from "#platform/testing/drive.ts";
import { page } from "#platform/testing/samples.ts";
import { MasterDataApi } from "#services/master-data/master-data-api.ts";
import type { AccessRight } from "#services/session/session.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import { yard } from "#yard";
import { StockCheckScanVinDialog } from "../openers.ts";

const rights: AccessRight[] = [
  "ZIB.YMT.STOCKCHECK",
  "ZIB.YMT.STOCKCHECK.POSITION_SCAN_UPDATE",
  "ZIB.YMT.STOCKCHECK.POSITION_UPDATE",
];
const [first, third] = ["WTARV000000000001", "WTARV000000000003"] as const;
const check = { dialogTitle: "zib.dialog.stockCheck.title", enableBatteryCheck: false };
const move = { dialogTitle: "zib.dialog.adhocMove.title", enableBatteryCheck: true };

/** In front of vehicle 1, which is recorded in A1, slot 1. */
async function checker(mayDo = rights) {
  const backend = yard({ rights: mayDo });
  const app = drive({ send: backend.send, rights: mayDo, flags: ["GPSTRACKINGFORVIN"] });
  await app.run(setGlobalValues({ positionList: MasterDataApi.getAllPositions({}) }));
  await app.open(StockCheckScanVinDialog, check);
  await app.scan(first);
  const unit = backend.terminal.units.find(({ key }) => key === first)!;
  const sent = () =>
    backend
      .sent(HandlingUnitApi.handlingUnitPositionChange)
      .map(({ positionChangeParameter }) => positionChangeParameter);
  return { backend, app, unit, sent };
}

test("a code that names no place leaves none to be confirmed; the device tells where it was", async () => {
  const { app, sent } = await checker();
  await app.scan("WTARV000000000002");
  expect([app.toasts, app.chosen("position")]).toEqual([["bxl.actionScan.unknownValue"], []]);
  expect(app.control("confirm").isEnabled).toBe(false);
  await app.scan("B1");
  await app.moveTo(54.1, 7.95);
  await app.tap("confirm");
  expect(sent()).toEqual([
    { newPosition: "B1", gpsCoordinates: { latitude: 54.1, longitude: 7.95 } },
  ]);
});

test("what is recorded needs one tap, and the next vehicle can be scanned", async () => {
  const { app, sent } = await checker(["ZIB.YMT.STOCKCHECK"]);
  expect([app.chosen("position"), app.textIn("slot")]).toEqual([["Lane A1"], "1"]);
  expect(app.control("position").isReadonly).toBe(true);
  await app.tap("confirm");
  expect([app.front, app.toasts]).toEqual([
    "stock-check-scan-vin-dialog",
    ["zib.positionConfirmedSuccessfully"],
  ]);
  expect(sent()).toEqual([{ newPosition: "A1", newSlot: "1" }]);
  await app.scan(first);
  expect(app.front).toBe("stock-check-vin-information");
});

test("consent to an occupied slot holds for that slot alone", async () => {
  const { app, unit, sent } = await checker();
  await app.scan("A1-2");
  await app.tap("confirm");
  expect(app.toasts).toEqual(["WTARV000000000002 stands in A1 2"]);
  expect(app.show("confirm", "label")).toBe("zib.stock-check.confirm-blocked-position");
  await app.type("slot", "3");
  expect(app.show("confirm", "label")).toBe("zib.ConfirmPosition");
  await app.tap("confirm");
  expect(app.toasts).toEqual([`${third} stands in A1 3`]);
  await app.tap("confirm");
  expect([app.front, unit.place]).toEqual([
    "stock-check-scan-vin-dialog",
    { position: "A1", slot: 3 },
  ]);
  expect(sent()).toEqual([
    { newPosition: "A1", newSlot: "2" },
    { newPosition: "A1", newSlot: "3" },
    { newPosition: "A1", newSlot: "3", confirmationCode: "CONFIRMOCCUPIED" },
  ]);
});

test("a refusal that comes late is no consent for what the user has chosen meanwhile", async () => {
  const { backend, app } = await checker();
  await app.scan("A1-2");
  backend.next(HandlingUnitApi.handlingUnitPositionChange).waits(5);
  app.tapNow("confirm");
  await app.type("slot", "3");
  await app.pass(6);
  expect(app.show("confirm", "label")).toBe("zib.ConfirmPosition");
});

test("a missing driver is asked for, and goes out with the same change", async () => {
  const { app, unit, sent } = await checker();
  await app.choose("position", "Truck 1");
  expect(app.textIn("slot")).toBe("");
  await app.tap("confirm");
  expect([app.popover, app.toasts]).toEqual(["driver-scan-popover", []]);
  await app.scan("D-17");
  expect([app.popover, app.front, app.toasts]).toEqual([
    undefined,
    "stock-check-scan-vin-dialog",
    ["zib.positionConfirmedSuccessfully"],
  ]);
  expect(sent()).toEqual([{ newPosition: "L1" }, { newPosition: "L1", driver: "D-17" }]);
  expect(unit.place).toEqual({ position: "L1" });
});

test("a refused driver is forgotten; the question stays, and what was entered stays below it", async () => {
  const { backend, app, sent } = await checker();
  await app.choose("position", "Truck 1");
  await app.tap("confirm");
  const refuses = () =>
    backend.next(HandlingUnitApi.handlingUnitPositionChange).fails({ message: "Unknown driver" });
  refuses();
  await app.scan("D-17");
  expect([app.popover, app.toasts]).toEqual(["driver-scan-popover", ["Unknown driver"]]);
  await app.goBack();
  expect(app.chosen("position")).toEqual(["Truck 1"]);
  await app.tap("confirm");
  expect([sent().at(-1), app.popover]).toEqual([{ newPosition: "L1" }, "driver-scan-popover"]);
});

test("a move begins without a place, and an empty battery sends the vehicle to be charged", async () => {
  const moves: AccessRight[] = ["ZIB.YMT.ADHOC_MOVE", ...rights.slice(1)];
  const { backend, app, unit } = await checker(moves);
  const begin = () =>
    app.run(
      openDialog({
        dialog: StockCheckScanVinDialog,
        transition: "root",
        parameter: move,
        contextManipulator: (context) => {
          context.useCase = 0;
        },
      }),
    );
  await begin();
  await app.scan(first);
  expect([app.title, app.chosen("position")]).toEqual(["zib.dialog.adhocMove.title", []]);
  await app.type("slot", "4");
  await app.choose("position", "Lane B1");
  expect(app.textIn("slot")).toBe("4");

  backend.change(() => {
    unit.needsBatteryCheck = true;
  });
  await begin();
  await app.scan(first);
  expect(app.front).toBe("technical-check-dialog");
  await app.type("battery-level", "60");
  await app.tap("confirm-handling-unit-data");
  expect([app.front, app.toasts]).toEqual([
    "stock-check-vin-information",
    ["zib.batteryLevel.confirmed"],
  ]);
  await app.goBack();
  await app.type("battery-level", "5");
  // Another level would make another order.
  backend.next(HandlingUnitApi.updateHandlingUnit).losesAnswer();
  await app.tap("confirm-handling-unit-data");
  expect(app.control("battery-level").isReadonly).toBe(true);
  await app.tap("confirm-handling-unit-data");
  expect(app.toasts).toEqual(["zib.batteryLevel.tooLow"]);
  expect([app.dialogs, app.ribbon]).toEqual([
    ["detailorderdialog"],
    { title: first, description: "Lane A1 → Processing buffer" },
  ]);
});

test("once the check is left, the device is not asked where it is, whoever signs in next", async () => {
  const { app } = await checker();
  await app.open(page("elsewhere"));
  const next = (featureFlags: string[]) =>
    beginSession({ userName: "next", connectionType: "YMT", featureFlags });
  for (const flags of [[], ["GPSTRACKINGFORVIN"]]) await app.run(next(flags));
  expect(app.isLocated).toBe(false);
});
