import { expect, test } from "vitest";
import { drive } from "#platform/testing/drive.ts";
import type { AccessRight, FeatureFlag } from "#services/session/session.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import { yard } from "#yard";
import { vehicle, vin } from "../../../yard/first/units.ts";
import { VpcVehicleSelectionDialog } from "../openers.ts";

const [finished, next] = [vin(31), vin(32)] as const;
const reserving: FeatureFlag = "VPCRESERVEHANDLINGUNITRESERVATIONENABLED";
const withNext = "vpc-vehicle-selection-move-out-and-next-vehicle";

/** Before the finished vehicle, which was opened from its group at the bay. */
async function atFinishedVehicle(flags: FeatureFlag[] = [reserving]) {
  const rights: AccessRight[] = ["ZIB.YMT.VPC_VEHICLE_SELECTION"];
  const backend = yard({
    user: "technician",
    resource: "TEC-1",
    rights,
    flags,
    change(terminal) {
      terminal.positions.find(({ code }) => code === "V1")!.isVpcReservable = false;
      terminal.units = [
        vehicle(31, { position: "V1" }, { processing: { group: "PDI" } }),
        vehicle(32, { position: "V0" }),
        vehicle(33, { position: "V0" }),
      ];
      terminal.vehicleDetail = {
        tabs: ["JobsAtPosition"],
        actions: ["MoveOutVehicle", "MoveOutAndNextVehicle"],
      };
    },
  });
  const app = drive({ send: backend.send, rights, flags });
  await app.open(VpcVehicleSelectionDialog, { isTechnician: false, isMoveOutAndNextVin: false });
  await app.openTab("handling-units-at-position");
  await app.tap("group");
  await app.tap("vehicle");
  const unit = (key: string) => backend.terminal.units.find((one) => one.key === key)!;
  const seen = backend.log.length;
  /** What has been given back so far. */
  const givenBack = () =>
    backend.log
      .slice(seen)
      .map(({ operation }) => operation)
      .filter((name) => /^clearPlanned|Free/.test(name));
  const chooseNext = async (row = 0) => {
    await app.tick("vehicle", row);
    await app.tap("select-vehicle");
  };
  return { app, backend, unit, givenBack, chooseNext };
}
const released = "clearPlannedPositionForHandlingUnit";
const freed = "vpcReservationFreeHandlingUnit";

test("the next vehicle takes the place of the finished one, at the bay and on the way back", async () => {
  const { app, backend, unit, givenBack, chooseNext } = await atFinishedVehicle();
  await app.tap("move-out-and-next-vehicle");
  expect(app.control("select-vehicle").isEnabled).toBe(false);
  await chooseNext();
  expect([app.popover, unit(next).vpcReservation]).toEqual([
    "move-out-and-next-vehicle-popover",
    { resource: "TEC-1" },
  ]);
  expect([app.textIn("old-vin"), app.textIn("new-vin")]).toEqual([
    "Lane A1-1",
    "Processing buffer",
  ]);
  await app.goBack();
  expect([givenBack(), unit(finished).planned, unit(next).vpcReservation]).toEqual([
    [released, freed],
    undefined,
    undefined,
  ]);

  await app.tap("select-vehicle");
  await app.tap("submit-next-vehicle-pick-up");
  expect(backend.sent(HandlingUnitApi.vpcVehicleExchange)).toMatchObject([
    { request: { currentHuKey: finished, nextHuKey: next } },
  ]);
  expect([givenBack(), unit(next).place, unit(next).vpcReservation]).toEqual([
    [released, freed, released],
    { position: "V1" },
    { resource: "TEC-1" },
  ]);
  expect([app.dialogs, app.ribbon?.title]).toEqual([
    ["vpc-vehicle-selection", "vpc-grouped-vehicle-dialog", "vehicle-detail"],
    next,
  ]);
  expect(backend.sent(HandlingUnitApi.getVehicleDetailDialogConfig)).toEqual([
    { vin: finished, callercontext: "VehicleAtVpcPosition" },
    { vin: next, callercontext: "VehicleInVpcBuffer" },
  ]);
  await app.goBack();
  expect(app.front).toBe("vpc-grouped-vehicle-dialog");
  const before = backend.log.length;
  await app.goBack();
  expect(backend.log.slice(before).map(({ operation }) => operation)).toEqual([
    "findHandlingUnitsForVpcInBuffer",
    "findHandlingUnitsForVpcPosition",
  ]);
});

test("a reservation that was taken back for want of an answer is made anew, with its position", async () => {
  const { app, backend, unit, chooseNext } = await atFinishedVehicle();
  await app.tap("move-out-and-next-vehicle");
  backend.next(HandlingUnitApi.vpcReservationReserveHandlingUnit).losesAnswer();
  await chooseNext();
  expect([unit(next).vpcReservation, unit(finished).planned]).toEqual([undefined, undefined]);
  await app.tap("select-vehicle");
  expect([app.popover, unit(next).vpcReservation, !!unit(finished).planned]).toEqual([
    "move-out-and-next-vehicle-popover",
    { resource: "TEC-1" },
    true,
  ]);
});

test("an exchange whose answer was lost gives nothing back, also when the user gives up", async () => {
  const { app, backend, unit, givenBack, chooseNext } = await atFinishedVehicle();
  await app.tap("move-out-and-next-vehicle");
  await chooseNext();
  backend.next(HandlingUnitApi.vpcVehicleExchange).losesAnswer();
  await app.tap("submit-next-vehicle-pick-up");
  expect(app.popover).toBe("move-out-and-next-vehicle-popover");
  await app.goBack();
  expect([app.front, app.ribbon?.title]).toEqual(["vehicle-detail", next]);
  expect([givenBack(), unit(next).vpcReservation]).toEqual([[released], { resource: "TEC-1" }]);
});

test("an exchange that nobody has heard of gives back what was kept for it", async () => {
  const { app, backend, givenBack, chooseNext } = await atFinishedVehicle();
  await app.tap("move-out-and-next-vehicle");
  await chooseNext();
  backend.isReachable = false;
  await app.tap("submit-next-vehicle-pick-up");
  backend.isReachable = true;
  await app.connect(true);
  await app.goBack();
  expect([app.front, givenBack()]).toEqual([withNext, [released, freed]]);
});

test("a next vehicle that a colleague has reserved is not fetched, and no place stays planned", async () => {
  const { app, unit, givenBack, chooseNext } = await atFinishedVehicle();
  await app.tap("move-out-and-next-vehicle");
  unit(next).vpcReservation = { resource: "TEC-2" };
  await chooseNext();
  expect([app.popover, app.toasts]).toEqual([undefined, [`TEC-2 has reserved ${next}`]]);
  expect([givenBack(), unit(finished).planned]).toEqual([[released], undefined]);
  expect(app.control("vehicle").get("tags" as never)).toMatchObject([{ id: "reserved" }]);
});

test("where nothing is reserved, nothing is freed", async () => {
  const { app, backend, givenBack, chooseNext } = await atFinishedVehicle([]);
  await app.tap("move-out-and-next-vehicle");
  await chooseNext();
  await app.goBack();
  expect(givenBack()).toEqual([released]);
  expect(backend.sent(HandlingUnitApi.vpcReservationReserveHandlingUnit)).toEqual([]);
});

test("a vehicle goes where the user says, and the proposed place is released, whatever comes of that", async () => {
  const { app, backend, unit } = await atFinishedVehicle();
  await app.tap("move-out-vehicle");
  expect([app.chosen("next-position"), app.textIn("next-position-slot")]).toEqual([
    ["Lane A1"],
    "1",
  ]);
  await app.choose("next-position", "Lane B1");
  expect(app.textIn("next-position-slot")).toBe("");
  await app.choose("next-position", "Processing buffer");
  expect(app.controls("next-position-slot")).toEqual([]);
  backend.next(HandlingUnitApi.handlingUnitPositionChange).fails({ message: "Buffer is full" });
  await app.tap("confirm");
  expect([app.popover, app.toasts]).toEqual(["move-out-vehicle-popover", ["Buffer is full"]]);
  backend.next(HandlingUnitApi.clearPlannedPositionForHandlingUnit).fails({ message: "Locked" });
  await app.tap("confirm");
  expect(backend.sent(HandlingUnitApi.handlingUnitPositionChange).at(-1)).toEqual({
    key: finished,
    positionChangeParameter: { newPosition: "V0" },
  });
  expect(backend.sent(HandlingUnitApi.clearPlannedPositionForHandlingUnit)).toEqual([
    { huKey: finished, positionKey: "A1" },
  ]);
  expect(unit(finished).place).toMatchObject({ position: "V0" });
  expect([app.front, app.toasts]).toEqual(["vpc-vehicle-selection", []]);
});
