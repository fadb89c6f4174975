/*
 * Types the calls for loading VINs onto a truck and for capturing a truck at a lane. Loading
 * passes the key of a listed visit through reading, adding, removing and finishing. Capturing
 * starts with a search and with the definitions of additional data, and ends with one request that
 * holds the values.
 */
import { type NoInput, operation, service } from "#platform/backend/request.ts";
import type { AdditionalDataDefinition, AdditionalDataValue, Organization } from "../basics.ts";
import type { Position } from "../master-data/positions.ts";
import type { HandlingUnit, HandlingUnitDisplayOption } from "../units/handling-units.ts";
import type { Visit } from "./visits.ts";

export interface TruckInfo {
  loadLane?: Position;
  driverName?: string;
  licensePlate?: string;
  carrier?: Organization;
}

export interface AdditionalDataForCaptureTruckAnswer {
  additionalData: AdditionalDataDefinition[];
  displayOptions?: HandlingUnitDisplayOption[];
}

/**
 * Lane, carrier and plate are required, though `TruckInfo` leaves them optional, so gaps in a
 * search result must be filled first. Its `driverName` becomes `driver`.
 */
export interface CaptureTruckRequest {
  loadLane: Position;
  carrier: Organization;
  driver?: string;
  licensePlate: string;
  additionalData?: AdditionalDataValue[];
}

export const TruckApi = service("TruckApi", {
  getTrucksForVinLoading: operation<NoInput, { visits: Visit[] }>(),
  /** `truck` is the visit's key, here and below. */
  getLoadedVins: operation<{ truck: string }, { loadedVins: HandlingUnit[] }>(),
  addVinToTruck: operation<{ truck: string; vin: string }, void>(),
  removeVinFromTruck: operation<{ truck: string; vin: string }, void>(),
  finishTruckLoading: operation<{ truck: string }, void>(),
  /** A load lane's code or a VIN. */
  searchForTruckInfoForCaptureTruck: operation<{ search: string }, TruckInfo>(),
  getAdditionalDataForCaptureTruck: operation<NoInput, AdditionalDataForCaptureTruckAnswer>(),
  captureTruck: operation<{ request: CaptureTruckRequest }, void>(),
});
