// Which vehicles a truck's trip carries.
import { refuseScan } from "#library/commands.ts";
import { displayNameOf, formatDisplayName } from "#library/formatters.ts";
import { whileListed, whileThere } from "#library/one-of-a-list.ts";
import { compareStrings, matchesSearch } from "#library/search.ts";
import { scanHandlingUnitAction } from "#library/yard/unit-scan.ts";
import {
  type Action,
  actionListItem,
  bound,
  type Control,
  callbackAction,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  list,
  listItem,
  momentText,
  observeActive,
  openDialog,
  type Readable,
  requestModel,
  runRequest,
  scanInput,
  setDialogValue,
  showToast,
  textInput,
  textLabel,
  titleBlock,
} from "#platform";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import { VisitApi } from "#services/visits/visit-api.ts";
import type { Trip, Visit } from "#services/visits/visits.ts";
import { findsVisit, firstLaneOf, type TripParameters, visitStatusTag } from "./truck-visits.ts";

interface SelectVisitValues {
  visitResponse?: { visits: Visit[] };
  search?: string | null;
}

export function SelectVisitAddRemoveVinDialog(values: DialogValues<SelectVisitValues>): DialogView {
  const { visitResponse, search } = values;
  values.visitResponse = requestModel(VisitApi.getVisitsAddRemoveVin({}));
  return dialogView({
    id: "select-visit-dialog",
    header: { title: "zib.add-or-remove-vin.select-visit-dialog.title" },
    markForGoBackAction: true,
    reads: [visitResponse],
    content: [
      textInput({
        id: "search",
        type: "search",
        label: "zib.add-or-remove-vin.select-visit-dialog.search.label",
        data: search,
      }),
      list<Visit>({
        id: "visit-list",
        data: visitResponse.member("visits"),
        filter: bound([search], (text) => (visit: Visit) => findsVisit(text, visit)),
        listItem: addRemoveVinVisitRow,
      }),
    ],
  });
}

const addRemoveVinVisitRow = (visit: Visit, index: number): Control =>
  listItem({
    id: "visit",
    identifier: firstLaneOf(visit),
    title: formatDisplayName(visit),
    subTitle: visit.driver,
    shortText: visit.licensePlate,
    tags: [visitStatusTag(`badge-${index}`, visit)],
    timeInfo: momentText(visit.estimatedDeparture),
    action: openDialog({ dialog: TripsOfVisitDialog, parameter: { visit } }),
  });

function TripsOfVisitDialog(
  values: DialogValues<{ visit?: Visit }>,
  { visit: chosen }: { visit: Visit },
): DialogView {
  const { visit } = values;
  values.visit = requestModel(VisitApi.getVisit({ key: chosen.key }));
  whileThere(visit, formatDisplayName(chosen));
  return dialogView({
    id: "trips-of-visit-dialog",
    header: { title: "zib.add-remove-vin.trips-of-visit-dialog.title" },
    reads: [visit],
    content: [
      titleBlock({
        id: "visit-info",
        identifier: bound([visit], (loaded = chosen) => firstLaneOf(loaded)),
        title: bound([visit], (loaded = chosen) => formatDisplayName(loaded)),
        subTitle: bound([visit], (loaded = chosen) => loaded.visitStatus),
      }),
      list<Trip>({
        id: "trips",
        data: visit.member("trips"),
        groupBy: ({ incoming }) => !!incoming,
        groupTitle: (incoming: boolean) =>
          `zib.add-or-remove-vin.trips-of-visit-dialog.${incoming ? "incoming" : "outgoing"}-trips.label`,
        listItem: (trip) =>
          listItem({
            id: "trip",
            title: formatDisplayName(trip),
            subTitle: displayNameOf(trip.destination),
            shortText: displayNameOf(trip.loadLane),
            action: openDialog({
              dialog: AddOrRemoveVinDialog,
              parameter: { visit, opened: trip },
            }),
          }),
      }),
    ],
  });
}

interface AddOrRemoveVinValues {
  search?: string | null;
  scannedHandlingUnit?: string | null;
  selectedHandlingUnit?: HandlingUnit | null;
}
type Values = DialogValues<AddOrRemoveVinValues>;
/** The trip as it is now, among those of its visit. */
interface Load {
  trips: DataModel<Trip[] | undefined>;
  trip: Readable<Trip>;
}

function AddOrRemoveVinDialog(values: Values, { visit, opened }: TripParameters): DialogView {
  const { search, selectedHandlingUnit } = values;
  const trips = visit.member("trips");
  const trip = whileListed(trips, opened);
  const load: Load = { trips, trip };
  observeActive([selectedHandlingUnit], (unit) => unit && addVinToTripAction(values, load, unit));
  return dialogView({
    id: "add-or-remove-vin",
    header: {
      title: "zib.add-or-remove-vin.add-or-remove-vin-dialog.title",
      subTitle: formatDisplayName(opened),
    },
    reads: [visit],
    content: [
      textLabel({
        id: "add-vin-header",
        text: "zib.add-or-remove-vin.add-or-remove-vin-dialog.add-vin.label",
      }),
      scanInput({
        id: "scan-vin",
        label: "zib.add-or-remove-vin.add-or-remove-vin-dialog.scan-vin.label",
        instruction: "zib.add-or-remove-vin.add-or-remove-vin-dialog.scan-vin-instruction.label",
        data: values.scannedHandlingUnit,
        fillsList: true,
        keepFocus: true,
        inTurn: true,
        action: scanHandlingUnitAction(
          HandlingUnitApi.searchHandlingUnitsAddOrRemoveVinFromTruck,
          values,
        ),
      }),
      textLabel({
        id: "vehicles-on-trip-header",
        text: "zib.add-or-remove-vin.add-or-remove-vin-dialog.vehicles-on-trip-header.label",
        count: bound([trip], ({ handlingUnits = [] }) => handlingUnits.length),
      }),
      textInput({
        id: "search",
        type: "search",
        label: "zib.add-or-remove-vin.add-or-remove-vin-dialog.search.label",
        data: search,
      }),
      list<HandlingUnit>({
        id: "handling-units",
        data: bound([trip], ({ handlingUnits }) => handlingUnits ?? []),
        filter: bound(
          [search],
          (text) => (unit: HandlingUnit) => matchesSearch(text, displayNameOf(unit), unit.key),
        ),
        listItem: (unit, index) => tripVinListItem(load, unit, index),
      }),
    ],
  });
}

const tripVinListItem = (load: Load, unit: HandlingUnit, index: number): Control =>
  actionListItem({
    id: "vehicle",
    title: formatDisplayName(unit),
    subTitle: displayNameOf(unit.position),
    actions: [
      {
        id: `remove-vin-${index}`,
        icon: { id: `remove-vin-${index}`, glyph: "remove", color: "dark-red" },
        label: "zib.add-or-remove-vin.add-or-remove-vin-dialog.confirm-remove-button.label",
        action: confirmRemoveVinFromTrip(load, unit),
      },
    ],
  });

/** The vehicles of the trip but this one. */
const others = ({ trip }: Load, { key }: HandlingUnit) =>
  (trip.value.handlingUnits ?? []).filter((one) => one.key !== key);
/** At once: nobody waits for the visit to be read again. */
const showOnTrip = ({ trips, trip }: Load, handlingUnits: HandlingUnit[]) =>
  setDialogValue(
    trips,
    trips.value?.map((one) => (one.key === trip.value.key ? { ...one, handlingUnits } : one)),
  );

function addVinToTripAction(values: Values, load: Load, unit: HandlingUnit): Action {
  if (unit.hasBlockingHold)
    return refuseScan("zib.add-or-remove-vin.add-or-remove-vin-dialog.add-error.label");
  return runRequest({
    request: VisitApi.addHandlingUnitToTrip({
      request: { handlingUnitKey: unit.key, tripKey: load.trip.value.key },
    }),
    onSuccess: () => [
      showOnTrip(
        load,
        [...others(load, unit), unit].sort((one, other) =>
          compareStrings(displayNameOf(one), displayNameOf(other)),
        ),
      ),
      setDialogValue(values.selectedHandlingUnit, undefined),
      showToast({
        message: "zib.add-or-remove-vin.add-or-remove-vin-dialog.add-successful-message.label",
      }),
    ],
  });
}

const confirmRemoveVinFromTrip = (load: Load, unit: HandlingUnit): Action =>
  callbackAction(() =>
    runRequest({
      request: VisitApi.removeHandlingUnitFromTrip({
        request: { handlingUnitKey: unit.key, tripKey: load.trip.value.key },
      }),
      confirmation: {
        title: "zib.add-or-remove-vin.add-or-remove-vin-dialog.confirm-remove.title",
        message: "zib.add-or-remove-vin.add-or-remove-vin-dialog.confirm-remove.label",
        confirmLabel: "zib.add-or-remove-vin.add-or-remove-vin-dialog.confirm-remove-button.label",
        destructive: true,
      },
      onSuccess: () => showOnTrip(load, others(load, unit)),
    }),
  );
