/*
 * Prepares outgoing trips for loading and checks what stands on their lanes. First a trip gets a
 * load lane and orders bring its units there; then the units found are noted in the trip's found
 * list, and the trip is marked as verified. The planned units and the found ones are kept apart,
 * and the status is worked out from the two whenever it is read.
 */
import type { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { LoadPreparationApi } from "#services/visits/load-preparation-api.ts";
import type { LoadVerificationApi } from "#services/visits/load-verification-api.ts";
import type { Trip, TripLoadVerificationStatus } from "#services/visits/visits.ts";
import { findByCode, findByKey, type Handlers, refuse } from "../desk.ts";
import { freeSlot } from "../moves.ts";
import { isOpen, positionAt, tripRecord, unitRecord, unitsIn, whereabouts } from "../records.ts";
import type { Terminal, YardTrip } from "../terminal.ts";
import { addOrder } from "./new-orders.ts";
import { tripOf } from "./trucks.ts";
import { searchUnits } from "./units.ts";

/** Of trucks that are still to leave. */
const outgoingTrips = ({ visits }: Terminal) =>
  visits
    .filter(({ visitStatus }) => visitStatus !== "DEPARTED")
    .flatMap(({ trips = [] }) => trips.filter(({ incoming }) => !incoming));

/**
 * Until the trip is marked as verified, the lists don't count. After that, with A and B planned
 * and B and C found, A is missing and C unexpected, which gives MISSING_VIN_UNEXPECTED_VINS. With
 * A, B and C found, nothing is missing and it is VERIFIED_UNEXPECTED_VINS.
 */
function statusOf({ units, found, isVerified }: YardTrip): TripLoadVerificationStatus {
  if (!isVerified) return "UNVERIFIED";
  const isMissing = units.some((key) => !found.includes(key));
  const isUnexpected = found.some((key) => !units.includes(key));
  if (isMissing) return isUnexpected ? "MISSING_VIN_UNEXPECTED_VINS" : "MISSING_VIN";
  return isUnexpected ? "VERIFIED_UNEXPECTED_VINS" : "VERIFIED";
}
/** With the vehicles that were found on its lane, though nobody had planned them. */
function verifiedTrip(terminal: Terminal, trip: YardTrip): Trip {
  const { units, found } = trip;
  return {
    ...tripRecord(terminal, trip),
    loadVerificationStatus: statusOf(trip),
    handlingUnits: unitsIn(terminal, [...units, ...found]).map((unit) => {
      // Tells a planned unit from an extra one. It is used for units that were found; a planned
      // one not yet found has no status.
      const status = units.includes(unit.key) ? "IN_LOADLANE" : "UNEXPECTED_VIN";
      return {
        ...unitRecord(terminal, unit),
        loadVerificationStatus: found.includes(unit.key) ? status : undefined,
      };
    }),
  };
}

/** The vehicles of a trip are brought to its load lane, and counted there. */
export const loadLanes = {
  LoadPreparationApi: {
    getTripsForLoadPreparation: (_, { terminal }) => ({
      trips: outgoingTrips(terminal)
        .filter(({ loadLane }) => loadLane)
        .map((trip) => tripRecord(terminal, trip)),
    }),
    /** One that is on its way is neither to be prepared nor there. */
    getHandlingUnitsForTrip({ tripKey }, { terminal }) {
      const { trip } = tripOf(terminal, tripKey);
      const units = unitsIn(terminal, trip.units);
      // Compares where the unit stands now with the trip's lane, whatever orders there are for it.
      const isThere = (unit: (typeof units)[number]) =>
        whereabouts(terminal, unit).position === trip.loadLane;
      // A new order counts as well as an open one, so a unit isn't offered again right after it
      // was sent. An order to another position doesn't count.
      const isOnItsWay = ({ key }: { key: string }) =>
        terminal.orders.some(
          (order) =>
            order.unit === key &&
            order.end === trip.loadLane &&
            (isOpen(order) || order.status === "new"),
        );
      // The two lists need not add up to the trip: a unit on its way is in neither, nor is a
      // loaded one that stands elsewhere.
      return {
        vehiclesToPrepare: units
          .filter(
            (unit) => unit.handlingUnitStatus !== "LOADED" && !isThere(unit) && !isOnItsWay(unit),
          )
          .map((unit) => unitRecord(terminal, unit)),
        vehiclesOnLoadLane: units.filter(isThere).map((unit) => unitRecord(terminal, unit)),
      };
    },
    pullHandlingUnitToLoadLane({ request: { driver, handlingUnitKey: key } }, desk) {
      const { terminal } = desk;
      const unit = findByKey(terminal.units, key, "Unit");
      // The lane comes from the first outgoing trip that has the unit. Departed visits and
      // incoming trips are left out, so an old trip can't send it to the wrong place.
      const end = outgoingTrips(terminal).find(({ units }) => units.includes(key))?.loadLane;
      if (!end) return refuse(`${key} has no load lane`);
      const { position: start, slot } = whereabouts(terminal, unit);
      // Asked before the order is added, and a full lane is refused here, so no order is made for
      // it.
      const endSlot = freeSlot(terminal, end) ?? refuse(`${end} is full`);
      addOrder(desk, { unit: key, start, end, remark: `For ${driver}` });
      // The unit is not moved by this call: the answer still shows it at its start, and the order
      // says where it is to go.
      return {
        order: {
          handlingUnit: unitRecord(terminal, unit),
          startPosition: start ? { ...positionAt(terminal, start)!, slot } : undefined,
          endPosition: { ...positionAt(terminal, end)!, slot: endSlot },
          endSlot,
        },
      };
    },
  } satisfies Handlers<typeof LoadPreparationApi>,

  LoadVerificationApi: {
    getTripsForLoadVerification: (_, { terminal }) => ({
      trips: outgoingTrips(terminal).map((trip) => verifiedTrip(terminal, trip)),
    }),
    getHandlingUnitAdditionalInfoForLoadVerification: () => ({
      additionalInformation: [{ key: "keys", name: "Keys", type: "NUMBER", mandatory: true }],
    }),
    loadVerification({ tripkey, request: { handlingUnit } }, { terminal }) {
      const { trip } = tripOf(terminal, tripkey);
      const { key } = findByKey(terminal.units, handlingUnit.key, "Unit");
      // Scanning a unit twice notes it once. A unit that isn't planned is accepted too, and shows
      // up later as unexpected.
      if (!trip.found.includes(key)) trip.found.push(key);
    },
    completeLoadVerification({ tripkey, request: { loadLane } }, { terminal }) {
      const { trip } = tripOf(terminal, tripkey);
      const { code } = findByCode(terminal.positions, loadLane?.code ?? "", "Load lane");
      // The step depends on the trip. Without a load lane it gets the one in the request and stays
      // unverified; with one, it is marked as verified and keeps its lane.
      if (trip.loadLane) trip.isVerified = true;
      else trip.loadLane = code;
    },
  } satisfies Handlers<typeof LoadVerificationApi>,

  HandlingUnitApi: {
    searchHandlingUnitsLoadVerification: ({ search }, { terminal }) => ({
      code: 200,
      handlingUnits: searchUnits(terminal, search).map((unit) => unitRecord(terminal, unit)),
    }),
  } satisfies Handlers<typeof HandlingUnitApi>,
};
