import { operation, service } from "#platform/backend/request.ts";
import type { InspectionRailcar, TrainInspection } from "./train-inspections.ts";

export const TrainInspectionApi = service("TrainInspectionApi", {
  // Named by this project; a backend that calls them otherwise is fitted here.
  /** By the code of a track or the key of a train's visit. */
  startInspection: operation<{ request: { track?: string; train?: string } }, TrainInspection>(),
  /** Checks, damages, removes, restores, moves and adds. */
  saveRailcar: operation<{ key: string; railcar: InspectionRailcar }, TrainInspection>(),
  finishInspection: operation<{ key: string }, void>(),
  cancelInspection: operation<{ key: string }, void>(),
});
