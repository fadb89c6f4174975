import {
  createRestrictionInputs,
  followUsedSlots,
  type RestrictionValues,
} from "#library/visits/restrictions.ts";
import {
  actionBar,
  bound,
  callbackAction,
  type DialogValues,
  type DialogView,
  dialogView,
  featureFlagModel,
  heading,
  openDialog,
  requestModel,
  whileMissing,
} from "#platform";
import type { Location } from "#services/master-data/positions.ts";
import { FeatureFlag } from "#services/session/session.ts";
import { VisitApi } from "#services/visits/visit-api.ts";
import type { LoadingDirection, Visit } from "#services/visits/visits.ts";
import { withOutgoingTallySession } from "./offline-tally.ts";
import { TallyScanOutgoingDialog } from "./tally-scan-outgoing-dialog.ts";
import { type TrainValues, trainSetUp } from "./train-set-up.ts";

export interface RestrictionParameters {
  visit: Visit;
  isYzf?: boolean;
  location?: Location | null;
  direction: LoadingDirection;
}

/** What is to be loaded, and where? All that is set here holds for every vehicle that follows. */
export function TallyScanRestrictionsDialog(
  values: DialogValues<RestrictionValues & TrainValues>,
  parameters: RestrictionParameters,
): DialogView {
  const { visit: chosen, direction } = parameters;
  const isTrain = chosen.visitType === "TRAIN";
  const { visit } = values;
  const { key } = chosen;
  values.visit = requestModel(
    featureFlagModel(FeatureFlag.TALLYRELOADVISITBYDIRECTION).value
      ? VisitApi.getVisitByDirection({ key, direction })
      : VisitApi.getVisit({ key }),
    { fallbackValue: chosen, isKnown: true },
  );
  values.destinationValid.value = true;
  const { loadDestinations = [] } = chosen;
  if (loadDestinations.length === 1) values.destination.value = loadDestinations[0];
  values.bargeInfos = requestModel(VisitApi.getBargeInfoOfVisit({ visitKey: key }), {
    fallbackValue: { bargeInfo: [] },
  });
  if (!isTrain) followUsedSlots(values, direction);

  const tally = callbackAction(() =>
    withOutgoingTallySession(
      visit.value,
      openDialog({ dialog: TallyScanOutgoingDialog, parameter: { restrictions: values } }),
    ),
  );
  const train = isTrain ? trainSetUp(values, parameters) : undefined;
  return dialogView({
    id: "tally-scan-restrictions-dialog",
    header: {
      title: isTrain ? "zib.dialog.loadingSetUp.title" : "zib.dialog.tallyScanRestrictions.title",
    },
    reads: [visit, whileMissing(values.bargeInfos), whileMissing(values.positionByTypeResponse)],
    content: train?.content ?? [
      heading({
        id: "load-restrictions-header",
        text: "zib.loadRestrictions",
        style: "form-header",
      }),
      ...createRestrictionInputs(values, visit),
    ],
    footer: actionBar({
      id: "action-bar",
      actions: [
        {
          id: "tally-restrictions-save",
          label: "zib.save",
          primary: true,
          isEnabled:
            train?.isComplete ?? bound([values.destinationValid], (isValid) => isValid !== false),
          action: train?.load ?? tally,
        },
      ],
    }),
  });
}
