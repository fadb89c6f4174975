import { expect, test } from "vitest";
import { setGlobalValues, setLocalStorageValues } from "#platform";
import { drive } from "#platform/testing/drive.ts";
import { shiftItem } from "#platform/views/lists.ts";
import type { AccessRight } from "#services/session/session.ts";
import { LoadLaneApi } from "#services/visits/load-lane-api.ts";
import { TourApi } from "#services/visits/tour-api.ts";
import { yard } from "#yard";
import { vehicle, vin } from "../../../yard/first/units.ts";
import {
  LoadPreparationYzfVehicleScanDialog,
  TourCreationSelectLoadLaneDialog,
} from "../openers.ts";

async function dealerYard() {
  const rights: AccessRight[] = ["ZIB.YZF.LOAD_PREPARATION", "ZIB.YZF.TOUR_CREATION"];
  const backend = yard({
    systemType: "YZF",
    rights,
    change: ({ units }) => {
      units.push(vehicle(20));
    },
  });
  const app = drive({ send: backend.send, rights, connectionType: "YZF" });
  const south = { key: "SOUTH", code: "SOUTH", name: "South terminal" };
  await app.run(setLocalStorageValues({ userLocation: south }));
  await app.run(
    setGlobalValues({
      huAdditionalInformation: [{ key: "PAPERS", name: "Printed", type: "BADGE" }],
    }),
  );
  const rows = (list: string, option: string) =>
    app.rows(list).map((row) => row.text(option as never));
  const step = () =>
    app
      .control("tour-creation-action-bar")
      .inside("actions")
      .map(({ id, isEnabled }) => [id, isEnabled]);
  return { backend, app, rows, step };
}

test("a vehicle stays on its lane, and one that is nowhere yet follows the one before", async () => {
  const { backend, app } = await dealerYard();
  await app.open(LoadPreparationYzfVehicleScanDialog);
  await app.scan(vin(20));
  expect([app.textIn("select-load-lane"), app.control("save-load-lane").isEnabled]).toEqual([
    "",
    false,
  ]);
  await app.goBack();
  await app.scan(vin(5));
  expect([app.textIn("select-load-lane"), app.show("load-lane")]).toEqual(["Lane A2", "Lane A2"]);
  await app.choose("select-load-lane", "Lane B1");
  await app.tap("save-load-lane");
  expect(app.front).toBe("load-preparation-yzf-vehicle-scan");
  await app.scan(vin(20));
  expect(app.textIn("select-load-lane")).toBe("Lane B1");
  await app.tap("save-load-lane");
  expect(backend.sent(LoadLaneApi.loadLaneAddHandlingUnits)).toEqual(
    [5, 20].map((number) => ({
      request: { loadLaneCode: "B1", handlingUnitCodes: [vin(number)] },
    })),
  );
});

test("a lane's vehicles are put in order and become a tour, with the one step that comes next", async () => {
  const { backend, app, rows, step } = await dealerYard();
  await app.open(TourCreationSelectLoadLaneDialog);
  expect([rows("load-lane-list", "title"), rows("load-lane-list", "subTitle")]).toEqual([
    ["Lane A2", "Lane B1"],
    ["Brevik", ""],
  ]);
  await app.tap("load-lane");
  app.openContextMenu();
  await app.chooseEntry("reorder-vehicles-action");
  const list = app.control("vehicle-reorder-list");
  shiftItem(list, list.rows()[1]!.entry, -1);
  await app.tap("save-changes");
  expect([rows("vehicle-list", "identifier"), rows("vehicle-list", "timeInfo")]).toEqual([
    [6, 5].map(vin),
    ["1", "2"],
  ]);

  expect(step()).toEqual([["create-tour-action", true]]);
  backend.next(TourApi.createTourFromLoadLane).losesAnswer();
  await app.tap("create-tour-action");
  // "Try again" stands above it.
  expect(step()).toEqual([["create-tour-action", true]]);
  await app.tap("create-tour-action");
  expect(step()).toEqual([["print-documents-action", true]]);
  await app.tapAgain("print-documents-action");
  expect(backend.sent(TourApi.completeDealerTour)).toEqual([]);
  await app.tap("print-documents-action");
  expect(app.control("vehicle").get("tags" as never)).toMatchObject([
    { value: "Printed", color: "green" },
  ]);
  expect(step()).toEqual([["finalize-tour-action", true]]);
  await app.tap("finalize-tour-action");
  await app.answer(false);
  expect(backend.sent(TourApi.finalizeTour)).toEqual([]);
  await app.tap("finalize-tour-action");
  await app.answer(true);
  expect([app.front, app.control("load-lane").get("highlighted" as never)]).toEqual([
    "tour-creation-select-load-lane",
    true,
  ]);
  await app.tap("load-lane");
  expect(step()).toEqual([["finalize-tour-action", false]]);
});

test("a vehicle that comes to the lane while it is put in order goes last, and the user's order stays", async () => {
  const { backend, app } = await dealerYard();
  await app.open(TourCreationSelectLoadLaneDialog);
  await app.tap("load-lane");
  app.openContextMenu();
  await app.chooseEntry("reorder-vehicles-action");
  const list = app.control("vehicle-reorder-list");
  shiftItem(list, list.rows()[1]!.entry, -1);
  backend.change(({ units }) => {
    units.at(-1)!.place = { position: "A2" };
  });
  backend.next(LoadLaneApi.loadLaneAddHandlingUnits).fails({ message: "Not all are on it" });
  await app.tap("save-changes");
  await app.tap("save-changes");
  expect(backend.sent(LoadLaneApi.loadLaneAddHandlingUnits).at(-1)?.request).toEqual({
    loadLaneCode: "A2",
    handlingUnitCodes: [6, 5, 20].map(vin),
  });
});

test("what the office has done already is not offered again", async () => {
  const { backend, app, step } = await dealerYard();
  await app.open(TourCreationSelectLoadLaneDialog);
  await app.tap("load-lane");
  backend.change(({ units, tours }) => {
    tours.push({ code: "T-1", tourStatus: "CREATED" });
    for (const unit of units) if ([5, 6].map(vin).includes(unit.key)) unit.tour = "T-1";
  });
  await app.tap("create-tour-action");
  expect([app.toasts, step()]).toEqual([
    ["A2 has a tour already"],
    [["finalize-tour-action", true]],
  ]);
  backend.change(({ tours }) => {
    tours[0]!.tourStatus = "FINALIZED";
  });
  await app.tap("finalize-tour-action");
  await app.answer(true);
  expect(step()).toEqual([["finalize-tour-action", false]]);
});
