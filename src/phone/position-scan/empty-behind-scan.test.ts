// Belongs into src/phone/position-scan. A vehicle, an empty slot, a vehicle, each before the answer to the one before.
import { expect, test } from "vitest";
import { drive } from "#platform/testing/drive.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import { yard } from "#yard";
import { vehicle } from "../../../yard/first/units.ts";
import { CreatePositionScanDialog } from "./create-position-scan-dialog.ts";

const rights = ["ZIB.YMT.POSITIONSCAN", "ZIB.YMT.POSITIONSCAN.CONFIRMPOSITION"] as const;

async function lane() {
  const backend = yard({
    rights: [...rights],
    change: ({ positions, units }) => {
      positions.push({
        code: "A12",
        name: "Lane A12",
        type: "Lane",
        master: "A",
        slots: 6,
        gps: positions[0]!.gps,
      });
      units.push(
        { ...vehicle(21, { position: "B1", slot: 1 }), key: "V1" },
        { ...vehicle(23, { position: "B1", slot: 3 }), key: "V3" },
      );
    },
  });
  const app = drive({ send: backend.send, rights });
  await app.open(CreatePositionScanDialog, { withDamage: false });
  await app.choose("start-position", "A12");
  await app.tap("start-position-scan");
  const reported = () =>
    backend
      .sent(ResourceApi.reportPositionScan)
      .flatMap(({ reportedPositionScans }) => reportedPositionScans)
      .map(({ newSlot, handlingUnit = "empty" }) => `${newSlot} ${handlingUnit}`);
  return { backend, app, reported };
}

test("an empty slot counts though the vehicle before it is still being reported", async () => {
  const { backend, app, reported } = await lane();
  const answer = backend.next(ResourceApi.reportPositionScan).holds();
  app.scanNow("V1");
  await app.settle();
  await app.tap("empty");
  answer();
  await app.settle();
  await app.scan("V3");
  expect(reported()).toEqual(["1 V1", "2 empty", "3 V3"]);
});

test("where that vehicle is refused, nobody knows what is empty", async () => {
  const { backend, app, reported } = await lane();
  backend.next(ResourceApi.reportPositionScan).fails({ message: "Lane closed" });
  app.scanNow("V1");
  app.tapNow("empty");
  await app.settle();
  expect(reported()).toEqual(["1 V1"]);
});
