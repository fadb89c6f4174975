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
  formatDateTime,
  list,
  listItem,
  numberInput,
  openDialog,
  requestModel,
  returnToDialog,
  runRequest,
  setDialogValue,
  text,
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
import { applyWagonDetails, deleteWagon } from "./train-wagons.ts";

// ---- Which train

interface SelectVisitValues {
  visitResponse?: { visits: Visit[] };
}
export function EditTrainSelectVisitDialog(values: DialogValues<SelectVisitValues>): DialogView {
  const { visitResponse } = values;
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
          timeInfo: formatDateTime(visit.estimatedDeparture),
          action: openDialog({ dialog: WagonListDialog, parameter: { visit } }),
        }),
    }),
  });
}

// ---- Its wagons

/** As it stands on the device. Nothing is sent before it is saved. */
type EditedVisit = Omit<Visit, "trips"> & { trips?: EditedTrip[] };

interface WagonListValues {
  visit: EditedVisit;
}
function WagonListDialog(
  { visit }: DialogValues<WagonListValues>,
  parameters: WagonListValues,
): DialogView {
  visit.value = parameters.visit;
  return dialogView({
    id: "wagon-list",
    header: {
      title: "zib.edit-wagon.wagon-list-dialog.title",
      subTitle: formatDisplayName(parameters.visit),
    },
    markForGoBackAction: true,
    content: list<EditedTrip>({
      id: "wagons",
      data: bound([visit], ({ trips }) => inTrainOrder(trips)),
      listItem: (wagon, index) => trainWagonRow(visit, wagon, index),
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
                visitKey: visit.value.key,
                request: { trips: inTrainOrder(visit.value.trips) },
              }),
              onSuccess: returnToDialog(),
            }),
          ),
        },
        {
          id: "add-wagon",
          label: "zib.edit-train.wagon-list-dialg.add-wagon.label",
          action: openWagonDetails(visit),
        },
      ],
    }),
  });
}

function trainWagonRow(visit: DataModel<EditedVisit>, wagon: EditedTrip, index: number): Control {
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
          action: openWagonDetails(visit, wagon),
        },
        {
          id: `delete-wagon-${index}`,
          label: "zib.edit-train.wagon-list-dialog.context-menu.delete-wagon.label",
          destructive: true,
          action: does(() => {
            visit.value = { ...visit.value, trips: deleteWagon(visit.value.trips, wagon) };
          }),
        },
      ],
    },
  });
}

// ---- One of them

interface WagonDetailsParameters {
  visitProvider: DataModel<EditedVisit>;
  /** Missing for a new one. */
  wagon?: EditedTrip;
}
const openWagonDetails = (visitProvider: DataModel<EditedVisit>, wagon?: EditedTrip): Action =>
  openDialog({ dialog: WagonDetailsDialog, parameter: { visitProvider, wagon } });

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
  { visitProvider, wagon }: WagonDetailsParameters,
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
            const { value: visit } = visitProvider;
            return (
              entered && [
                setDialogValue(visitProvider, {
                  ...visit,
                  trips: applyWagonDetails(visit.trips, wagon, entered),
                }),
                returnToDialog(),
              ]
            );
          }),
        },
      ],
    }),
  });
}
