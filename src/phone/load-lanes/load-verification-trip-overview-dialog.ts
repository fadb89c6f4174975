import { displayNameOf, formatDisplayName } from "#library/formatters.ts";
import { compareStrings, matchesSearch } from "#library/search.ts";
import {
  bound,
  type Control,
  callbackAction,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  featureFlagModel,
  hasAccessRight,
  list,
  listItem,
  openDialog,
  requestModel,
  roleAccessItemsModel,
  setDialogValue,
  tabView,
  textInput,
} from "#platform";
import { LoadVerificationApi } from "#services/visits/load-verification-api.ts";
import type { Trip } from "#services/visits/visits.ts";
import { AssignTripToLoadLaneDialog } from "./assign-trip-to-load-lane-dialog.ts";
import { loadFieldsOfVerification } from "./load-verification-additional-data-dialog.ts";
import { LoadVerificationDialog } from "./load-verification-dialog.ts";
import { laneNameOf, loadVerificationTripTags } from "./verification.ts";

interface TripOverviewValues {
  getTripsResponse?: { trips: Trip[] };
  search?: string | null;
  searchUnassigned?: string | null;
}
type Values = DialogValues<TripOverviewValues>;

/** Which lane is walked now? Whoever may do so also gives a trip its lane. */
export function LoadVerificationTripOverviewDialog(values: Values): DialogView {
  const { getTripsResponse, search } = values;
  values.getTripsResponse = requestModel(LoadVerificationApi.getTripsForLoadVerification({}));
  return dialogView({
    id: "load-verification-trip-overview-dialog",
    header: { title: "zib.load-verification-trip-overview-dialog.title" },
    markForGoBackAction: true,
    reads: [getTripsResponse],
    onShow: (isFirst) =>
      isFirst
        ? callbackAction(
            () =>
              featureFlagModel("LOADVERIFICATIONADDITIONALDATA").value && loadFieldsOfVerification,
          )
        : setDialogValue(search, ""),
    content: bound([roleAccessItemsModel()], (rights) =>
      hasAccessRight(rights, "ZIB.ASSIGN_TRIP_TO_LOADLANE")
        ? tabView({
            tabs: [
              {
                id: "load-lanes",
                title: "zib.trip-search-load-lanes.title",
                content: loadLanes(values, ({ loadLane }) => !!loadLane),
              },
              {
                id: "unassigned-trips",
                title: "zib.unassigned-trips-tab.title",
                content: unassignedTrips(values),
              },
            ],
          })
        : loadLanes(values, () => true),
    ),
  });
}

const searchInput = (data: DataModel<string | null | undefined>, label?: string) =>
  textInput({ id: "trip-search", type: "search", label, data });

const loadLanes = (
  { getTripsResponse, search }: Values,
  isOffered: (trip: Trip) => boolean,
): Control[] => [
  searchInput(search),
  list<Trip>({
    id: "trips",
    data: getTripsResponse.member("trips"),
    filter: bound(
      [search],
      (text) => (trip: Trip) =>
        isOffered(trip) && matchesSearch(text, displayNameOf(trip), trip.key, laneNameOf(trip)),
    ),
    sort: (one, other) => compareStrings(laneNameOf(one), laneNameOf(other)),
    listItem: (trip) =>
      listItem({
        id: "trip",
        title: formatDisplayName(trip.loadLane ?? trip),
        longText: trip.loadLane && formatDisplayName(trip),
        tags: loadVerificationTripTags(trip),
        action: openDialog({
          dialog: LoadVerificationDialog,
          parameter: { trips: getTripsResponse.member("trips"), opened: trip },
        }),
      }),
  }),
];

const unassignedTrips = ({ getTripsResponse, searchUnassigned }: Values): Control[] => [
  searchInput(searchUnassigned, "zib.trip-search-unassigned-trips.title"),
  list<Trip>({
    id: "unassigned-trips-list",
    data: getTripsResponse.member("trips"),
    filter: bound(
      [searchUnassigned],
      (text) => (trip: Trip) => !trip.loadLane && matchesSearch(text, displayNameOf(trip)),
    ),
    sort: (one, other) => compareStrings(displayNameOf(one), displayNameOf(other)),
    noDataInfo: {},
    listItem: (trip) =>
      listItem({
        id: "trip",
        title: formatDisplayName(trip),
        tags: loadVerificationTripTags(trip),
        action: openDialog({ dialog: AssignTripToLoadLaneDialog, parameter: { trip } }),
      }),
  }),
];
