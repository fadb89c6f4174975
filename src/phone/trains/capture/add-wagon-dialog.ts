// The railcars of a train are written down one by one, and saved together.
import { type CreatingValues, creatingButton } from "#library/creating-button.ts";
import { formatRailcarCode } from "#library/formatters.ts";
import { catalogueSelect } from "#library/selects.ts";
import {
  type Action,
  actionBar,
  bound,
  type Control,
  callbackAction,
  closePopover,
  column,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  does,
  featureFlagModel,
  list,
  listItem,
  type Nothing,
  numberInput,
  openDialog,
  openPopover,
  type PopoverView,
  popoverView,
  type Readable,
  reportFailure,
  requestModel,
  returnToDialog,
  runRequest,
  setDialogValue,
  text,
  titleBlock,
  whileMissing,
} from "#platform";
import { newId } from "#platform/new-id.ts";
import { MasterDataApi } from "#services/master-data/master-data-api.ts";
import type { Position } from "#services/master-data/positions.ts";
import { FeatureFlag } from "#services/session/session.ts";
import {
  type CapturedWagon,
  type RailDestination,
  RailPlanApi,
} from "#services/trains/rail-plan-api.ts";
import type { Visit } from "#services/visits/visits.ts";
import { addWagon, removeWagon, replaceWagon } from "./captured-wagons.ts";
import {
  isWagonNumber,
  type RailWagonValues,
  railWagonSelect,
  type WagonNumberValues,
  wagonNumberInput,
  withoutBlanks,
} from "./wagon-number.ts";

/** A train as it has been written down so far. */
export interface TrainDraft extends CreatingValues {
  /**
   * In the order that addWagon, removeWagon and replaceWagon return; this is the list that saving
   * sends.
   */
  wagons?: CapturedWagon[];
  /** Of the next wagon. */
  sequenceInTrain?: number | null;
  selectedDestination?: RailDestination | null;
  selectedTrack?: Position | null;
  /** Of the command that saves it. After a restart it is still the same one. */
  commandId?: string;
  /** The numbers that the office had of this train. */
  known?: string[];
}
/**
 * The start of a draft: an empty list, with the next wagon at place 1. There is no commandId yet,
 * so the first save makes one.
 */
export const newTrain: TrainDraft = { wagons: [], sequenceInTrain: 1 };

export interface AddWagonParameters {
  visitKey: string;
  carrierKey: string;
  /** Missing: its key was typed. */
  visit?: Visit | null;
  /** The caller's: a step back loses nothing. Empty once the train is saved. */
  draft: DataModel<TrainDraft | undefined>;
}
/**
 * The draft's members, the wagon number being entered and the two catalogues in one, so the
 * helpers below can take the dialog's values whole.
 */
interface AddWagonValues extends TrainDraft, RailWagonValues, WagonNumberValues {
  /**
   * The same shape as the answer of the request, so that the destinations of a visit can take its
   * place.
   */
  destinations?: { destinations: RailDestination[] };
  tracks?: { positions: Position[] };
}
type Values = DialogValues<AddWagonValues>;

/**
 * Ties its fields to the caller's draft, so that adding, editing and removing wagons all work on
 * the draft itself. Wagons are added through a popover, which needs a track, a place above 0 and a
 * destination, unless the feature flag makes that optional. While a save is unanswered the dialog
 * is read-only and no wagon can be added.
 */
export function AddWagonDialog(values: Values, parameters: AddWagonParameters): DialogView {
  const { wagons, sequenceInTrain, selectedDestination, selectedTrack, unanswered } = values;
  const { visit, draft } = parameters;
  values.wagons = draft.member("wagons");
  values.sequenceInTrain = draft.member("sequenceInTrain");
  values.selectedDestination = draft.member("selectedDestination");
  values.selectedTrack = draft.member("selectedTrack");
  values.unanswered = draft.member("unanswered");
  const commandId = draft.member("commandId");
  // A known visit brings its own destinations and needs no request; if it names none, the select
  // gets an empty list. If the visit is null or missing, all rail destinations are requested.
  if (visit) values.destinations.value = { destinations: visit.loadDestinations ?? [] };
  else values.destinations = requestModel(RailPlanApi.getRailDestinations({}));
  values.tracks = requestModel(MasterDataApi.getPositionByType({ positionType: "Railtrack" }));
  return dialogView({
    id: "add-wagon-dialog",
    header: { title: "zib.add-wagon-dialog.title" },
    markForGoBackAction: true,
    reads: placeReads(values),
    readonly: unanswered,
    content: [
      ...placeSelects(values, values, "zib.add-wagon-dialog."),
      numberInput({
        id: "current-wagon-input",
        label: "zib.add-wagon-dialog.current-wagon-input.label",
        data: sequenceInTrain,
        decimals: 0,
        min: 1,
      }),
      titleBlock({ id: "wagon-list-label", title: "zib.add-wagon-dialog.wagon-list.label" }),
      list({ id: "wagon-list", data: wagons, listItem: (wagon) => wagonRow(values, wagon) }),
    ],
    footer: actionBar({
      id: "add-wagon-dialog-action-bar",
      actions: [
        creatingButton(values, {
          id: "save-train",
          label: "zib.add-wagon-dialog.save-train.label",
          primary: true,
          create: callbackAction(() => {
            // An id is made just when the draft has none. If the first save gets no answer, the
            // second one finds the id still there and goes out as the same command, not as a
            // second train. It is placed after the spread so that it wins over an id the request
            // might bring.
            commandId.value ??= newId();
            return runRequest({
              request: {
                ...RailPlanApi.captureTrain({
                  visitKey: parameters.visitKey,
                  carrierKey: parameters.carrierKey,
                  request: { wagons: wagons.value ?? [] },
                }),
                commandId: commandId.value,
              },
              onSuccess: [setDialogValue(draft, undefined), returnToDialog()],
              // Whether the id survives depends on the failure. If the backend was unreachable,
              // nobody knows whether the train was saved, so the id stays for the repeat. Any
              // other failure is an answer: the id is dropped, and the corrected train goes out as
              // a new command.
              onError: (failure) => [
                !failure.unreachable && setDialogValue(commandId, undefined),
                reportFailure(failure),
              ],
            });
          }),
        }),
        {
          id: "add-wagon",
          label: "zib.add-wagon-dialog.add-wagon-dialog.label",
          isEnabled: bound(
            [
              selectedDestination,
              selectedTrack,
              sequenceInTrain,
              featureFlagModel(FeatureFlag.ADDWAGONDESTINATIONOPTIONAL),
              unanswered,
            ],
            (destination, track, place, isOptional, isSent) =>
              track && (place ?? 0) > 0 && (destination || isOptional) && !isSent,
          ),
          action: openPopover({ popover: () => wagonNumberPopover(values) }),
        },
      ],
    }),
  });
}

/** Where a wagon goes, and where it stands. */
const placeSelects = (
  { selectedDestination, selectedTrack }: DialogValues<WagonPlaceValues>,
  { destinations, tracks }: WagonSources,
  texts: string,
): Control[] => [
  catalogueSelect({
    id: "destination-select",
    label: `${texts}destination-select.label`,
    items: bound([destinations], (answer) => answer?.destinations),
    data: selectedDestination,
  }),
  catalogueSelect({
    id: "track-select",
    label: `${texts}track-select.label`,
    items: bound([tracks], (answer) => answer?.positions),
    data: selectedTrack,
  }),
];
/**
 * The edit modal uses this too, with the sources of the dialog that opened it.
 */
const placeReads = ({ destinations, tracks }: WagonSources) => [
  whileMissing(destinations),
  whileMissing(tracks),
];
/**
 * What placeSelects writes to and what it reads from are kept apart, because the edit modal has
 * its own selection but borrows the catalogues.
 */
type WagonPlaceValues = Pick<AddWagonValues, "selectedDestination" | "selectedTrack">;
type WagonSources = Pick<Values, "destinations" | "tracks">;

function wagonRow(values: Values, wagon: CapturedWagon): Control {
  const { wagonNo } = wagon.wagonInformation;
  const { wagons, sequenceInTrain, unanswered } = values;
  const menu = "zib.add-wagon-dialog.wagon-list-item.context-menu.";
  // Taken when the action runs, so it works on the current list. The rest of the list and the next
  // place come from one result and must be set together, or the next wagon would get a place that
  // does not fit the list. An emptied number field counts as 1.
  const remove = does(() => {
    const left = removeWagon(wagons.value, wagon, sequenceInTrain.value ?? 1);
    wagons.value = left.wagons;
    sequenceInTrain.value = left.nextPlace;
  });
  // While a save is unanswered the row has no menu: the command may be repeated under the same id,
  // so its wagons must not change in between.
  return listItem({
    id: "wagon",
    identifier: text("zib.add-wagon-dialog.wagon-list-item.title", wagonNo),
    title: formatRailcarCode(wagonNo),
    subTitle: wagon.destination?.name,
    timeInfo: wagon.position.name,
    contextMenu: bound(
      [unanswered],
      (isSent) =>
        !isSent && {
          title: `${menu}title`,
          actions: [
            {
              id: "wagon-list-item-delete-wagon",
              label: `${menu}delete-wagon.label`,
              destructive: true,
              action: remove,
            },
            {
              id: "wagon-list-item-edit-wagon",
              label: `${menu}edit-wagon.label`,
              action: openDialog({
                dialog: EditWagonModal,
                transition: "modal",
                parameter: { opener: values, wagon },
              }),
            },
          ],
        },
    ),
  });
}

// ---- A new wagon

function wagonNumberPopover(values: Values): PopoverView {
  // The feature flag decides whether a wagon is selected or its number typed. The confirm button
  // checks this one value in both cases.
  const { wagonNumber } = values;
  return popoverView({
    id: "wagon-no-popover",
    header: { title: "zib.add-wagon-dialog.wagon-no-popover.title" },
    content: bound([featureFlagModel(FeatureFlag.RAILPLANNINGWAGONSELECTION)], (isChosen) =>
      isChosen
        ? railWagonSelect(values, wagonNumber)
        : wagonNumberInput(values, "zib.add-wagon-dialog.wagon-number-input.label"),
    ),
    footer: actionBar({
      id: "popver-action-bar",
      actions: [
        {
          id: "add-wagon-confirm",
          label: "zib.add-wagon-dialog.wagon-no-popover.confirm-button.label",
          primary: true,
          isEnabled: bound([wagonNumber], isWagonNumber),
          action: callbackAction(() => addWagonToList(values)),
        },
      ],
    }),
  });
}

/** All but its place stays as it was, ready for the next one. */
function addWagonToList({
  wagons,
  wagonNumber,
  sequenceInTrain,
  selectedDestination,
  selectedTrack,
}: Values): Action | Nothing {
  // Place and position are read once here, so the wagon and the next place below come from the
  // same number. The destination may be missing when the feature flag makes it optional.
  const [place, position, destination] = [
    sequenceInTrain.value,
    selectedTrack.value,
    selectedDestination.value,
  ];
  // No place, place 0 or no track: nothing is added and the popover stays open.
  if (!place || !position) return;
  // Without a destination the key is left out altogether, not set to undefined. Blanks are taken
  // out of the number before it is stored.
  const wagon: CapturedWagon = {
    ...(destination && { destination }),
    position,
    wagonInformation: { wagonNo: withoutBlanks(wagonNumber.value), sequenceInTrain: place },
  };
  // The new wagon goes in at its place and the counter moves on: a wagon at place 3 leaves 4 for
  // the next.
  return [
    setDialogValue(wagons, addWagon(wagons.value, wagon)),
    setDialogValue(sequenceInTrain, place + 1),
    closePopover(),
  ];
}

// ---- One that is in the list

interface EditWagonParameters {
  /**
   * The values of the dialog underneath. The modal reads its catalogues and, on confirming, writes
   * into its list.
   */
  opener: Values;
  /**
   * The wagon as it was before the edit; replaceWagon needs it to tell which entry to exchange.
   */
  wagon: CapturedWagon;
}
/**
 * Works on its own copy of number, destination and track. The list changes on confirming, so
 * leaving the modal any other way keeps the wagon as it was.
 */
function EditWagonModal(
  values: DialogValues<WagonNumberValues & WagonPlaceValues>,
  { opener, wagon }: EditWagonParameters,
): DialogView {
  const { wagonNumber, selectedDestination, selectedTrack } = values;
  const { wagonNo } = wagon.wagonInformation;
  // Filled from the wagon each time the modal is built. One that was added without a destination
  // starts with that select empty.
  wagonNumber.value = wagonNo;
  selectedDestination.value = wagon.destination;
  selectedTrack.value = wagon.position;
  // Check and result in one: false while something is missing or the number is not valid,
  // otherwise the finished wagon. That is why it can enable the button and be stored as it is. A
  // destination is required here whatever the feature flag says. The spreads keep the rest, so a
  // wagon at place 3 stays at place 3 with its new number.
  const edited: Readable<CapturedWagon | false> = bound(
    [wagonNumber, selectedDestination, selectedTrack],
    (number, destination, position) =>
      isWagonNumber(number) &&
      !!destination &&
      !!position && {
        ...wagon,
        destination,
        position,
        wagonInformation: { ...wagon.wagonInformation, wagonNo: withoutBlanks(number) },
      },
  );
  return dialogView({
    id: "edit-wagon-modal",
    header: { title: "zib.edit-wagon-modal.title" },
    reads: placeReads(opener),
    content: [
      column({
        content: wagonNumberInput(values, "zib.edit-wagon-modal.wagon-number-input.label"),
      }),
      ...placeSelects(values, opener, "zib.edit-wagon-modal."),
    ],
    footer: actionBar({
      id: "edit-modal-action-bar",
      actions: [
        {
          id: "confirm-wagon-details",
          label: "zib.edit-wagon-modal.confirm-wagon-details.label",
          primary: true,
          isEnabled: edited,
          action: callbackAction(
            () =>
              edited.value && [
                setDialogValue(
                  opener.wagons,
                  replaceWagon(opener.wagons.value, wagon, edited.value),
                ),
                returnToDialog(),
              ],
          ),
        },
      ],
    }),
  });
}
