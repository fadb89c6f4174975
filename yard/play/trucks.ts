/*
 * Follows trucks from their announcement or capture at a load lane to their departure, and plans
 * units on their trips. A plan is held twice, in the trip's units and in the visit's brings or
 * loads, and the trip handlers change both together. Where a unit really stands is a separate
 * matter, read from its place, and departVisit compares the two before it lets a truck go. Trains
 * pass through here only in editVisit, when trips are sent.
 */
import type { AdditionalDataDefinition } from "#services/basics.ts";
import type { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { TruckApi } from "#services/visits/truck-api.ts";
import type { VisitApi } from "#services/visits/visit-api.ts";
import { type Desk, findByCode, findByKey, type Handlers, newKey, refuse } from "../desk.ts";
import { depart, put } from "../moves.ts";
import { isOnVisit, positionAt, unitRecord, unitsIn, visitRecord } from "../records.ts";
import type { Terminal, Unit, YardTrip, YardVisit } from "../terminal.ts";
import { editedWagons } from "./edited-trains.ts";
import { searchUnits } from "./units.ts";

/**
 * Builds a handler for a fixed set of states. A truck without a status matches none of the sets
 * used below.
 */
const trucksThat =
  (...states: string[]) =>
  (_: unknown, { terminal }: Desk) => ({
    visits: terminal.visits
      .filter(
        ({ visitType, visitStatus = "" }) => visitType === "TRUCK" && states.includes(visitStatus),
      )
      .map((visit) => visitRecord(terminal, visit)),
  });

/** The truck that a unit stands on. */
const truckOf = ({ visits }: Terminal, unit: Unit) =>
  visits.find((visit) => visit.visitType === "TRUCK" && isOnVisit(unit, visit));

/**
 * Hands back the visit along with the trip, because callers must change the lists of both.
 */
export function tripOf({ visits }: Terminal, key: string): { visit: YardVisit; trip: YardTrip } {
  for (const visit of visits) {
    const trip = visit.trips?.find((one) => one.key === key);
    if (trip) return { visit, trip };
  }
  return refuse(`Trip ${key} is unknown`);
}

const without = (keys: readonly string[], key: string) => keys.filter((one) => one !== key);
/**
 * An incoming trip is mirrored in brings, another one in loads. A key that is in neither list
 * changes nothing.
 */
function takeOff(visit: YardVisit, trip: YardTrip, key: string) {
  trip.units = without(trip.units, key);
  const side = trip.incoming ? "brings" : "loads";
  visit[side] = without(visit[side], key);
}

const seal: AdditionalDataDefinition = { key: "seal", name: "Seal", type: "TEXT" };
const papers: AdditionalDataDefinition = { key: "papers", name: "Papers", type: "TEXT" };

/** Trucks from the gate to their departure, and what is planned on them. */
export const trucks = {
  VisitApi: {
    getVisitsCompleteTruck: trucksThat("ARRIVED"),
    getVisitsAddRemoveVin: trucksThat("ANNOUNCED", "ARRIVED"),
    getReceivableVisits: trucksThat("ANNOUNCED"),
    getDepartableVisits: trucksThat("ARRIVED", "COMPLETED"),

    editVisit({ visitKey, request: { trips, driver, licensePlate, carrier } }, { terminal }) {
      const visit = findByKey(terminal.visits, visitKey, "Visit");
      // With trips the request is about wagons and ends here, so a driver, plate or carrier sent
      // along is not written.
      if (trips) {
        visit.wagons = editedWagons(terminal, visit, trips);
        return;
      }
      // Driver and plate are written even when undefined, so leaving one out clears it. The
      // carrier changes only when one is given.
      Object.assign(visit, { driver, licensePlate });
      if (carrier) visit.carrier = findByCode(terminal.catalogues.carriers, carrier, "Carrier");
    },
    addHandlingUnitToTrip({ request: { handlingUnitKey: key, tripKey } }, { terminal }) {
      const { visit, trip } = tripOf(terminal, tripKey);
      findByKey(terminal.units, key, "Unit");
      // Adding a unit to the trip it is on already changes nothing, not even its order in the
      // list.
      if (trip.units.includes(key)) return;
      // Taking the key off all trips of this visit first keeps a unit on one of them at most.
      // Moved from the incoming to the outgoing trip, it leaves brings and enters loads. Plans on
      // other visits are not touched.
      for (const other of visit.trips ?? []) takeOff(visit, other, key);
      trip.units.push(key);
      visit[trip.incoming ? "brings" : "loads"].push(key);
    },
    removeHandlingUnitFromTrip({ request: { handlingUnitKey: key, tripKey } }, { terminal }) {
      const { visit, trip } = tripOf(terminal, tripKey);
      // Without this check takeOff would pass over a wrong trip in silence.
      if (!trip.units.includes(key)) refuse(`${key} is not on trip ${tripKey}`);
      takeOff(visit, trip, key);
    },

    getAdditionalDataForArrivalVisit: () => ({ additionalData: [papers] }),
    getAdditionalDataForDepartVisit: () => ({ additionalData: [seal] }),
    receiveVisit({ request: { visitKey, position, ...told } }, { terminal }) {
      const visit = findByKey(terminal.visits, visitKey, "Visit");
      if (visit.visitStatus !== "ANNOUNCED") refuse(`${visitKey} is not expected`);
      // The position is looked up before the visit is changed, so both checks come ahead of the
      // first write.
      const { code } = findByCode(terminal.positions, position, "Position");
      // The last object wins, so nothing told in the request can replace the looked-up position or
      // the new status.
      Object.assign(visit, told, { position: code, visitStatus: "ARRIVED" });
    },
    departVisit({ request: { visitKey, ...told } }, { terminal }) {
      const visit = findByKey(terminal.visits, visitKey, "Visit");
      if (visit.visitStatus === "DEPARTED") refuse(`${visitKey} has departed already`);
      // A visit without an arrival is not held back here, since its date parses to NaN and a
      // comparison with NaN is false.
      if (Date.parse(told.departure) < Date.parse(visit.arrival ?? ""))
        refuse(`${visitKey} can't depart before its arrival`);
      // Compares the plan with the places: the first unit listed in loads that does not stand on
      // this visit stops the departure.
      const left = unitsIn(terminal, visit.loads).find((unit) => !isOnVisit(unit, visit));
      if (left) refuse(`${left.key} is still to be loaded`);
      depart(terminal, visit, "DEPARTED");
      // The position has to go, because captureTruck finds trucks by position whatever their
      // status and would write the next truck's data onto this visit.
      Object.assign(visit, told, { position: undefined });
    },
  } satisfies Handlers<typeof VisitApi>,

  TruckApi: {
    /** By the position of a truck, or a vehicle that is to leave with it. */
    searchForTruckInfoForCaptureTruck({ search }, { terminal }) {
      // The same text may be a load lane or a vehicle, so the trucks are tried with both in one
      // pass.
      const keys = searchUnits(terminal, search).map(({ key }) => key);
      const visit = terminal.visits.find(
        ({ visitType, position, loads }) =>
          visitType === "TRUCK" && (position === search || loads.some((key) => keys.includes(key))),
      );
      // If no truck is found, the text itself is tried as a position. A free lane is therefore
      // answered without driver, plate or carrier.
      const lane = positionAt(terminal, visit?.position ?? search);
      if (!visit && !lane) refuse(`${search} is neither a load lane nor a VIN`);
      const { driver: driverName, licensePlate, carrier } = visit ?? {};
      return { loadLane: lane, driverName, licensePlate, carrier };
    },
    getAdditionalDataForCaptureTruck: () => ({ additionalData: [papers] }),
    captureTruck({ request: { loadLane, ...told } }, { terminal, now }) {
      const position = findByCode(terminal.positions, loadLane.code, "Load lane").code;
      const known = terminal.visits.find(
        (visit) => visit.visitType === "TRUCK" && visit.position === position,
      );
      // A position holds one truck here: capturing again at a taken lane updates that visit
      // instead of adding a second.
      if (known) {
        Object.assign(known, told);
        return;
      }
      // A truck captured without an announcement starts as ARRIVED, with its key as code and
      // nothing planned on it.
      const key = `TK${newKey(terminal)}`;
      terminal.visits.push({
        ...told,
        key,
        code: key,
        visitType: "TRUCK",
        visitStatus: "ARRIVED",
        arrival: now,
        position,
        brings: [],
        loads: [],
      });
    },
  } satisfies Handlers<typeof TruckApi>,

  HandlingUnitApi: {
    searchHandlingUnitsAddOrRemoveVinFromTruck: ({ search }, { terminal }) => ({
      code: 200,
      handlingUnits: searchUnits(terminal, search).map((unit) => unitRecord(terminal, unit)),
    }),
    searchHandlingUnitsUnloadVin: ({ search }, { terminal }) => ({
      code: 200,
      handlingUnits: searchUnits(terminal, search).map((unit) => {
        // For a unit on no truck onVisit is undefined, but the unit is still listed.
        const truck = truckOf(terminal, unit);
        return { ...unitRecord(terminal, unit), onVisit: truck && visitRecord(terminal, truck) };
      }),
    }),
    unloadHandlingUnit({ huKey }, { terminal }) {
      const unit = findByKey(terminal.units, huKey, "Unit");
      const truck = truckOf(terminal, unit) ?? refuse(`${huKey} is on no truck`);
      // The unit is left at the truck's position, or without a place if the truck has none.
      put(terminal, unit, truck.position ? { position: truck.position } : undefined);
    },
  } satisfies Handlers<typeof HandlingUnitApi>,
};
