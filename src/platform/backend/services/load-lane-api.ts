import { operation, service } from "../request.ts";
import type { HandlingUnit } from "./records/handling-units.ts";

export interface LoadLane {
  code: string;
  name?: string;
  isReady?: boolean;
  isTourFinalized?: boolean;
  handlingUnits: HandlingUnit[];
}

export const LoadLaneApi = service("LoadLaneApi", {
  getLoadLaneByLocation: operation<{ location: string }, { loadLanes: LoadLane[] }>(),
  getLoadLane: operation<{ loadLaneCode: string }, LoadLane>(),
  loadLaneAddHandlingUnits: operation<
    { request: { loadLaneCode: string; handlingUnitCodes: string[] } },
    void
  >(),
});
