// Vehicles on their way through the processing: who fetches which, and where they go afterwards.
import type { JobApi } from "#services/jobs/job-api.ts";
import type { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import { type Desk, findByKey, type Handlers, refuse, workedResource } from "../desk.ts";
import { freeSlot, lanesWithRoom, put } from "../moves.ts";
import { positionAt, unitRecord, whereabouts } from "../records.ts";
import type { Terminal, Unit } from "../terminal.ts";
import { jobRecord, jobsOf } from "./jobs.ts";

/**
 * These codes must match the terminal's positions. The buffer's code is also written out in
 * updateHandlingUnit, as the end of a charge order, so the two have to change together.
 */
const blackbox = "VB";
const buffer = "V0";
const bay = "V1";

const vehicle = ({ units }: Terminal, vin: string) => findByKey(units, vin, "Vehicle");
const standsAt = (terminal: Terminal, unit: Unit, position: string) =>
  whereabouts(terminal, unit).position === position;

/** Keeps a slot free, in the wanted lane if there is one. */
function planSlot(terminal: Terminal, unit: Unit, wanted?: string) {
  const lanes = lanesWithRoom(terminal);
  // The wanted lane comes first, then the first one with room. With no room at all the refusal
  // comes before the old plan is touched.
  const lane = lanes.find(({ code }) => code === wanted) ?? lanes[0] ?? refuse("No lane has room");
  // The unit's own earlier plan is cleared before a slot is sought, so that it can't stand in the
  // way of the new one.
  unit.planned = undefined;
  const slot = freeSlot(terminal, lane.code);
  unit.planned = { position: lane.code, slot };
  return { ...positionAt(terminal, lane.code)!, slot };
}

function refuseReserved({ key, vpcReservation }: Unit, desk: Desk) {
  const { resourceCode } = workedResource(desk);
  // A unit without a reservation passes, and so does one reserved by the same resource, which may
  // therefore reserve it again or free it.
  if (vpcReservation && vpcReservation.resource !== resourceCode)
    refuse(`${vpcReservation.resource} has reserved ${key}`);
}

export const vehicleProcessing = {
  HandlingUnitApi: {
    vpcReservationReserveHandlingUnit({ vin }, desk) {
      const unit = vehicle(desk.terminal, vin);
      refuseReserved(unit, desk);
      unit.vpcReservation = { resource: workedResource(desk).resourceCode };
    },
    vpcReservationFreeHandlingUnit({ vin }, desk) {
      const unit = vehicle(desk.terminal, vin);
      refuseReserved(unit, desk);
      unit.vpcReservation = undefined;
    },

    getNextPositionAfterVpc({ vin }, { terminal }) {
      // Asking is not without effect: planSlot stores the plan on the vehicle, and a further call
      // makes a new one.
      const nextPosition = planSlot(terminal, vehicle(terminal, vin));
      // The planned lane is left out here because it heads the list of possible positions, with
      // its slot. The other lanes follow without a slot, and the buffer comes last.
      const others = lanesWithRoom(terminal).filter(({ code }) => code !== nextPosition.code);
      const possible = [...others.map(({ code }) => code), buffer];
      return {
        nextPosition,
        possiblePositions: [nextPosition, ...possible.map((code) => positionAt(terminal, code)!)],
      };
    },
    // Tries the lane in which the other vehicle stands. If that is full or no lane, planSlot takes
    // the first one with room.
    getNextPositionAfterVpcNearHandlingUnit({ vin, nextvin }, { terminal }) {
      const { position } = whereabouts(terminal, vehicle(terminal, nextvin));
      return { nextPosition: planSlot(terminal, vehicle(terminal, vin), position) };
    },
    clearPlannedPositionForHandlingUnit({ huKey, positionKey }, { terminal }) {
      const unit = vehicle(terminal, huKey);
      // A plan that has meanwhile moved to another position is left alone.
      if (unit.planned?.position === positionKey) unit.planned = undefined;
    },
    /** The next one takes the place of the finished one. */
    vpcVehicleExchange({ request: { positionAfterVpc, currentHuKey, nextHuKey } }, desk) {
      const { terminal } = desk;
      const [finished, next] = [vehicle(terminal, currentHuKey), vehicle(terminal, nextHuKey)];
      // Checked before either vehicle moves, so a refusal leaves both where they are.
      refuseReserved(next, desk);
      // The place and the buffer check must be read before the put below, which gives the finished
      // vehicle another place. If it stood in V1 the next one takes over that very place, and if
      // it stood in V0 the next one goes to V1.
      const place = finished.place;
      const isInBuffer = standsAt(terminal, finished, buffer);
      put(terminal, finished, { position: positionAfterVpc.code, slot: positionAfterVpc.slot });
      finished.vpcReservation = undefined;
      // The buffer is where they wait: from there the next one goes to the bay.
      put(terminal, next, isInBuffer ? { position: bay } : place);
    },

    vpcBlackboxEntrance({ vin }, { terminal }) {
      const unit = vehicle(terminal, vin);
      if (standsAt(terminal, unit, blackbox)) refuse(`${vin} is in the blackbox already`);
      put(terminal, unit, { position: blackbox });
    },
    vpcBlackboxGetNextPosition({ vin }, { terminal }) {
      const unit = vehicle(terminal, vin);
      // A slot is planned only for a vehicle in the blackbox, and it is held on the unit until
      // vpcBlackboxExit compares it.
      if (!standsAt(terminal, unit, blackbox)) refuse(`${vin} is not in the blackbox`);
      return { nextPosition: planSlot(terminal, unit) };
    },
    vpcBlackboxExit({ vin, request: { position } }, { terminal }) {
      const unit = vehicle(terminal, vin);
      if (!standsAt(terminal, unit, blackbox)) refuse(`${vin} is not in the blackbox`);
      // The plan counts only if the vehicle leaves for the planned position. With slot 3 planned
      // in a lane, an exit to that lane hands slot 3 to put, while an exit to another one names no
      // slot.
      const { planned } = unit;
      put(
        terminal,
        unit,
        planned?.position === position.code ? planned : { position: position.code },
      );
    },
  } satisfies Handlers<typeof HandlingUnitApi>,

  JobApi: {
    /** What he has begun or is to do comes before whatever waits in the buffer. */
    bestJobOrVehicle(_, desk) {
      const { terminal, resource } = desk;
      // Only the first job counts, so the order that jobsOf gives decides which is best.
      const [job] = jobsOf(desk);
      if (job) return { bestJob: jobRecord(job, desk) };
      // Takes the first match in the order of terminal.units. A caller without a resource is
      // offered unreserved vehicles only, and bestVehicle is undefined when none waits.
      const waiting = terminal.units.find(
        (unit) =>
          standsAt(terminal, unit, buffer) &&
          (!unit.vpcReservation || unit.vpcReservation.resource === resource?.resourceCode),
      );
      return { bestVehicle: waiting && unitRecord(terminal, waiting) };
    },
  } satisfies Handlers<typeof JobApi>,
};
