import { expect, test } from "vitest";
import { drive, newDevice } from "#platform/testing/drive.ts";
import type { AccessRight, FeatureFlag } from "#services/session/session.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import { type TallyScanRequest, VisitApi } from "#services/visits/visit-api.ts";
import { type ScenarioYard, yard } from "#yard";
import { vehicle, vin } from "../../../yard/first/units.ts";
import { checkOutgoingTallyScanOffline } from "./offline-tally.ts";
import { TallySelectVisitDialog } from "./tally-select-visit-dialog.ts";

const ready: HandlingUnit = {
  key: "V1",
  rft: true,
  rfp: true,
  nextDestination: { code: "ABC" },
  nextLocation: "ABC",
  modelData: { key: "M", code: "M", name: "M", height: 1620 },
  fuelType: { code: "DIESEL" },
};
const loaded = { handlingUnitStatus: "LOADED" } as const;

test.each<[string, Partial<HandlingUnit>, Partial<TallyScanRequest>, string, string?]>([
  ["found in any letter case", {}, { handlingunit: "v1" }, "LOAD zib.vinLoaded"],
  ["unknown", {}, { handlingunit: "V2" }, "ERROR zib.vinUnkown"],
  ["loaded already", loaded, {}, "WARNING zib.warning.vinAlreadyLoaded UNLOAD"],
  ["unloaded", { ...loaded, rft: false }, { unloadVin: true }, "UNLOAD zib.vinUnloaded"],
  ["moved on board", loaded, { updateRestrictions: true }, "UPDATE zib.restrictionsUpdated"],
  ["not ready for transport", { rft: false }, { allow: true }, "ERROR zib.vinNotRft"],
  ["not ready for loading", { rfp: false }, {}, "ERROR zib.vinNotRfp"],
  ["held", { hasBlockingHold: true }, { allow: true }, "ERROR zib.vinHasHold"],
  ["bound for there", {}, { restrictions: { loadDestinations: ["abc"] } }, "LOAD zib.vinLoaded"],
  [
    "bound elsewhere",
    {},
    { restrictions: { loadDestinations: ["XYZ"] } },
    "ERROR zib.restrictionViolated ALLOW",
    "Destination: ABC wrong",
  ],
  [
    "too high",
    {},
    { restrictions: { height: 1600 } },
    "ERROR zib.restrictionViolated ALLOW",
    "::zib.vinWrongDimension::1620",
  ],
  [
    "of a fuel that must not go",
    {},
    { restrictions: { fuelTypes: ["PETROL"] } },
    "ERROR zib.restrictionViolated ALLOW",
    "::zib.vinWrongFuelType::DIESEL",
  ],
  ["allowed", {}, { allow: true, restrictions: { height: 1600 } }, "LOAD zib.vinLoaded"],
])("without a connection, a vehicle that is %s", (_, unit, asked, verdict, detail) => {
  const answer = checkOutgoingTallyScanOffline(
    { tallyScanRequest: { handlingunit: "V1", visit: "VS1", ...asked } },
    { handlingUnits: [{ ...ready, ...unit }] },
  );
  const { displayIcon, displayMessage, displayAction, displayMessageDetail } = answer;
  expect([displayIcon, displayMessage, displayAction].filter(Boolean).join(" ")).toBe(verdict);
  expect(displayMessageDetail).toBe(detail);
});

const rights: AccessRight[] = ["ZIB.YMT.TALLY"];
async function tally(
  direction: "LOADING" | "UNLOADING",
  flag: FeatureFlag,
  change?: (backend: ScenarioYard) => void,
) {
  const flags = [flag];
  const backend = yard({
    rights,
    flags,
    change({ units, visits }) {
      units.push(
        vehicle(91, { position: "B1", slot: 1 }),
        vehicle(92, { position: "B1", slot: 2 }),
      );
      visits[0]!.loads.push(vin(91), vin(92));
    },
  });
  change?.(backend);
  const device = newDevice();
  /** Operations as they leave the device, also those that the backend knows already. */
  const goneOut: string[] = [];
  const app = drive({
    send(request) {
      goneOut.push(request.operation);
      return backend.send(request);
    },
    rights,
    flags,
    device,
  });
  await app.open(TallySelectVisitDialog, { direction, transportMeans: "VESSEL" });
  await app.tap("visit");
  const cutOff = async (isOff: boolean) => {
    backend.isReachable = !isOff;
    await app.connect(!isOff);
  };
  return { backend, app, device, goneOut, cutOff };
}

test("the connection goes in the middle of the loading: the device knows what has been done, and goes on", async () => {
  const { backend, app, device, cutOff } = await tally("LOADING", "OFFLINETALLYOUTGOING");
  await app.tap("tally-restrictions-save");
  const seen = () => [app.show("info-box", "title"), app.show("load-progress")];
  await app.scan(vin(5));
  expect(seen()).toEqual(["zib.vinLoaded", "1"]);
  await cutOff(true);
  await app.scan(vin(5));
  expect(seen()).toEqual(["zib.warning.vinAlreadyLoaded", "1"]);
  await app.tap("unload-vin");
  expect(seen()).toEqual(["zib.vinUnloaded", "0"]);
  await app.scan(vin(5));
  await app.scan(vin(91));
  expect(seen()).toEqual(["zib.vinLoaded", "2"]);
  await app.scan("GHOST");
  expect(seen()).toEqual(["zib.vinUnkown", "2"]);
  expect(device.kept.commands.size).toBe(4); // nobody needs to judge the ghost again

  // Leaving and coming back changes nothing of what the device knows.
  await app.goBack();
  await app.goBack();
  await app.tap("visit");
  await app.tap("tally-restrictions-save");
  expect(app.show("load-progress")).toBe("2");
  await app.scan(vin(91));
  await app.tap("unload-vin");
  await app.scan(vin(91));
  expect(seen()).toEqual(["zib.vinLoaded", "2"]);

  await cutOff(false);
  expect([device.kept.commands.size, app.show("load-progress")]).toEqual([0, "2"]);
  const kept = backend.sent(VisitApi.handleOutgoingTallyScan).slice(1);
  expect(kept.map(({ tallyScanRequest: { handlingunit } }) => handlingunit)).toEqual([
    vin(5),
    vin(5),
    vin(5),
    vin(91),
    vin(91),
    vin(91),
    vin(91),
  ]);
  expect(kept.every(({ tallyScanRequest }) => tallyScanRequest.offline)).toBe(true);
});

test("a kept scan that the backend answers with a question has loaded nothing, and the loader reads that", async () => {
  const { backend, app, cutOff } = await tally("LOADING", "OFFLINETALLYOUTGOING");
  await app.tap("tally-restrictions-save");
  await cutOff(true);
  await app.scan(vin(91));
  expect([app.show("info-box", "title"), app.show("load-progress")]).toEqual([
    "zib.vinLoaded",
    "1",
  ]);
  backend
    .next(VisitApi.handleOutgoingTallyScan)
    .answers({ displayAction: "DRIVER", displayIcon: "LOAD" });
  await cutOff(false);
  expect(app.toasts).toEqual([`bxl.keptCommandRefused|${vin(91)}|bxl.keptCommandAsks`]);
  expect(app.show("load-progress")).toBe("0");
});

test("a scan whose answer got lost is sent again, even if the device would refuse it: the backend has the last word", async () => {
  const { backend, app, goneOut } = await tally("LOADING", "OFFLINETALLYOUTGOING");
  const unit = backend.terminal.units.find(({ key }) => key === vin(91))!;
  unit.rft = false;
  await app.tap("tally-restrictions-save");
  unit.rft = true;
  backend.next(VisitApi.handleOutgoingTallyScan).losesAnswer();
  await app.scan(vin(91));
  expect(app.show("info-box", "title")).toBe("zib.vinNotRft");
  expect(goneOut.filter((operation) => operation === "handleOutgoingTallyScan")).toHaveLength(2);
});

test("who unloads without a connection may add a vehicle; each counts once, and leaving ends the offline work", async () => {
  const { backend, app, cutOff } = await tally("UNLOADING", "OFFLINETALLYINCOMING");
  const count = () => [app.show("unload-progress"), app.show("unload-progress", "maximum")];
  await cutOff(true);
  await app.scan(vin(7));
  await app.scan(vin(7));
  expect([app.show("info-box", "title"), ...count()]).toEqual(["Lane B2", "1", "2"]);
  await app.scan("NEW");
  expect(app.show("info-box", "title")).toBe("zib.vinNotPlannedOnVisit");
  await app.tap("allow");
  await app.scan("NEW");
  expect([app.show("info-box", "title"), app.show("info-box", "description")]).toEqual([
    "Q1",
    "zib.noPlannedPosition",
  ]);
  expect(count()).toEqual(["2", "2"]);
  await cutOff(false);
  await app.type("online-switch", true);
  await app.goBack();
  const kept = backend.sent(VisitApi.handleIncomingTallyScan);
  expect(kept.map(({ tallyScanRequest: { addVin } }) => addVin)).toEqual([
    false,
    false,
    false,
    true,
    false,
  ]);
  expect([backend.log.at(-1)!.operation, app.toasts]).toEqual(["getVisits", []]);
});

test.each([
  ["no list", {}],
  ["nothing", null as never],
])(
  "a ship for which nothing was announced, and %s comes: what is loaded is known all the same",
  async (_, answer) => {
    const { app, cutOff } = await tally("LOADING", "OFFLINETALLYOUTGOING", (backend) =>
      backend.every(VisitApi.getHandlingUnitsOfVisit).answers(answer),
    );
    await app.tap("tally-restrictions-save");
    await app.scan(vin(5));
    expect(app.show("info-box", "title")).toBe("zib.vinLoaded");
    await cutOff(true);
    await app.scan(vin(5));
    expect(app.show("info-box", "title")).toBe("zib.warning.vinAlreadyLoaded");
  },
);

test("a vehicle that the loader has allowed is on board, though the answer got lost", async () => {
  const { app, backend } = await tally("LOADING", "OFFLINETALLYOUTGOING", ({ terminal }) =>
    terminal.units.push(vehicle(93, { position: "B1", slot: 1 })),
  );
  await app.tap("tally-restrictions-save");
  await app.scan(vin(93));
  expect(app.show("info-box", "title")).toBe("zib.vinNotPlannedOnVisit");
  backend.next(VisitApi.handleOutgoingTallyScan).losesAnswer();
  await app.tap("allow");
  expect(backend.terminal.units.at(-1)!.place).toMatchObject({ trip: "VS1" });
  expect(app.show("info-box", "title")).toBe("zib.vinLoaded");
});
