import { expect, test } from "vitest";
import { drive } from "#platform/testing/drive.ts";
import { JobApi } from "#services/jobs/job-api.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnitSearchResult } from "#services/units/handling-units.ts";
import { yard } from "#yard";
import { NextBestVehicleDialog, VehicleScanDialog } from "../openers.ts";

const [first, second] = ["WTARV000000000010", "WTARV000000000011"] as const;

function technician() {
  const rights = ["ZIB.YMT.VEHICLE_SCAN", "ZIB.YMT.NEXT_BEST_VEHICLE"] as const;
  const backend = yard({ user: "technician", resource: "TEC-1", rights: [...rights] });
  return { backend, app: drive({ send: backend.send, rights }) };
}

test("a scanned vehicle opens, and the next one after it", async () => {
  const { app, backend } = technician();
  await app.open(VehicleScanDialog);
  await app.scan(first);
  expect([app.front, app.ribbon?.title]).toEqual(["vehicle-detail", first]);
  await app.goBack();
  await app.scan(second);
  expect(app.ribbon?.title).toBe(second);
  expect(backend.sent(HandlingUnitApi.getVehicleDetailDialogConfig)).toEqual([
    { vin: first, callercontext: "VehicleScan" },
    { vin: second, callercontext: "VehicleScan" },
  ]);
});

const vehicles = [{ key: first }, { key: second }];
test.each<[string, HandlingUnitSearchResult | null, toast: string]>([
  [
    "refused, though vehicles are listed",
    { code: 404, message: "Gone", handlingUnits: vehicles },
    "Gone",
  ],
  ["nothing found", { code: 200, handlingUnits: [] }, "zib.unknown-vin"],
  ["several found", { code: 200, handlingUnits: vehicles }, "zib.ambiguous-vin"],
  ["no answer", null, "zib.serverError"],
])("a scan that stands for no vehicle opens none: %s", async (_, answer, toast) => {
  const { app, backend } = technician();
  await app.open(VehicleScanDialog);
  backend.next(HandlingUnitApi.searchHandlingUnitsVpc).answers(answer as never);
  await app.scan(first);
  expect([app.front, app.toasts]).toEqual(["vehicle-scan-dialog", [toast]]);
});

test("the best job or vehicle opens once for each time that somebody asks", async () => {
  const { app, backend } = technician();
  const asked = () => backend.sent(JobApi.bestJobOrVehicle).length;
  await app.open(NextBestVehicleDialog);
  expect([app.front, asked()]).toEqual(["job-detail-dialog", 1]);
  await app.goBack();
  await app.pass(60);
  expect([app.front, asked()]).toEqual(["next-best-vehicle", 1]);

  backend.terminal.jobs = [];
  for (const time of [2, 3]) {
    await app.tap("next-best-vehicle-button");
    expect([app.front, app.ribbon?.title, asked()]).toEqual(["vehicle-detail", second, time]);
    await app.goBack();
    expect(app.front).toBe("next-best-vehicle");
  }

  backend.next(JobApi.bestJobOrVehicle).fails({ message: "Planning is closed" });
  await app.tap("next-best-vehicle-button");
  backend.next(JobApi.bestJobOrVehicle).answers({});
  expect(app.toasts).toEqual(["Planning is closed"]);
  await app.tap("next-best-vehicle-button");
  expect([app.front, app.toasts]).toEqual([
    "next-best-vehicle",
    ["zib.next-best-vehicle-dialog.no-best-vehicle"],
  ]);
});
