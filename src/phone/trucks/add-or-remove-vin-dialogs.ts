// Which vehicles a truck's trip carries.
import { refuseScan } from "#library/commands.ts";
import { displayNameOf, formatDisplayName } from "#library/formatters.ts";
import { compareStrings, matchesSearch } from "#library/search.ts";
import { scanHandlingUnitAction } from "#library/yard/unit-scan.ts";
import {
  type Action,
  actionListItem,
  bound,
  type Control,
  callbackAction,
  type DialogValues,
  type DialogView,
  dialogView,
  formatDateTime,
  list,
  listItem,
  observeActive,
  openDialog,
  reportFailure,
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
import { findsVisit, firstLaneOf, visitStatusTag } from "./truck-visits.ts";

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
    timeInfo: formatDateTime(visit.estimatedDeparture),
    action: openDialog({ dialog: TripsOfVisitDialog, parameter: { visit } }),
  });

function TripsOfVisitDialog(
  values: DialogValues<{ visit?: Visit }>,
  { visit: chosen }: { visit: Visit },
): DialogView {
  const { visit } = values;
  values.visit = requestModel(VisitApi.getVisit({ key: chosen.key }));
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
              parameter: { trip, visitKey: chosen.key },
            }),
          }),
      }),
    ],
  });
}

interface AddOrRemoveVinParameters {
  trip: Trip;
  visitKey: string;
}
interface AddOrRemoveVinValues {
  trip: Trip;
  search?: string | null;
  scannedHandlingUnit?: string | null;
  selectedHandlingUnit?: HandlingUnit | null;
}
type Values = DialogValues<AddOrRemoveVinValues>;

function AddOrRemoveVinDialog(
  values: Values,
  { trip: opened, visitKey }: AddOrRemoveVinParameters,
): DialogView {
  const { trip, search, selectedHandlingUnit } = values;
  trip.value = opened;
  observeActive([selectedHandlingUnit], (unit) => unit && addVinToTripAction(values, unit));
  return dialogView({
    id: "add-or-remove-vin",
    header: {
      title: "zib.add-or-remove-vin.add-or-remove-vin-dialog.title",
      subTitle: formatDisplayName(opened),
    },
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
        keepFocus: true,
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
        data: trip.member("handlingUnits"),
        filter: bound(
          [search],
          (text) => (unit: HandlingUnit) => matchesSearch(text, displayNameOf(unit), unit.key),
        ),
        listItem: (unit, index) => tripVinListItem(values, visitKey, unit, index),
      }),
    ],
  });
}

const tripVinListItem = (
  values: Values,
  visitKey: string,
  unit: HandlingUnit,
  index: number,
): Control =>
  actionListItem({
    id: "vehicle",
    title: formatDisplayName(unit),
    subTitle: displayNameOf(unit.position),
    actions: [
      {
        id: `remove-vin-${index}`,
        icon: { id: `remove-vin-${index}`, glyph: "remove", color: "dark-red" },
        label: "zib.add-or-remove-vin.add-or-remove-vin-dialog.confirm-remove-button.label",
        action: confirmRemoveVinFromTrip(values, visitKey, unit),
      },
    ],
  });

/** The vehicles of the trip but this one. */
const others = ({ trip }: Values, { key }: HandlingUnit) =>
  (trip.value.handlingUnits ?? []).filter((one) => one.key !== key);
const showOnTrip = ({ trip }: Values, handlingUnits: HandlingUnit[]) =>
  setDialogValue(trip, { ...trip.value, handlingUnits });

function addVinToTripAction(values: Values, unit: HandlingUnit): Action {
  if (unit.hasBlockingHold)
    return refuseScan("zib.add-or-remove-vin.add-or-remove-vin-dialog.add-error.label");
  return runRequest({
    request: VisitApi.addHandlingUnitToTrip({
      request: { handlingUnitKey: unit.key, tripKey: values.trip.value.key },
    }),
    onSuccess: () => [
      showOnTrip(
        values,
        [...others(values, unit), unit].sort((one, other) =>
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

const confirmRemoveVinFromTrip = (values: Values, visitKey: string, unit: HandlingUnit): Action =>
  callbackAction(() =>
    runRequest({
      request: VisitApi.removeHandlingUnitFromTrip({
        request: { handlingUnitKey: unit.key, tripKey: values.trip.value.key },
      }),
      confirmation: {
        title: "zib.add-or-remove-vin.add-or-remove-vin-dialog.confirm-remove.title",
        message: "zib.add-or-remove-vin.add-or-remove-vin-dialog.confirm-remove.label",
        confirmLabel: "zib.add-or-remove-vin.add-or-remove-vin-dialog.confirm-remove-button.label",
      },
      onSuccess: () => showOnTrip(values, others(values, unit)),
      // Somebody else may have taken it off.
      onError: (failure) => [
        reportFailure(failure),
        !failure.unreachable && readTrip(values, visitKey),
      ],
    }),
  );

const readTrip = ({ trip }: Values, visitKey: string): Action =>
  runRequest({
    request: VisitApi.getVisit({ key: visitKey }),
    onSuccess: ({ trips }) =>
      setDialogValue(trip, trips?.find(({ key }) => key === trip.value.key) ?? trip.value),
  });
