import { expect, test } from "vitest";
import { type Device, drive, newDevice } from "#platform/testing/drive.ts";
import type { FeatureFlag } from "#services/session/session.ts";
import { type CapturedWagon, RailPlanApi } from "#services/trains/rail-plan-api.ts";
import { yard } from "#yard";
import { CaptureTrainDialog } from "../../openers.ts";
import { addWagon, removeWagon } from "./captured-wagons.ts";

const wagon = (wagonNo: string, sequenceInTrain: number): CapturedWagon => ({
  position: { code: "R1" },
  wagonInformation: { wagonNo, sequenceInTrain },
});
const order = (wagons: CapturedWagon[]) =>
  wagons.map(
    ({ wagonInformation: { wagonNo, sequenceInTrain } }) => `${wagonNo}${sequenceInTrain}`,
  );

test("a wagon goes behind those that hold its place; the one that was tapped is taken out, though another looks alike", () => {
  const train = [wagon("A", 1), wagon("B", 2), wagon("B", 3)];
  expect(order(addWagon(train, wagon("C", 2)))).toEqual(["A1", "B2", "C2", "B3"]);
  const removed = (index: number) => {
    const { wagons, nextPlace } = removeWagon(train, train[index]!, 4);
    return [...order(wagons), nextPlace];
  };
  expect([removed(1), removed(2)]).toEqual([
    ["A1", "B2", 3],
    ["A1", "B2", 4],
  ]);
});

const rights = ["ZIB.YMT.CAPTURETRAIN"] as const;
async function clerk(...flags: FeatureFlag[]) {
  const backend = yard({ rights: [...rights], flags });
  const device = newDevice();
  const app = await begin(backend, device, flags);
  return { backend, device, app };
}
async function begin({ send }: ReturnType<typeof yard>, device: Device, flags: FeatureFlag[] = []) {
  const app = drive({ send, device, rights, flags });
  await app.open(CaptureTrainDialog);
  if (flags.includes("CAPTURETRAINVISITSELECTION")) await app.choose("visit-select", "TR3");
  else await app.type("visit-text-input", "TR3");
  await app.choose("carrier-select", "Railco");
  await app.tap("start-capturing-button");
  return app;
}
const sentWagons = ({ backend }: Awaited<ReturnType<typeof clerk>>) =>
  backend.sent(RailPlanApi.captureTrain).at(-1)?.request.wagons;

test("a train is written down, corrected and saved once though the answer gets lost; zeros stay", async () => {
  const scene = await clerk();
  const { app, backend } = scene;
  await app.choose("destination-select", "Brevik");
  await app.choose("track-select", "Track 2");
  for (const number of ["0317045", "0317046"]) {
    await app.tap("add-wagon");
    await app.type("wagon-number-numeric-input", number);
    await app.tap("add-wagon-confirm");
  }
  expect(app.textIn("current-wagon-input")).toBe("3");
  app.openContextMenu("wagon", 1);
  await app.chooseEntry("wagon-list-item-edit-wagon");
  await app.choose("destination-select", "Halmsted");
  await app.tap("confirm-wagon-details");

  const before = backend.terminal.visits.find(({ key }) => key === "TR3")!.wagons!.length;
  backend.next(RailPlanApi.captureTrain).losesAnswer();
  await app.tap("save-train");
  expect(app.control("add-wagon").isEnabled).toBe(false);
  await app.tap("save-train");
  expect([app.front, app.chosen("carrier-select")]).toEqual(["capture-train", ["Railco"]]);
  expect(backend.terminal.visits.find(({ key }) => key === "TR3")!.wagons).toHaveLength(before + 2);
  expect(sentWagons(scene)).toMatchObject([
    { destination: { code: "BRV" }, wagonInformation: { wagonNo: "0317045", sequenceInTrain: 1 } },
    { destination: { code: "HLS" }, wagonInformation: { wagonNo: "0317046", sequenceInTrain: 2 } },
  ]);
});

test("a number is scanned, and a destination may be missing; the list outlives a refusal and a step back", async () => {
  const scene = await clerk(
    "CAPTURETRAINVISITSELECTION",
    "CAPTURETRAINWAGGONNOSCAN",
    "ADDWAGONDESTINATIONOPTIONAL",
  );
  const { app, backend } = scene;
  expect(backend.sent(RailPlanApi.getRailDestinations)).toEqual([]);
  await app.choose("track-select", "Track 2");
  await app.tap("add-wagon");
  expect(app.control("add-wagon-confirm").isEnabled).toBe(false);
  await app.scan("0317 047");
  await app.tap("add-wagon-confirm");
  backend.next(RailPlanApi.captureTrain).fails({ message: "The train has left" });
  await app.tap("save-train");
  expect([app.toasts, app.rows("wagon-list")]).toMatchObject([["The train has left"], [{}]]);
  await app.goBack();
  await app.tap("start-capturing-button");
  await app.answer(true);
  expect([app.rows("wagon-list").length, app.textIn("current-wagon-input")]).toEqual([1, "2"]);
  await app.tap("save-train");
  await app.tap("start-capturing-button");
  expect(app.rows("wagon-list")).toEqual([]);
  const [saved] = sentWagons(scene)!;
  expect([saved?.wagonInformation.wagonNo, "destination" in saved!]).toEqual(["0317047", false]);
});

test("where the office knows all wagons, each is chosen from its list", async () => {
  const scene = await clerk("RAILPLANNINGWAGONSELECTION", "ADDWAGONDESTINATIONOPTIONAL");
  const { app, backend } = scene;
  const codes = backend.terminal.railCars.flatMap(({ key }) => key ?? []).slice(0, 2);
  expect(codes).toHaveLength(2);
  await app.choose("track-select", "Track 1");
  for (const code of codes) {
    await app.tap("add-wagon");
    const offered = app.offered("selected-wagon").find((title) => title.startsWith(code));
    await app.choose("selected-wagon", offered!);
    await app.tap("add-wagon-confirm");
  }
  await app.tap("save-train");
  expect(sentWagons(scene)?.map(({ wagonInformation }) => wagonInformation.wagonNo)).toEqual(codes);
});

test("a train that has been written down outlives a restart, and is captured once though its answer got lost before", async () => {
  const { backend, device, app } = await clerk();
  await app.choose("destination-select", "Brevik");
  await app.choose("track-select", "Track 2");
  await app.tap("add-wagon");
  await app.type("wagon-number-numeric-input", "0317045");
  await app.tap("add-wagon-confirm");
  const again = await begin(backend, device);
  await again.answer(true);
  expect(again.rows("wagon-list")).toHaveLength(1);

  const wagons = () => backend.terminal.visits.find(({ key }) => key === "TR3")!.wagons!.length;
  const before = wagons();
  backend.next(RailPlanApi.captureTrain).losesAnswer();
  await again.tap("save-train");
  const third = await begin(backend, device);
  expect(third.control("add-wagon").isEnabled).toBe(false);
  await third.tap("save-train");
  expect([third.front, wagons()]).toEqual(["capture-train", before + 1]);
});

test("of a train that was left, only those railcars are still to be saved that no colleague has saved since", async () => {
  const scene = await clerk("ADDWAGONDESTINATIONOPTIONAL");
  const { backend, device, app } = scene;
  const train = backend.terminal.visits.find(({ key }) => key === "TR3")!;
  await app.choose("track-select", "Track 2");
  // The first one was announced, and has come.
  for (const number of ["031701", "0317045", "0317046"]) {
    await app.tap("add-wagon");
    await app.type("wagon-number-numeric-input", number);
    await app.tap("add-wagon-confirm");
  }
  const save = (wagonNo: string) =>
    train.wagons!.push({ key: wagonNo, wagonInformation: { wagonNo, sequenceInTrain: 4 } });
  save("0317 045");
  const again = await begin(backend, device);
  await again.answer(true);
  expect(again.toasts).toEqual(["zib.add-wagon-dialog.saved-already|1"]);
  await again.goBack();
  save("0317046");
  await again.tap("start-capturing-button");
  await again.answer(true);
  await again.tap("save-train");
  expect(sentWagons(scene)?.map(({ wagonInformation }) => wagonInformation.wagonNo)).toEqual([
    "031701",
  ]);
});
