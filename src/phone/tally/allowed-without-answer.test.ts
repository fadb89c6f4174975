// Belongs into src/phone/tally. "Allow" is carried out, and its answer gets lost.
import { expect, test } from "vitest";
import { drive } from "#platform/testing/drive.ts";
import { VisitApi } from "#services/visits/visit-api.ts";
import { yard } from "#yard";
import { vehicle, vin } from "../../../yard/first/units.ts";
import { TallySelectVisitDialog } from "../openers.ts";

test("a vehicle that the loader has allowed is on board, though the answer got lost", async () => {
  const rights = ["ZIB.YMT.TALLY"] as const;
  const flags = ["OFFLINETALLYOUTGOING"] as const;
  const backend = yard({
    rights: [...rights],
    flags: [...flags],
    change: ({ units }) => units.push(vehicle(91, { position: "B1", slot: 1 })),
  });
  const app = drive({ send: backend.send, rights: [...rights], flags: [...flags] });
  await app.open(TallySelectVisitDialog, { direction: "LOADING", transportMeans: "VESSEL" });
  await app.tap("visit");
  await app.tap("tally-restrictions-save");
  await app.scan(vin(91));
  expect(app.show("info-box", "title")).toBe("zib.vinNotPlannedOnVisit");
  backend.next(VisitApi.handleOutgoingTallyScan).losesAnswer();
  await app.tap("allow");
  expect(backend.terminal.units.at(-1)!.place).toMatchObject({ trip: "VS1" });
  expect(app.show("info-box", "title")).toBe("zib.vinLoaded");
});
