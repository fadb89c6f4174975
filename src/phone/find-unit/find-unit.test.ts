import { expect, test } from "vitest";
import type { MapFeature } from "#platform";
import { drive } from "#platform/testing/drive.ts";
import type { AccessRight, SystemType } from "#services/session/session.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import { yard } from "#yard";
import { FindHandlingUnitDialog } from "./find-handling-unit-dialog.ts";
import { FindHandlingUnitScanDialog } from "./find-handling-unit-scan-dialog.ts";

const rights: AccessRight[] = [
  "ZIB.WKD.FIND_VEHICLE",
  "ZIB.WKD.HU_POSITION_UPDATE",
  "ZIB.WKD.HU_LEFT",
];
const first = "WTARV000000000001";
const here = { latitude: 54.1, longitude: 7.95, accuracy: 4 };

function searcher(systemType: SystemType = "YMT") {
  const backend = yard({ rights, systemType });
  const app = drive({ send: backend.send, rights, connectionType: systemType });
  const unit = (key: string) => backend.terminal.units.find((one) => one.key === key)!;
  const features = (): MapFeature[] => app.control("find-hu-map").get("features");
  const onMap = () =>
    features().map((feature) =>
      feature.kind === "line"
        ? [feature.start.latitude, feature.end.latitude, feature.showLength]
        : feature.latitude,
    );
  return { backend, app, unit, onMap };
}

test("of two vehicles with one number the user finds the one that he taps, and the way to it", async () => {
  const { backend, app, unit, onMap } = searcher();
  const recorded = { latitude: 54.2, longitude: 7.96 };
  backend.change(({ units }) => {
    units.push({ ...unit(first), color: "green", gpsCoordinates: recorded });
  });
  await app.open(FindHandlingUnitScanDialog);
  await app.scan(first);
  expect([app.front, app.rows("handling-units").length]).toEqual(["handling-unit-list-dialog", 2]);
  await app.goBack();
  expect(app.front).toBe("find-handlingunit-scan-dialog");

  await app.scan(first);
  await app.tap("handling-unit", 1);
  expect([app.front, app.textIn("color")]).toEqual(["find-handlingunit-dialog", "green"]);
  expect(onMap()).toEqual([54.2]);
  await app.moveTo(here.latitude, here.longitude);
  expect(onMap()).toEqual([[54.1, 54.2, true], 54.2, 54.1]);
  expect([app.toasts, app.errors]).toEqual([[], []]);
});

test.each([0, "hall 3", null, 954.1])(
  "a vehicle located at %j is nowhere, and the map shows the user alone",
  async (latitude) => {
    const { backend, app, unit, onMap } = searcher();
    backend.change(() => {
      unit(first).gpsCoordinates = { latitude: latitude as number, longitude: 7.95 };
    });
    await app.open(FindHandlingUnitScanDialog);
    await app.scan(first);
    expect([app.front, app.toasts]).toEqual([
      "find-handlingunit-dialog",
      ["zib.noGpsLocationForHandlingUnit"],
    ]);
    await app.moveTo(here.latitude, here.longitude);
    expect(onMap()).toEqual([54.1]);
  },
);

test("the user confirms where the vehicle stands; a refusal keeps him there", async () => {
  const { backend, app, unit } = searcher();
  await app.open(FindHandlingUnitScanDialog);
  await app.scan(first);
  await app.moveTo(here.latitude, here.longitude, here.accuracy);
  backend.next(HandlingUnitApi.handlingUnitPositionChange).fails({ message: "Lane closed" });
  await app.tap("hu-pos-update");
  expect([app.front, app.toasts]).toEqual(["find-handlingunit-dialog", ["Lane closed"]]);
  await app.tap("hu-pos-update");
  expect([app.front, app.toasts]).toEqual([
    "find-handlingunit-scan-dialog",
    [`zib.huPositionUpdated|${first}`],
  ]);
  expect(unit(first)).toMatchObject({ gpsCoordinates: here, place: { position: "A1", slot: 1 } });
});

test("a vehicle is marked as not found, and another one as gone", async () => {
  const { backend, app, unit } = searcher();
  await app.open(FindHandlingUnitScanDialog);
  await app.scan(first);
  await app.tap("hu-not-found");
  expect(app.toasts).toEqual([`zib.handlingUnitMarkedNotFound|${first}`]);
  expect(unit(first).place).toEqual({ position: "ANY" });

  const second = "WTARV000000000002";
  await app.scan(second);
  await app.tap("hu-set-left");
  await app.answer(true);
  expect([app.front, app.toasts]).toEqual([
    "find-handlingunit-scan-dialog",
    [`zib.huSetLeftAndPositionUpdated|${second}`],
  ]);
  expect(unit(second).handlingUnitStatus).toBe("LEFT");
  expect(backend.sent(HandlingUnitApi.setHandlingUnitLeft)).toEqual([
    { key: second, request: { position: "Lane A1" } },
  ]);
});

test("on a YZF system the user describes the place; without a word and without GPS there is none", async () => {
  const { backend, app } = searcher("YZF");
  await app.open(FindHandlingUnitDialog, { handlingUnit: { key: first } });
  expect(app.control("hu-pos-update").isEnabled).toBe(false);
  await app.type("position-remark", "behind the wash");
  await app.tap("hu-pos-update");
  expect(backend.sent(HandlingUnitApi.handlingUnitPositionChange)).toEqual([
    { key: first, positionChangeParameter: { newPosition: "behind the wash" } },
  ]);
});
