// The vehicles of a trip are brought to its load lane, each by a driver with his slip.
import { displayNameOf, formatDisplayName } from "#library/formatters.ts";
import { matchesSearch } from "#library/search.ts";
import {
  type Action,
  bound,
  type Control,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  list,
  listItem,
  momentText,
  openDialog,
  requestModel,
  textInput,
  textLabel,
} from "#platform";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import {
  type HandlingUnitsForTripAnswer,
  LoadPreparationApi,
} from "#services/visits/load-preparation-api.ts";
import type { Trip } from "#services/visits/visits.ts";
import { HandlingUnitInfoDialog } from "../handover/handling-unit-info-dialog.ts";
import { LinkDriverDialog } from "../handover/link-driver-dialog.ts";

type Search = DataModel<string | null | undefined>;
const searchInput = (label: string, data: Search) =>
  textInput({ id: "search", type: "search", label, data, clearOnEdit: true });

interface SelectTripValues {
  tripResponse?: { trips: Trip[] };
  search?: string | null;
}

export function SelectTripDialog(values: DialogValues<SelectTripValues>): DialogView {
  const { tripResponse, search } = values;
  values.tripResponse = requestModel(LoadPreparationApi.getTripsForLoadPreparation({}));
  return dialogView({
    id: "select-trip",
    header: { title: "zib.load-preparation.select-trip-dialog.title" },
    reads: [tripResponse],
    content: [
      searchInput("zib.load-preparation.select-trip-dialog.search.label", search),
      list<Trip>({
        id: "trips",
        data: tripResponse.member("trips"),
        filter: bound(
          [search],
          (text) => (trip: Trip) => matchesSearch(text, displayNameOf(trip), trip.key),
        ),
        listItem: loadPreparationTripItem,
      }),
    ],
  });
}

const loadPreparationTripItem = (trip: Trip): Control =>
  listItem({
    id: "trip",
    title: formatDisplayName(trip.loadLane),
    identifier: formatDisplayName(trip),
    subTitle: displayNameOf(trip.destination),
    timeInfo: momentText(trip.estimatedDeparture),
    action: openDialog({ dialog: VehiclesForTripDialog, parameter: { trip } }),
  });

interface VehiclesForTripValues {
  handlingUnitsResponse?: HandlingUnitsForTripAnswer;
  search?: string | null;
}

function VehiclesForTripDialog(
  values: DialogValues<VehiclesForTripValues>,
  { trip }: { trip: Trip },
): DialogView {
  const { handlingUnitsResponse, search } = values;
  values.handlingUnitsResponse = requestModel(
    LoadPreparationApi.getHandlingUnitsForTrip({ tripKey: trip.key }),
  );
  const filter = bound(
    [search],
    (text) => (unit: HandlingUnit) => matchesSearch(text, displayNameOf(unit), unit.key),
  );
  return dialogView({
    id: "vehicles-for-trip",
    header: { title: formatDisplayName(trip.loadLane) },
    markForGoBackAction: true,
    reads: [handlingUnitsResponse],
    content: [
      searchInput("zib.load-preparation.vehicles-for-trip-dialog.search.label", search),
      textLabel({
        id: "toPrepareLabel",
        text: "zib.load-preparation.vehicles-for-trip-dialog.vehicles-to-prepare.title",
      }),
      list<HandlingUnit>({
        id: "vehicles-to-prepare",
        data: handlingUnitsResponse.member("vehiclesToPrepare"),
        filter,
        listItem: (handlingUnit) =>
          tripHandlingUnitItem(
            handlingUnit,
            openDialog({
              dialog: LinkDriverDialog,
              parameter: { handlingUnit, printingUseCase: "LOADPREPARATION" },
            }),
          ),
      }),
      textLabel({
        id: "inLoadLaneLabel",
        text: "zib.load-preparation.vehicles-for-trip-dialog.vehicles-in-load-lan.title",
      }),
      list<HandlingUnit>({
        id: "vehicles-in-loadlane",
        data: handlingUnitsResponse.member("vehiclesOnLoadLane"),
        filter,
        listItem: (handlingUnit) =>
          tripHandlingUnitItem(
            handlingUnit,
            openDialog({ dialog: HandlingUnitInfoDialog, parameter: { handlingUnit } }),
          ),
      }),
    ],
  });
}

const tripHandlingUnitItem = (unit: HandlingUnit, action: Action): Control =>
  listItem({
    id: "vehicle",
    title: formatDisplayName(unit),
    subTitle: displayNameOf(unit.position),
    action,
  });
