import { circumstance, lastGpsPosition, type Readable } from "#platform";
import type { GpsCoordinates } from "#services/basics.ts";
import type { UseCaseProperties, WorkflowUseCase } from "#services/master-data/master-data-api.ts";

export const findUseCaseProperties = (
  properties: readonly UseCaseProperties[] | null | undefined,
  useCase: WorkflowUseCase,
): UseCaseProperties | undefined => properties?.find((entry) => entry.useCase === useCase);

/** To be spread into a request: where the device is, while that is wanted and known. */
export function gpsField(isWanted: unknown): { gps?: Readable<GpsCoordinates> } {
  const gps = isWanted ? lastGpsPosition() : undefined;
  return gps ? { gps: circumstance(gps) } : {};
}
