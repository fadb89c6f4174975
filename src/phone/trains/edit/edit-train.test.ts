import { expect, test } from "vitest";
import { drive, newDevice } from "#platform/testing/drive.ts";
import { MasterDataApi } from "#services/master-data/master-data-api.ts";
import { type EditedTrip, VisitApi } from "#services/visits/visit-api.ts";
import { yard } from "#yard";
import { vin } from "../../../../yard/first/units.ts";
import { EditTrainSelectVisitDialog } from "../../openers.ts";
import { applyWagonDetails, deleteWagon } from "./train-wagons.ts";

const wagon = (wagonNo: string, sequenceInTrain: number): EditedTrip => ({
  key: `${wagonNo}${sequenceInTrain}`,
  wagonInformation: { wagonNo, sequenceInTrain },
});
const train = ["A", "B", "C", "D"].map((wagonNo, index) => wagon(wagonNo, index + 1));
const order = (wagons: EditedTrip[]) =>
  wagons
    .map(({ wagonInformation }) => wagonInformation!.wagonNo + wagonInformation!.sequenceInTrain)
    .join(" ");

test.each([
  ["the last one moves forward", 3, "D", 2, "A1 D2 B3 C4"],
  ["the first one moves back", 0, "A", 3, "B1 C2 A3 D4"],
  ["a new number leaves one entry", 1, "X", 2, "A1 X2 C3 D4"],
  ["a new one goes before the one that holds its place", undefined, "X", 2, "A1 X2 B3 C4 D5"],
  ["a new one far behind the end is the last", undefined, "X", 99, "A1 B2 C3 D4 X5"],
  ["a new one with a known number replaces that one", undefined, "B", 4, "A1 C2 D3 B4"],
])("%s", (_, index, wagonNo, sequence, expected) => {
  const place = { destination: { code: "BRV" }, position: { code: "R1" } };
  const edited = index === undefined ? undefined : train[index];
  expect(order(applyWagonDetails(train, edited, { ...place, wagonNo, sequence }))).toBe(expected);
});

test("of wagons without a number only the one that was tapped is deleted", () => {
  const unnumbered = [wagon("", 1), wagon("", 2), wagon("E", 3)];
  expect(deleteWagon(unnumbered, unnumbered[0]!).map(({ key }) => key)).toEqual(["2", "E3"]);
});

test("a train is edited on the device and saved whole: what was not edited stays with each wagon", async () => {
  const rights = ["ZIB.YMT.EDITTRAIN"] as const;
  const backend = yard({
    rights: [...rights],
    change: ({ visits }) => {
      const [first] = visits.find(({ key }) => key === "TR3")!.wagons!;
      first!.wagonInformation!.wagonNo = "0317 01";
      first!.plan = ["WTARV000000000002"];
    },
  });
  const app = drive({ send: backend.send, rights });
  const stored = () => backend.terminal.visits.find(({ key }) => key === "TR3")!.wagons!;
  await app.open(EditTrainSelectVisitDialog);
  const row = app.rows("visit-list").findIndex((one) => one.text("title" as never) === "TR3");
  await app.tap("visit", row);
  app.openContextMenu("wagon", 0);
  await app.chooseEntry("edit-wagon-0");
  expect(app.textIn("wagon-nr")).toBe("031701");
  await app.choose("track", "Track 1");
  await app.type("sequence", "2");
  await app.tap("confirm");
  app.openContextMenu("wagon", 2);
  await app.chooseEntry("delete-wagon-2");
  await app.tap("add-wagon");
  await app.type("wagon-nr", "0099");
  await app.choose("destination", "Brevik");
  await app.choose("track", "Track 2");
  expect(app.control("confirm").isEnabled).toBe(false);
  await app.type("sequence", "9");
  await app.tap("confirm");
  expect([backend.sent(VisitApi.editVisit), stored().length]).toEqual([[], 3]);

  backend.next(VisitApi.editVisit).losesAnswer();
  await app.tap("save-train");
  expect(app.front).toBe("wagon-list");
  await app.tap("save-train");
  expect(app.front).toBe("select-visit");
  expect(stored()).toMatchObject([
    { key: "TR3-2", wagonInformation: { wagonNo: "031702", sequenceInTrain: 1 } },
    {
      key: "TR3-1",
      position: "R1",
      plan: ["WTARV000000000002"],
      wagonInformation: { wagonNo: "031701", sequenceInTrain: 2, numberOfLevels: 3 },
    },
    { position: "R2", wagonInformation: { wagonNo: "0099", sequenceInTrain: 3 } },
  ]);
});

test("what was edited outlives a step back and a restart, until the office changes the train itself", async () => {
  const rights = ["ZIB.YMT.EDITTRAIN"] as const;
  const backend = yard({ rights: [...rights] });
  const device = newDevice();
  let app = drive({ send: backend.send, device, rights });
  const train = backend.terminal.visits.find(({ key }) => key === "TR3")!;
  const edit = async () => {
    const row = app.rows("visit-list").findIndex((one) => one.text("title" as never) === "TR3");
    await app.tap("visit", row);
  };
  await app.open(EditTrainSelectVisitDialog);
  await edit();
  const all = app.rows("wagons").length;
  app.openContextMenu("wagon", 0);
  await app.chooseEntry("delete-wagon-0");
  train.wagons![1]!.plan = [vin(2)];
  app = drive({ send: backend.send, device, rights });
  await app.open(EditTrainSelectVisitDialog);
  await edit();
  await app.answer(true);
  expect([app.rows("wagons").length, app.toasts]).toEqual([all - 1, []]);
  await app.goBack();
  train.wagons![0]!.position = "R1";
  await app.refresh();
  await edit();
  expect([app.rows("wagons").length, app.toasts]).toEqual([
    all,
    ["zib.edit-train.changed-by-office"],
  ]);
  await app.tap("save-train");
  expect([backend.sent(VisitApi.editVisit).length, train.wagons![0]!.position]).toEqual([1, "R1"]);
});

test("a railcar that was deleted by mistake can be had back, and is there for the next user", async () => {
  const rights = ["ZIB.YMT.EDITTRAIN"] as const;
  const { send } = yard({ rights: [...rights] });
  const device = newDevice();
  const begin = async (userName: string) => {
    const app = drive({ send, device, rights, userName });
    await app.open(EditTrainSelectVisitDialog);
    await app.tap("visit");
    return app;
  };
  const app = await begin("first");
  const all = app.rows("wagons").length;
  const deleteOne = async () => {
    app.openContextMenu("wagon", 0);
    await app.chooseEntry("delete-wagon-0");
    await app.goBack();
    await app.tap("visit");
  };
  await deleteOne();
  await app.goBack(); // from the question alone
  expect([app.front, app.popover, app.rows("wagons").length]).toEqual([
    "wagon-list",
    undefined,
    all - 1,
  ]);
  await app.goBack();
  await app.tap("visit");
  await app.answer(false);
  expect(app.rows("wagons")).toHaveLength(all);

  await deleteOne();
  const other = await begin("next");
  expect([other.popover, other.rows("wagons").length]).toEqual([undefined, all]);
  const again = await begin("first");
  await again.answer(true);
  expect(again.rows("wagons")).toHaveLength(all - 1);
});

test("where numbers are chosen, the one that a wagon has stands in its field", async () => {
  const rights = ["ZIB.YMT.EDITTRAIN"] as const;
  const flags = ["RAILPLANNINGWAGONSELECTION"] as const;
  const backend = yard({ rights: [...rights], flags: [...flags] });
  backend.next(MasterDataApi.getRailWagons).answers({}); // the office knows none
  const app = drive({ send: backend.send, rights, flags });
  await app.open(EditTrainSelectVisitDialog);
  await app.tap("visit");
  app.openContextMenu("wagon");
  await app.chooseEntry("edit-wagon-0");
  expect(app.chosen("selected-wagon")).toEqual(["317045"]);
});
