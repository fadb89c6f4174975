import { formatDisplayName } from "#library/formatters.ts";
import {
  actionBar,
  bound,
  callbackAction,
  conditionalAction,
  type DialogValues,
  type DialogView,
  dialogView,
  list,
  listItem,
  localStorageValue,
  observe,
  openDialog,
  paragraph,
  quantityInput,
  requestModel,
  select,
  setDialogValue,
  textLabel,
} from "#platform";
import type { Location } from "#services/master-data/positions.ts";
import { VisitApi } from "#services/visits/visit-api.ts";
import type { Trip, Visit } from "#services/visits/visits.ts";
import {
  groupsOfTracks,
  putOnTrack,
  type SortedWagons,
  stillSorted,
  wagonsOnTracks,
  wagonsWithoutTrack,
} from "./track-groups.ts";
import { numberOfWagon, trainSorted, WagonSortingDialog } from "./wagon-sorting-dialog.ts";

interface SelectWagonValues {
  visits?: Visit[];
  selectedVisit?: Visit | null;
  sortedWagons?: SortedWagons;
  selectedWagons?: Trip[];
  /** The track that is being entered for them. */
  allocation?: number;
}

/** Tells on which tracks the wagons of a train go. Nothing is sent before they are in order there. */
export function SelectWagonDialog(values: DialogValues<SelectWagonValues>): DialogView {
  const { visits, selectedVisit, sortedWagons, selectedWagons, allocation } = values;
  values.visits = requestModel(
    VisitApi.getVisitsByLocation({
      transportMeans: "TRAIN",
      direction: null,
      location: localStorageValue<Location>("userLocation").value?.key ?? "",
    }),
  );
  observe([selectedVisit], (visit) => setDialogValue(sortedWagons, wagonsOnTracks(visit?.trips)));
  const trips = bound(
    [visits, selectedVisit],
    (all, chosen) => (all?.find(({ key }) => key === chosen?.key) ?? chosen)?.trips,
  );
  const filteredTrips = bound([trips, sortedWagons], wagonsWithoutTrack);
  const allocate = callbackAction(() => {
    const [track, wagons = []] = [allocation.value, selectedWagons.value];
    return (
      track !== undefined && [
        setDialogValue(sortedWagons, putOnTrack(sortedWagons.value ?? new Map(), track, wagons)),
        setDialogValue(allocation, undefined),
      ]
    );
  });
  return dialogView({
    id: "select-wagon-dialog",
    header: { title: "zib.capture-train-yzf.select-wagon-dialog.title" },
    reads: [visits],
    onShow: (_, hint) => hint === trainSorted && setDialogValue(selectedVisit, undefined),
    content: bound([selectedVisit], (visit) => [
      select<Visit>({
        id: "select-required",
        label: "zib.capture-train-yzf.select-wagon-dialog.visit.label",
        items: visits,
        title: formatDisplayName,
        search: true,
        data: selectedVisit,
        required: true,
      }),
      ...(visit
        ? [
            paragraph({
              id: "form-header",
              text: "zib.capture-train-yzf.select-wagon-dialog.form-header.label",
            }),
            textLabel({
              id: "list-header",
              text: "zib.capture-train-yzf.select-wagon-dialog.list-header.label",
              count: bound([filteredTrips], (wagons) => String(wagons.length)),
            }),
            list<Trip>({
              id: "tours",
              data: filteredTrips,
              selectable: "several",
              selectedItems: selectedWagons,
              listItem: (wagon) =>
                listItem({
                  id: "wagon",
                  title: numberOfWagon(wagon),
                  subTitle: formatDisplayName(wagon.destination),
                }),
            }),
          ]
        : []),
    ]),
    footer: actionBar({
      id: "action-bar",
      actions: [
        {
          id: "finish",
          label: "zib.capture-train-yzf.select-wagon-dialog.action-finish.label",
          useDialogValidation: true,
          action: conditionalAction([sortedWagons, trips, filteredTrips], (sorted, all, others) =>
            openDialog({
              dialog: WagonSortingDialog,
              parameter: {
                wagonsOnTracks: groupsOfTracks(stillSorted(sorted, all), others),
                sortedWagons,
              },
            }),
          ),
        },
        {
          id: "allocate",
          label: "zib.capture-train-yzf.select-wagon-dialog.action-allocate.label",
          primary: true,
          isEnabled: bound([selectedWagons], (wagons) => !!wagons?.length),
          action: [
            quantityInput({
              id: "position-input",
              label: "zib.capture-train-yzf.select-wagon-dialog.track-number.title",
              data: allocation,
              min: 0,
            }),
            allocate,
          ],
        },
      ],
    }),
  });
}
