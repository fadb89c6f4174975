/*
 * Types the backend calls that verify the units of a trip. Trips are listed, units are reported
 * one at a time under `tripkey`, and a last call completes the trip; neither of these two returns
 * anything to show.
 */
import { type NoInput, operation, service } from "#platform/backend/request.ts";
import type { AdditionalDataDefinition } from "../basics.ts";
import type { Position } from "../master-data/positions.ts";
import type { Trip } from "./visits.ts";

export const LoadVerificationApi = service("LoadVerificationApi", {
  getTripsForLoadVerification: operation<NoInput, { trips: Trip[] }>(),
  getHandlingUnitAdditionalInfoForLoadVerification: operation<
    NoInput,
    { additionalInformation: AdditionalDataDefinition[] }
  >(),
  loadVerification: operation<
    { tripkey: string; request: { handlingUnit: { key: string }; loadLane?: Position } },
    void
  >(),
  /** A trip without a lane gets the one that is sent. */
  completeLoadVerification: operation<
    { tripkey: string; request: { loadLane?: Position } },
    void
  >(),
});
