import { operation, service } from "#platform/backend/request.ts";
import type { HandlingUnit } from "../units/handling-units.ts";

export interface LoadLane {
  code: string;
  name?: string;
  isReady?: boolean;
  isTourFinalized?: boolean;
  /** In loading order. */
  handlingUnits: HandlingUnit[];
}

export const LoadLaneApi = service("LoadLaneApi", {
  getLoadLaneByLocation: operation<{ location: string }, { loadLanes: LoadLane[] }>(),
  getLoadLane: operation<{ loadLaneCode: string }, LoadLane>(),
  /** Unit keys: one to add, or all of the lane in their new order. */
  loadLaneAddHandlingUnits: operation<
    { request: { loadLaneCode: string; handlingUnitCodes: string[] } },
    void
  >(),
});
