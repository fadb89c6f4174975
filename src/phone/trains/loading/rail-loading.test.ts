import { expect, test } from "vitest";
import { type Driver, drive, newDevice } from "#platform/testing/drive.ts";
import type { AccessRight, FeatureFlag } from "#services/session/session.ts";
import { VisitApi } from "#services/visits/visit-api.ts";
import { type ScenarioOptions, yard } from "#yard";
import { boundFor, vin } from "../../../../yard/first/units.ts";
import type { YardWagon } from "../../../../yard/terminal.ts";
import { TallyConfigurationDialog } from "../../tally/tally-configuration-dialog.ts";

const wagon = (key: string, wagonNo: string, sequenceInTrain: number): YardWagon => ({
  key,
  position: "R1",
  destination: { code: "BRV", name: "Brevik" },
  wagonInformation: { wagonNo, sequenceInTrain, numberOfLevels: 2 },
  room: 2,
});

interface Start extends Pick<ScenarioOptions, "change"> {
  flags?: FeatureFlag[];
  rights?: AccessRight[];
}
/** A train for Brevik with two railcars, and vehicles for both ports. */
async function loader({ flags = [], rights = [], change }: Start = {}) {
  const all: FeatureFlag[] = ["RAILLOADINGENABLESLOTRECORDING", ...flags];
  const held: AccessRight[] = ["ZIB.YMT.TALLY", ...rights];
  const backend = yard({
    rights: held,
    flags: all,
    change: (terminal) => {
      const train = terminal.visits.find(({ key }) => key === "TR1")!;
      train.loadingMode = "UP";
      train.wagons = [wagon("W1", "0317045", 1), wagon("W2", "0317046", 2)];
      train.loads = [1, 2, 4, 5, 6].map(vin);
      for (const number of [1, 2, 4, 5, 6])
        Object.assign(
          terminal.units.find(({ key }) => key === vin(number))!,
          boundFor(number === 4 ? "HLS" : "BRV"),
        );
      change?.(terminal);
    },
  });
  const device = newDevice();
  const open = async () => {
    const app = drive({ send: backend.send, rights: held, flags: all, device });
    await app.open(TallyConfigurationDialog, { isYzf: false });
    await app.choose("loading-direction", "zib.LOADING");
    await app.choose("transport-means", "zib.TRAIN");
    await app.tap("confirm");
    await app.tap("visit");
    return app;
  };
  const app = await open();
  await app.choose("track", "Track 1");
  await app.choose("wagon", "0317045");
  await app.choose("level", "1");
  await app.tap("tally-restrictions-save");
  return {
    app,
    backend,
    restart: open,
    sent: () =>
      backend
        .sent(VisitApi.handleOutgoingTallyScan)
        .map(({ tallyScanRequest }) => tallyScanRequest),
    /** Railcar, its place on the track, level, slot, and how many are on the train. */
    next: (there = app) => [
      there.show("wagon-info-badge", "title"),
      there.show("wagon-info-badge", "description"),
      there.chosen("rail-loading-level")[0],
      there.textIn("slot"),
      there.show("on-train-counter"),
    ],
    verdict: () =>
      app.controls("scan-result-info-badge")[0] && [
        app.control("scan-result-info-badge").get("color"),
        app.show("scan-result-info-badge", "title").split(".").at(-2),
      ],
  };
}

test("vehicle after vehicle gets its railcar, level and slot; a full level leads to the next railcar", async () => {
  const { app, sent, next, verdict } = await loader();
  await app.scan(vin(4));
  expect([verdict(), sent(), app.sounds]).toEqual([["error", "wrong-destination"], [], ["ERROR"]]);

  await app.scan(vin(1));
  expect(sent()).toEqual([
    {
      tripkey: "W1",
      visit: "TR1",
      handlingunit: vin(1),
      driver: "",
      restrictions: {
        level: "1",
        position: expect.objectContaining({ code: "R1" }),
        waggon: "0317045",
        slot: 1,
      },
    },
  ]);
  expect([verdict(), next(), app.sounds]).toEqual([
    ["success", "loading-ok"],
    ["0317045", "1/2", "1", "2", "1"],
    ["SUCCESS"],
  ]);
  await app.scan(vin(2));
  expect(sent()[1]!.restrictions).toMatchObject({ waggon: "0317045", slot: 2 });
  expect(next()).toEqual(["0317046", "2/2", "1", "1", "2"]);
});

test("an answer counts on the railcar and level that it was sent for, wherever the loader is by then; what still waits is named", async () => {
  const { app, backend, next } = await loader();
  const release = backend.next(VisitApi.handleOutgoingTallyScan).holds();
  for (const number of [1, 2]) await app.scan(vin(number));
  await app.choose("rail-loading-level", "2");
  release();
  await app.settle();
  expect(app.toasts).toEqual([`scan.leftOut|${vin(2)}`]);
  expect([next(), app.show("on-level-counter"), app.show("on-wagon-counter")]).toEqual([
    ["0317045", "1/2", "2", "1", "1"],
    "0",
    "1",
  ]);
});

test("whoever steps on before the answer has come loads the next vehicle on the next railcar", async () => {
  const { app, backend, sent, next } = await loader();
  const release = backend.next(VisitApi.handleOutgoingTallyScan).holds();
  await app.scan(vin(1));
  await app.tap("next-wagon");
  await app.tap("next-wagon"); // he doubts that it has counted
  await app.scan(vin(2));
  release();
  await app.settle();
  expect(sent().map(({ tripkey }) => tripkey)).toEqual(["W1", "W2"]);
  expect([next()[0], app.sounds]).toEqual(["0317046", ["SUCCESS", "SUCCESS"]]);
});

test("whoever steps on, and enters a slot before the answer has come, is on the next railcar", async () => {
  const { app, backend, next } = await loader();
  const release = backend.next(VisitApi.handleOutgoingTallyScan).holds();
  await app.scan(vin(1));
  await app.tap("next-wagon");
  await app.type("slot", "3");
  release();
  await app.settle();
  expect(next()[0]).toBe("0317046");
});

test("whoever steps on before he has heard that a vehicle is refused does so, and it is named", async () => {
  const { app, sent, next } = await loader();
  await app.scan(vin(4));
  app.tapNow("next-wagon");
  await app.scan(vin(1));
  expect([sent()[0]!.tripkey, next()[0], app.toasts]).toEqual([
    "W2",
    "0317046",
    [`scan.leftOut|${vin(4)}`],
  ]);
});

test("the way along the train: a tap that comes with the next railcar does not skip it", async () => {
  const { app, backend, next } = await loader();
  const place = () => next().slice(0, 3).join(" ");
  await app.scan(vin(1));
  const release = backend.next(VisitApi.handleOutgoingTallyScan).holds();
  await app.scan(vin(2));
  await app.tap("next-wagon");
  release();
  await app.settle();
  expect([place(), app.control("next-wagon").isEnabled]).toEqual(["0317046 2/2 1", false]);
  await app.pass(1);
  await app.type("slot", "7");
  await app.tap("next-wagon");
  expect([place(), app.textIn("slot")]).toEqual(["0317045 1/2 2", "1"]);
  app.openContextMenu();
  await app.chooseEntry("previous-wagon");
  expect(place()).toBe("0317046 2/2 1");
  await app.choose("rail-loading-level", "2");
  expect(place()).toBe("0317045 1/2 2");
  await app.tap("next-wagon");
  expect([place(), app.control("next-wagon").isEnabled]).toEqual(["0317046 2/2 2", false]);
});

test("the backend asks for the driver: the vehicle then takes the slot that it was scanned for", async () => {
  const { app, backend, sent, next, verdict } = await loader();
  backend.next(VisitApi.handleOutgoingTallyScan).answers({ displayAction: "DRIVER" });
  backend.next(VisitApi.handleOutgoingTallyScan).answers({
    displayAction: "DRIVER",
    displayIcon: "ERROR",
    displayMessage: "Nobody has this badge",
  });
  await app.scan(vin(1));
  expect(app.popover).toBe("driver-scan");
  await app.scan("D7");
  expect([app.popover, app.toasts]).toEqual(["driver-scan", ["Nobody has this badge"]]);
  await app.scan("D77");
  expect(sent().map(({ driver, restrictions }) => [driver, restrictions?.slot])).toEqual([
    ["", 1],
    ["D7", 1],
    ["D77", 1],
  ]);
  expect([verdict(), next()[3]]).toEqual([["success", "loading-ok"], "2"]);
});

test("an inspected vehicle goes by itself where it was to go before", async () => {
  const { app, next, verdict } = await loader({
    change: ({ orders }) => {
      const inspection = orders.find(({ workOrderType }) => workOrderType === "INSPECTION")!;
      Object.assign(inspection, { unit: vin(1), status: "assigned", resource: "TRK-1" });
    },
  });
  await app.scan(vin(1));
  expect(app.front).toBe("inspection-order-dialog");
  await app.tap("complete");
  expect([app.front, verdict(), next()]).toEqual([
    "rail-loading-dialog",
    ["success", "loading-ok"],
    ["0317045", "1/2", "1", "2", "1"],
  ]);
});

test("a refusal is told and counts nothing; what was read behind it is dropped", async () => {
  const { app, backend, sent, next, verdict } = await loader();
  backend.next(VisitApi.handleOutgoingTallyScan).answers({
    displayIcon: "WARNING",
    displayAction: "ALLOW",
    displayMessage: "Not planned on this visit",
  });
  await app.scan(vin(1));
  expect([verdict(), next(), app.toasts]).toEqual([
    undefined,
    ["0317045", "1/2", "1", "1", "0"],
    ["Not planned on this visit"],
  ]);
  await app.pass(1);
  app.scanNow(vin(4));
  app.scanNow(vin(2));
  await app.settle();
  expect([sent().length, verdict()]).toEqual([1, ["error", "wrong-destination"]]);
});

test("what the office changes on the train shows after a refusal, and holds; nobody waits for it", async () => {
  const { app, backend, sent, next, verdict } = await loader();
  await app.scan(vin(1));
  Object.assign(backend.terminal.visits[1]!.wagons![1]!, {
    destination: { code: "HLS", name: "Helsund" },
  });
  backend.next(VisitApi.handleOutgoingTallyScan).fails({ message: "Not to Brevik any more" });
  const isRead = backend.next(VisitApi.getVisit).holds();
  await app.scan(vin(2));
  await app.scan(vin(5));
  expect(sent()).toHaveLength(3);
  isRead();
  await app.settle();
  expect([app.show("currentWagon-destination"), next()]).toEqual([
    "Helsund",
    ["0317046", "2/2", "1", "1", "2"],
  ]);
  await app.scan(vin(4));
  expect(verdict()).toEqual(["success", "loading-ok"]);
});

test("behind a railcar that the office takes away comes the next one, with a word", async () => {
  const { app, backend, next } = await loader({
    change: ({ visits }) => visits[1]!.wagons!.push(wagon("W3", "0317047", 3)),
  });
  await app.tap("next-wagon");
  await app.type("slot", "2");
  backend.terminal.visits[1]!.wagons!.splice(1, 1);
  await app.refresh();
  expect([next(), app.toasts]).toEqual([
    ["0317047", "2/2", "1", "1", "0"],
    ["zib.noLongerAvailable|0317046"],
  ]);
});

test("the answer gets lost: scanned again, the vehicle is found loaded, once, and the slot moves on", async () => {
  const { app, backend, next, verdict } = await loader();
  backend.next(VisitApi.handleOutgoingTallyScan).losesAnswer();
  await app.scan(vin(1));
  expect([verdict(), next()[3], app.toasts]).toEqual([undefined, "1", ["scan.waits|1"]]);
  await app.scan(vin(1));
  expect([verdict(), next()]).toEqual([
    ["success", "loading-ok"],
    ["0317045", "1/2", "1", "2", "1"],
  ]);
});

test("the answer gets lost, and the loader goes on with the next vehicle: each has a slot of its own", async () => {
  const { app, backend, sent, next } = await loader();
  backend.next(VisitApi.handleOutgoingTallyScan).losesAnswer();
  await app.scan(vin(1));
  await app.scan(vin(2));
  expect(
    sent().map(({ handlingunit, restrictions }) => [handlingunit, restrictions?.slot]),
  ).toEqual([
    [vin(1), 1],
    [vin(2), 2],
  ]);
  expect(next()).toEqual(["0317046", "2/2", "1", "1", "2"]);
});

test("whoever steps back by accident, or starts the app anew, goes on behind his last vehicle", async () => {
  const { app, backend, next, restart } = await loader();
  await app.type("slot", "3");
  await app.scan(vin(1));
  await app.tap("next-wagon");
  await app.scan(vin(2));
  await app.goBack();
  expect([app.chosen("wagon"), app.textIn("slot")]).toEqual([["0317046"], "2"]);
  await app.tap("tally-restrictions-save");
  expect(next()).toEqual(["0317046", "2/2", "1", "2", "2"]);
  app.openContextMenu();
  await app.chooseEntry("previous-wagon");
  expect(next()).toEqual(["0317045", "1/2", "1", "4", "2"]);

  const again = await restart();
  await again.tap("tally-restrictions-save");
  expect(next(again)).toEqual(["0317045", "1/2", "1", "4", "2"]);
  // A colleague has gone on here meanwhile.
  Object.assign(backend.terminal.units.find(({ key }) => key === vin(5))!, {
    place: { trip: "W2", level: "1" },
    handlingUnitStatus: "LOADED",
  });
  await again.refresh();
  await again.tap("next-wagon");
  expect(next(again)).toEqual(["0317046", "2/2", "1", "3", "3"]);
});

test("when the office leaves no railcar on the track, nothing is loaded on the one that was there", async () => {
  const { app, backend, sent, next } = await loader();
  for (const one of backend.terminal.visits[1]!.wagons!) one.position = "R2";
  await app.refresh();
  expect([next().slice(0, 2), app.toasts]).toEqual([
    ["", "0/0"],
    ["zib.noLongerAvailable|0317045"],
  ]);
  await app.scan(vin(1));
  expect([sent(), app.toasts]).toEqual([
    [],
    ["form.missing|zib.tally-scan-restrictions-dialog.wagon.label"],
  ]);
  await app.goBack();
  expect(app.control("tally-restrictions-save").isEnabled).toBe(false);
});

test("a vehicle without an answer counts where it was scanned, and the next one where the loader has gone", async () => {
  const { app, backend, next } = await loader();
  backend.next(VisitApi.handleOutgoingTallyScan).neverArrives();
  await app.scan(vin(1));
  await app.tap("next-wagon");
  expect([next(), app.textIn("scan-vehicle")]).toEqual([["0317046", "2/2", "1", "1", "1"], ""]);
  await app.scan(vin(2));
  expect(next()).toEqual(["0317046", "2/2", "1", "2", "2"]);
});

test("the train does not leave without the vehicle that nobody has answered for", async () => {
  const { app, backend, sent } = await loader();
  for (const _ of ["the scan", "by itself", "the end", "the next railcar"])
    backend.next(VisitApi.handleOutgoingTallyScan).neverArrives();
  await app.scan(vin(1));
  const finish = async () => {
    app.openContextMenu();
    await app.chooseEntry("complete-visit");
    if (app.popover) await app.answer(true);
  };
  await finish();
  await app.tap("next-wagon");
  expect([backend.sent(VisitApi.completeVisit), app.show("wagon-info-badge", "title")]).toEqual([
    [],
    "0317045",
  ]);
  await app.pass(10);
  await finish();
  expect([sent().at(-1)?.handlingunit, app.front]).toEqual([vin(1), "tally-configuration-dialog"]);
});

test("a vehicle is taken off the railcar on which it was loaded, and can be loaded again", async () => {
  const { app, backend, sent, next, verdict } = await loader({
    flags: ["RAILLOADINGENABLECANCELLOADING"],
  });
  await app.scan(vin(1));
  await app.scan(vin(2));
  await app.scan(vin(1));
  expect([verdict(), sent().length]).toEqual([["warning", "vehicle-already-loaded"], 2]);
  expect(app.controls("next-wagon").filter((one) => !one.isHidden)).toEqual([]);
  await app.tap("cancel-loading");
  await app.type("select-position", "A9");
  await app.tap("confirm-cancel-loading");
  expect([app.popover, app.toasts.length]).toEqual(["selectPositionPopOver", 1]);
  await app.type("select-position", "A1.1");
  await app.tap("confirm-cancel-loading");
  expect(sent().at(-1)).toMatchObject({
    tripkey: "W1",
    unloadVin: true,
    position: "A1.1",
    restrictions: { waggon: "0317045", level: "1" },
  });
  expect([app.popover, verdict(), next(), app.toasts]).toEqual([
    undefined,
    undefined,
    ["0317046", "2/2", "1", "1", "1"],
    ["zib.cancel-loading.success"],
  ]);
  expect(backend.terminal.units[0]!.place).toEqual({ position: "A1", slot: 1 });
  await app.scan(vin(1));
  expect([sent().at(-1)!.tripkey, next()[4]]).toEqual(["W2", "2"]);
});

test("what stood on the train before counts from the start; planned vehicles are refused without a search", async () => {
  const { app, backend, next, verdict } = await loader({
    change: ({ units, visits }) => {
      visits[1]!.wagons![1]!.plan = [vin(4)];
      units[4]!.place = { trip: "W2", level: "1" };
      units[4]!.handlingUnitStatus = "LOADED";
    },
  });
  expect(next()[4]).toBe("1");
  await app.scan(vin(4));
  expect(verdict()).toEqual(["error", "wrong-destination"]);
  await app.scan(vin(5));
  expect(verdict()).toEqual(["warning", "vehicle-already-loaded"]);
  expect(backend.sent(VisitApi.searchHandlingUnitsTally)).toEqual([]);
});

test("a visit that is finished is not finished again when only its departure has failed", async () => {
  const { app, backend } = await loader({
    rights: ["ZIB.YMT.RAIL_LOADER.VISIT_COMPLETE_AND_SET_LEFT"],
  });
  const finish = async () => {
    app.openContextMenu();
    await app.chooseEntry("complete-and-set-left");
    expect(app.popover).toBe("confirmation"); // planned vehicles are still open
    await app.answer(true);
  };
  backend.next(VisitApi.visitLeft).fails({ message: "The track is closed" });
  await finish();
  expect([app.front, app.toasts]).toEqual(["rail-loading-dialog", ["The track is closed"]]);
  await finish();
  expect([app.front, backend.terminal.visits[1]!.visitStatus]).toEqual([
    "tally-configuration-dialog",
    "LEFT",
  ]);
  expect(backend.sent(VisitApi.completeVisit)).toHaveLength(1);
});

test.each([
  ["the next railcar", (app: Driver) => app.tap("next-wagon"), ["1 W1", "2 W1"], []],
  ["another level", (app: Driver) => app.choose("rail-loading-level", "2"), ["1 W1"], [2]],
  ["another page", (app: Driver) => app.goBack(), [], [1, 2]],
])(
  "vehicles that wait for the line are loaded where they were scanned, or named: behind them comes %s",
  async (_, goOn, loaded, named) => {
    const { app, backend, sent } = await loader();
    for (const _ of ["the scan", "by itself"])
      backend.next(VisitApi.handleOutgoingTallyScan).neverArrives();
    app.scanNow(vin(1));
    app.scanNow(vin(2));
    await app.settle();
    await app.pass(1);
    expect(app.toasts).toEqual(["scan.waits|2"]);
    await goOn(app);
    const told = app.toasts;
    await app.pass(5);
    expect(sent().map(({ handlingunit, tripkey }) => `${handlingunit.at(-1)} ${tripkey}`)).toEqual(
      loaded,
    );
    const names = named.map(vin).join(", ");
    if (names) expect([...told, ...app.toasts]).toEqual([`scan.leftOut|${names}`]);
  },
);

test("a refusal names the vehicles that have waited behind it", async () => {
  const { app, backend } = await loader();
  backend.next(VisitApi.handleOutgoingTallyScan).neverArrives();
  for (const number of [1, 2, 5, 2]) app.scanNow(vin(number));
  await app.settle();
  backend.next(VisitApi.handleOutgoingTallyScan).fails({ message: "On hold" });
  await app.pass(1);
  expect(app.toasts).toContain(`scan.leftOut|${vin(2)}, ${vin(5)}`);
});
