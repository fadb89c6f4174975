import { type NoInput, operation, service } from "../request.ts";
import type { PrintingValue } from "./records/basics.ts";
import type { HandlingUnit, MoveOrder } from "./records/handling-units.ts";
import type { Trip } from "./records/visits.ts";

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
