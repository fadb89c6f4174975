// A train that the office has announced is put right on the device, and saved whole.
import { formatDisplayName, formatRailcarCode } from "#library/formatters.ts";
import { catalogueSelect } from "#library/selects.ts";
import { inTrainOrder } from "#library/trains/wagons.ts";
import {
  type Action,
  actionBar,
  bound,
  type Control,
  callbackAction,
  column,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  does,
  featureFlagModel,
  list,
  listItem,
  momentText,
  numberInput,
  openDialog,
  requestModel,
  returnToDialog,
  runRequest,
  setDialogValue,
  showToast,
  text,
  userValue,
  whileMissing,
} from "#platform";
import type { CodeAndName } from "#services/basics.ts";
import { MasterDataApi } from "#services/master-data/master-data-api.ts";
import type { Position } from "#services/master-data/positions.ts";
import { FeatureFlag } from "#services/session/session.ts";
import { RailPlanApi } from "#services/trains/rail-plan-api.ts";
import { type EditedTrip, VisitApi } from "#services/visits/visit-api.ts";
import type { Visit } from "#services/visits/visits.ts";
import {
  isWagonNumber,
  type RailWagonValues,
  railWagonSelect,
  withoutBlanks,
} from "../capture/wagon-number.ts";
import { askToGoOn } from "../draft.ts";
import {
  applyWagonDetails,
  deleteWagon,
  hasSamePlan,
  withoutLoad,
  withPresentLoad,
} from "./train-wagons.ts";

// ---- Which train

interface SelectVisitValues {
  visitResponse?: { visits: Visit[] };
  /** By the key of the visit, until they are saved: also by whoever has to start the app anew. */
  drafts: Record<string, TrainDraft | undefined>;
}
export function EditTrainSelectVisitDialog(values: DialogValues<SelectVisitValues>): DialogView {
  const { visitResponse, drafts } = values;
  values.drafts = userValue("editedTrains", {});
  values.visitResponse = requestModel(VisitApi.getVisitsEditTrain({}));
  return dialogView({
    id: "select-visit",
    header: { title: "zib.edit-train.select-visit-dialog.title" },
    markForGoBackAction: true,
    reads: [visitResponse],
    content: list({
      id: "visit-list",
      data: bound([visitResponse], (answer) => answer?.visits),
      listItem: (visit) =>
        listItem({
          id: "visit",
          identifier: formatDisplayName(visit.position),
          title: formatDisplayName(visit),
          timeInfo: momentText(visit.estimatedDeparture),
          action: callbackAction(() => editTrain(visit, drafts.member(visit.key))),
        }),
    }),
  });
}

// ---- Its wagons

type Trips = DataModel<EditedTrip[] | undefined>;
interface TrainDraft {
  /** The office's, which was edited. */
  visit: { trips?: EditedTrip[] };
  /** As it stands on the device, without its load: that is large. Nothing is sent before it is saved. */
  trips: EditedTrip[];
}

/** What was edited before is offered, as long as the office has not changed the train itself. */
function editTrain(visit: Visit, draft: DataModel<TrainDraft | undefined>): Action {
  const { value: before } = draft;
  const isEdited = before && !hasSamePlan(before.trips, before.visit.trips);
  const isSame = isEdited && hasSamePlan(before.visit.trips, visit.trips);
  const isLost = isEdited && !isSame && !hasSamePlan(before.trips, visit.trips);
  const trips = withoutLoad(visit.trips);
  const unedited = { visit: { trips }, trips };
  return [
    setDialogValue(draft, isSame ? { ...unedited, trips: before.trips } : unedited),
    openDialog({ dialog: WagonListDialog, parameter: { visit, draft } }),
    isLost && showToast({ message: "zib.edit-train.changed-by-office", type: "WARNING" }),
    isSame && askToGoOn(setDialogValue(draft, unedited)),
  ];
}

interface WagonListParameters {
  visit: Visit;
  draft: DataModel<TrainDraft | undefined>;
}
function WagonListDialog(_: object, { visit, draft }: WagonListParameters): DialogView {
  const trips = draft.member("trips");
  return dialogView({
    id: "wagon-list",
    header: {
      title: "zib.edit-wagon.wagon-list-dialog.title",
      subTitle: formatDisplayName(visit),
    },
    markForGoBackAction: true,
    // Whoever has only looked leaves nothing.
    onClosed: () => hasSamePlan(trips.value, visit.trips) && setDialogValue(draft, undefined),
    content: list<EditedTrip>({
      id: "wagons",
      data: bound([trips], inTrainOrder),
      listItem: (wagon, index) => trainWagonRow(trips, wagon, index),
    }),
    footer: actionBar({
      id: "action-bar",
      actions: [
        {
          id: "save-train",
          label: "zib.edit-train.wagon-list-dialog.save-train.label",
          primary: true,
          action: callbackAction(() =>
            runRequest({
              request: VisitApi.editVisit({
                visitKey: visit.key,
                request: { trips: inTrainOrder(withPresentLoad(trips.value, visit.trips)) },
              }),
              onSuccess: [setDialogValue(draft, undefined), returnToDialog()],
            }),
          ),
        },
        {
          id: "add-wagon",
          label: "zib.edit-train.wagon-list-dialg.add-wagon.label",
          action: openWagonDetails(trips),
        },
      ],
    }),
  });
}

function trainWagonRow(trips: Trips, wagon: EditedTrip, index: number): Control {
  const { wagonInformation, destination, position } = wagon;
  return listItem({
    id: "wagon",
    identifier: bound(
      [text("zib.receive-train.wagon")],
      (name) => `${name} ${wagonInformation?.sequenceInTrain ?? ""}`,
    ),
    title: formatRailcarCode(wagonInformation?.wagonNo) || "...",
    subTitle: formatDisplayName(destination),
    timeInfo: formatDisplayName(position),
    contextMenu: {
      title: "zib.edit-train.wagon-list-dialog.context-menu.title",
      actions: [
        {
          id: `edit-wagon-${index}`,
          label: "zib.edit-train.wagon-list-dialog.conext-menu.edit-wagon.label",
          action: openWagonDetails(trips, wagon),
        },
        {
          id: `delete-wagon-${index}`,
          label: "zib.edit-train.wagon-list-dialog.context-menu.delete-wagon.label",
          destructive: true,
          action: does(() => {
            trips.value = deleteWagon(trips.value, wagon);
          }),
        },
      ],
    },
  });
}

// ---- One of them

interface WagonDetailsParameters {
  trips: Trips;
  /** Missing for a new one. */
  wagon?: EditedTrip;
}
const openWagonDetails = (trips: Trips, wagon?: EditedTrip): Action =>
  openDialog({ dialog: WagonDetailsDialog, parameter: { trips, wagon } });

interface WagonDetailsValues extends RailWagonValues {
  wagonNr?: string | null;
  destination?: CodeAndName | null;
  track?: Position | null;
  sequence?: number | null;
  tracks?: { positions: Position[] };
  destinations?: { destinations: CodeAndName[] };
}
function WagonDetailsDialog(
  values: DialogValues<WagonDetailsValues>,
  { trips, wagon }: WagonDetailsParameters,
): DialogView {
  const { wagonNr, selectedWagon, destination, track, sequence } = values;
  wagonNr.value = withoutBlanks(wagon?.wagonInformation?.wagonNo);
  selectedWagon.value = wagonNr.value ? { code: wagonNr.value } : undefined;
  destination.value = wagon?.destination;
  track.value = wagon?.position;
  sequence.value = wagon?.wagonInformation?.sequenceInTrain;
  values.tracks = requestModel(MasterDataApi.getPositionByType({ positionType: "Railtrack" }));
  values.destinations = requestModel(RailPlanApi.getRailDestinations({}));
  const details = bound(
    [wagonNr, destination, track, sequence],
    (number, to, position, place) =>
      isWagonNumber(number) &&
      !!to &&
      !!position &&
      (place ?? 0) > 0 && {
        wagonNo: withoutBlanks(number),
        destination: to,
        position,
        sequence: place!,
      },
  );
  const label = (name: string) => `zib.edit-train.wagon-details-dialog.${name}.label`;
  return dialogView({
    id: "wagon-details",
    header: { title: "zib.edit-train.wagon-details-dialog.title" },
    reads: [values.tracks, values.destinations, values.railWagons].map(whileMissing),
    content: [
      column({
        content: bound([featureFlagModel(FeatureFlag.RAILPLANNINGWAGONSELECTION)], (isChosen) =>
          isChosen
            ? railWagonSelect(values, wagonNr)
            : numberInput({
                id: "wagon-nr",
                label: label("wagon-nr"),
                data: wagonNr,
                digits: true,
              }),
        ),
      }),
      catalogueSelect({
        id: "destination",
        label: label("destination"),
        items: bound([values.destinations], (answer) => answer?.destinations),
        data: destination,
      }),
      catalogueSelect({
        id: "track",
        label: label("track"),
        items: bound([values.tracks], (answer) => answer?.positions),
        data: track,
      }),
      numberInput({
        id: "sequence",
        label: label("position-on-track"),
        data: sequence,
        decimals: 0,
        min: 1,
      }),
    ],
    footer: actionBar({
      id: "action-bar",
      actions: [
        {
          id: "confirm",
          label: label("confirm"),
          primary: true,
          isEnabled: details,
          action: callbackAction(() => {
            const { value: entered } = details;
            return (
              entered && [
                setDialogValue(trips, applyWagonDetails(trips.value, wagon, entered)),
                returnToDialog(),
              ]
            );
          }),
        },
      ],
    }),
  });
}
