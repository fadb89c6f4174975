import { expect, test } from "vitest";
import { setGlobalValues, setLocalStorageValues } from "#platform";
import { drive } from "#platform/testing/drive.ts";
import type { FeatureFlag, SystemType } from "#services/session/session.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import { yard } from "#yard";
import { unit, vin } from "../../../yard/first/units.ts";
import { ReceiveCargoDialog, SelectReceivingPositionDialog } from "../openers.ts";

function receiver(systemType: SystemType = "YMT") {
  const rights = ["ZIB.WKD.RECEIVE_CARGO"] as const;
  const flags: FeatureFlag[] = ["RECEIVECARGOSCANNEDVINCOUNTER"];
  const backend = yard({ rights: [...rights], flags, systemType });
  const app = drive({ send: backend.send, rights, flags, connectionType: systemType });
  return { backend, app, received: () => backend.sent(HandlingUnitApi.receiveHandlingUnit) };
}

test("each scan receives: a unit that is found, chosen or created; a wrong code receives nothing", async () => {
  const { app, backend, received } = receiver();
  backend.change(({ units }) => {
    units.push(
      unit({ key: "BOX-1", displayCode: "BOX" }),
      unit({ key: "BOX-2", displayCode: "BOX" }),
    );
  });
  await app.run(setGlobalValues({ vinValidators: [{ type: "MINLENGTH", value: "17" }] }));
  await app.open(SelectReceivingPositionDialog);
  await app.type("position-search", "b1");
  await app.tap("position");
  await app.moveTo(54.1, 7.95, 4);

  backend.next(HandlingUnitApi.receiveHandlingUnit).losesAnswer();
  await app.scan(vin(7));
  await app.scan(vin(7));
  expect(received()).toEqual([
    {
      key: vin(7),
      request: {
        position: "B1",
        gpsCoordinates: { latitude: 54.1, longitude: 7.95, accuracy: 4 },
      },
    },
  ]);
  expect([app.title, app.ribbon?.title, app.toasts]).toEqual([
    "zib.dialog.receiveCargo.title|(1)",
    vin(7),
    ["zib.cargoReceivedAtCurrentPosition"],
  ]);
  expect(app.textIn("next-hu-position")).toBe("Lane A2");

  backend.next(HandlingUnitApi.receiveHandlingUnit).fails({ message: "Customs" });
  await app.scan(vin(8));
  expect([app.toasts, app.textIn("next-hu-position")]).toEqual([["Customs"], "..."]);

  await app.scan("BOX");
  await app.tap("handling-unit", 1);
  await app.scan("A-1");
  expect(app.toasts.at(-1)).toMatch(/^zib.vinValidationFailed/);
  await app.scan(vin(99));
  expect([app.front, app.textIn("cargo-type")]).toEqual([
    "create-handlingunit-for-receiving-dialog",
    "zib.handlingUnitType.VEHICLE",
  ]);
  await app.choose("cargo-type", "zib.handlingUnitType.HIGH_HEAVY");
  await app.tap("create-handling-unit-action");
  expect([app.front, app.title, app.toasts]).toEqual([
    "receive-cargo-dialog",
    "zib.dialog.receiveCargo.title|(4)",
    ["zib.cargoReceivedAtCurrentPosition"],
  ]);
  expect(received().map(({ key }) => key)).toEqual([vin(7), vin(8), "BOX-2", vin(99)]);
  expect(backend.terminal.units.at(-1)).toMatchObject({ key: vin(99), type: "HIGH_HEAVY" });
});

test("two quick scans are received in their order, and the screen shows the last with its own way on", async () => {
  const { app, backend, received } = receiver();
  await app.open(ReceiveCargoDialog, { receivingPosition: { code: "B1", name: "Lane B1" } });
  backend.next(HandlingUnitApi.receiveHandlingUnit).waits(3);
  app.scanNow(vin(7));
  app.scanNow(vin(8));
  await app.settle();
  expect(received()).toHaveLength(1);
  await app.pass(5);
  expect(received().map(({ key }) => key)).toEqual([vin(7), vin(8)]);
  expect(app.ribbon?.title).toBe(vin(8));
});

test("on a YZF system the unit comes to the user's location, and he describes the place", async () => {
  const { app, backend, received } = receiver("YZF");
  await app.run(
    setLocalStorageValues({
      userLocation: { key: "NORTH", code: "NORTH", name: "North terminal" },
    }),
  );
  await app.open(ReceiveCargoDialog);
  expect(app.control("receive-with-remark").isEnabled).toBe(false);
  await app.scan(vin(1));
  expect(app.toasts).toEqual(["zib.cargoPositionUpdated"]);
  await app.type("position-remark", "behind the wash");
  await app.tap("receive-with-remark");
  expect(app.toasts).toEqual(["zib.updatedPositionDescriptionForHu"]);
  expect(received()).toEqual([
    { key: vin(1), request: { location: "NORTH" } },
    { key: vin(1), request: { location: "NORTH", position: "behind the wash" } },
  ]);

  const answer = backend.next(HandlingUnitApi.searchHandlingUnitsReceive).holds();
  for (const number of [2, 3]) await app.scan(vin(number));
  await app.type("position-remark", "at the fence"); // leaves out none that still waits
  await app.tap("receive-with-remark"); // nor does the one before go there
  answer();
  await app.settle();
  expect(received().map(({ key }) => key)).toEqual([1, 1, 2, 3].map(vin));
});
