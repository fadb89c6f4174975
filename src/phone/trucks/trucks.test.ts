import { expect, test } from "vitest";
import { drive } from "#platform/testing/drive.ts";
import type { AccessRight, FeatureFlag } from "#services/session/session.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import { TruckApi } from "#services/visits/truck-api.ts";
import { VisitApi } from "#services/visits/visit-api.ts";
import { yard } from "#yard";
import { vehicle, vin } from "../../../yard/first/units.ts";
import type { Terminal, YardVisit } from "../../../yard/terminal.ts";
import {
  CaptureTruckDialog,
  CompleteTruckSelectVisitDialog,
  ReceiveAndDepartTruckDialog,
  SelectVisitAddRemoveVinDialog,
  UnloadVinDialog,
} from "../openers.ts";

const truck = ({ visits }: Terminal, key: string): YardVisit =>
  visits.find((visit) => visit.key === key)!;

function atWork(
  rights: AccessRight[],
  { change, flags = [] }: { change?: (terminal: Terminal) => void; flags?: FeatureFlag[] } = {},
) {
  const backend = yard({ rights, change, flags });
  const app = drive({ send: backend.send, rights, flags });
  const rows = (list: string, option: string) =>
    app.rows(list).map((row) => row.text(option as never));
  return { backend, app, rows };
}

const gate = "ZIB.YMT.RECEIVEANDDEPARTTRUCK";
const beforeArrival = "zib.confirm-data-dialog.departue-before-arrival-error.label";

test("a truck that was just announced is found by its trip, corrected, let in, and let out after its arrival only", async () => {
  const { backend, app, rows } = atWork([gate], {
    change: (terminal) => {
      Object.assign(truck(terminal, "TK1"), { visitStatus: "PLANNED", loads: [] });
    },
  });
  await app.open(ReceiveAndDepartTruckDialog);
  expect(rows("visit-list", "identifier")).toEqual([]);
  backend.change((terminal) => {
    truck(terminal, "TK1").visitStatus = "ANNOUNCED";
  });
  await app.scan("T9");
  expect([app.front, app.toasts]).toEqual(["visit-details-dialog", []]);

  app.openContextMenu();
  await app.chooseEntry("edit-truck-details");
  expect(app.textIn("carrier")).toBe("Nordline");
  await app.type("license-plate", "HB TR 111");
  // The correction must go on, though the truck can't be read again.
  backend.next(VisitApi.getVisit).fails({ message: "Busy" });
  await app.tap("save-action");
  expect(backend.sent(VisitApi.editVisit)).toEqual([
    {
      visitKey: "TK1",
      request: { driver: "Mira Holm", licensePlate: "HB TR 111", carrier: "NORDLINE" },
    },
  ]);
  await app.tap("confirm-arrival");
  await app.tap("confirm");
  expect(app.toasts).toContain("zib.confirm-data-dialog.confirm-arrival-error.label");
  await app.choose("position", "Truck 2");
  await app.type("arrival-time", "2027-01-01T08:05:00.000Z");
  backend.next(VisitApi.receiveVisit).losesAnswer();
  await app.tap("confirm");
  expect(app.control("arrival-time").isReadonly).toBe(true);
  await app.tap("confirm");
  expect(backend.sent(VisitApi.receiveVisit)[0]).toEqual({
    request: {
      visitKey: "TK1",
      arrival: "2027-01-01T08:05:00.000Z",
      position: "L2",
      driver: "Mira Holm",
      licensePlate: "HB TR 111",
      additionalData: [],
    },
  });
  expect([app.dialogs, rows("visit-list", "identifier")]).toEqual([
    ["receive-and-depart-truck-dialog"],
    [],
  ]);

  await app.openTab("depart-segment");
  await app.scan("TK1");
  await app.tap("confirm-departure");
  await app.type("arrival-time", "2027-01-01T08:04:00.000Z");
  app.toasts;
  await app.tap("confirm");
  expect([app.toasts, backend.sent(VisitApi.departVisit)]).toEqual([[beforeArrival], []]);
  await app.type("arrival-time", "2027-01-01T10:00:00.000Z");
  await app.type("seal", "S 12");
  await app.tap("confirm");
  expect(backend.sent(VisitApi.departVisit)).toMatchObject([
    { request: { visitKey: "TK1", additionalData: [{ key: "seal", value: "S 12" }] } },
  ]);
  // The next one waits at the exit, too.
  expect(rows("visit-list", "identifier")).toEqual(["TK2"]);
});

test("a number that no visit or first trip has is not found, not even after the list was read again", async () => {
  const { backend, app } = atWork([gate], {
    change: (terminal) => {
      truck(terminal, "TK1").trips!.push({ key: "T11", units: [], found: [] });
    },
  });
  await app.open(ReceiveAndDepartTruckDialog);
  await app.scan("T11");
  expect([app.front, app.toasts, backend.sent(VisitApi.getReceivableVisits).length]).toEqual([
    "receive-and-depart-truck-dialog",
    ["zib.receive-and-depart-truck-dialog.scan-trip-visit-error.arrival.label"],
    2,
  ]);
});

test("who need not confirm lets a truck out at once, and once, though the first answer is lost", async () => {
  const { backend, app } = atWork([gate, "ZIB.YMT.RECEIVEANDDEPART.SKIP_DEPART_CONFIRM"], {
    change: (terminal) => {
      // Half an hour ago, though it reads like later.
      Object.assign(truck(terminal, "TK2"), { arrival: "2027-01-01T09:30:00+02:00", loads: [] });
    },
  });
  await app.open(ReceiveAndDepartTruckDialog);
  await app.openTab("depart-segment");
  await app.tap("visit");
  backend.next(VisitApi.departVisit).losesAnswer();
  await app.tap("confirm-departure");
  await app.pass(90);
  await app.tap("confirm-departure");
  expect([app.dialogs, truck(backend.terminal, "TK2").visitStatus]).toEqual([
    ["receive-and-depart-truck-dialog"],
    "DEPARTED",
  ]);
});

test("a loaded truck is found by its lane, looked through, corrected and completed", async () => {
  const { backend, app, rows } = atWork(["ZIB.YMT.COMPLETETRUCK"], {
    flags: ["COMPLETETRUCKVINDESCRIPTIONPOSITION"],
    change: (terminal) => {
      truck(terminal, "TK1").visitStatus = "ARRIVED";
    },
  });
  await app.open(CompleteTruckSelectVisitDialog);
  await app.type("search", "lane b2");
  expect(rows("visits", "title")).toEqual(["TK1"]);
  await app.tap("visit");
  await app.tap("trip");
  expect(rows("trip-list", "subTitle")).toEqual(["Lane A1", "Lane A1", "Lane A1"]);
  await app.goBack();
  app.openContextMenu();
  await app.chooseEntry("edit-truck-details");
  await app.type("license-plate", "");
  await app.tap("save-action");
  expect([truck(backend.terminal, "TK1").licensePlate, app.ribbon?.title]).toEqual(["", ""]);
  await app.tap("complete-truck-btn");
  expect([app.front, rows("visits", "title")]).toEqual(["select-visit", []]);
});

test("a trip gets vehicles and loses them; one that stands on it is counted once, one with a blocking hold not at all", async () => {
  const { backend, app, rows } = atWork(["ZIB.YMT.ADDORREMOVEVIN"]);
  const count = () => app.show("vehicles-on-trip-header", "count");
  await app.open(SelectVisitAddRemoveVinDialog);
  await app.tap("visit");
  await app.tap("trip");
  const answer = backend.next(HandlingUnitApi.searchHandlingUnitsAddOrRemoveVinFromTruck).holds();
  await app.scan(vin(5));
  await app.scan(vin(2));
  await app.type("search", "0"); // whoever looks for one in the list leaves out none that still waits
  answer();
  await app.settle();
  expect([count(), rows("handling-units", "title")]).toEqual(["4", [1, 2, 4, 5].map(vin)]);
  app.toasts;
  await app.scan(vin(3));
  expect(app.toasts).toEqual(["zib.add-or-remove-vin.add-or-remove-vin-dialog.add-error.label"]);
  await app.tap("remove-vin-0");
  await app.answer(false);
  await app.tap("remove-vin-0");
  await app.answer(true);
  expect([count(), truck(backend.terminal, "TK1").trips![0]!.units]).toEqual([
    "3",
    [2, 4, 5].map(vin),
  ]);
  expect(backend.sent(VisitApi.addHandlingUnitToTrip)).toHaveLength(2);

  backend.change((terminal) => truck(terminal, "TK1").trips![0]!.units.shift());
  await app.tap("remove-vin-0");
  await app.answer(true);
  expect([app.toasts, rows("handling-units", "title")]).toEqual([
    [`${vin(2)} is not on trip T9`],
    [4, 5].map(vin),
  ]);
});

test("a vehicle is taken off its truck once the user has agreed", async () => {
  const { backend, app } = atWork(["ZIB.YMT.UNLOADVIN"], {
    change: ({ units }) => {
      units.push(vehicle(20, { trip: "TK2" }, { handlingUnitStatus: "LOADED" }));
    },
  });
  await app.open(UnloadVinDialog);
  await app.scan(vin(20));
  await app.answer(false);
  expect(backend.sent(HandlingUnitApi.unloadHandlingUnit)).toEqual([]);
  await app.scan(vin(20));
  await app.answer(true);
  expect(backend.terminal.units.at(-1)!.place).toEqual({ position: "L1" });
});

test("trucks at the lanes are written down one after the other, each once and with nothing of the one before", async () => {
  const { backend, app } = atWork(["ZIB.YMT.CAPTURE_TRUCK"]);
  const fields = () => [
    app.show("load-lane"),
    ...["license-plate", "driver-name"].map((id) => app.textIn(id)),
  ];
  await app.open(CaptureTruckDialog);
  await app.type("driver-name", "Somebody");
  await app.scan(vin(12));
  expect(fields()).toEqual(["Truck 1", "HB TR 102", ""]);
  expect(app.control("save-truck").isEnabled).toBe(false);
  await app.openTab("selection");
  await app.choose("load-lane-select", "Truck 2");
  await app.choose("carrier-select", "Railco");
  await app.type("driver-name", "Jon Falk");
  await app.type("papers", "P 7");
  backend.next(TruckApi.captureTruck).losesAnswer();
  await app.tap("save-truck");
  await app.tap("save-truck");
  expect(backend.terminal.visits.at(-1)).toMatchObject({
    position: "L2",
    driver: "Jon Falk",
    licensePlate: "HB TR 102",
    carrier: { code: "RAILCO" },
    additionalData: [{ key: "papers", value: "P 7" }],
  });
  expect(backend.terminal.visits.filter(({ position }) => position === "L2")).toHaveLength(1);
  await app.openTab("scan");
  expect([...fields(), app.textIn("papers")]).toEqual(["...", "", "", ""]);
});

test("a truck that a colleague has sent off shows it after the refusal, and a visit that is gone closes its page", async () => {
  const { backend, app } = atWork(["ZIB.YMT.COMPLETETRUCK"], {
    change: (terminal) => {
      truck(terminal, "TK1").visitStatus = "ARRIVED";
    },
  });
  await app.open(CompleteTruckSelectVisitDialog);
  await app.tap("visit");
  truck(backend.terminal, "TK1").visitStatus = "DEPARTED";
  backend.next(VisitApi.completeVisit).fails({ message: "It has left" });
  await app.tap("complete-truck-btn");
  expect([app.toasts, app.show("visit-status")]).toEqual([["It has left"], "DEPARTED"]);

  backend.next(VisitApi.completeVisit).fails({ message: "It is not known" });
  backend.next(VisitApi.getVisit).answers(null);
  await app.tap("complete-truck-btn");
  expect([app.toasts, app.front]).toEqual([
    ["It is not known", "zib.noLongerAvailable|TK1"],
    "select-visit",
  ]);
});
