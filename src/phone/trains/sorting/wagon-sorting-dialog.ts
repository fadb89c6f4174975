import { formatDisplayName } from "#library/formatters.ts";
import {
  actionBar,
  bound,
  callbackAction,
  closeDialog,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  listItem,
  numberInput,
  observe,
  openDialog,
  outputField,
  returnToDialog,
  runRequest,
  setDialogValue,
  sortableList,
} from "#platform";
import { VisitApi } from "#services/visits/visit-api.ts";
import type { Trip } from "#services/visits/visits.ts";
import {
  moveWagon,
  type SortedWagons,
  sortedIn,
  sortingOf,
  type WagonTrackGroup,
} from "./track-groups.ts";

/** For the dialog below: the next one can be chosen. */
export const trainSorted = "RELOAD_VISITS";

export const numberOfWagon = ({ wagonInformation }: Trip) =>
  wagonInformation?.wagonNo || "<no wagon info>";

interface SortingParameters {
  wagonsOnTracks: WagonTrackGroup[];
  /** Of the dialog below: a step back loses nothing. */
  sortedWagons: DataModel<SortedWagons | undefined>;
}
/** The wagons of each track in their order. */
export function WagonSortingDialog(
  values: DialogValues<{ wagonsOnTrack?: WagonTrackGroup[] }>,
  { wagonsOnTracks, sortedWagons }: SortingParameters,
): DialogView {
  const { wagonsOnTrack } = values;
  wagonsOnTrack.value = wagonsOnTracks;
  observe([wagonsOnTrack], (groups) => setDialogValue(sortedWagons, sortedIn(groups ?? [])));
  return dialogView({
    id: "wagon-sorting-dialog",
    header: { title: "zib.capture-train-yzf.wagon-sorting-dialog-sorting.title" },
    content: sortableList<Trip>({
      id: "tracks",
      data: wagonsOnTrack,
      listItem: (wagon, index) =>
        listItem({
          id: "wagon",
          identifier: `Wagon ${index + 1}`,
          title: numberOfWagon(wagon),
          subTitle: formatDisplayName(wagon.destination),
          contextMenu: {
            title: "zib.capture-train-yzf.wagon-sorting-dialog.sorting-options.label",
            actions: [
              {
                id: "edit-track-and-position",
                label: "zib.capture-train-yzf.wagon-sorting-dialog.sorting-edit.label",
                action: openDialog({
                  dialog: YzfWagonDetailsDialog,
                  transition: "modal",
                  parameter: { wagonsOnTrack, wagon },
                }),
              },
            ],
          },
        }),
    }),
    footer: actionBar({
      id: "action-bar",
      actions: [
        {
          id: "complete-sorting",
          label: "zib.capture-train-yzf.wagon-sorting-dialog.sorting-complete.label",
          primary: true,
          action: callbackAction(() =>
            runRequest({
              request: VisitApi.completeSorting({
                completeSortingRequest: { wagons: sortingOf(wagonsOnTrack.value ?? []) },
              }),
              onSuccess: returnToDialog({ reloadHint: trainSorted }),
            }),
          ),
        },
      ],
    }),
  });
}

interface WagonDetailsParameters {
  /** Of the dialog below, which shows the wagon in its new place. */
  wagonsOnTrack: DataModel<WagonTrackGroup[] | undefined>;
  wagon: Trip;
}

function YzfWagonDetailsDialog(
  { track, position }: DialogValues<{ track?: number | null; position?: number | null }>,
  { wagonsOnTrack, wagon }: WagonDetailsParameters,
): DialogView {
  const group = wagonsOnTrack.value?.find(({ items }) => items.includes(wagon));
  const { trackNumber = -1, items = [] } = group ?? {};
  track.value = trackNumber < 0 ? undefined : trackNumber;
  position.value = items.indexOf(wagon) + 1;
  return dialogView({
    id: "wagon-details-dialog",
    header: { title: "zib.capture-train-yzf.wagon-details-dialog-details.title" },
    content: [
      outputField({
        id: "header",
        label: formatDisplayName(wagon.destination),
        value: numberOfWagon(wagon),
      }),
      numberInput({
        id: "track-field",
        label: "zib.capture-train-yzf.wagon-details-dialog.track.label",
        data: track,
        required: true,
        min: 0,
        decimals: 0,
      }),
      numberInput({
        id: "position-field",
        label: "zib.capture-train-yzf.wagon-details-dialog.position.label",
        data: position,
        required: true,
        min: 1,
        decimals: 0,
      }),
    ],
    footer: actionBar({
      id: "action-bar",
      actions: [
        {
          id: "confirm-track-and-position",
          label: "zib.capture-train-yzf.wagon-details-dialog.confirm.label",
          primary: true,
          isEnabled: bound([track, position], (onTrack, place) => onTrack != null && place != null),
          useDialogValidation: true,
          action: callbackAction(() => [
            setDialogValue(
              wagonsOnTrack,
              moveWagon(wagonsOnTrack.value ?? [], wagon, {
                track: track.value!,
                place: position.value!,
              }),
            ),
            closeDialog(),
          ]),
        },
      ],
    }),
  });
}
