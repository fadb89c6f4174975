import { isBlankText } from "#library/search.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import type { Trip } from "#services/visits/visits.ts";

export type RailLoadingResultType = "SUCCESS" | "WARNING" | "ERROR";

/** What the device says about a vehicle before the backend is asked. */
export interface RailLoadingVerdict {
  /** Its text. */
  result: string;
  type: RailLoadingResultType;
  isSent: boolean;
  isLoaded?: boolean;
}
const verdict = (result: string, type: RailLoadingResultType, isSent: boolean) => ({
  result: `zib.rail-loading-dialog.scan-result-info-badge.${result}.title`,
  type,
  isSent,
});

/** May the vehicle go on this railcar? `isOnVisit`: it was loaded on this train already. */
export function checkRailLoadingScan(
  { handlingUnitStatus, loadingInformation, nextDestination }: HandlingUnit,
  { destination }: Trip,
  isOnVisit: boolean,
): RailLoadingVerdict {
  if (isOnVisit || handlingUnitStatus === "LOADED")
    return { ...verdict("vehicle-already-loaded", "WARNING", false), isLoaded: true };
  if (loadingInformation?.hasHoldsPreventLoading)
    return verdict("vin-has-open-holds", "ERROR", false);
  const boundFor = nextDestination?.code;
  if (isBlankText(boundFor)) return verdict("missing-destination", "WARNING", true);
  if (destination && destination.code?.toLowerCase() !== boundFor!.toLowerCase())
    return verdict("wrong-destination", "ERROR", false);
  return verdict("loading-ok", "SUCCESS", true);
}
