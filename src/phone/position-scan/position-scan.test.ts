import { expect, test } from "vitest";
import { setGlobalValues } from "#platform";
import { drive } from "#platform/testing/drive.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import type { FeatureFlag } from "#services/session/session.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import { type ScenarioYard, yard } from "#yard";
import { vehicle } from "../../../yard/first/units.ts";
import { CreatePositionScanDialog } from "./create-position-scan-dialog.ts";
import { PositionScanDialog } from "./position-scan-dialog.ts";
import type { PositionScanParameters } from "./walk.ts";

const rights = ["ZIB.YMT.POSITIONSCAN", "ZIB.YMT.POSITIONSCAN.CONFIRMPOSITION"] as const;

/** Lane A12 has six slots and holds V2 in the second; A13 has four. V1 and V3 stand elsewhere. */
function checker({ flags = [] }: { flags?: FeatureFlag[] } = {}) {
  const backend = yard({
    rights: [...rights],
    flags,
    change: ({ positions, units }) => {
      const lane = { type: "Lane", master: "A", gps: positions[0]!.gps } as const;
      positions.push(
        { ...lane, code: "A12", name: "Lane A12", slots: 6 },
        { ...lane, code: "A13", name: "Lane A13", slots: 4 },
      );
      units.push(
        { ...vehicle(21, { position: "B1", slot: 1 }), key: "V1" },
        { ...vehicle(22, { position: "A12", slot: 2 }), key: "V2" },
        { ...vehicle(23, { position: "B1", slot: 3 }), key: "V3" },
      );
    },
  });
  return { backend, app: drive({ send: backend.send, rights, flags }) };
}

test("a vehicle that is typed and not sent makes no slot empty; what stands there without an answer goes first", async () => {
  const { backend, app } = checker();
  await app.open(CreatePositionScanDialog, { withDamage: false });
  await app.choose("start-position", "A12");
  await app.tap("start-position-scan");
  await app.type("scan-vin", "V1");
  await app.tap("empty");
  expect([app.toasts, backend.sent(ResourceApi.reportPositionScan)]).toEqual([
    ["scan.notSent|V1"],
    [],
  ]);
  backend.next(HandlingUnitApi.searchHandlingUnitsPositionScan).losesAnswer();
  backend.next(ResourceApi.reportPositionScan).losesAnswer();
  await app.tap("scan-vin-send");
  await app.tap("empty");
  await app.pass(5);
  const reported = backend
    .sent(ResourceApi.reportPositionScan)
    .flatMap(({ reportedPositionScans }) => reportedPositionScans)
    .map(({ newSlot, handlingUnit = "empty" }) => `${newSlot} ${handlingUnit}`);
  expect([reported, app.toasts]).toEqual([["1 V1", "2 empty"], []]);
});

test("a checker walks two lanes, scan after scan", async () => {
  const { backend, app } = checker();
  await app.open(CreatePositionScanDialog, { withDamage: false });
  await app.choose("start-position", "A12");
  await app.choose("endposition", "A13");
  expect(app.chosen("direction")).toEqual(["zib.UP"]);
  await app.tap("start-position-scan");

  expect(backend.sent(ResourceApi.createPositionScan)).toEqual([
    { positionScanCreateRequest: { start: "A12", end: "A13", direction: "UP" } },
  ]);
  const order = backend.terminal.orders.at(-1)!.key;
  expect(backend.sent(ResourceApi.getPositionScanInformation)).toEqual([{ order, maxSlot: -1 }]);
  const header = () => [app.title, app.subTitle];
  expect(header()).toEqual(["A12", "zib.positionScanHeaderSubtitle|1|6"]);

  await app.scan("V1");
  expect(app.toasts).toEqual(["V1 zib.setOn A12-1"]);
  expect(header()).toEqual(["A12", "zib.positionScanHeaderSubtitle|2|6"]);
  await app.tap("confirm");
  await app.tap("empty");
  expect(backend.sent(ResourceApi.reportPositionScan)).toEqual(
    [
      { newPosition: "A12", newSlot: "1", handlingUnit: "V1" },
      { newPosition: "A12", newSlot: "2", handlingUnit: "V2" },
      { newPosition: "A12", newSlot: "3" },
    ].map((one) => ({ reportedPositionScans: [one] })),
  );

  await app.tap("finish-lane");
  const progress = app.control("positions-with-vins-progress");
  expect([progress.get("value"), progress.get("maximum")]).toEqual([2, 6]);
  expect(app.rows("positions-overview")).toHaveLength(6);

  await app.tap("start-next-lane");
  expect(header()).toEqual(["A13", "zib.positionScanHeaderSubtitle|4|4"]);
  await app.scan("V3");
  expect(backend.sent(ResourceApi.reportPositionScan).at(-1)).toEqual({
    reportedPositionScans: [{ newPosition: "A13", newSlot: "4", handlingUnit: "V3" }],
  });
  expect(app.errors).toEqual([]);
});

/** Stands in lane A12 before its first slot; A13 is the next one. */
async function inLane(parameters: Partial<PositionScanParameters> = {}, flags?: FeatureFlag[]) {
  const { backend, app } = checker({ flags });
  const lanes = [
    { lane: "A12", handlingUnitLimit: 6, slots: [null, { handlingunit: { key: "V2" } }] },
    { lane: "A13", handlingUnitLimit: 4, slots: [] },
  ];
  await app.open(PositionScanDialog, { positionScanInfo: { lanes }, order: "501", ...parameters });
  const place = () => app.show("position-scan-info", "title");
  const reported = () =>
    backend
      .sent(ResourceApi.reportPositionScan)
      .flatMap(({ reportedPositionScans }) => reportedPositionScans)
      .map(
        ({ newPosition, newSlot, handlingUnit = "" }) =>
          `${newPosition}-${newSlot} ${handlingUnit}`,
      );
  return { backend, app, place, reported };
}

test("the hand sets the pace: each scan and tap takes the slot where it was done, however late the answers come", async () => {
  const { backend, app, place, reported } = await inLane();
  const answer = backend.next(ResourceApi.reportPositionScan).holds();
  const places: string[] = [];
  const walkOn = async (done: Promise<void>) => {
    await done;
    places.push(place());
  };
  await walkOn(app.scan("V1"));
  await walkOn(app.tap("confirm"));
  await walkOn(app.tap("empty"));
  await app.pass(0.25);
  await walkOn(app.tapAgain("empty")); // a finger in a glove
  await walkOn(app.tap("empty"));
  await walkOn(app.tap("next-slot-button"));
  await walkOn(app.tap("previous-slot-button"));
  await app.type("scan-vin", "V3");
  expect(places).toEqual(["A12-2", "A12-3", "A12-4", "A12-4", "A12-5", "A12-6", "A12-5"]);
  answer();
  await app.settle();
  await app.tap("scan-vin-send");
  expect([reported(), place()]).toEqual([
    ["A12-1 V1", "A12-2 V2", "A12-3 ", "A12-4 ", "A12-5 V3"],
    "A12-6",
  ]);
});

test("an empty slot that the backend breaks on holds up those behind it, and the slots are named", async () => {
  const { backend, app, place } = await inLane();
  for (let n = 0; n < 12; n++) backend.next(ResourceApi.reportPositionScan).neverArrives();
  await app.tap("empty");
  for (const code of ["V2", "V3"]) await app.scan(code);
  await app.pass(12);
  expect([place(), app.toasts]).toEqual([
    "A12-1",
    ["bxl.connection.lost", "scan.leftOut|A12-2, A12-3"],
  ]);
});

test("a vehicle that is read once more out of doubt keeps its slot, and that is heard; behind a tap it is meant anew", async () => {
  const { app, reported } = await inLane();
  await app.scan("V1");
  void app.sounds;
  app.scanNow("V1"); // the scanner reads twice
  await app.pass(2);
  await app.scan("V1");
  expect([reported(), app.sounds]).toEqual([["A12-1 V1"], ["SUCCESS"]]);
  await app.tap("next-slot-button");
  await app.scan("V1");
  expect(reported()).toEqual(["A12-1 V1", "A12-3 V1"]);
});

const { searchHandlingUnitsPositionScan: search } = HandlingUnitApi;
const { reportPositionScan: report } = ResourceApi;
test.each<[what: string, next: (backend: ScenarioYard) => unknown]>([
  ["is unknown", (backend) => backend.next(search).answers({ handlingUnits: [] })],
  ["can't be searched", (backend) => backend.next(search).fails()],
  ["is refused by the search", (backend) => backend.next(search).answers({ code: 500 })],
  ["is refused for its slot", (backend) => backend.next(report).fails()],
])("behind a vehicle that %s, nothing takes its slot unheard", async (_, next) => {
  const { backend, app, place, reported } = await inLane();
  next(backend);
  app.scanNow("V1");
  app.scanNow("V3");
  app.tapNow("empty");
  app.tapNow("finish-lane");
  await app.settle();
  app.tapNow("empty");
  app.scanNow("V3");
  await app.settle();
  const errors = ["ERROR", "ERROR", "ERROR"];
  expect([app.front, place(), app.sounds]).toEqual(["position-scan", "A12-1", errors]);
  await app.scan("V1");
  expect([reported().at(-1), place()]).toEqual(["A12-1 V1", "A12-2"]);
});

test("whoever is slots ahead when the line breaks finds each in its slot once it is back", async () => {
  const { backend, app, place, reported } = await inLane();
  backend.next(report).losesAnswer();
  const answer = backend.next(search).holds();
  await app.scan("V1");
  await app.tap("confirm");
  await app.tap("empty");
  await app.scan("V3");
  answer();
  await app.settle();
  expect([place(), app.toasts]).toEqual(["A12-5", ["scan.waits|4"]]);
  await app.pass(5);
  expect([reported(), place()]).toEqual([["A12-1 V1", "A12-2 V2", "A12-3 ", "A12-4 V3"], "A12-5"]);
});

test("a lane that is walked without a line for longer than five minutes is reported as it was, each slot once", async () => {
  const { backend, app, place, reported } = await inLane();
  backend.next(search).waits(0.3);
  backend.next(report).losesAnswer();
  app.scanNow("V1");
  await app.pass(0.5);
  backend.isReachable = false;
  await app.connect(false);
  await app.tap("confirm");
  await app.scan("V3");
  await app.pass(400);
  backend.isReachable = true;
  await app.connect(true);
  expect([reported(), place()]).toEqual([["A12-1 V1", "A12-2 V2", "A12-3 V3"], "A12-4"]);
});

test("what has waited for the line is as old as it is: where a colleague has taken the vehicle since, it stays", async () => {
  const { backend, app, place } = await inLane();
  backend.next(report).neverArrives();
  await app.scan("V1");
  await app.pass(0.5);
  const unit = backend.terminal.units.find(({ key }) => key === "V1")!;
  Object.assign(unit, { place: { position: "B2" }, movedAt: backend.clock.now() });
  await app.pass(1);
  expect([app.toasts, place(), unit.place]).toEqual([["Moved since"], "A12-1", { position: "B2" }]);
});

test("a vehicle on which the backend breaks each time holds up its lane for some seconds, then all is named", async () => {
  const { backend, app, place, reported } = await inLane();
  for (let times = 0; times < 9; times++) backend.next(search).neverArrives();
  await app.scan("V1");
  await app.tap("empty");
  await app.scan("V3");
  await app.pass(12);
  expect([reported(), place(), app.toasts]).toEqual([
    [],
    "A12-1",
    ["scan.leftOut|V1, A12-2, A12-3"],
  ]);
});

test("whoever finishes the lane too early has his last vehicles in it all the same, and nothing sounds as if it had failed", async () => {
  const { backend, app, reported } = await inLane();
  const answer = backend.next(report).holds();
  app.scanNow("V1");
  app.scanNow("V3");
  await app.tap("finish-lane");
  await app.pass(1);
  await app.tapAgain("finish-lane"); // he does not like to wait
  answer();
  await app.settle();
  expect([reported(), app.front, app.sounds]).toEqual([
    ["A12-1 V1", "A12-2 V3"],
    "position-scan-lane-overview",
    [],
  ]);
});

test("a vehicle belongs to the slot where it was scanned, wherever the user is when the answers come", async () => {
  const { backend, app, place, reported } = await inLane();
  const answerSearch = backend.next(HandlingUnitApi.searchHandlingUnitsPositionScan).holds();
  await app.scan("V1");
  await app.tap("next-slot-button");
  await app.tap("next-slot-button");
  const answerReport = backend.next(ResourceApi.reportPositionScan).holds();
  answerSearch();
  await app.settle();
  await app.tap("change-lane");
  expect([app.front, place()]).toEqual(["position-scan", "A12-4"]);
  answerReport();
  await app.settle();
  await app.choose("lane-select", "A13");
  await app.choose("direction", "zib.UP");
  await app.tap("save-lane-action");
  expect([reported(), place()]).toEqual([["A12-1 V1"], "A13-1"]);
});

test("among several vehicles the user chooses; a code that came too early is dropped", async () => {
  const { backend, app, reported } = await inLane();
  const answer = { handlingUnits: [{ key: "V1" }, { key: "V3", displayCode: "Three" }] };
  backend.next(HandlingUnitApi.searchHandlingUnitsPositionScan).answers(answer);
  app.scanNow("V");
  app.scanNow("V2");
  await app.settle();
  expect([app.front, app.sounds]).toEqual(["handling-unit-list-dialog", ["ERROR"]]);
  await app.tap("handling-unit", 1);
  expect([reported(), app.toasts]).toEqual([["A12-1 V3"], ["Three zib.setOn A12-1"]]);
});

test.each<[flags: FeatureFlag[], code: string, reported: string[], toasts: string[]]>([
  [[], "NEW", [], ["zib.unknownVin"]],
  [["CREATEHUFORPOSITIONSCAN"], "NEW", ["A12-1 NEW"], ["NEW zib.setOn A12-1"]],
  [
    ["CREATEHUFORPOSITIONSCAN", "VINVALIDATION"],
    "NEW",
    [],
    ["zib.vinValidationFailed|zib.vinValidationType.MINLENGTH"],
  ],
  [["CREATEHUFORPOSITIONSCAN", "VINVALIDATION"], "NEW4", ["A12-1 NEW4"], ["NEW4 zib.setOn A12-1"]],
])("with %j the unknown vehicle %s", async (flags, code, expected, toasts) => {
  const { app, reported } = await inLane({}, flags);
  await app.run(setGlobalValues({ vinValidators: [{ type: "MINLENGTH", value: "4" }] }));
  await app.scan(code);
  expect([reported(), app.toasts]).toEqual([expected, toasts]);
});

test("what the backend refuses changes nothing, and the search says why", async () => {
  const { backend, app, place, reported } = await inLane();
  backend
    .next(HandlingUnitApi.searchHandlingUnitsPositionScan)
    .answers({ code: 500, message: "No index" });
  await app.scan("V1");
  expect([app.toasts, app.sounds, reported()]).toEqual([["No index"], ["ERROR"], []]);
  backend.next(ResourceApi.reportPositionScan).fails({ message: "Lane closed" });
  await app.scan("V1");
  expect([app.toasts, place(), reported().length]).toEqual([["Lane closed"], "A12-1", 1]);
  await app.scan("V1");
  expect([app.toasts, place()]).toEqual([["V1 zib.setOn A12-1"], "A12-2"]);
});

test("who reads a refused vehicle again has heard: the next one has its slot, however quick he is", async () => {
  const { backend, app, reported } = await inLane();
  backend.next(ResourceApi.reportPositionScan).fails({ message: "Lane closed" });
  await app.scan("V1");
  await app.pass(0.5);
  app.scanNow("V1");
  await app.settle();
  await app.pass(0.3);
  app.scanNow("V3");
  await app.settle();
  expect(reported()).toEqual(["A12-1 V1", "A12-1 V1", "A12-2 V3"]);
});

test("counting down ends before the first slot: nothing can be reported until the user goes on", async () => {
  const { app, place, reported } = await inLane({
    direction: "DOWN",
    startPosition: { code: "A12" },
    startSlot: 1,
  });
  await app.tap("empty");
  expect([place(), app.show("position-scan-info", "color")]).toEqual([
    "zib.noMoreSlots",
    "warning",
  ]);
  await app.scan("V1");
  expect([reported(), app.sounds]).toEqual([["A12-1 "], ["ERROR"]]);
  expect(["empty", "confirm"].map((id) => app.control(id).isEnabled)).toEqual([false, false]);
  await app.tap("next-slot-button");
  await app.scan("V1");
  expect([reported().at(-1), place()]).toEqual(["A12-1 V1", "zib.noMoreSlots"]);
});

test("a new maximum does not throw the user back; behind it he may still report", async () => {
  const { app, place } = await inLane({ startPosition: { code: "A12" }, startSlot: 2 });
  const changeMaximum = async (maximum: string) => {
    await app.tap("change-max-slot");
    await app.type("max-slot", maximum);
    await app.tap("change-max-slot-save");
    return [place(), app.subTitle.split("|").at(-1)];
  };
  await app.tap("next-slot-button");
  expect(await changeMaximum("5")).toEqual(["A12-2", "5"]);
  await app.scan("V1");
  expect(await changeMaximum("2")).toEqual(["A12-3", "2"]);
  // The lane has ended, and what comes next looks like it.
  expect(app.show("position-scan-info", "description")).toBe("zib.noMoreSlotsInLane");
  const main = ["finish-lane", "empty"].filter((id) => app.control(id).get("primary"));
  expect(main).toEqual(["finish-lane"]);
  await app.scan("V3");
  await app.tap("finish-lane");
  const places = app.rows("positions-overview").map((row) => row.text("timeInfo"));
  expect(places).toEqual(["A12-2", "A12-3"]);
});

test("a lane is left and taken up again: by its overview, by the menu, and by a scan of its own", async () => {
  const { app, place, reported } = await inLane();
  await app.scan("V1");
  await app.tap("finish-lane");
  await app.tap("start-next-lane");
  expect([place(), app.subTitle]).toEqual(["A13-4", "zib.positionScanHeaderSubtitle|4|4"]);

  await app.tap("change-lane");
  await app.tap("save-lane-action");
  expect(app.front).toBe("change-lane-dialog"); // no lane chosen
  expect(app.offered("lane-select")).toEqual(["A12"]);
  await app.choose("lane-select", "A12");
  await app.type("start-slot", "4");
  await app.tap("save-lane-action");
  // Counted up from the fourth slot, the lane still has six.
  expect([place(), app.subTitle]).toEqual(["A12-4", "zib.positionScanHeaderSubtitle|4|6"]);

  await app.tap("finish-lane");
  await app.tap("rescan-lane");
  expect([app.chosen("direction"), app.textIn("start-slot")]).toEqual([["zib.DOWN"], ""]);
  await app.choose("direction", "zib.UP");
  expect(app.textIn("start-slot")).toBe("1");
  await app.tap("start-rescan-lane");
  expect([app.dialogs, place()]).toEqual([["position-scan"], "A12-1"]);
  expect(app.show("position-scan-info", "description")).toBe("V1");
  await app.tap("confirm");
  expect(reported()).toEqual(["A12-1 V1", "A12-1 V1"]);
});

test("a scan ends with its order: finished, or cancelled with a reason, unless the backend refuses", async () => {
  const { backend, app } = checker();
  await app.open(CreatePositionScanDialog, {});
  const begin = async () => {
    await app.choose("start-position", "A13");
    await app.tap("start-position-scan");
  };
  await begin();
  await app.tap("cancel-position-scan");
  await app.tap("save");
  expect(app.front).toBe("start-dialog");
  expect(backend.terminal.orders.at(-1)!.status).toBe("cancelled");

  await app.open(CreatePositionScanDialog, {});
  await begin();
  await app.tap("finish-lane");
  backend.next(ResourceApi.finishOrder).answers({ result: [{ code: 7, message: "Not yet" }] });
  await app.tap("finish-position-scan");
  expect([app.front, app.toasts]).toEqual([
    "position-scan-lane-overview",
    ["zib.finishNotPossible|Not yet"],
  ]);
  await app.tap("finish-position-scan");
  expect(app.front).toBe("start-dialog");
  expect(backend.terminal.orders.at(-1)!.status).toBe("completed");
});

test("when the lanes can't be read, the next press goes on with the same order", async () => {
  const { backend, app } = checker();
  await app.open(CreatePositionScanDialog, {});
  await app.choose("start-position", "A12");
  await app.type("start-slot", "4");
  await app.type("max-slot", "3");
  await app.tap("start-position-scan");
  expect(app.toasts).toEqual(["zib.vinStartSlotGreaterThanMaxSlot"]);
  await app.type("max-slot", "4");

  backend.next(ResourceApi.getPositionScanInformation).fails();
  await app.tap("start-position-scan");
  await app.tap("start-position-scan");
  expect([app.front, app.title, app.subTitle]).toEqual([
    "position-scan",
    "A12",
    "zib.positionScanHeaderSubtitle|4|4",
  ]);
  expect(backend.sent(ResourceApi.createPositionScan)).toHaveLength(1);
});

test("reports of vehicles tell where the device is, and nobody asks it while the overview is open", async () => {
  const { backend, app } = await inLane({}, ["GPSTRACKINGFORVIN"]);
  await app.scan("V1");
  await app.moveTo(54.1, 7.9);
  await app.scan("V3");
  await app.tap("empty");
  const reported = backend
    .sent(ResourceApi.reportPositionScan)
    .map(({ reportedPositionScans: [one] }) => one!.gps);
  expect(reported).toEqual([undefined, { latitude: 54.1, longitude: 7.9 }, undefined]);
  await app.tap("finish-lane");
  expect(app.isLocated).toBe(false);
  await app.goBack();
  expect(app.isLocated).toBe(true);
});
