import { expect, test } from "vitest";
import { type Driver, drive } from "#platform/testing/drive.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import type { AccessRight } from "#services/session/session.ts";
import { VisitApi } from "#services/visits/visit-api.ts";
import { yard } from "#yard";
import { vin } from "../../../yard/first/units.ts";
import { TallySelectVisitDialog } from "./tally-select-visit-dialog.ts";

async function receiver() {
  const rights: AccessRight[] = ["ZIB.YMT.TALLYRECEIVING"];
  const backend = yard({ rights });
  const app = drive({ send: backend.send, rights });
  await app.open(TallySelectVisitDialog, {
    isTallyReceiving: true,
    direction: "UNLOADING",
    transportMeans: "VESSEL",
  });
  await app.tap("visit");
  return { app, backend };
}
/** From this slot of lane B1 on, upwards. */
async function inLane(slot: string) {
  const receiving = await receiver();
  await receiving.app.choose("tally-receiving.block", "Block B");
  await receiving.app.choose("tally-receiving.lane", "Lane B1");
  await receiving.app.type("tally-receiving.slot", slot);
  await receiving.app.choose("tally-receiving.direction-selection", "zib.UP");
  return receiving;
}

test("vehicles go from the vessel to slot after slot; one that is not received leaves its slot free", async () => {
  const { app, backend } = await receiver();
  expect(app.control("tally-receiving.scan-input").isReadonly).toBe(true);
  await app.choose("tally-receiving.block", "Block A");
  await app.tap("block-next");
  await app.choose("tally-receiving.lane", "Lane B1");
  await app.type("tally-receiving.slot", "2");
  expect(app.offered("tally-receiving.direction-selection")).toEqual(["zib.DOWN", "zib.UP"]);

  app.scanNow(vin(7));
  app.scanNow("GHOST");
  app.scanNow(vin(8));
  await app.settle();
  expect(backend.sent(ResourceApi.reportPositionScan)).toEqual([
    {
      reportedPositionScans: [
        { handlingUnit: vin(7), newPosition: "B1", newSlot: "2", visit: "VS1" },
      ],
    },
  ]);
  expect([app.textIn("tally-receiving.slot"), app.show("tally-receiving.unload-progress")]).toEqual(
    ["1", "1"],
  );
  expect(app.toasts).toEqual(["zib.tally-receiving.no-vin-found", `scan.leftOut|${vin(8)}`]);
  await app.scan(vin(8));
  expect(app.show("last-vehicle", "longText")).toBe("zib.tally-receiving.last-vehicle-slot|1");
  // There is no slot before the first.
  expect(app.control("tally-receiving.scan-input").isReadonly).toBe(true);
  await app.choose("tally-receiving.block", "Block A");
  expect([app.chosen("tally-receiving.lane"), app.textIn("tally-receiving.slot")]).toEqual([
    [],
    "",
  ]);
  await app.choose("tally-receiving.lane", "Lane A1");
  await app.type("tally-receiving.slot", "4");
  await app.tap("lane-next");
  expect(app.textIn("tally-receiving.slot")).toBe("");
  await app.scan(vin(9));
  expect(app.toasts).toEqual(["zib.tally-receiving.position-scan.success"]);
});

test("the slot runs ahead with the hands, and a step leads on from the number that stands there", async () => {
  const { app, backend } = await inLane("2");
  const answer = backend.next(VisitApi.searchHandlingUnitsTally).holds();
  const shown = [];
  for (const hand of [
    () => app.scanNow(vin(7)),
    () => app.scanNow(vin(8)),
    () => app.tap("slot-next"),
    () => app.scanNow(vin(9)),
    () => app.tap("tally-receiving.slot-prev"),
  ]) {
    await hand();
    await app.settle();
    shown.push(app.textIn("tally-receiving.slot"));
  }
  expect(shown).toEqual(["3", "4", "5", "6", "5"]);
  answer();
  await app.settle();
  const slots = backend
    .sent(ResourceApi.reportPositionScan)
    .map(({ reportedPositionScans: [one] }) => one!.newSlot);
  expect([slots, app.textIn("tally-receiving.slot")]).toEqual([["2", "3", "5"], "5"]);

  const refuse = backend.next(VisitApi.searchHandlingUnitsTally).holds();
  await app.scan("GHOST");
  expect(app.textIn("tally-receiving.slot")).toBe("6");
  refuse();
  await app.settle();
  expect(app.textIn("tally-receiving.slot")).toBe("5");
});

test("whoever sees the slot run the wrong way turns it round, also for the vehicle on its way", async () => {
  const { app, backend } = await receiver();
  await app.choose("tally-receiving.block", "Block B");
  await app.choose("tally-receiving.lane", "Lane B1");
  await app.type("tally-receiving.slot", "1");
  backend.next(ResourceApi.reportPositionScan).waits(3);
  await app.scan(vin(7));
  const shown = [app.textIn("tally-receiving.slot")];
  for (const direction of ["zib.UP", "zib.DOWN", "zib.UP"]) {
    await app.choose("tally-receiving.direction-selection", direction);
    shown.push(app.textIn("tally-receiving.slot"));
  }
  await app.pass(3);
  expect([...shown, app.textIn("tally-receiving.slot")]).toEqual(["0", "2", "0", "2", "2"]);
});

test.each([
  ["a vehicle is on its way", "B1", false],
  ["the last one of the lane before is on its way", "B2", false],
  ["that one waits for the line", "B2", true],
])(
  "a slot that is typed while %s stands there key by key, and takes the next one",
  async (_, lane, isLost) => {
    const { app, backend } = await inLane("1");
    const report = backend.next(ResourceApi.reportPositionScan).waits(3);
    await app.scan(vin(7));
    if (isLost) {
      report.losesAnswer();
      backend.isReachable = false;
      await app.connect(false);
      await app.pass(3);
    }
    if (lane === "B2") await app.tap("lane-next");
    const shown = [];
    for (const typed of ["", "1", "12"]) {
      await app.type("tally-receiving.slot", typed);
      await app.pass(1); // the answer comes between two keys
      shown.push(app.textIn("tally-receiving.slot"));
    }
    backend.isReachable = true;
    await app.connect(true);
    await app.pass(5);
    await app.scan(vin(8));
    const [next] = backend.sent(ResourceApi.reportPositionScan).at(-1)!.reportedPositionScans;
    expect([shown, next!.handlingUnit, next!.newPosition, next!.newSlot]).toEqual([
      ["", "1", "12"],
      vin(8),
      lane,
      "12",
    ]);
  },
);

test("a vehicle that still waits when the line is back, and is read again out of doubt, has one slot", async () => {
  const { app, backend } = await inLane("1");
  const search = VisitApi.searchHandlingUnitsTally;
  backend.next(search).neverArrives();
  backend.next(search);
  const answer = backend.next(search).holds();
  for (const number of [7, 8, 9]) app.scanNow(vin(number));
  await app.settle();
  await app.pass(5);
  await app.scan(vin(9));
  answer();
  await app.settle();
  const reported = backend
    .sent(ResourceApi.reportPositionScan)
    .map(({ reportedPositionScans: [one] }) => `${one!.newSlot} ${one!.handlingUnit}`);
  expect(reported).toEqual([7, 8, 9].map((number, at) => `${at + 1} ${vin(number)}`));
});

test("a vehicle whose answer got lost has its slot before the next one gets any, and before the end", async () => {
  const { app, backend } = await inLane("2");
  const slots = () =>
    [7, 8, 9].map((number) => {
      const place = backend.terminal.units.find(({ key }) => key === vin(number))!.place;
      return place && "slot" in place ? place.slot : undefined;
    });
  backend.next(ResourceApi.reportPositionScan).losesAnswer();
  await app.scan(vin(7));
  await app.refresh();
  backend.next(ResourceApi.reportPositionScan).neverArrives();
  await app.scan(vin(8));
  expect(slots()).toEqual([2, undefined, undefined]);
  await app.scan(vin(8));
  expect([slots(), app.textIn("tally-receiving.slot")]).toEqual([[2, 3, undefined], "4"]);
  for (const _ of ["the scan", "by itself", "the end"])
    backend.next(ResourceApi.reportPositionScan).neverArrives();
  await app.scan(vin(9));
  await app.tap("tally-receiving.finish-button");
  expect(app.front).toBe("tally-receiving-dialog");
  await app.tap("tally-receiving.finish-button");
  expect([app.front, slots()]).toEqual(["tally-selectvisit-dialog", [2, 3, 4]]);
});

test("a vehicle that is read once more out of doubt, right after it has gone by itself, keeps its slot", async () => {
  const { app, backend } = await inLane("2");
  backend.next(ResourceApi.reportPositionScan).neverArrives();
  await app.scan(vin(7));
  await app.pass(1);
  await app.scan(vin(7));
  expect(backend.terminal.units.find(({ key }) => key === vin(7))!.place).toMatchObject({
    slot: 2,
  });
});

test("behind a vehicle on which the backend breaks each time none takes its slot, and all are named", async () => {
  const { app, backend } = await inLane("2");
  for (let tries = 0; tries < 5; tries++)
    backend.next(ResourceApi.reportPositionScan).neverArrives();
  for (const number of [7, 8, 9]) await app.scan(vin(number));
  await app.pass(20);
  expect([backend.sent(ResourceApi.reportPositionScan), app.toasts]).toEqual([
    [],
    [`scan.leftOut|${[7, 8, 9].map(vin).join(", ")}`],
  ]);
});

test.each<[how: string, next: (app: Driver) => Promise<void>]>([
  [
    "is chosen on its sheet",
    async (app) => {
      await app.tap("tally-receiving.lane");
      await app.choose("tally-receiving.lane-items", "Lane B2");
    },
  ],
  ["comes next", (app) => app.tap("lane-next")],
])("a lane that %s takes none that was read for the one before", async (_, next) => {
  const { app, backend } = await inLane("2");
  const answer = backend.next(VisitApi.searchHandlingUnitsTally).holds();
  for (const number of [7, 8]) await app.scan(vin(number));
  await next(app);
  answer();
  await app.settle();
  const reported = backend
    .sent(ResourceApi.reportPositionScan)
    .map(({ reportedPositionScans: [one] }) => `${one!.newPosition}-${one!.newSlot}`);
  expect([reported, app.chosen("tally-receiving.lane")]).toEqual([["B1-2"], ["Lane B2"]]);
  expect(app.toasts.filter((one) => one.startsWith("scan."))).toEqual([`scan.leftOut|${vin(8)}`]);
});

test("whoever goes on to the next lane before he has heard that the last vehicle is refused gets there", async () => {
  const { app } = await inLane("2");
  app.scanNow("GHOST");
  await app.settle();
  app.tapNow("lane-next");
  await app.settle();
  expect(app.chosen("tally-receiving.lane")).toEqual(["Lane B2"]);
});

test("a slot that is left free behind a scan stays free, however late the answers come", async () => {
  const { app, backend } = await inLane("1");
  const answer = backend.next(ResourceApi.reportPositionScan).holds();
  await app.scan(vin(7));
  await app.scan(vin(8));
  await app.tap("slot-next");
  await app.scan(vin(9));
  answer();
  await app.settle();
  const reported = backend
    .sent(ResourceApi.reportPositionScan)
    .map(({ reportedPositionScans: [one] }) => one!.newSlot);
  expect(reported).toEqual(["1", "2", "4"]);
});
