import { catalogueSelect } from "#library/selects.ts";
import {
  type Action,
  actionBar,
  bound,
  callbackAction,
  column,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  featureFlagModel,
  openDialog,
  readAgain,
  requestModel,
  setDialogValue,
  showToast,
  text,
  textInput,
  userValue,
  whileMissing,
} from "#platform";
import type { Organization } from "#services/basics.ts";
import { MasterDataApi } from "#services/master-data/master-data-api.ts";
import { FeatureFlag } from "#services/session/session.ts";
import { VisitApi } from "#services/visits/visit-api.ts";
import type { Visit } from "#services/visits/visits.ts";
import { askToGoOn } from "../draft.ts";
import {
  AddWagonDialog,
  type AddWagonParameters,
  newTrain,
  type TrainDraft,
} from "./add-wagon-dialog.ts";
import { withoutSaved } from "./captured-wagons.ts";

interface CaptureTrainValues {
  visits?: Visit[];
  carriers?: { organizations: Organization[] };
  /** Chosen, or its key as it was typed. */
  selectedVisit?: Visit | null;
  typedVisit?: string | null;
  selectedCarrier?: Organization | null;
  /** By the key of the visit, until they are saved: also by whoever has to start the app anew. */
  drafts: Record<string, TrainDraft | undefined>;
}

/** Which train it is, and who brings it. Its railcars follow. */
export function CaptureTrainDialog(values: DialogValues<CaptureTrainValues>): DialogView {
  const { selectedVisit, typedVisit, selectedCarrier, drafts } = values;
  const isChosen = featureFlagModel(FeatureFlag.CAPTURETRAINVISITSELECTION);
  values.drafts = userValue("capturedTrains", {});
  values.visits = requestModel(VisitApi.getVisits({ transportMeans: "TRAIN" }));
  values.carriers = requestModel(MasterDataApi.getOrganizationByType({ type: "CARRIER" }));
  const visitKey = bound([isChosen, selectedVisit, typedVisit], (chosen, visit, typed) =>
    chosen ? visit?.key : typed?.trim(),
  );
  return dialogView({
    id: "capture-train",
    header: { title: "zib.capte-train-dialog.title" },
    reads: [values.visits, whileMissing(values.carriers)],
    hideBackButton: true,
    markForGoBackAction: true,
    content: [
      column({
        content: bound([isChosen], (chosen) =>
          chosen
            ? catalogueSelect<Visit>({
                id: "visit-select",
                label: "zib.capture-train-dialog.visit.label",
                items: values.visits,
                title: ({ code, key }) => code ?? key,
                data: selectedVisit,
                required: true,
              })
            : textInput({
                id: "visit-text-input",
                label: "zib.capture-train-dialog.visit.label",
                data: typedVisit,
                required: true,
              }),
        ),
      }),
      catalogueSelect({
        id: "carrier-select",
        label: "zib.capture-train-dialog.carrier.label",
        items: bound([values.carriers], (answer) => answer?.organizations),
        data: selectedCarrier,
        required: true,
      }),
    ],
    footer: actionBar({
      id: "capture-train-dialog-action-bar",
      actions: [
        {
          id: "start-capturing-button",
          label: "zib.capture-train-dialog.start-capturing-button.label",
          primary: true,
          isEnabled: bound([visitKey, selectedCarrier], (visit, carrier) => visit && carrier),
          action: callbackAction(() =>
            captureTrain(values.visits, {
              visitKey: visitKey.value!,
              carrierKey: selectedCarrier.value!.key!,
              visit: isChosen.value ? selectedVisit.value : undefined,
              draft: drafts.member(visitKey.value!),
            }),
          ),
        },
      ],
    }),
  });
}

/** What was written down before is offered, but for the railcars that the office has got since. */
function captureTrain(
  visits: DataModel<Visit[] | undefined>,
  parameter: AddWagonParameters,
): Action {
  const { draft, visitKey } = parameter;
  return [
    countOf(draft.value) > 0 && readAgain,
    callbackAction(() => {
      const before = draft.value?.wagons ? draft.value : newTrain;
      const visit = visits.value?.find(({ key }) => key === visitKey);
      const now = withoutSaved(before, visit);
      const saved = countOf(before) - countOf(now);
      const message = text("zib.add-wagon-dialog.saved-already", saved);
      return [
        setDialogValue(draft, now),
        openDialog({ dialog: AddWagonDialog, parameter }),
        countOf(now) > 0 &&
          !now.unanswered &&
          askToGoOn(setDialogValue(draft, { ...newTrain, known: now.known })),
        saved > 0 && showToast({ message, type: "WARNING" }),
      ];
    }),
  ];
}
const countOf = (draft: TrainDraft | undefined) => draft?.wagons?.length ?? 0;
