import { expect, test } from "vitest";
import {
  localStorageValue,
  type PanelHeader,
  setGlobalValues,
  setLocalStorageValues,
} from "#platform";
import { textOf } from "#platform/models/bound.ts";
import { drive } from "#platform/testing/drive.ts";
import { shiftItem } from "#platform/views/lists.ts";
import { MasterDataApi } from "#services/master-data/master-data-api.ts";
import type { Position } from "#services/master-data/positions.ts";
import { ReceiveTrainApi } from "#services/trains/receive-train-api.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import { yard } from "#yard";
import { vin } from "../../../../yard/first/units.ts";
import { SelectTrainVisitDialog } from "../../openers.ts";

async function receiver(
  ...more: ("CREATE_VISIT" | "CREATE_WAGON" | "DELETE_WAGON" | "EDIT_WAGON")[]
) {
  const rights = [
    "ZIB.YMT.RECEIVE_TRAIN" as const,
    ...more.map((right) => `ZIB.YMT.RECEIVE_TRAIN.${right}` as const),
  ];
  const backend = yard({ rights });
  const app = drive({ send: backend.send, rights });
  const lane = { code: "B1", name: "Lane B1", type: "Lane" };
  await app.run([
    setLocalStorageValues({ "login.position": lane }),
    setGlobalValues({ huActions: [], vinValidators: [{ type: "MINLENGTH", value: "17" }] }),
  ]);
  await app.open(SelectTrainVisitDialog);
  const trains = () => app.rows("visit-list").map((row) => row.text("title" as never));
  return {
    backend,
    app,
    openTrain: async (name = "TR3") => {
      await app.tap("visit", trains().indexOf(name));
      if (app.popover) await app.tap("confirm");
    },
    wagons: () =>
      app
        .rows("train-wagons")
        .map((row) => ["identifier", "title"].map((part) => row.text(part as never)).join(" ")),
    move: async (row: number, by: 1 | -1) => {
      const list = app.control("train-wagons");
      shiftItem(list, app.rows("train-wagons")[row]!.entry, by);
      await app.settle();
    },
  };
}

test("a train is received wagon by wagon", async () => {
  const { app, backend, openTrain, wagons } = await receiver();
  expect(app.controls("create-visit")).toEqual([]);
  await openTrain();
  expect(backend.sent(ReceiveTrainApi.setVisitOperational)).toEqual([
    { visitKey: "TR3", request: { positionCode: "R2" } },
  ]);
  expect(backend.sent(ReceiveTrainApi.reorderWagons)).toEqual([
    { visitKey: "TR3", request: { wagonKeys: ["TR3-1", "TR3-2", "TR3-4"] } },
  ]);
  expect(wagons()).toEqual(["1 031701", "2 031702", "3 031704"]);

  await app.tap("begin-receiving");
  const place = () => [app.textIn("wagon"), ...app.chosen("level")];
  expect(place()).toEqual(["1 | 031701", "zib.receive-train.level-value|3"]);
  expect(app.control("previous-wagon").isEnabled).toBe(false);
  await app.tap("next-wagon");
  await app.choose("level", "zib.receive-train.level-value|2");
  await app.scan(vin(99));
  expect(backend.sent(ReceiveTrainApi.searchHandlingUnitForLinking)).toEqual([
    { search: vin(99), visitKey: "TR3", wagonKey: "TR3-2" },
  ]);
  expect([app.front, app.textIn("position")]).toEqual(["receive-vehicle-dialog", "Track 2"]);
  await app.choose("make", "Taro");
  await app.choose("model", "Mira");
  await app.tap("receive-handling-unit");
  expect(backend.sent(HandlingUnitApi.receiveHandlingUnit)).toEqual([
    {
      key: vin(99),
      request: {
        make: "M1",
        model: "MO1",
        position: "R2",
        vehicleStates: [],
        trainInfo: { visitKey: "TR3", wagonKey: "TR3-2", level: 2 },
      },
    },
  ]);
  const lastReceived = () =>
    app.control("last-received-vehicle").get("header" as never) as PanelHeader;
  expect(app.toasts).toEqual([`zib.receive-train.receive-vehicle.success.message|${vin(99)}`]);
  expect([app.front, textOf(lastReceived().title)]).toEqual(["scan-vehicles-dialog", vin(99)]);
  expect([app.show("position"), app.textIn("vehicle-scan")]).toEqual(["Track 2", ""]);
  expect(place()).toEqual(["2 | 031702", "zib.receive-train.level-value|2"]);
  // Back by accident: the next vehicle still stands where the last one stood.
  await app.goBack();
  await app.tap("begin-receiving");
  expect(place()).toEqual(["2 | 031702", "zib.receive-train.level-value|2"]);
  // The next shift does not begin on a track.
  expect(localStorageValue<Position>("login.position").value?.code).toBe("B1");

  app.openContextMenu();
  await app.chooseEntry("finish-receiving");
  expect(app.dialogs).toEqual(["select-train-visit-dialog"]);
});

test("a vehicle belongs to the wagon where it was scanned, though the user has gone on", async () => {
  const { app, backend, openTrain } = await receiver();
  await openTrain();
  await app.tap("begin-receiving");
  backend.next(ReceiveTrainApi.searchHandlingUnitForLinking).waits(5);
  await app.scan(vin(7));
  await app.tap("next-wagon");
  await app.choose("level", "zib.receive-train.level-value|1");
  await app.pass(5);
  backend.next(HandlingUnitApi.receiveHandlingUnit).losesAnswer();
  await app.tap("receive-handling-unit");
  await app.tap("receive-handling-unit");
  expect(backend.sent(HandlingUnitApi.receiveHandlingUnit).at(-1)?.request.trainInfo).toEqual({
    visitKey: "TR3",
    wagonKey: "TR3-1",
    level: 3,
  });
  expect(app.textIn("wagon")).toBe("2 | 031702");

  await app.scan(vin(8));
  await app.goBack();
  await app.scan(vin(8));
  expect(app.front).toBe("receive-vehicle-dialog");
  await app.goBack();
  backend.change(({ visits }) => {
    visits.find(({ key }) => key === "TR3")!.wagons!.splice(1, 1);
  });
  await app.refresh();
  await app.scan(vin(8));
  expect([app.front, app.toasts]).toEqual([
    "scan-vehicles-dialog",
    ["zib.receive-train.scan-vehicles.no-wagon"],
  ]);
});

test("whoever is quicker than the list of positions does not receive a vehicle in the lane of his login", async () => {
  const { app, backend, openTrain } = await receiver();
  await openTrain();
  await app.tap("begin-receiving");
  const answer = backend.next(MasterDataApi.getAllPositions).holds();
  await app.scan(vin(7));
  expect(app.control("receive-handling-unit").isEnabled).toBe(false);
  answer();
  await app.settle();
  await app.tap("receive-handling-unit");
  const received = backend.sent(HandlingUnitApi.receiveHandlingUnit);
  expect(received.map(({ request }) => request.position)).toEqual(["R2"]);
});

test("the order of the wagons is the office's: one that it refuses is taken back", async () => {
  const { app, backend, openTrain, wagons, move } = await receiver();
  await openTrain();
  const asked = () => backend.sent(ReceiveTrainApi.reorderWagons).length;
  await move(2, -1);
  expect([wagons(), asked()]).toEqual([["1 031701", "2 031704", "3 031702"], 2]);
  backend.next(ReceiveTrainApi.reorderWagons).fails({ message: "Being shunted" });
  await move(0, 1);
  expect([wagons(), asked()]).toEqual([["1 031701", "2 031704", "3 031702"], 3]);
  expect(app.toasts).toEqual(["Being shunted"]);
  backend.next(ReceiveTrainApi.reorderWagons).losesAnswer();
  await move(0, 1);
  expect([wagons(), asked()]).toEqual([["1 031704", "2 031701", "3 031702"], 4]);

  // With a gap in its numbers, it is not asked for the same again and again.
  backend.change(({ visits }) => {
    visits.find(({ key }) => key === "TR3")!.wagons![2]!.wagonInformation!.sequenceInTrain = 9;
  });
  backend.next(ReceiveTrainApi.reorderWagons).fails({ message: "Being shunted" });
  await app.refresh();
  expect([wagons()[2], asked()]).toEqual(["9 031702", 5]);
});

test("trains and wagons that nobody has announced are added once, with their numbers as they are", async () => {
  const { app, backend, wagons } = await receiver(
    "CREATE_VISIT",
    "CREATE_WAGON",
    "DELETE_WAGON",
    "EDIT_WAGON",
  );
  backend.leavesOutEmptyLists = true; // a new train has no wagons
  await app.tap("create-visit");
  await app.choose("carrier", "Railco");
  await app.choose("position", "Track 1");
  await app.type("train-number", "0815");
  backend.next(ReceiveTrainApi.addTrainVisit).losesAnswer();
  await app.tap("confirm");
  expect(app.control("train-number").isReadonly).toBe(true);
  await app.tap("confirm");
  expect([app.dialogs, app.title]).toEqual([
    ["select-train-visit-dialog", "wagon-overview-dialog"],
    "0815",
  ]);
  expect(backend.terminal.visits.filter(({ code }) => code === "0815")).toHaveLength(1);
  expect(app.control("begin-receiving").isEnabled).toBe(false);
  expect(app.control("empty-state")).toBeDefined();

  for (const number of ["007", "008"]) {
    await app.tap("create-wagon");
    expect(app.textIn("position")).toBe("Track 1");
    await app.type("wagon-number", number);
    await app.tap("confirm");
  }
  expect(wagons()).toEqual(["1 007", "2 008"]);
  await app.tap("edit-wagon");
  await app.choose("new-position", "Track 2");
  await app.tap("confirm");
  expect(app.show("wagon", "subTitle")).toBe("Track 2");
  await app.tap("delete-wagon");
  await app.answer(true);
  expect(wagons()).toEqual(["1 008"]);
  backend.change(({ visits }) => {
    visits.find(({ code }) => code === "0815")!.wagons = [];
  });
  await app.tap("delete-wagon");
  await app.answer(true);
  expect([app.controls("empty-state").length, app.toasts.length]).toEqual([1, 1]);
});
