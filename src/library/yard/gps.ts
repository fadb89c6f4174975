import {
  circumstance,
  type DialogValues,
  featureFlagModel,
  globalValues,
  lastGpsPosition,
  observe,
  type Readable,
  startGpsTracking,
} from "#platform";
import type { GpsCoordinates } from "#services/basics.ts";
import type { UseCaseProperties, WorkflowUseCase } from "#services/master-data/master-data-api.ts";
import { FeatureFlag } from "#services/session/session.ts";

const findUseCaseProperties = (
  properties: readonly UseCaseProperties[] | null | undefined,
  useCase: WorkflowUseCase,
): UseCaseProperties | undefined => properties?.find((entry) => entry.useCase === useCase);

/** Reports of units tell where the device is. */
export const isGpsTracking = () => featureFlagModel(FeatureFlag.GPSTRACKINGFORVIN);

/** Keeps the device's position current for the reports. The backend says for how long one is good. */
export const trackPosition = (
  values: DialogValues<{ isGpsEnabled?: boolean }>,
  useCase: WorkflowUseCase,
) =>
  observe(
    [globalValues.useCaseProperties, isGpsTracking()],
    (properties, isTracked) => {
      if (isTracked)
        startGpsTracking(values, findUseCaseProperties(properties, useCase)?.gpsEventLifeTime);
    },
    { atStart: true },
  );

/** To be spread into a request: where the device is, while that is wanted and known. */
export function gpsField(isWanted: unknown): { gps?: Readable<GpsCoordinates> } {
  const gps = isWanted ? lastGpsPosition() : undefined;
  return gps ? { gps: circumstance(gps) } : {};
}
