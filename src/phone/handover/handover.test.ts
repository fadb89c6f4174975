import { expect, test } from "vitest";
import { setLocalStorageValues } from "#platform";
import { drive } from "#platform/testing/drive.ts";
import { MasterDataApi } from "#services/master-data/master-data-api.ts";
import type { FeatureFlag } from "#services/session/session.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { MoveOrder } from "#services/units/handling-units.ts";
import { yard } from "#yard";
import { vin } from "../../../yard/first/units.ts";
import { LinkVinToDriverDialog } from "../openers.ts";
import { slipValues } from "./slip.ts";

async function dispatcher(flags: FeatureFlag[] = ["LINKVINTODRIVERPRINTING"]) {
  const rights = ["ZIB.WKD.LINKVINTODRIVER"] as const;
  const backend = yard({ rights: [...rights], flags });
  const app = drive({ send: backend.send, rights, flags });
  await app.run(setLocalStorageValues({ "login.position": { code: "B1", name: "Lane B1" } }));
  await app.open(LinkVinToDriverDialog);
  const before = backend.terminal.orders.length;
  return {
    backend,
    app,
    created: () => backend.terminal.orders.length - before,
    buttons: () =>
      app
        .control("link-vin-to-driver-action")
        .inside("actions")
        .map(({ id }) => id),
  };
}

test("a vehicle that is only announced is received first; its slip is printed, and again as it was", async () => {
  const { app, backend, buttons, created } = await dispatcher();
  await app.scan(vin(7));
  expect(buttons()).toEqual(["show-vin-details", "receive-vin"]);
  await app.tap("receive-vin");
  expect(backend.sent(HandlingUnitApi.receiveHandlingUnit)).toEqual([
    { key: vin(7), request: { position: "B1" } },
  ]);
  expect(app.front).toBe("link-driver-dialog");
  expect(app.control("link-driver-action-button").isEnabled).toBe(false);

  await app.scan("D^12");
  backend.next(HandlingUnitApi.linkHandlingUnitToDriver).losesAnswer();
  await app.tap("link-driver-action-button");
  await app.tap("link-driver-action-button");
  expect([app.dialogs, created()]).toEqual([["link-vin-to-driver-dialog", "move-order-dialog"], 1]);
  const [slip] = app.printed;
  expect(slip).toContain("^FD0000007 red Lane B1-1 Lane A2-4 D12 North gate ");
  await app.pass(600);
  await app.tap("reprint-slip");
  expect(app.printed).toEqual([slip, slip]);

  await app.tap("continue-button");
  expect([app.front, app.textIn("handling-unit-scanned"), buttons()]).toEqual([
    "link-vin-to-driver-dialog",
    "",
    [],
  ]);
});

test("a vehicle that a colleague has received meanwhile can be handed over after the refusal", async () => {
  const { app, backend, buttons } = await dispatcher();
  await app.scan(vin(7));
  backend.change(({ units }) => {
    units.find(({ key }) => key === vin(7))!.handlingUnitStatus = "ON_TERMINAL";
  });
  backend.next(HandlingUnitApi.receiveHandlingUnit).fails({ message: "It is here already" });
  await app.tap("receive-vin");
  expect([app.toasts, buttons()]).toEqual([
    ["It is here already"],
    ["show-vin-details", "link-vin-to-driver"],
  ]);
});

test("without a template the order opens all the same; a vehicle that has left can only be looked at", async () => {
  const { app, backend, buttons, created } = await dispatcher();
  await app.scan(vin(1));
  expect(buttons()).toEqual(["show-vin-details", "link-vin-to-driver"]);
  await app.tap("link-vin-to-driver");
  await app.scan("D12");
  backend.next(MasterDataApi.getPrintingTemplate).fails({ message: "No template" });
  await app.tap("link-driver-action-button");
  expect([app.front, app.toasts, created()]).toEqual(["move-order-dialog", ["No template"], 1]);
  await app.goBack();
  expect(app.front).toBe("link-vin-to-driver-dialog");

  backend.change(({ units }) => {
    units.find(({ key }) => key === vin(2))!.handlingUnitStatus = "LEFT";
  });
  await app.scan(vin(2));
  expect(buttons()).toEqual(["show-vin-details"]);
  await app.tap("show-vin-details");
  expect([app.front, app.textIn("color")]).toEqual(["handling-unit-info-dialog", "blue"]);
});

test("where no slips are printed there is none to print again", async () => {
  const { app } = await dispatcher([]);
  await app.scan(vin(1));
  await app.tap("link-vin-to-driver");
  await app.scan("D12");
  await app.tap("link-driver-action-button");
  expect([app.printed, app.controls("reprint-slip")]).toEqual([[], []]);
});

test("the backend's values stand above those of the order, and go to the printer as they are", () => {
  drive({ send: async () => ({ answer: null }) });
  const order: MoveOrder = {
    handlingUnit: { key: vin(7), color: "red~" },
    endPosition: { code: "L1", slot: 4 },
  };
  const values = slipValues("LOADPREPARATION", order, "D\n12", [
    { key: "{BODY}", value: "^B" },
    { key: "{X}", value: "1" },
    { key: "{X}", value: "2" },
  ]);
  expect(values).toMatchObject({
    "{VIN7}": "0000007",
    "{COLOR}": "red",
    "{TO}": "L1-4",
    "{TOYARD}": "",
    "{ASSIGNED_RESOURCE}": "D12",
    "{BODY}": "^B",
    "{X}": "2",
  });
});
