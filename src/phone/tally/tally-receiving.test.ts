import { expect, test } from "vitest";
import { drive } from "#platform/testing/drive.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import type { AccessRight } from "#services/session/session.ts";
import { yard } from "#yard";
import { vin } from "../../../yard/first/units.ts";
import { TallySelectVisitDialog } from "./tally-select-visit-dialog.ts";

test("vehicles go from the vessel to slot after slot; one that is not received leaves its slot free", async () => {
  const rights: AccessRight[] = ["ZIB.YMT.TALLYRECEIVING"];
  const backend = yard({ rights });
  const app = drive({ send: backend.send, rights });
  await app.open(TallySelectVisitDialog, {
    isTallyReceiving: true,
    direction: "UNLOADING",
    transportMeans: "VESSEL",
  });
  await app.tap("visit");
  expect(app.control("tally-receiving.scan-input").isReadonly).toBe(true);
  await app.choose("tally-receiving.block", "Block A");
  await app.tap("block-next");
  await app.choose("tally-receiving.lane", "Lane B1");
  await app.type("tally-receiving.slot", "2");
  expect(app.offered("tally-receiving.direction-selection")).toEqual(["zib.DOWN", "zib.UP"]);

  app.scanNow(vin(7));
  app.scanNow("GHOST");
  app.scanNow(vin(8));
  await app.settle();
  expect(backend.sent(ResourceApi.reportPositionScan)).toEqual([
    {
      reportedPositionScans: [
        { handlingUnit: vin(7), newPosition: "B1", newSlot: "2", visit: "VS1" },
      ],
    },
  ]);
  expect([app.textIn("tally-receiving.slot"), app.show("tally-receiving.unload-progress")]).toEqual(
    ["1", "1"],
  );
  expect(app.toasts).toEqual(["zib.tally-receiving.no-vin-found"]);
  await app.scan(vin(8));
  expect(app.show("last-vehicle", "longText")).toBe("zib.tally-receiving.last-vehicle-slot|1");
  // There is no slot before the first.
  expect(app.control("tally-receiving.scan-input").isReadonly).toBe(true);
  await app.choose("tally-receiving.block", "Block A");
  expect([app.chosen("tally-receiving.lane"), app.textIn("tally-receiving.slot")]).toEqual([
    [],
    "",
  ]);
});
