import { expect, test } from "vitest";
import { drive } from "#platform/testing/drive.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import type { AccessRight } from "#services/session/session.ts";
import { yard } from "#yard";
import { vin } from "../../../yard/first/units.ts";
import { TallySelectVisitDialog } from "./tally-select-visit-dialog.ts";

async function receiver() {
  const rights: AccessRight[] = ["ZIB.YMT.TALLYRECEIVING"];
  const backend = yard({ rights });
  const app = drive({ send: backend.send, rights });
  await app.open(TallySelectVisitDialog, {
    isTallyReceiving: true,
    direction: "UNLOADING",
    transportMeans: "VESSEL",
  });
  await app.tap("visit");
  return { app, backend };
}

test("vehicles go from the vessel to slot after slot; one that is not received leaves its slot free", async () => {
  const { app, backend } = await receiver();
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
  await app.choose("tally-receiving.lane", "Lane A1");
  await app.type("tally-receiving.slot", "4");
  await app.tap("lane-next");
  expect(app.textIn("tally-receiving.slot")).toBe("");
});

test("a vehicle whose answer got lost has its slot before the next one gets any, and before the end", async () => {
  const { app, backend } = await receiver();
  await app.choose("tally-receiving.block", "Block B");
  await app.choose("tally-receiving.lane", "Lane B1");
  await app.type("tally-receiving.slot", "2");
  await app.choose("tally-receiving.direction-selection", "zib.UP");
  const slots = () =>
    [7, 8, 9].map((number) => {
      const place = backend.terminal.units.find(({ key }) => key === vin(number))!.place;
      return place && "slot" in place ? place.slot : undefined;
    });
  backend.next(ResourceApi.reportPositionScan).losesAnswer();
  await app.scan(vin(7));
  await app.refresh();
  backend.next(ResourceApi.reportPositionScan).neverArrives();
  await app.scan(vin(8));
  expect(slots()).toEqual([2, undefined, undefined]);
  await app.scan(vin(8));
  expect([slots(), app.textIn("tally-receiving.slot")]).toEqual([[2, 3, undefined], "4"]);
  for (const _ of ["the scan", "by itself", "the end"])
    backend.next(ResourceApi.reportPositionScan).neverArrives();
  await app.scan(vin(9));
  await app.tap("tally-receiving.finish-button");
  expect(app.front).toBe("tally-receiving-dialog");
  await app.tap("tally-receiving.finish-button");
  expect([app.front, slots()]).toEqual(["tally-selectvisit-dialog", [2, 3, 4]]);
});
