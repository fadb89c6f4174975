import { expect, test } from "vitest";
import { localStorageValue } from "#platform";
import { keepHost, ownHosts, removeHost } from "#platform/preferences/hosts.ts";
import { drive, newDevice } from "#platform/testing/drive.ts";
import type { Location } from "#services/master-data/positions.ts";
import { VisitApi } from "#services/visits/visit-api.ts";
import type { LoadingDirection, TransportMeans } from "#services/visits/visits.ts";
import { yard } from "#yard";
import { vin } from "../../../../yard/first/units.ts";
import type { Terminal, YardWagon } from "../../../../yard/terminal.ts";
import { TallyConfigurationDialog } from "../../tally/tally-configuration-dialog.ts";

const wagon = (key: string, wagonNo: string, vehicles: number[]): YardWagon => ({
  key,
  position: "R1",
  destination: { code: "BRV", name: "Brevik" },
  wagonInformation: { wagonNo },
  plan: vehicles.map(vin),
});

async function worker(
  direction: LoadingDirection,
  change?: (terminal: Terminal) => void,
  means: TransportMeans = "TRAIN",
) {
  const device = newDevice();
  const backend = yard({
    systemType: "YZF",
    rights: ["ZIB.YZF.TALLY"],
    change: (terminal) => {
      const train = terminal.visits.find(({ key }) => key === "TR1")!;
      train.wagons = [wagon("W1", "0317045", [1, 2]), wagon("W2", "0317046", [5])];
      train.loads = [1, 2, 5, 6].map(vin);
      terminal.units.find(({ key }) => key === vin(9))!.place = undefined;
      change?.(terminal);
    },
  });
  const begin = async (userName: string) => {
    const app = drive({
      send: backend.send,
      rights: ["ZIB.YZF.TALLY"],
      connectionType: "YZF",
      device,
      userName,
    });
    await app.set(localStorageValue<Location>("userLocation"), {
      key: "NORTH",
      code: "NORTH",
      name: "North terminal",
    });
    await app.open(TallyConfigurationDialog, { isYzf: true });
    await app.choose("loading-direction", `zib.${direction}`);
    await app.choose("transport-means", `zib.${means}`);
    await app.tap("confirm");
    await app.tap("visit");
    return app;
  };
  const app = await begin("first");
  if (means === "TRAIN") {
    await app.choose("wagon", "0317045");
    await app.tap("tally-restrictions-save");
  }
  return {
    app,
    backend,
    device,
    begin,
    /** Railcar, its place on the track, vehicles on it and on the train. */
    shown: () => [
      app.show("wagon-info-badge", "title"),
      app.show("wagon-info-badge", "description"),
      app.show("on-wagon-counter"),
      app.show("on-train-counter"),
    ],
    verdict: () => [
      app.control("scan-result-info-badge").get("color"),
      app.show("scan-result-info-badge", "title"),
    ],
  };
}

test("a railcar is loaded, and reported with its vehicles before the next one comes", async () => {
  const { app, backend, shown, verdict } = await worker("LOADING");
  const completed = () => backend.sent(VisitApi.handleOutgoingWagonCompleted);
  expect(shown()).toEqual(["0317045", "1/2", "0", "0"]);
  await app.scan(vin(1));
  expect(backend.sent(VisitApi.handleOutgoingTallyScan)).toEqual([
    { tallyScanRequest: { handlingunit: vin(1), visit: "TR1", tripkey: "W1" } },
  ]);
  expect([verdict(), shown()]).toEqual([
    ["success", "zib.vinLoaded"],
    ["0317045", "1/2", "1", "1"],
  ]);
  await app.scan(vin(1));
  expect([verdict()[0], backend.sent(VisitApi.handleOutgoingTallyScan).length]).toEqual([
    "error",
    1,
  ]);
  // Planned on no railcar: it is listed where it went.
  await app.scan(vin(6));
  const position = { code: "R1", name: "Track 1" };
  const wagonInformation = { wagonNo: "0317045" };
  // An office that lists it only once the railcar is reported.
  backend
    .next(VisitApi.getTrainAtLocation)
    .answers({ key: "TR1", trips: [{ key: "W1", position, wagonInformation }] });
  await app.refresh();
  expect(shown()).toEqual(["0317045", "1/1", "2", "2"]);
  await app.refresh();
  await app.openTab("loading");
  expect([app.rows("vehicles").length, app.textIn("scan-vehicle")]).toEqual([3, ""]);

  await app.tap("next-wagon");
  await app.answer(false);
  expect([completed(), app.show("wagon-info-badge", "title")]).toEqual([[], "0317045"]);
  await app.scan(vin(2));
  await app.tap("next-wagon");
  await app.tapAgain("next-wagon"); // meant the one before
  expect([app.popover, completed()]).toEqual([
    undefined,
    [{ markedVins: [vin(1), vin(6), vin(2)], visitKey: "W1" }],
  ]);
  await app.openTab("wagon-overview");
  expect([shown(), app.controls("scan-result-info-badge")]).toEqual([
    ["0317046", "2/2", "0", "3"],
    [],
  ]);
  // Nothing was done here: nothing is reported.
  await app.tap("next-wagon");
  expect([app.front, completed().length]).toEqual(["tally-scan-restrictions-dialog", 1]);
});

test("whoever reads on before he can have seen the question about a vehicle hears which one was left out", async () => {
  const { app, backend } = await worker("LOADING");
  backend.next(VisitApi.handleOutgoingTallyScan).answers({ displayAction: "DRIVER" });
  await app.scan(vin(1));
  app.scanNow(vin(2));
  await app.settle();
  expect([app.popover, app.toasts]).toEqual(["driver-scan", [`scan.leftOut|${vin(2)}`]]);
});

test("nobody goes on while a vehicle is being judged: it would be reported with the next railcar", async () => {
  const { app, backend } = await worker("LOADING");
  const release = backend.next(VisitApi.handleOutgoingTallyScan).holds();
  await app.scan(vin(1));
  const ways = () => ["next-wagon", "complete-and-set-left"].map((id) => app.control(id).isEnabled);
  expect(ways()).toEqual([false, false]);
  release();
  await app.settle();
  expect(ways()).toEqual([true, true]);
});

test.each([
  ["the next vehicle comes", [2], [1, 2]],
  ["the loader goes on", [], [1]],
])(
  "a vehicle whose answer got lost is reported with its railcar, though %s",
  async (_, next, reported) => {
    const { app, backend } = await worker("LOADING");
    backend.next(VisitApi.handleOutgoingTallyScan).losesAnswer();
    await app.scan(vin(1));
    for (const number of next) await app.scan(vin(number));
    await app.tap("next-wagon");
    if (app.popover) await app.answer(true);
    expect(backend.sent(VisitApi.handleOutgoingWagonCompleted)).toEqual([
      { markedVins: reported.map(vin), visitKey: "W1" },
    ]);
  },
);

test("the train is finished once its last railcar is; when it is refused, the railcar is not reported again", async () => {
  const { app, backend } = await worker("LOADING");
  await app.scan(vin(1));
  const finish = async () => {
    app.openContextMenu();
    await app.chooseEntry("complete-and-set-left");
    await app.answer(true);
  };
  backend.next(VisitApi.handleTrainCompleted).fails({ message: "No locomotive" });
  await finish();
  expect([app.front, app.toasts]).toEqual(["rail-loading-dialog", ["No locomotive"]]);
  await finish();
  expect([app.front, backend.terminal.visits[1]!.visitStatus]).toEqual([
    "tally-configuration-dialog",
    "COMPLETED",
  ]);
  expect(backend.sent(VisitApi.handleOutgoingWagonCompleted)).toHaveLength(1);
});

test("unloading counts down; a refused vehicle leaves the list, and the railcar stays on the screen", async () => {
  const { app, backend, shown, verdict } = await worker("UNLOADING", ({ visits, units }) => {
    visits[1]!.brings = [1, 2, 5].map(vin);
    for (const [number, trip] of [
      [1, "W1"],
      [2, "W1"],
      [5, "W2"],
    ] as const)
      Object.assign(units.find(({ key }) => key === vin(number))!, {
        place: { trip },
        handlingUnitStatus: "ANNOUNCED",
      });
  });
  expect(shown()).toEqual(["0317045", "1/2", "2", "3"]);
  await app.scan(vin(1));
  expect([verdict()[0], shown()]).toEqual(["success", ["0317045", "1/2", "1", "2"]]);
  await app.openTab("loading");
  await app.tap("remove-vehicle", 1);
  expect([app.front, app.control("refuse-button").isEnabled]).toEqual([
    "rail-loading-refuse-dialog",
    false,
  ]);
  await app.choose("reason", "Damaged");
  await app.choose("return-location", "SOUTH");
  await app.tap("refuse-button");
  expect(backend.sent(VisitApi.refuseHandlingUnit)).toEqual([
    {
      request: {
        handlingUnitCode: vin(2),
        visitCode: "W1",
        reasonCode: "DAMAGED",
        returnLocationCode: "SOUTH",
      },
    },
  ]);
  expect([app.front, app.rows("vehicles").length]).toEqual(["rail-loading-dialog", 1]);
  await app.tap("next-wagon");
  expect(backend.sent(VisitApi.handleIncomingWagonCompleted)).toEqual([
    { markedVins: [vin(1)], visitKey: "W1" },
  ]);
});

test("what comes off a ship is booked as unloaded", async () => {
  const { app, backend } = await worker("UNLOADING", undefined, "VESSEL");
  await app.scan(vin(7));
  expect([app.front, backend.sent(VisitApi.handleIncomingTallyScan).length]).toEqual([
    "tally-scan-incoming-dialog",
    1,
  ]);
});

test("vehicles that were accepted are reported with their railcar, though the loader has stepped back or started anew", async () => {
  const { app, backend } = await worker("LOADING");
  await app.scan(vin(1));
  await app.goBack();
  await app.tap("tally-restrictions-save");
  await app.scan(vin(2));
  await app.tap("next-wagon");
  expect(backend.sent(VisitApi.handleOutgoingWagonCompleted)).toEqual([
    { markedVins: [vin(1), vin(2)], visitKey: "W1" },
  ]);
  await app.scan(vin(5));
  await app.goBack();
  await app.choose("wagon", "0317045");
  await app.tap("tally-restrictions-save");
  app.openContextMenu();
  await app.chooseEntry("complete-and-set-left");
  if (app.popover) await app.answer(true);
  expect(backend.sent(VisitApi.handleOutgoingWagonCompleted).slice(1)).toEqual([
    { markedVins: [vin(5)], visitKey: "W2" },
    { markedVins: [], visitKey: "W1" },
  ]);
});

test("a vehicle is reported where it was handled last: what came off a train is not reported as loaded", async () => {
  const { app, backend } = await worker("UNLOADING", ({ visits, units }) => {
    visits[1]!.brings = [vin(1)];
    const unit = units.find(({ key }) => key === vin(1))!;
    Object.assign(unit, { place: { trip: "W1" }, handlingUnitStatus: "ANNOUNCED" });
  });
  const change = async (direction: LoadingDirection) => {
    while (app.front !== "tally-configuration-dialog") await app.goBack();
    await app.choose("loading-direction", `zib.${direction}`);
    await app.tap("confirm");
    await app.tap("visit");
    if (!app.chosen("wagon").length) await app.choose("wagon", "0317045");
    await app.tap("tally-restrictions-save");
  };
  const next = () => app.tap("next-wagon");
  await app.scan(vin(1));
  await change("LOADING");
  await next();
  expect(backend.sent(VisitApi.handleOutgoingWagonCompleted)).toEqual([]);

  await change("UNLOADING"); // he has left before it was reported
  await change("LOADING");
  await app.goBack();
  await app.choose("wagon", "0317045");
  await app.tap("tally-restrictions-save");
  await app.scan(vin(1)); // back on
  expect(backend.sent(VisitApi.handleOutgoingTallyScan)).toHaveLength(1);
  await change("UNLOADING");
  await next();
  expect(backend.sent(VisitApi.handleIncomingWagonCompleted)).toEqual([]);
});

test("whoever takes over a railcar begins where he stands himself, and reports all that is on it", async () => {
  const { app, backend, begin } = await worker("LOADING");
  for (const number of [1, 2]) await app.scan(vin(number));
  // Meanwhile a colleague has taken it off.
  Object.assign(backend.terminal.units.find(({ key }) => key === vin(2))!, {
    place: { position: "B1" },
    handlingUnitStatus: "ON_TERMINAL",
  });
  const next = await begin("next");
  expect(next.chosen("wagon")).toEqual([]);
  await next.choose("wagon", "0317045");
  await next.tap("tally-restrictions-save");
  await next.scan(vin(6));
  await next.tap("next-wagon");
  await next.answer(true);
  expect(backend.sent(VisitApi.handleOutgoingWagonCompleted)).toEqual([
    { markedVins: [vin(1), vin(6)], visitKey: "W1" },
  ]);
  expect((await begin("first")).chosen("wagon")).toEqual(["0317045"]);
});

test("what an older version has kept with the place is reported, too, and not at another backend", async () => {
  const { backend, device, begin } = await worker("LOADING");
  const kept = { selectedWagon: { key: "W1" }, markedUnits: { W1: [{ key: vin(1) }] } };
  const values = { loadingPlaces: { "LOADING TR1": kept } };
  (device.storage as Map<string, string>).clear();
  device.storage.set("ofUser", JSON.stringify({ user: "first", values }));
  const completed = () => backend.sent(VisitApi.handleOutgoingWagonCompleted);
  const goOn = async () => {
    const app = await begin("first");
    if (!app.chosen("wagon").length) await app.choose("wagon", "0317045");
    await app.tap("tally-restrictions-save");
    await app.tap("next-wagon");
    if (app.popover) await app.answer(true);
  };
  await begin("first");
  keepHost({ name: "Other", address: "https://other.example" });
  await goOn();
  expect(completed()).toEqual([]);
  removeHost(ownHosts.value[0]!);
  await goOn();
  expect(completed()).toEqual([{ markedVins: [vin(1)], visitKey: "W1" }]);
});

test("vehicles behind a step to the next railcar that gets no answer are named, and not booked on the one before", async () => {
  const { app, backend } = await worker("LOADING");
  await app.scan(vin(1));
  await app.scan(vin(2));
  for (let times = 0; times < 4; times++)
    backend.next(VisitApi.handleOutgoingWagonCompleted).neverArrives();
  await app.tap("next-wagon");
  await app.scan(vin(5));
  await app.pass(12);
  const scanned = backend.sent(VisitApi.handleOutgoingTallyScan);
  expect([
    scanned.map(({ tallyScanRequest }) => tallyScanRequest.handlingunit),
    app.toasts,
  ]).toEqual([
    [vin(1), vin(2)],
    [`scan.leftOut|zib.rail-loading-dialog.next-wagon.button.label, ${vin(5)}`],
  ]);
});
