import { expect, test } from "vitest";
import { drive } from "#platform/testing/drive.ts";
import type { AccessRight } from "#services/session/session.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import { yard } from "#yard";
import { vin } from "../../../../yard/first/units.ts";
import { OrderDetailDialog } from "../../openers.ts";

async function driver(way: string) {
  const rights: AccessRight[] = ["ZIB.PARK_BLOCKED_VEHICLE"];
  const backend = yard({ rights });
  const app = drive({ send: backend.send, rights });
  await app.open(OrderDetailDialog);
  app.openContextMenu();
  await app.chooseEntry("blocked-vehicle-actions");
  await app.tap(way);
  await app.scan("WTARV");
  expect(app.toasts).toEqual(["zib.wrong-input"]);
  return { app, backend };
}

test("vehicles that were in the way are reported with one new place each", async () => {
  const { app, backend } = await driver("change-vehicle-position");
  for (const [number, lane] of [
    [2, "Lane A2"],
    [3, "Lane B1"],
    [2, "Lane B2"],
  ] as const) {
    await app.scan(vin(number));
    expect(app.textIn("enter-new-position")).toBe("Lane A1");
    await app.choose("enter-new-position", lane);
    await app.tap("confirm-new-position");
  }
  await app.tap("save-new-positions", 1);
  expect(backend.sent(HandlingUnitApi.changePositionsOfBlockingVehicles)).toEqual([
    {
      newPositions: {
        vinsWithNewPositions: [
          { vin: vin(3), lanePosition: "B1" },
          { vin: vin(2), lanePosition: "B2" },
        ],
      },
    },
  ]);
  expect(app.dialogs).toEqual(["detailorderdialog"]);
});

test("somebody else is sent to clear the way", async () => {
  const { app, backend } = await driver("move-blocking-vehicle");
  await app.scan(vin(2));
  expect(backend.terminal.orders.at(-1)).toMatchObject({ unit: vin(2), start: "A1" });
  expect(app.dialogs).toEqual(["detailorderdialog"]);
});
