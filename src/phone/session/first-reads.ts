import { loadReloadInfo } from "#library/session/steps.ts";
import { type Action, cacheDataSources, conditionalAction, featureFlagModel } from "#platform";
import { MasterDataApi } from "#services/master-data/master-data-api.ts";
import { FeatureFlag } from "#services/session/session.ts";

const day = 24 * 60 * 60 * 1000;
const cachePositions = cacheDataSources(
  [{}, { includeVirtual: false }].map((asked) => ({
    request: MasterDataApi.getAllPositions(asked),
    refreshAfter: day,
  })),
);

/** What is read once for the whole session. */
export const firstReads: Action = [
  conditionalAction(
    [featureFlagModel(FeatureFlag.YMTBASEDATACACHING)],
    (isOn) => isOn && cachePositions,
  ),
  loadReloadInfo,
];
