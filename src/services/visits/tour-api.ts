/*
 * Types the calls that read, create and finalize tours. Creating one returns nothing, so its code
 * has to be learned elsewhere, and `getTour` may answer without a tour.
 */
import { operation, service } from "#platform/backend/request.ts";
import { members, type Value } from "../enumeration.ts";

export interface Tour {
  code: string;
  tourStatus: TourStatus;
}

export const TourStatus = members("CREATED", "FINALIZED");
export type TourStatus = Value<typeof TourStatus>;

export const TourApi = service("TourApi", {
  getTour: operation<{ tourCode: string }, { tour?: Tour }>(),
  createTourFromLoadLane: operation<{ request: { loadLaneCode: string } }, void>(),
  completeDealerTour: operation<{ loadLane: string }, void>(),
  finalizeTour: operation<{ tourCode: string }, void>(),
});
