import { type NoInput, operation, service } from "../request.ts";
import type { AdditionalDataDefinition } from "./records/basics.ts";
import type { Position } from "./records/positions.ts";
import type { Trip } from "./records/visits.ts";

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
  completeLoadVerification: operation<{ tripkey: string; request: { loadLane: Position } }, void>(),
});
