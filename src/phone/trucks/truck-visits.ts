// What the dialogs about a truck's visit have in common.
import { displayNameOf, formatDisplayName, formatMakeAndModel } from "#library/formatters.ts";
import { getColor } from "#library/icons.ts";
import { whileListed } from "#library/one-of-a-list.ts";
import { matchesSearch } from "#library/search.ts";
import {
  actionBar,
  bound,
  type Control,
  callbackAction,
  type DataModel,
  type Dialog,
  type DialogValues,
  dialogView,
  featureFlagModel,
  formatDateTime,
  list,
  listItem,
  observeActive,
  openDialog,
  outputField,
  requestModel,
  returnToDialog,
  roleAccessItemsModel,
  row,
  runRequest,
  select,
  setDialogValue,
  textInput,
  textLabel,
  whileMissing,
} from "#platform";
import type { Organization } from "#services/basics.ts";
import { MasterDataApi } from "#services/master-data/master-data-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import { VisitApi } from "#services/visits/visit-api.ts";
import type { Trip, Visit } from "#services/visits/visits.ts";

export const firstLaneOf = ({ trips }: Visit) => displayNameOf(trips?.[0]?.loadLane);

export const visitStatusTag = (id: string, { visitStatus }: Visit) => ({
  id,
  value: visitStatus,
  color: getColor("VisitStatus", visitStatus),
});

/** By the visit or any of its trips. */
export const findsVisit = (search: string | null | undefined, visit: Visit) =>
  matchesSearch(
    search,
    displayNameOf(visit),
    visit.key,
    ...(visit.trips ?? []).flatMap((trip) => [displayNameOf(trip), trip.key]),
  );

// ---- One visit

interface VisitFields {
  /** What the keys of its texts begin with, the point included. */
  texts: "zib.complete-truck.complete-truck-dialog." | "zib.visit-details-dialog.";
  number: Control;
  trips: { header: string; list: string; texts: TripTexts };
}
/** Times, lane, driver and trips: what somebody compares with the truck in front of him. */
export function visitFields(
  model: DataModel<Visit | undefined>,
  visit: Visit,
  { texts, number, trips }: VisitFields,
) {
  const field = (id: string, value: string | undefined) =>
    outputField({ id, label: `${texts}${id}.label`, value: value || "-" });
  return [
    row({
      content: [
        field("arrival-time", formatDateTime(visit.arrival)),
        field("planned-departure-time", formatDateTime(visit.estimatedDeparture)),
      ],
    }),
    field("load-lane", firstLaneOf(visit)),
    number,
    field("driver", visit.driver),
    field("remark", visit.remark),
    textLabel({ id: trips.header, text: `${texts}trip-list.label` }),
    list<Trip>({
      id: trips.list,
      data: visit.trips ?? [],
      listItem: (trip) =>
        listItem({
          id: "trip",
          title: formatDisplayName(trip),
          subTitle: displayNameOf(trip.destination),
          action: openDialog({
            dialog: tripVehicles[trips.texts],
            transition: "modal",
            parameter: { visit: model, opened: trip },
          }),
        }),
    }),
  ];
}

// ---- Its vehicles

type TripTexts = "zib.complete-truck-dialog." | "zib.";

export interface TripParameters {
  visit: DataModel<Visit | undefined>;
  opened: Trip;
}
const tripVehiclesDialog = (texts: TripTexts, flag: string): Dialog<TripParameters> =>
  function TripVehiclesDialog(_: DialogValues<object>, { visit, opened }: TripParameters) {
    const trip = whileListed(visit.member("trips"), opened);
    return dialogView({
      id: "show-vins-in-trip-modal",
      header: { title: `${texts}show-vins-in-trip-modal.title`, subTitle: displayNameOf(opened) },
      reads: [visit],
      content: bound([featureFlagModel(flag), roleAccessItemsModel()], (showsPosition, rights) =>
        list<HandlingUnit>({
          id: "trip-list",
          data: bound([trip], ({ handlingUnits }) => handlingUnits ?? []),
          listItem: (unit) =>
            listItem({
              id: "vehicle",
              title: formatDisplayName(unit),
              subTitle: showsPosition
                ? displayNameOf(unit.position)
                : formatMakeAndModel(unit, rights),
            }),
        }),
      ),
    });
  };
const tripVehicles = {
  "zib.complete-truck-dialog.": tripVehiclesDialog(
    "zib.complete-truck-dialog.",
    "COMPLETETRUCKVINDESCRIPTIONPOSITION",
  ),
  "zib.": tripVehiclesDialog("zib.", "RECEIVEDEPARTTRUCKVINDESCRIPTIONPOSITION"),
};

// ---- Its data

interface TruckDataValues {
  licensePlate?: string | null;
  driver?: string | null;
  carriers?: Organization[];
  selectedCarrier?: Organization | null;
}
export interface TruckDataParameters {
  /** Takes over what was saved, so that nothing older goes out when it can't be read again. */
  visit: DataModel<Visit | undefined>;
}

/** Plate and driver are corrected; at the gate the carrier, too. */
export const truckDataDialog = (
  texts: "zib.complete-truck-dialog.edit-visit-details-modal." | "zib.edit-visit-details-modal.",
  { hasCarrier = false } = {},
): Dialog<TruckDataParameters> =>
  function TruckDataDialog(values: DialogValues<TruckDataValues>, { visit }: TruckDataParameters) {
    const { licensePlate, driver, selectedCarrier } = values;
    const { key, carrier, ...before } = visit.value!;
    licensePlate.value = before.licensePlate;
    driver.value = before.driver;
    if (hasCarrier) prepareCarrier(values, carrier);
    const save = callbackAction(() => {
      const chosen = selectedCarrier.value ?? undefined;
      const entered = { driver: driver.value ?? "", licensePlate: licensePlate.value ?? "" };
      return runRequest({
        request: VisitApi.editVisit({
          visitKey: key,
          request: { ...entered, carrier: chosen?.code },
        }),
        onSuccess: [
          setDialogValue(visit.member("driver"), entered.driver),
          setDialogValue(visit.member("licensePlate"), entered.licensePlate),
          chosen && setDialogValue(visit.member("carrier"), chosen),
          returnToDialog(),
        ],
      });
    });
    return dialogView({
      id: "edit-visit-details-modal",
      header: { title: `${texts}title`, subTitle: key },
      reads: [whileMissing(values.carriers)],
      content: [
        textInput({
          id: "license-plate",
          label: `${texts}license-plate.label`,
          data: licensePlate,
        }),
        textInput({ id: "driver", label: `${texts}driver.label`, data: driver }),
        ...(hasCarrier ? [carrierSelect(values)] : []),
      ],
      footer: actionBar({
        id: "save",
        actions: [{ id: "save-action", label: `${texts}save.label`, primary: true, action: save }],
      }),
    });
  };

function prepareCarrier(values: DialogValues<TruckDataValues>, carrier: Organization | undefined) {
  const { carriers, selectedCarrier } = values;
  values.carriers = requestModel(MasterDataApi.getAllCarriers({}));
  observeActive([carriers], (all) =>
    setDialogValue(
      selectedCarrier,
      all?.find(({ code }) => code === carrier?.code),
    ),
  );
}
const carrierSelect = ({ carriers, selectedCarrier }: DialogValues<TruckDataValues>) =>
  select<Organization>({
    id: "carrier",
    label: "zib.edit-visit-details-modal.carrier.label",
    items: carriers,
    title: formatDisplayName,
    search: true,
    data: selectedCarrier,
  });
