import { expect, test } from "vitest";
import { globalValues } from "#platform";
import { drive } from "#platform/testing/drive.ts";
import { refusedIn } from "#platform/views/scans.ts";
import type { AccessRight, FeatureFlag } from "#services/session/session.ts";
import { VisitApi } from "#services/visits/visit-api.ts";
import { type ScenarioOptions, yard } from "#yard";
import { vin } from "../../../yard/first/units.ts";
import { TallyConfigurationDialog } from "./tally-configuration-dialog.ts";

interface Start extends Pick<ScenarioOptions, "change"> {
  flags?: FeatureFlag[];
  rights?: AccessRight[];
}
function checker({ flags = [], rights = [], change }: Start = {}) {
  const held: AccessRight[] = ["ZIB.YMT.TALLY", ...rights];
  const backend = yard({ rights: held, flags, change });
  const app = drive({ send: backend.send, rights: held, flags });
  const begin = async (direction: string, means: string, service?: string) => {
    await app.open(TallyConfigurationDialog, { isYzf: false });
    expect(app.control("confirm").isEnabled).toBe(false);
    if (service) await app.choose("service-types", service);
    await app.choose("loading-direction", direction);
    await app.choose("transport-means", means);
    await app.tap("confirm");
    await app.tap("visit");
  };
  return { backend, app, begin };
}
/** On the first deck of a vessel that is being loaded. */
async function inSectionB(flags: FeatureFlag[] = []) {
  const { backend, app, begin } = checker({ flags: ["FILLBARGEINFORMATION", ...flags] });
  await begin("zib.LOADING", "zib.VESSEL");
  await app.type("deck", "1");
  await app.type("section", "B");
  await app.tap("tally-restrictions-save");
  return { backend, app };
}

test("loading a vessel: what is restricted stays, a consent outlives the question that follows it, and no longer", async () => {
  const { backend, app, begin } = checker({ flags: ["FILLBARGEINFORMATION"] });
  await begin("zib.LOADING", "zib.VESSEL");
  await app.choose("destination", "BRV");
  await app.type("max-height", "1600");
  await app.type("deck", "3");
  await app.type("section", "A");
  expect(app.textIn("slot")).toBe("5"); // behind the last one there
  await app.tap("tally-restrictions-save");
  const count = () => [app.show("load-progress"), app.show("load-progress", "maximum")];
  const sent = () => backend.sent(VisitApi.handleOutgoingTallyScan).at(-1)?.tallyScanRequest;
  const verdict = () => [app.control("info-box").get("color"), app.show("info-box", "title")];
  expect(count()).toEqual(["0", "3"]);

  await app.scan(vin(6));
  expect(sent()).toMatchObject({
    handlingunit: vin(6),
    allow: false,
    restrictions: { loadDestinations: ["BRV"], height: 1600, deck: "3", section: "A", slot: 5 },
  });
  expect([verdict(), app.sounds]).toEqual([["error", "zib.restrictionViolated"], ["ERROR"]]);
  expect(refusedIn(app.control("scan-input"))).toBe(vin(6));

  backend
    .next(VisitApi.handleOutgoingTallyScan)
    .answers({ displayAction: "DRIVER", handlingunit: { key: vin(6) } });
  await app.tap("allow");
  expect([sent()?.allow, app.popover]).toEqual([true, "driver-scan"]);
  await app.scan("D77");
  expect(sent()).toMatchObject({ handlingunit: vin(6), allow: true, driver: "D77" });
  expect([verdict(), app.sounds]).toEqual([["success", "zib.vinLoaded"], ["SUCCESS"]]);
  expect([count(), app.textIn("slot"), app.textIn("scan-input")]).toEqual([["1", "3"], "6", ""]);
  expect(refusedIn(app.control("scan-input"))).toBeUndefined();

  await app.scan(vin(5));
  expect(sent()).toMatchObject({ allow: false, driver: "", restrictions: { slot: 6 } });
  await app.goBack();
  expect([app.textIn("slot"), app.textIn("deck")]).toEqual(["7", "3"]);
});

test("a vehicle goes where the user stood when he read it; one that still waits when he goes on is named", async () => {
  const { backend, app } = await inSectionB();
  const answer = backend.next(VisitApi.searchHandlingUnitsTally).holds();
  for (const number of [1, 2]) await app.scan(vin(number));
  await app.type("section", "C");
  answer();
  await app.settle();
  const sent = backend
    .sent(VisitApi.handleOutgoingTallyScan)
    .map(({ tallyScanRequest: { handlingunit, restrictions } }) => [
      handlingunit,
      restrictions?.section,
    ]);
  expect([sent, app.toasts]).toEqual([[[vin(1), "B"]], [`scan.leftOut|${vin(2)}`]]);
});

test("a vehicle that was being looked up when the line went and the user moved on is named, not booked where he is", async () => {
  const { backend, app } = await inSectionB();
  const breaks = backend.next(VisitApi.searchHandlingUnitsTally).losesAnswer().holds();
  await app.scan(vin(1));
  await app.type("section", "C");
  breaks();
  await app.pass(5);
  expect(backend.sent(VisitApi.handleOutgoingTallyScan)).toEqual([]);
  expect(app.toasts).toContain(`scan.leftOut|${vin(1)}`);
  expect(app.textIn("scan-input")).toBe("");
});

test("vehicles that wait when the user begins to work offline are loaded", async () => {
  const { backend, app, begin } = checker({ flags: ["OFFLINETALLYOUTGOING"] });
  await begin("zib.LOADING", "zib.VESSEL");
  await app.tap("tally-restrictions-save");
  const answer = backend.next(VisitApi.searchHandlingUnitsTally).holds();
  for (const number of [5, 6]) await app.scan(vin(number));
  await app.type("online-switch", true);
  answer();
  await app.settle();
  expect([app.show("load-progress"), app.toasts]).toEqual(["2", []]);
});

test("a vehicle that is refused when the user has left the page is named: he does not see the verdict", async () => {
  const { backend, app, begin } = checker();
  await begin("zib.UNLOADING", "zib.VESSEL");
  const answer = backend
    .next(VisitApi.handleIncomingTallyScan)
    .answers({ displayIcon: "ERROR", displayMessage: "Not on this vessel" })
    .holds();
  await app.scan(vin(7));
  await app.goBack();
  answer();
  await app.settle();
  expect(app.toasts).toEqual([`scan.leftOut|${vin(7)}`]);
});

test("an answer gets lost: the vehicle is loaded once, and what was scanned behind it has the next slot", async () => {
  const { backend, app, begin } = checker({ flags: ["FILLBARGEINFORMATION"] });
  await begin("zib.LOADING", "zib.VESSEL");
  await app.type("deck", "3");
  await app.type("section", "A");
  await app.tap("tally-restrictions-save");
  backend.next(VisitApi.handleOutgoingTallyScan).losesAnswer();
  app.scanNow(vin(5));
  app.scanNow(vin(6));
  await app.settle();
  expect([app.textIn("slot"), app.controls("info-box")]).toEqual(["7", []]);
  expect([app.toasts, app.sounds]).toEqual([["scan.waits|2"], ["ERROR"]]);
  await app.pass(5);
  expect([app.textIn("slot"), app.show("load-progress")]).toEqual(["7", "2"]);
});

test("what is loaded can be put right or unloaded, and a place that is given up does not hold for the next one", async () => {
  const { backend, app } = await inSectionB(["ALLOWTALLYSCANRESTRICTIONSUPDATE"]);
  const sent = () => backend.sent(VisitApi.handleOutgoingTallyScan).at(-1)?.tallyScanRequest;
  await app.scan(vin(5));
  await app.scan(vin(5));
  expect(app.show("info-box", "title")).toBe("zib.warning.vinAlreadyLoaded");

  await app.tap("update-restrictions");
  await app.type("deck", "3");
  await app.type("section", "A");
  expect(app.textIn("slot")).toBe("5");
  await app.tap("cancel-update-restrictions");
  expect(["deck", "section", "slot"].map((id) => app.textIn(id))).toEqual(["1", "B", "2"]);
  await app.tap("update-restrictions");
  await app.type("deck", "3");
  await app.type("section", "A");
  await app.tap("save");
  expect(sent()).toMatchObject({
    handlingunit: vin(5),
    updateRestrictions: true,
    restrictions: { deck: "3", section: "A", slot: 5 },
  });
  expect([app.show("info-box", "title"), app.textIn("slot")]).toEqual([
    "zib.restrictionsUpdated",
    "6",
  ]);

  // The question that follows must not turn the unloading into a new loading.
  await app.scan(vin(5));
  backend
    .next(VisitApi.handleOutgoingTallyScan)
    .answers({ displayAction: "DRIVER", handlingunit: { key: vin(5) } });
  await app.tap("unload-vin");
  await app.scan("D77");
  expect(sent()).toMatchObject({ unloadVin: true, driver: "D77", barcode: "" });
  expect([app.show("info-box", "title"), app.show("load-progress")]).toEqual([
    "zib.vinUnloaded",
    "0",
  ]);
});

test("the visit stays known while it is read again, and when it can't be", async () => {
  const { backend, app, begin } = checker({ flags: ["TALLYRELOADVISITBYDIRECTION"] });
  await begin("zib.LOADING", "zib.VESSEL");
  await app.tap("tally-restrictions-save");
  backend.next(VisitApi.getVisitByDirection).fails({ message: "Busy" });
  await app.goBack();
  expect(app.controls("deck")).toHaveLength(1);
  await app.tap("tally-restrictions-save");
  await app.goBack();
  backend.every(VisitApi.getVisit).fails({ message: "Busy" });
  await app.tap("tally-restrictions-save");
  await app.scan(vin(5));
  expect(backend.sent(VisitApi.handleOutgoingTallyScan)).toMatchObject([
    { tallyScanRequest: { handlingunit: vin(5), visit: "VS1" } },
  ]);
});

test("a refused scan shows what the office has changed, and no scan waits until that is read", async () => {
  const { backend, app, begin } = checker();
  await begin("zib.LOADING", "zib.VESSEL");
  await app.tap("tally-restrictions-save");
  backend.terminal.visits[0]!.loadDestinations = [{ code: "MUC" }];
  backend.next(VisitApi.handleOutgoingTallyScan).fails({ message: "Not to BRV any more" });
  const isRead = backend.next(VisitApi.getVisit).holds();
  await app.scan(vin(5));
  await app.scan(vin(6));
  expect(backend.sent(VisitApi.handleOutgoingTallyScan)).toHaveLength(2);
  isRead();
  await app.settle();
  expect([app.offered("destination"), app.show("load-progress")]).toEqual([["MUC"], "1"]);
});

test("what the office asks for while a ship is loaded is sent, and what it no longer asks for is not", async () => {
  const allow = (...names: string[]) =>
    Object.fromEntries(names.map((name) => [name, { allowed: true }]));
  const { backend, app, begin } = checker({
    change: ({ visits }) => {
      visits[0]!.allowedLoadingRestrictions = allow("height");
    },
  });
  await begin("zib.LOADING", "zib.VESSEL");
  await app.type("max-height", "1600");
  await app.tap("tally-restrictions-save");
  backend.terminal.visits[0]!.allowedLoadingRestrictions = allow("destination", "deck");
  await app.refresh();
  await app.choose("destination", "HLS");
  await app.type("deck", "3");
  await app.scan(vin(5));
  const [sent] = backend.sent(VisitApi.handleOutgoingTallyScan);
  const { loadDestinations, deck, height } = sent!.tallyScanRequest.restrictions!;
  expect([loadDestinations, deck, height]).toEqual([["HLS"], "3", undefined]);
});

test("where a destination must be given, nothing is loaded without one; of a single one there is no choice", async () => {
  const destination = { allowed: true, mandatory: true };
  const { backend, app, begin } = checker({
    change: ({ visits }) => {
      visits[0]!.allowedLoadingRestrictions = { destination };
    },
  });
  await begin("zib.LOADING", "zib.VESSEL");
  expect([app.controls("deck"), app.control("tally-restrictions-save").isEnabled]).toEqual([
    [],
    false,
  ]);
  await app.choose("destination", "HLS");
  await app.tap("tally-restrictions-save");
  // The ship does not call there any more.
  backend.terminal.visits[0]!.loadDestinations = [{ code: "BRV" }];
  backend.next(VisitApi.handleOutgoingTallyScan).fails({ message: "Not to HLS" });
  await app.scan(vin(5));
  expect(app.toasts).toContain("zib.noLongerAvailable|HLS");
  await app.scan(vin(5));
  expect([backend.sent(VisitApi.handleOutgoingTallyScan).length, app.toasts]).toEqual([
    1,
    ["form.missing|zib.destination"],
  ]);
  await app.goBack();
  expect([app.textIn("destination"), app.control("tally-restrictions-save").isEnabled]).toEqual([
    "",
    false,
  ]);
  await begin("zib.LOADING", "zib.VESSEL");
  expect(app.chosen("destination")).toEqual(["BRV"]);
});

test("a train is set up track by track: what can only be one railcar is chosen by itself", async () => {
  const wagon = (key: string, position: string, sequenceInTrain?: number) => ({
    key,
    position,
    wagonInformation: { wagonNo: key, sequenceInTrain, numberOfLevels: 3 },
  });
  const { app, begin } = checker({
    flags: ["RAILLOADINGENABLESLOTRECORDING"],
    change: ({ visits }) => {
      visits[1]!.loadingMode = "DOWN";
      visits[1]!.wagons = [
        wagon("W3", "R1"),
        wagon("W2", "R1", 2),
        wagon("W4", "R2", 3),
        wagon("W1", "R1", 1),
      ];
    },
  });
  await begin("zib.LOADING", "zib.TRAIN");
  const chosen = () => ["track", "wagon", "level"].map((id) => app.chosen(id)[0]);
  expect([chosen(), app.textIn("slot")]).toEqual([["Track 1", undefined, "3"], "1"]);
  expect(app.offered("wagon")).toEqual(["W1", "W2", "W3"]);
  await app.choose("track", "Track 2");
  expect(chosen()).toEqual(["Track 2", "W4", "3"]);
  await app.type("slot", "7");
  await app.choose("level", "1");
  await app.choose("track", "Track 1");
  expect([chosen(), app.textIn("slot")]).toEqual([["Track 1", undefined, "1"], "1"]);
});

test("an inspection comes first: the vehicle is then scanned as it was before", async () => {
  const { backend, app, begin } = checker();
  await begin("zib.LOADING", "zib.VESSEL");
  await app.type("max-height", "1600");
  await app.tap("tally-restrictions-save");
  await app.scan(vin(6));
  backend.next(VisitApi.handleOutgoingTallyScan).answers({
    displayAction: "INSPECTION",
    displayMessage: "Look at it first",
    handlingunit: { key: vin(6) },
  });
  await app.tap("allow");
  expect(app.front).toBe("inspection-order-dialog");
  await app.goBack();
  expect([app.control("info-box").get("color"), app.sounds]).toEqual(["error", ["ERROR", "ERROR"]]);
  await app.set(globalValues.inspectionOrderVin, { key: vin(6) });
  expect(backend.sent(VisitApi.handleOutgoingTallyScan)).toHaveLength(3);
  expect(app.show("info-box", "title")).toBe("zib.vinLoaded");
});

test("a visit is found by a vehicle on it, and the others come back", async () => {
  const { app, begin } = checker({ flags: ["TALLYSELECTVISITSEARCHVALUE"] });
  await begin("zib.LOADING", "zib.TRUCK");
  await app.goBack();
  const found = () =>
    app.rows("tally-select-visit").map((_, row) => app.show("visit", "title", row));
  expect(found()).toEqual(["TK1", "TK2"]);
  await app.scan(vin(12));
  expect(found()).toEqual(["TK2"]);
  await app.tap("close-button");
  expect([found(), app.textIn("search-value")]).toEqual([["TK1", "TK2"], ""]);
});

test("quick scans come in turn; behind a refusal they are dropped, so that it is seen", async () => {
  const { backend, app, begin } = checker();
  await begin("zib.LOADING", "zib.VESSEL");
  await app.tap("tally-restrictions-save");
  const scanned = () =>
    backend
      .sent(VisitApi.handleOutgoingTallyScan)
      .map(({ tallyScanRequest }) => tallyScanRequest.handlingunit);
  app.scanNow(vin(5));
  app.scanNow(vin(6));
  await app.settle();
  expect([scanned(), app.show("load-progress")]).toEqual([[vin(5), vin(6)], "2"]);
  app.scanNow(vin(3));
  app.scanNow("GHOST");
  await app.settle();
  expect(scanned()).toEqual([vin(5), vin(6), vin(3)]);
  expect([app.show("info-box", "title"), app.toasts]).toEqual([
    "zib.vinHasHold",
    ["scan.leftOut|GHOST"],
  ]);

  await app.scan(vin(4));
  backend.next(VisitApi.searchHandlingUnitsTally).fails({ message: "Ramp closed" });
  await app.scan(vin(7));
  expect([app.controls("info-box"), app.toasts]).toEqual([[], ["Ramp closed"]]);

  // Nobody knows it: what is shown and sent is the code itself, not the vehicle before.
  await app.scan("ghost");
  expect([scanned().at(-1), app.show("response-vin"), app.controls("response-color")]).toEqual([
    "ghost",
    "GHOST",
    [],
  ]);
});

test("a vehicle is refused late: those that were read behind it are named, and so is itself when the next one covers it", async () => {
  const { backend, app, begin } = checker();
  await begin("zib.LOADING", "zib.VESSEL");
  await app.tap("tally-restrictions-save");
  const answer = backend.next(VisitApi.handleOutgoingTallyScan).holds();
  await app.scan(vin(3)); // has a hold
  await app.scan(vin(5));
  await app.scan(vin(6));
  answer();
  await app.settle();
  expect(app.toasts).toEqual([`scan.leftOut|${vin(5)}, ${vin(6)}`]);
  for (const number of [5, 6]) {
    app.scanNow(vin(number)); // before he has heard it
    await app.settle();
  }
  expect([app.toasts, app.show("load-progress")]).toEqual([[`scan.leftOut|${vin(3)}`], "2"]);
  await app.scan(vin(3)); // read again, it has a word of its own
  expect([app.toasts, app.show("info-box", "title")]).toEqual([[], "zib.vinHasHold"]);
});

test("a vehicle on board that is read again out of doubt has not to be repeated, however soon the next one comes", async () => {
  const { app, begin } = checker();
  await begin("zib.LOADING", "zib.VESSEL");
  await app.tap("tally-restrictions-save");
  await app.scan(vin(5));
  await app.pass(2);
  await app.scan(vin(5));
  expect(app.show("info-box", "title")).toBe("zib.warning.vinAlreadyLoaded");
  app.scanNow(vin(6));
  await app.settle();
  expect([app.show("load-progress"), app.toasts]).toEqual(["2", []]);
});

test("unloading: a vehicle too many is added with its position, and its services end with it", async () => {
  const { backend, app, begin } = checker({ rights: ["ZIB.YMT.TALLY.ADDITIONALSERVICES"] });
  const sent = () => backend.sent(VisitApi.handleIncomingTallyScan).at(-1)?.tallyScanRequest;
  await begin("zib.UNLOADING", "zib.VESSEL", "Wash");
  await app.choose("service-types", "Charge");
  await app.scan(vin(11));
  expect([sent(), app.show("info-box", "title"), app.sounds]).toMatchObject([
    { handlingunit: vin(11), addVin: false, services: ["WASH", "CHARGE"] },
    "zib.vinNotPlannedOnVisit",
    ["ERROR"],
  ]);
  backend.next(VisitApi.handleIncomingTallyScan).answers({
    displayAction: "POSITION",
    handlingunit: { key: vin(11) },
    position: { code: "B1", slot: 3 },
  });
  await app.tap("add-vin");
  expect([app.popover, app.textIn("select-position")]).toEqual(["selectPositionPopOver", "B1.3"]);
  await app.tap("confirm-cancel-loading");
  expect(sent()).toMatchObject({ addVin: true, position: "B1.3", services: ["WASH", "CHARGE"] });
  expect([app.show("unload-progress"), app.show("unload-progress", "maximum")]).toEqual(["1", "3"]);
  await app.scan(vin(7));
  expect(sent()).toMatchObject({ addVin: false, position: "", services: ["WASH"] });
  expect([app.show("info-box", "title"), app.sounds]).toEqual(["Lane B2", ["SUCCESS", "SUCCESS"]]);
  await app.goBack();
  expect(app.front).toBe("tally-selectvisit-dialog");
});

test("a service that is ticked before the last vehicle is answered is for the next one", async () => {
  const { backend, app, begin } = checker({ rights: ["ZIB.YMT.TALLY.ADDITIONALSERVICES"] });
  await begin("zib.UNLOADING", "zib.VESSEL");
  const answer = backend.next(VisitApi.searchHandlingUnitsTally).holds();
  await app.scan(vin(7));
  await app.choose("service-types", "Wash");
  answer();
  await app.settle();
  await app.scan(vin(8));
  const sent = backend.sent(VisitApi.handleIncomingTallyScan);
  expect(sent.map(({ tallyScanRequest }) => tallyScanRequest.services)).toEqual([[], ["WASH"]]);
  expect(app.chosen("service-types")).toEqual([]);
});

test("a vehicle on a railcar that is still to come: the railcar is received, then the vehicle", async () => {
  const { backend, app, begin } = checker();
  await begin("zib.UNLOADING", "zib.TRAIN");
  await app.scan(vin(9));
  await app.tap("receive-waggon");
  expect([app.show("waggon"), app.rows("handlingUnits-on-waggon").length]).toEqual(["317045", 1]);
  await app.tap("waggon-arrive");
  await app.type("railcar-position-input", "R9");
  await app.tap("receive-waggon-with-pos");
  expect([app.popover, app.toasts]).toEqual([
    "waggon-arrive-position-input-popover",
    ["R9 is no track"],
  ]);
  await app.type("railcar-position-input", "R1");
  await app.tap("receive-waggon-with-pos");
  expect([app.front, app.show("info-box", "title"), app.controls("receive-waggon")]).toEqual([
    "tally-scan-incoming-dialog",
    "zib.tally-scan-incoming.rescan.message",
    [],
  ]);
  await app.scan(vin(9));
  expect([app.show("unload-progress"), backend.terminal.visits[1]!.wagons![0]!.position]).toEqual([
    "1",
    "R1",
  ]);
});
