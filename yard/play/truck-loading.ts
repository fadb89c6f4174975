/*
 * Puts vehicles on trucks, takes them off again and lets a loaded truck depart. What is on a truck
 * is read from the units' places, while visit.loads holds the keys that belong to it, so adding
 * and removing a vehicle change both. Departure looks at the places.
 */
import type { TruckApi } from "#services/visits/truck-api.ts";
import { findByKey, type Handlers, refuse } from "../desk.ts";
import { depart, put } from "../moves.ts";
import { isBlocking, isOnVisit, unitRecord, visitRecord } from "../records.ts";
import type { Terminal } from "../terminal.ts";

const loadedOn = (terminal: Terminal, truck: string) => {
  const visit = findByKey(terminal.visits, truck, "Truck");
  return terminal.units.filter((unit) => isOnVisit(unit, visit));
};

export const truckLoading = {
  TruckApi: {
    getTrucksForVinLoading: (_, { terminal }) => ({
      visits: terminal.visits
        .filter(({ visitType, visitStatus }) => visitType === "TRUCK" && visitStatus === "ARRIVED")
        .map((visit) => visitRecord(terminal, visit)),
    }),
    getLoadedVins: ({ truck }, { terminal }) => ({
      loadedVins: loadedOn(terminal, truck).map((unit) => unitRecord(terminal, unit)),
    }),
    addVinToTruck({ truck, vin }, { terminal }) {
      const visit = findByKey(terminal.visits, truck, "Truck");
      const unit = findByKey(terminal.units, vin, "Vehicle");
      if (isOnVisit(unit, visit)) refuse(`${vin} is on this truck already`);
      if (isBlocking(unit)) refuse(`${vin} has a hold`);
      put(terminal, unit, { trip: truck });
      unit.handlingUnitStatus = "LOADED";
      // A vehicle planned for this truck is in loads before it is put there, so it must not be
      // added twice.
      if (!visit.loads.includes(vin)) visit.loads.push(vin);
    },
    removeVinFromTruck({ truck, vin }, { terminal }) {
      const visit = findByKey(terminal.visits, truck, "Truck");
      // The search covers just the units on this truck, so a vehicle standing elsewhere is not
      // found.
      const unit = findByKey(loadedOn(terminal, truck), vin, "On this truck");
      // The vehicle is set down where the truck stands, or gets no place if the truck has no
      // position.
      put(terminal, unit, visit.position ? { position: visit.position } : undefined);
      visit.loads = visit.loads.filter((key) => key !== vin);
    },
    finishTruckLoading({ truck }, { terminal }) {
      const visit = findByKey(terminal.visits, truck, "Truck");
      if (!loadedOn(terminal, truck).length) refuse(`Nothing is loaded on ${truck}`);
      depart(terminal, visit, "DEPARTED");
    },
  } satisfies Handlers<typeof TruckApi>,
};
