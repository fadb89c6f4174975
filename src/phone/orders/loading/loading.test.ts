import { expect, test } from "vitest";
import { drive } from "#platform/testing/drive.ts";
import type { AccessRight, FeatureFlag } from "#services/session/session.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import { TruckApi } from "#services/visits/truck-api.ts";
import { yard } from "#yard";
import { vin } from "../../../../yard/first/units.ts";
import {
  LoadCargoScanMasterDialog,
  StartLoadingHandlingUnitDialog,
  StartUnloadingHandlingUnitDialog,
  TruckLoadingOverviewDialog,
} from "../../openers.ts";

function loader(rights: AccessRight[], flags: FeatureFlag[] = []) {
  const backend = yard({ rights, flags });
  const unit = (key: string) => backend.terminal.units.find((one) => one.key === key)!;
  return { backend, app: drive({ send: backend.send, rights, flags }), unit };
}

test.each([
  ["RC-1", 0],
  ["TRL-1", 1],
])("what is known of %s stands on a card; without anything there is none", async (key, cards) => {
  const { app } = loader(["ZIB.LOADCARGO"]);
  await app.open(LoadCargoScanMasterDialog);
  await app.scan(key);
  expect([app.front, app.controls("master-handling-unit").length]).toEqual([
    "load-cargo-overview-dialog",
    cards,
  ]);
});

test("cargo is loaded on its trailer, which leaves with all its seals and data", async () => {
  const { app, backend, unit } = loader(
    ["ZIB.LOADCARGO", "ZIB.LOADCARGO.SEALS", "ZIB.UPDATE_TRAILER"],
    ["USENEWHANDLINGUNITCOMPLETELOADINGAPI"],
  );
  unit("TRL-1").seals = ["S-0"];
  await app.open(LoadCargoScanMasterDialog, { handlingunitKey: "TRL-9" });
  await app.tap("scan-master-continue");
  expect(app.toasts).toEqual(["zib.unkownVin"]);
  await app.scan("TRL-1");
  expect(app.front).toBe("load-cargo-overview-dialog");

  await app.scan("PKG-2");
  await app.scan("CON-2");
  expect(app.rows("loaded-cargo").map((row) => row.text("title" as never))).toEqual([
    "CON-2",
    "PKG-2",
  ]);
  await app.tap("right-unlink-cargo");
  expect([unit("PKG-2").place, unit("CON-2").place]).toEqual([
    { parent: "TRL-1" },
    { position: "Y1" },
  ]);
  await app.type("remark", "4");

  await app.openTab("seal-scan-tab");
  for (const seal of ["S-1", "S-2", "S-3"]) await app.scan(seal);
  for (const seal of ["S-0", "S-2"]) await app.tap(`remove-seal-${seal}`);
  app.openContextMenu();
  await app.chooseEntry("update-trailer");
  await app.type("tyres", "New");
  await app.tap("save-trailer-data");
  expect(app.textIn("tyres")).toBe("New");
  expect(app.rows("seals-list")).toHaveLength(2);

  backend.next(HandlingUnitApi.completeLoadingWithSeals).losesAnswer();
  await app.tap("complete-loading");
  await app.tap("complete-loading");
  expect(unit("TRL-1")).toMatchObject({
    seals: ["S-1", "S-3"],
    loadingCompleted: true,
    additionalData: [
      { key: "tyres", value: "New" },
      { key: "remark", value: "4" },
    ],
  });
  expect(app.control("complete-loading").isEnabled).toBe(false);
});

test("a vehicle goes on a truck, and off it, only when the user says so", async () => {
  const { app, backend, unit } = loader(["ZIB.YMT.TRUCKLOADING"]);
  await app.open(TruckLoadingOverviewDialog);
  await app.tap("truck-TK2");
  await app.scan(vin(12));
  await app.answer(false);
  expect(backend.sent(TruckApi.addVinToTruck)).toEqual([]);
  await app.scan(vin(12));
  await app.answer(true);
  expect(app.toasts).toEqual(["zib.truck-loading-detail.scan-vin.success"]);
  await app.scan(vin(12));
  await app.answer(true);
  expect([app.toasts, app.sounds.at(-1)]).toEqual([
    [`${vin(12)} is on this truck already`],
    "ERROR",
  ]);
  await app.scan(vin(2));
  await app.answer(true);
  await app.tap("zib-truck-loading-detail-remove-vin");
  await app.answer(true);
  await app.scan(vin(2));
  await app.answer(true);
  backend.change(() => {
    unit(vin(2)).place = { position: "L1" };
  });
  await app.tap("zib-truck-loading-detail-remove-vin");
  await app.answer(true);
  // A colleague was quicker.
  expect(app.rows("zib-truck-loading-detail-vin-list")).toHaveLength(1);
  await app.tap("truck-loading-detail-finish-button");
  expect([app.dialogs, app.rows("zib-truck-loading-finish-vin-list").length]).toEqual([
    ["truck-loading-overview-dialog", "truck-loading-finish-dialog"],
    1,
  ]);
  expect(unit(vin(2)).place).toEqual({ position: "L1" });
});

test("cargo after cargo is scanned, whatever the list takes", async () => {
  const { app, backend, unit } = loader(["ZIB.LOADCARGO"]);
  await app.open(LoadCargoScanMasterDialog);
  await app.scan("TRL-1");
  const read = backend.next(HandlingUnitApi.getLinkedHandlingUnit).holds();
  for (const key of ["PKG-2", "CON-2"]) await app.scan(key);
  expect([unit("PKG-2").place, unit("CON-2").place]).toEqual([
    { parent: "TRL-1" },
    { parent: "TRL-1" },
  ]);
  read();
  await app.settle();
  expect(app.rows("loaded-cargo")).toHaveLength(2);
});

test("a load is complete with all that was scanned before", async () => {
  const { app, backend } = loader(["ZIB.LOADCARGO"]);
  await app.open(LoadCargoScanMasterDialog);
  await app.scan("TRL-1");
  const answer = backend.next(HandlingUnitApi.linkHandlingUnit).holds();
  for (const key of ["PKG-2", "CON-2"]) await app.scan(key);
  await app.tap("complete-loading");
  expect(backend.sent(HandlingUnitApi.completeLoading)).toEqual([]);
  answer();
  await app.settle();
  expect(app.toasts.at(-1)).toBe("zib.completeLoadingSuccessfully.CARGO_LOAD|TRL-1");
  expect(backend.sent(HandlingUnitApi.linkHandlingUnit)).toHaveLength(2);
});

test.each([
  ["remark", "4", []],
  ["cargo-loading-direction", "CARGO_UNLOAD", ["CON-2"]],
])(
  "a %s that is entered behind cargo leaves out only what would go another way",
  async (field, value, leftOut) => {
    const { app, backend, unit } = loader(["ZIB.LOADCARGO"]);
    await app.open(LoadCargoScanMasterDialog);
    await app.scan("TRL-1");
    const answer = backend.next(HandlingUnitApi.linkHandlingUnit).holds();
    for (const key of ["PKG-2", "CON-2"]) await app.scan(key);
    await app.type(field, value);
    answer();
    await app.settle();
    const isLoaded = (key: string) => "parent" in (unit(key).place ?? {});
    expect(["PKG-2", "CON-2"].filter((key) => !isLoaded(key))).toEqual(leftOut);
    expect(app.toasts.filter((one) => one.startsWith("scan."))).toEqual(
      leftOut.map((key) => `scan.leftOut|${key}`),
    );
  },
);

test("cargo that waits for its turn does not become a seal when its user goes on to those", async () => {
  const { app, backend } = loader(["ZIB.LOADCARGO", "ZIB.LOADCARGO.SEALS"]);
  await app.open(LoadCargoScanMasterDialog);
  await app.scan("TRL-1");
  const answer = backend.next(HandlingUnitApi.linkHandlingUnit).holds();
  for (const key of ["PKG-2", "CON-2"]) await app.scan(key);
  await app.openTab("seal-scan-tab");
  answer();
  await app.settle();
  expect([app.rows("seals-list"), app.toasts.at(-1)]).toEqual([[], "scan.leftOut|CON-2"]);
});

test("a truck that is full leaves with the vehicle that was scanned last, though its answer and the list are still on their way", async () => {
  const { app, backend } = loader(["ZIB.YMT.TRUCKLOADING"]);
  backend.leavesOutEmptyLists = true;
  await app.open(TruckLoadingOverviewDialog);
  await app.tap("truck-TK2");
  backend.next(TruckApi.getLoadedVins).holds();
  for (const n of [12, 2]) {
    if (n === 2) backend.next(TruckApi.addVinToTruck).waits(3);
    await app.scan(vin(n));
    await app.answer(true);
  }
  await app.tap("truck-loading-detail-finish-button");
  await app.pass(3);
  expect(app.rows("zib-truck-loading-finish-vin-list")).toHaveLength(2);
});

test("a truck does not leave while its driver is asked about a vehicle", async () => {
  const { app, backend } = loader(["ZIB.YMT.TRUCKLOADING"]);
  await app.open(TruckLoadingOverviewDialog);
  await app.tap("truck-TK2");
  backend.next(TruckApi.addVinToTruck).waits(3);
  await app.scan(vin(12));
  await app.answer(true);
  await app.scan(vin(2));
  await app.tap("truck-loading-detail-finish-button");
  await app.pass(3);
  expect(backend.sent(TruckApi.finishTruckLoading)).toEqual([]);
  await app.answer(true);
  expect(app.rows("zib-truck-loading-finish-vin-list")).toHaveLength(2);
});

test("a truck does not leave before its driver has read that a vehicle got no answer", async () => {
  const { app, backend } = loader(["ZIB.YMT.TRUCKLOADING"]);
  await app.open(TruckLoadingOverviewDialog);
  await app.tap("truck-TK2");
  backend.next(TruckApi.addVinToTruck).waits(3).losesAnswer();
  await app.scan(vin(12));
  await app.answer(true);
  await app.tap("truck-loading-detail-finish-button");
  await app.pass(2);
  expect([app.toasts, app.front]).toEqual([["bxl.connection.lost"], "truck-loading-detail-dialog"]);
  await app.tap("truck-loading-detail-finish-button");
  expect(app.front).toBe("truck-loading-finish-dialog");
});

test("a trailer is loaded where it stands, by two scans or by hand", async () => {
  const { app, unit } = loader([
    "ZIB.START_LOADING_HU",
    "ZIB.START_UNLOADING_HU",
    "ZIB.TRUCKLOADING.QUICKSCAN.CURRENTPOSITION",
    "ZIB.TRUCKLOADING.QUICKSCAN.HANDLINGUNIT",
  ]);
  await app.open(StartLoadingHandlingUnitDialog);
  expect(app.front).toBe("quickscan-dialog");
  await app.scan("d1");
  await app.scan("trl-2");
  expect(app.front).toBe("start-loading-handlingunit-dialog");
  await app.tap("start-loading-handlingunit-button");
  expect([app.front, app.toasts, unit("TRL-2").trailerStatus]).toEqual([
    "start-dialog",
    ["zib.start-loading-handlingunit.dialog.toast.succes"],
    "LOADING",
  ]);

  unit("TRL-1").trailerStatus = "TO_UNLOAD";
  await app.open(StartUnloadingHandlingUnitDialog);
  await app.tap("quickscan-nextstep");
  // The resource stands in a lane, where no trailer does.
  expect(app.textIn("start-unloading-handlingunit-selectposition")).toBe("");
  await app.choose("start-unloading-handlingunit-selectposition", "Dock 2");
  expect(app.control("start-unloading-handlingunit-button").isEnabled).toBe(false);
  await app.choose("start-unloading-handlingunit-selecthandlingunit", "TRL-1");
  await app.tap("start-unloading-handlingunit-button");
  expect(unit("TRL-1")).toMatchObject({ trailerStatus: "UNLOADING", place: { position: "D2" } });
});
