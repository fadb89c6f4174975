/*
 * Types the backend calls that bring a trip's vehicles to the load lane. The trips are listed
 * first, a trip's key then fetches its vehicles in two lists, and a vehicle's key with a driver
 * yields a move order.
 */
import { type NoInput, operation, service } from "#platform/backend/request.ts";
import type { PrintingValue } from "../basics.ts";
import type { HandlingUnit, MoveOrder } from "../units/handling-units.ts";
import type { Trip } from "./visits.ts";

export interface HandlingUnitsForTripAnswer {
  vehiclesToPrepare: HandlingUnit[];
  vehiclesOnLoadLane: HandlingUnit[];
}

export interface PullHandlingUnitToLoadLaneAnswer {
  order: MoveOrder;
  printingValues?: PrintingValue[];
}

export const LoadPreparationApi = service("LoadPreparationApi", {
  getTripsForLoadPreparation: operation<NoInput, { trips: Trip[] }>(),
  getHandlingUnitsForTrip: operation<{ tripKey: string }, HandlingUnitsForTripAnswer>(),
  pullHandlingUnitToLoadLane: operation<
    { request: { driver: string; handlingUnitKey: string } },
    PullHandlingUnitToLoadLaneAnswer
  >(),
});
