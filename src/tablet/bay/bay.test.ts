import { expect, test } from "vitest";
import { textOf } from "#platform/models/bound.ts";
import { type Driver, drive } from "#platform/testing/drive.ts";
import type { Catalogue } from "#platform/texts/translate.ts";
import { tabsOf } from "#platform/views/containers.ts";
import { JobApi } from "#services/jobs/job-api.ts";
import type { Job } from "#services/jobs/jobs.ts";
import type { AccessRight, FeatureFlag } from "#services/session/session.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { VpcVehicleEntry } from "#services/units/unit-requests.ts";
import { type ScenarioYard, yard } from "#yard";
import { job } from "../../../yard/first/jobs.ts";
import { vehicle, vin } from "../../../yard/first/units.ts";
import type { Terminal } from "../../../yard/terminal.ts";
import shared from "../../texts/shared/en.json" with { type: "json" };
import tablet from "../../texts/tablet/en.json" with { type: "json" };
import { VpcVehicleSelectionDialog } from "../openers.ts";
import { lastedEndOrder, vpcVehicleGroups } from "./vehicle-groups.ts";
import { canComplete, startStopOf } from "./vehicle-job-actions.ts";

const reserving: FeatureFlag = "VPCRESERVEHANDLINGUNITRESERVATIONENABLED";

/** At a bay, before the vehicles in the buffer: 21 and 22 in a group, 23 in none. */
async function bay({
  change,
  tabs = ["Damages", "Details", "JobsAtPosition"],
  actions = ["ChangePosition", "StartStopJob", "MoveOutAndNextVehicle"],
}: {
  change?: (terminal: Terminal) => void;
  tabs?: string[];
  actions?: string[];
} = {}) {
  const rights: AccessRight[] = ["ZIB.YMT.VPC_VEHICLE_SELECTION"];
  const backend = yard({
    user: "technician",
    resource: "TEC-1",
    rights,
    flags: [reserving],
    change(terminal) {
      terminal.units = terminal.units.filter(
        ({ place }) => !place || !("position" in place) || place.position !== "V0",
      );
      const inBuffer = (number: number, group?: string) =>
        vehicle(number, { position: "V0" }, { processing: { group, remark: "Scratch" } });
      terminal.units.push(inBuffer(21, "PDI"), inBuffer(22, "PDI"), inBuffer(23));
      terminal.jobs = [job({ key: "J-1", unit: vin(22) }), job({ key: "J-2", unit: vin(22) })];
      terminal.vehicleDetail = { tabs, actions, dynamicControls: ["VehicleRemark"] };
      change?.(terminal);
    },
  });
  const app = drive({
    send: backend.send,
    rights,
    flags: [reserving],
    catalogues: [tablet, shared] as unknown as Catalogue[],
  });
  await app.open(VpcVehicleSelectionDialog, { isTechnician: false, isMoveOutAndNextVin: false });
  const texts = (list: string, ...options: string[]) =>
    app.rows(list).map((row) => options.map((option) => row.text(option as never)).join(" "));
  const openVehicle = async () => {
    await app.tap("group");
    await app.tap("vehicle", 1);
  };
  return { app, backend, texts, openVehicle };
}

const tabs = (app: Driver) => tabsOf(app.control("vehicle-tabs")).map(({ title }) => textOf(title));

/** The operations that have been sent from here on. */
const since = (backend: ScenarioYard) => {
  const before = backend.log.length;
  return () => backend.log.slice(before).map(({ operation }) => operation);
};

test("a vehicle is found by its last digits, its order is started, and it stands somewhere else", async () => {
  const { app, backend, texts } = await bay();
  const groups = () => texts("handling-units-in-buffer-list", "title", "subTitle");
  expect(groups()).toEqual(["PDI 2", "N/A 1"]);
  await app.type("search", "0022");
  expect(groups()).toEqual(["PDI 1"]);
  await app.tap("group");
  expect([app.title, texts("grouped-handling-units-list", "subTitle")]).toEqual(["PDI", [vin(22)]]);

  const asked = since(backend);
  await app.tap("vehicle");
  expect(asked()).toEqual([
    "vpcReservationCheckReservation",
    "getVehicleDetailDialogConfig",
    "getHandlingUnit",
    "getResourceInformation",
    "getJobsForUsecase",
    "getHuDetails",
    "getDamagesForHandlingUnit",
  ]);
  expect(backend.sent(HandlingUnitApi.vpcReservationCheckReservation)).toEqual([{ vin: vin(22) }]);
  expect([app.title, tabs(app)]).toEqual([
    "Processing buffer",
    ["Orders", "Actions & Details", "Damages"],
  ]);

  const look = () => {
    const [row] = app.rows("jobs-at-position-list");
    return [row!.get("highlightColor" as never), app.show("item-J-1-start-stop", "label")];
  };
  expect(look()).toEqual(["light-blue", "Start"]);
  await app.openTab("jobs-at-position");
  await app.tap("item-J-1-start-stop");
  expect([look(), app.popover, app.toasts]).toEqual([["dark-blue", "Pause"], undefined, []]);

  await app.openTab("details");
  await app.tap("change-position");
  expect(app.control("confirm").isEnabled).toBe(false);
  await app.choose("new-position", "Lane B1");
  await app.type("new-slot", "3");
  const refreshed = since(backend);
  await app.tap("confirm");
  expect(backend.sent(HandlingUnitApi.changeHandlingUnitPosition)).toEqual([
    { key: vin(22), request: { position: "B1", slot: 3 } },
  ]);
  expect([app.popover, app.title]).toEqual([undefined, "Lane B1"]);
  expect(refreshed()).toEqual([
    "changeHandlingUnitPosition",
    "getVehicleDetailDialogConfig",
    "getHandlingUnit",
    "getResourceInformation",
    "getJobsForUsecase",
    "getHuDetails",
    "getDamagesForHandlingUnit",
  ]);
});

test("as long as nobody knows what the vehicle's page shows, it shows and asks for nothing", async () => {
  const { app, backend, openVehicle } = await bay();
  const release = backend.next(HandlingUnitApi.getVehicleDetailDialogConfig).holds();
  await openVehicle();
  expect([app.controls("vehicle-tabs"), backend.sent(HandlingUnitApi.getHuDetails)]).toEqual([
    [],
    [],
  ]);
  release();
  await app.settle();
  expect([tabs(app)[0], backend.sent(JobApi.getOpenJobs)]).toEqual(["Orders", []]);

  await app.goBack();
  backend.every(HandlingUnitApi.getVehicleDetailDialogConfig).fails({ message: "Not set up" });
  await app.tap("vehicle", 1);
  expect(tabs(app)).toEqual(["Open Orders", "Other States", "Actions & Details", "Damages"]);
  await app.tap("item-J-1-start-stop");
  expect([app.show("item-J-1-start-stop", "label"), backend.sent(JobApi.startJob).length]).toEqual([
    "Pause",
    1,
  ]);

  await app.goBack();
  backend.next(HandlingUnitApi.getVehicleDetailDialogConfig).answers(null);
  await app.tap("vehicle", 1);
  expect(tabs(app)[0]).toBe("Open Orders");
  const answer = backend.next(HandlingUnitApi.getVehicleDetailDialogConfig).answers(null).holds();
  await app.refresh();
  expect(tabs(app)[0]).toBe("Open Orders");
  answer();
});

test("an inspection that somebody else has cancelled is not offered again", async () => {
  const { app, backend, openVehicle } = await bay({
    tabs: ["OpenJobs"],
    change({ jobs }) {
      Object.assign(jobs[0]!, { vehicleInspection: { externalUrl: "https://inspection" } });
    },
  });
  await openVehicle();
  backend.terminal.jobs.shift();
  await app.tap("item-J-1-inspection-context-menu");
  await app.tap("cancel-job");
  expect([app.toasts.length, app.rows("open-jobs-list").length]).toEqual([1, 1]);
});

test("a colleague's vehicle is not begun, though the list still offers it", async () => {
  const { app, backend, openVehicle } = await bay();
  backend.terminal.units.find(({ key }) => key === vin(22))!.vpcReservation = { resource: "TEC-2" };
  await openVehicle();
  expect([app.front, app.toasts]).toEqual([
    "vpc-grouped-vehicle-dialog",
    ["Vehicle already reserved"],
  ]);
  expect(app.control("vehicle", 1).get("tags" as never)).toMatchObject([{ id: "reserved" }]);
});

test("a start whose answer got lost is not given twice; a refused one tells why and reads again", async () => {
  const { app, backend, openVehicle } = await bay();
  await openVehicle();
  backend.next(JobApi.startJob).losesAnswer();
  await app.tap("item-J-1-start-stop");
  await app.tap("item-J-1-start-stop");
  expect([backend.terminal.jobs[0]!.jobStatus, app.show("item-J-1-start-stop", "label")]).toEqual([
    "STARTED",
    "Pause",
  ]);
  backend.terminal.jobs[1]!.jobStatus = "BLOCKED";
  app.toasts;
  await app.tap("item-J-2-start-stop");
  expect([app.toasts, app.control("item-J-2-start-stop").isEnabled]).toEqual([
    ["J-2 can't be started"],
    false,
  ]);
});

test("an order that wants to know the vehicle asks for its code, and its row follows the start", async () => {
  const { app, openVehicle } = await bay({
    change: ({ jobs }) => {
      jobs[0]!.confirmationCodes = { codes: [{ code: vin(22) }] };
    },
  });
  await openVehicle();
  await app.tap("item-J-1-start-stop");
  await app.scan(vin(22));
  await app.tap("start-job");
  expect([app.popover, app.show("item-J-1-start-stop", "label")]).toEqual([undefined, "Pause"]);
});

test("an inspection has a page of its own, and is cancelled from its row", async () => {
  const { app, backend, openVehicle } = await bay({
    change: ({ jobs }) => {
      jobs[1]!.vehicleInspection = { externalUrl: "https://inspections.example/J-2" };
      jobs[1]!.cancelReasons = [{ code: "NOKEY", displayText: "No key", requiresRemark: false }];
    },
  });
  await openVehicle();
  expect(app.rows("jobs-at-position-list").map((row) => row.text("identifier" as never))).toEqual([
    "J-2",
    "J-1",
  ]);
  await app.tap("job");
  expect(app.opened).toEqual(["https://inspections.example/J-2"]);
  await app.tap("item-J-2-inspection-context-menu");
  await app.tap("cancel-job");
  await app.choose("cancelreason", "No key");
  await app.tap("cancel-order-button");
  expect([app.popover, app.front, app.toasts]).toEqual([
    undefined,
    "vehicle-detail",
    ["Order J-2 cancelled"],
  ]);
  expect(backend.terminal.jobs[1]!.jobStatus).toBe("CANCELLED");
});

test("of several ad-hoc orders none is made twice, and the next form begins anew", async () => {
  const { app, backend, openVehicle } = await bay({ actions: ["AdHocJob"] });
  await openVehicle();
  const made = () => backend.sent(JobApi.createJob).map(({ request }) => request.jobTypeKey);
  await app.tap("add-ad-hoc-job");
  await app.choose("job-types", "Wash");
  await app.choose("job-types", "Charge the battery");
  backend.next(JobApi.createJob);
  backend.next(JobApi.createJob).fails({ message: "No charger" });
  await app.tap("add-adhoc-jobs");
  expect([app.popover, app.toasts]).toEqual(["add-adhoc-job-popover", ["No charger"]]);
  await app.tap("add-adhoc-jobs");
  expect([app.popover, app.toasts]).toEqual([undefined, ["Adhoc orders successfully added"]]);
  expect(made()).toEqual(["WASH", "CHARGE", "CHARGE"]);

  await app.tap("add-ad-hoc-job");
  await app.choose("job-types", "Wash");
  backend.next(JobApi.createJob);
  await app.choose("job-types", "Charge the battery");
  backend.next(JobApi.createJob).fails({ message: "No charger" });
  await app.tap("add-adhoc-jobs");
  await app.goBack();
  await app.tap("add-ad-hoc-job");
  await app.choose("job-types", "Wash");
  await app.tap("add-adhoc-jobs");
  expect(made().slice(3)).toEqual(["WASH", "CHARGE", "WASH"]);
});

test("a scanned vehicle is taken to the bay once, and a code that is none moves nothing", async () => {
  const { app, backend, texts } = await bay();
  await app.openTab("handling-units-at-position");
  await app.scan("NOBODY");
  expect(app.toasts).toHaveLength(1);
  app.scanNow(vin(23));
  await app.scan(vin(23));
  expect(backend.sent(HandlingUnitApi.handlingUnitPositionChange)).toEqual([
    { key: vin(23), positionChangeParameter: {} },
  ]);
  expect(texts("handling-units-at-position-list", "subTitle")).toContain(vin(23));
});

test("a new position whose answer got lost is seen, also when the user gives up", async () => {
  const { app, backend, openVehicle } = await bay();
  await openVehicle();
  await app.openTab("details");
  await app.tap("change-position");
  await app.choose("new-position", "Lane B1");
  backend.next(HandlingUnitApi.changeHandlingUnitPosition).losesAnswer();
  await app.tap("confirm");
  expect([app.popover, app.toasts.length]).toEqual(["change-position-popover", 1]);
  await app.goBack();
  expect(app.title).toBe("Lane B1");
});

test("a new remark replaces the one that is stored, and stands in the details", async () => {
  const { app, backend, openVehicle } = await bay({ actions: ["EditVehicleRemark"] });
  await openVehicle();
  await app.openTab("details");
  await app.tap("edit-vehicle-remark");
  expect([app.textIn("remark-input"), app.control("submit").isEnabled]).toEqual(["Scratch", false]);
  await app.type("remark-input", "Scratch on the door");
  backend.next(HandlingUnitApi.updateVpcRemark).fails({ message: "Too late" });
  await app.tap("submit");
  expect([app.popover, app.toasts]).toEqual(["edit-vehicle-remark-popover", ["Too late"]]);
  backend.next(HandlingUnitApi.getHuDetails).holds();
  await app.tap("submit");
  expect([app.popover, app.toasts, app.textIn("vehicle-remark")]).toEqual([
    undefined,
    ["Vehicle remark was edited"],
    "Scratch on the door",
  ]);
  await app.tap("edit-vehicle-remark");
  expect(app.textIn("remark-input")).toBe("Scratch on the door");
});

test("the vehicle's papers open here, its photos too", async () => {
  const { app, openVehicle } = await bay({
    tabs: ["Documentation"],
    change({ units }) {
      units.find(({ key }) => key === vin(22))!.processing!.documents = [
        { key: "1", documentationType: "PHOTO", message: "Left door", content: "data:,door" },
      ];
    },
  });
  await openVehicle();
  await app.tap("card-1");
  expect([app.popover, app.opened, app.toasts]).toEqual(["enlarged", [], []]);
});

test("where vehicles are reserved, that comes first; a refusal leads back to the list", async () => {
  const { app, backend, openVehicle } = await bay({
    actions: ["MoveOutVehicle", "AdHocJob"],
    change: ({ positions }) => {
      positions.find(({ code }) => code === "V0")!.isVpcReservable = true;
    },
  });
  await openVehicle();
  expect(app.controls("add-ad-hoc-job")).toEqual([]);
  await app.tap("vpc-reserve-handlingunit");
  backend.next(HandlingUnitApi.vpcReservationFreeHandlingUnit).fails({ message: "Locked" });
  await app.tap("vpc-free-handlingunit");
  expect([app.front, app.toasts]).toEqual(["vpc-vehicle-selection", ["Locked"]]);
});

const entry = (key: string, more: Partial<VpcVehicleEntry> = {}): VpcVehicleEntry => ({
  handlingUnit: { key },
  ...more,
});

test("groups stand as their first vehicle came, and count what the search finds", () => {
  const entries = ["A", undefined, "B", "", "A"].map((groupingValue, index) =>
    entry(`V-${index}`, { groupingValue, orderDescriptions: index % 2 ? "Wash" : "Polish" }),
  );
  const groups = (search?: string) =>
    vpcVehicleGroups(entries, search).map(({ key, count }) => [key, count]);
  expect(groups()).toEqual([
    ["A", 2],
    ["N/A", 2],
    ["B", 1],
  ]);
  expect(groups("wash")).toEqual([["N/A", 2]]);
  expect(groups("v-4")).toEqual([["A", 1]]);
});

test("technicians see first what must be done first", () => {
  const ends = ["2027-01-01T10:00:00Z", undefined, "2027-01-01T10:00:00+02:00"];
  const sorted = ends.map((lastedEnd) => entry("V", { lastedEnd })).toSorted(lastedEndOrder);
  expect(sorted.map(({ lastedEnd }) => lastedEnd)).toEqual([ends[2], ends[0], undefined]);
});

const waiting = { jobStatus: "NEW", canStart: true } as const;
const running = { ...waiting, jobStatus: "STARTED" } as const;
test.each<[string, Partial<Job>, string | undefined, boolean]>([
  ["new", waiting, "start", false],
  ["new, but not yet", { ...waiting, canStart: false }, undefined, false],
  ["new, and done without a start", { ...waiting, completeWithoutStart: true }, "start", true],
  ["his own", { ...running, assignedToCurrentResource: true }, "pause", true],
  ["a colleague's who takes company", { ...running, canJoin: true }, "join", true],
  ["a colleague's who does not", running, undefined, false],
  ["needs no start", { ...running, canJoin: true, completeWithoutStart: true }, undefined, true],
  ["over", { ...waiting, jobStatus: "COMPLETED", completeWithoutStart: true }, undefined, false],
])("the steps of an order: %s", (_, fields, startStop, isCompletable) => {
  const one = { key: "J", jobClassification: "ORDER", ...fields } as Job;
  expect([startStopOf(one), canComplete(one)]).toEqual([startStop, isCompletable]);
});

test("vehicle after vehicle is taken in, whatever the lists take", async () => {
  const { app, backend } = await bay();
  await app.openTab("handling-units-at-position");
  const read = backend.next(HandlingUnitApi.findHandlingUnitsForVpcPosition).holds();
  for (const number of [21, 22]) await app.scan(vin(number));
  expect(backend.sent(HandlingUnitApi.handlingUnitPositionChange).map(({ key }) => key)).toEqual([
    vin(21),
    vin(22),
  ]);
  read();
  await app.settle();
  expect(app.rows("handling-units-at-position-list").length).toBeGreaterThan(1);
});
