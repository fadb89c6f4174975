// Trucks come in and go out.

import {
  additionalDataControls,
  collectFields,
  initAdditionalDataValues,
} from "#library/additional-data.ts";
import { refuseScan } from "#library/commands.ts";
import { type CreatingValues, creatingButton } from "#library/creating-button.ts";
import { displayNameOf, formatDisplayName, now } from "#library/formatters.ts";
import { whileThere } from "#library/one-of-a-list.ts";
import {
  type Action,
  actionBar,
  bound,
  type Control,
  callbackAction,
  circumstance,
  type DataModel,
  type DialogValues,
  type DialogView,
  dateTimeInput,
  dialogView,
  hasAccessRight,
  list,
  listItem,
  momentText,
  observeActive,
  openDialog,
  outputField,
  type Readable,
  reloadDialogValue,
  requestModel,
  returnToDialog,
  roleAccessItemsModel,
  runRequest,
  scanInput,
  searchField,
  select,
  setDialogValue,
  showToast,
  type Tab,
  tabView,
  whileMissing,
} from "#platform";
import type { AdditionalDataDefinition, AdditionalDataValue, DateTime } from "#services/basics.ts";
import { MasterDataApi } from "#services/master-data/master-data-api.ts";
import type { Position } from "#services/master-data/positions.ts";
import { VisitApi } from "#services/visits/visit-api.ts";
import type { Visit } from "#services/visits/visits.ts";
import { findsVisit, truckDataDialog, visitFields } from "./truck-visits.ts";

interface GateValues {
  receivableVisits?: { visits: Visit[] };
  departableVisits?: { visits: Visit[] };
  scannedTripOrVisitNumber?: string | null;
  search?: string | null;
  selectedSegment?: string;
}
type Visits = DataModel<{ visits: Visit[] } | undefined>;

export function ReceiveAndDepartTruckDialog(values: DialogValues<GateValues>): DialogView {
  const { receivableVisits, departableVisits, scannedTripOrVisitNumber, search } = values;
  values.receivableVisits = requestModel(VisitApi.getReceivableVisits({}));
  values.departableVisits = requestModel(VisitApi.getDepartableVisits({}));
  return dialogView({
    id: "receive-and-depart-truck-dialog",
    header: { title: "zib.receive-and-depart-truck-dialog.title" },
    markForGoBackAction: true,
    reads: [receivableVisits, departableVisits],
    onShow: () => [setDialogValue(scannedTripOrVisitNumber, ""), setDialogValue(search, "")],
    content: tabView({
      selectedTab: values.selectedSegment,
      tabs: [gateTab(values, receivableVisits, true), gateTab(values, departableVisits, false)],
    }),
  });
}

function gateTab(
  { scannedTripOrVisitNumber: scanned, search }: DialogValues<GateValues>,
  visits: Visits,
  arriving: boolean,
): Tab {
  const way = arriving ? "arrive" : "depart";
  return {
    id: `${way}-segment`,
    title: `zib.receive-and-depart-truck-dialog.${way}-segment.title`,
    content: [
      scanInput({
        id: `trip-visit-${way}-scan`,
        label: "zib.receive-and-depart-truck-dialog.scan-trip-visit.label",
        instruction: "zib.receive-and-depart-truck-dialog.scan-trip-visit.instruction",
        data: scanned,
        action: lookUpScannedVisit(scanned, visits, arriving),
      }),
      searchField({ id: "search", data: search }),
      list<Visit>({
        id: "visit-list",
        data: visits.member("visits"),
        filter: bound([search], (text) => (visit: Visit) => findsVisit(text, visit)),
        listItem: (visit) =>
          listItem({
            id: "visit",
            identifier: formatDisplayName(visit),
            title: displayNameOf(visit.trips?.[0]),
            subTitle: visit.licensePlate,
            timeInfo: momentText(arriving ? visit.estimatedArrival : visit.estimatedDeparture),
            action: openVisitDetails(arriving, visit),
          }),
      }),
    ],
  };
}

const openVisitDetails = (arriving: boolean, visit: Visit): Action =>
  openDialog({ dialog: VisitDetailsDialog, parameter: { arriving, visit } });

/** By its own number or that of its first trip. One that the list lacks may have been announced since. */
const lookUpScannedVisit = (
  scanned: DataModel<string | null | undefined>,
  list: Visits,
  arriving: boolean,
): Action =>
  callbackAction(() => {
    const find = () => {
      const visits = list.value?.visits ?? [];
      const number = scanned.value;
      return (
        visits.find(({ key }) => key === number) ??
        visits.find(({ trips }) => trips?.[0]?.key === number)
      );
    };
    const known = find();
    if (known) return openVisitDetails(arriving, known);
    return reloadDialogValue(list, {
      onSuccess: () => {
        const visit = find();
        return visit
          ? openVisitDetails(arriving, visit)
          : refuseScan(
              `zib.receive-and-depart-truck-dialog.scan-trip-visit-error.${arriving ? "arrival" : "departure"}.label`,
            );
      },
    });
  });

// ---- The truck in front of the gate

interface VisitParameters {
  arriving: boolean;
  visit: Visit;
}
const EditVisitDetailsModal = truckDataDialog("zib.edit-visit-details-modal.", {
  hasCarrier: true,
});

function VisitDetailsDialog(
  values: DialogValues<{ visit?: Visit }>,
  { arriving, visit: chosen }: VisitParameters,
): DialogView {
  const { visit } = values;
  const { key, code } = chosen;
  values.visit = requestModel(VisitApi.getVisit({ key }));
  whileThere(visit, formatDisplayName(chosen));
  return dialogView({
    id: "visit-details-dialog",
    header: {
      title: "zib.visit-details-dialog.title",
      ribbon: bound([visit], (loaded = chosen) => ({
        title: code,
        description: displayNameOf(loaded.carrier),
        color: "blue",
      })),
      contextMenu: {
        title: key,
        actions: [
          {
            id: "edit-truck-details",
            label: "zib.visit-details-dialog.context-menu.edit-truck-details.label",
            isEnabled: visit,
            action: openDialog({
              dialog: EditVisitDetailsModal,
              transition: "modal",
              parameter: { visit },
            }),
          },
        ],
      },
    },
    markForGoBackAction: true,
    reads: [visit],
    content: bound([visit], (loaded = chosen) =>
      visitFields(visit, loaded, {
        texts: "zib.visit-details-dialog.",
        number: outputField({
          id: "visit-number",
          label: "zib.visit-details-dialog.visit-number.label",
          value: key,
        }),
        trips: { header: "trip-list-header", list: "trip-list", texts: "zib." },
      }),
    ),
    footer: visitConfirmActionBar(visit, arriving),
  });
}

const visitConfirmActionBar = (visit: DataModel<Visit | undefined>, arriving: boolean): Control =>
  actionBar({
    id: "action-bar",
    actions: [
      {
        id: arriving ? "confirm-arrival" : "confirm-departure",
        label: `zib.visit-details-dialog.confirm-${arriving ? "arrival" : "departure"}.label`,
        primary: true,
        isEnabled: visit,
        action: callbackAction(() => {
          const loaded = visit.value;
          const isSkipped = hasAccessRight(
            roleAccessItemsModel().value,
            "ZIB.YMT.RECEIVEANDDEPART.SKIP_DEPART_CONFIRM",
          );
          if (!loaded) return;
          return !arriving && isSkipped
            ? departVisitAction(loaded, { departure: circumstance(now()), additionalData: [] })
            : openDialog({ dialog: ConfirmDataDialog, parameter: { arriving, visit: loaded } });
        }),
      },
    ],
  });

// ---- What has to be told

interface ConfirmDataValues extends CreatingValues {
  time?: string | null;
  positionsResponse?: { positions: Position[] };
  selectedPosition?: Position | null;
  additionalDataResponse?: { additionalData: AdditionalDataDefinition[] };
}

function ConfirmDataDialog(
  values: DialogValues<ConfirmDataValues>,
  { arriving, visit }: VisitParameters,
): DialogView {
  const { time, positionsResponse, selectedPosition, additionalDataResponse } = values;
  const way = arriving ? "arrival" : "departure";
  const fieldsOf = arriving
    ? VisitApi.getAdditionalDataForArrivalVisit
    : VisitApi.getAdditionalDataForDepartVisit;
  const opened = now();
  time.value = opened;
  values.additionalDataResponse = requestModel(fieldsOf({ visitKey: visit.key }));
  if (arriving)
    values.positionsResponse = requestModel(
      MasterDataApi.getPositionByType({ positionType: "truckposition" }),
    );
  observeActive([additionalDataResponse], (answer) => {
    initAdditionalDataValues(answer?.additionalData, values);
  });
  return dialogView({
    id: "confirm-data-dialog",
    header: { title: `zib.confirm-data-dialog.${way}.title`, subTitle: formatDisplayName(visit) },
    readonly: values.unanswered,
    reads: [whileMissing(additionalDataResponse), whileMissing(positionsResponse)],
    content: bound([additionalDataResponse], (answer) => [
      dateTimeInput({
        id: "arrival-time",
        label: `zib.confirm-data-dialog.${way}-time.label`,
        data: time,
        required: true,
      }),
      arriving &&
        select<Position>({
          id: "position",
          label: "zib.confirm-data-dialog.position.label",
          items: positionsResponse.member("positions"),
          title: formatDisplayName,
          data: selectedPosition,
          required: true,
        }),
      ...additionalDataControls(values, answer?.additionalData),
    ]),
    footer: confirmDataActionBar(values, arriving, visit, opened),
  });
}

const confirmDataActionBar = (
  values: DialogValues<ConfirmDataValues>,
  arriving: boolean,
  visit: Visit,
  opened: DateTime,
) => {
  const { time, selectedPosition, additionalDataResponse } = values;
  const way = arriving ? "arrival" : "departure";
  const isTold = () => !!time.value && (!arriving || !!selectedPosition.value);
  return bound([time, selectedPosition], () =>
    actionBar({
      id: "action-bar",
      actions: [
        creatingButton(values, {
          id: "confirm",
          label: `zib.confirm-data-dialog.confirm-${way}.label`,
          primary: true,
          // Before they are known, nobody can tell what the office asks for.
          isEnabled: additionalDataResponse,
          // What is missing above all is named; the rest is marked.
          useDialogValidation: isTold(),
          create: callbackAction(() => {
            if (!isTold())
              return showToast({
                message: `zib.confirm-data-dialog.confirm-${way}-error.label`,
                type: "ERROR",
              });
            const told = time.value!;
            const at = told === opened ? circumstance(told) : told;
            const additionalData = collectFields(
              values,
              additionalDataResponse.value?.additionalData,
            );
            return arriving
              ? receiveVisitAction(visit, {
                  arrival: at,
                  position: selectedPosition.value!.code,
                  additionalData,
                })
              : departVisitAction(visit, { departure: at, additionalData });
          }),
        }),
      ],
    }),
  );
};

// ---- Sending it

/** On the tab where the next truck waits. */
const backToGate = (message: string): Action => [
  returnToDialog({ dialogId: "receive-and-depart-truck-dialog" }),
  showToast({ message }),
];

const receiveVisitAction = (
  { key, driver, licensePlate }: Visit,
  told: {
    arrival: DateTime | Readable<DateTime>;
    position: string;
    additionalData: AdditionalDataValue[];
  },
): Action =>
  runRequest({
    request: VisitApi.receiveVisit({ request: { visitKey: key, driver, licensePlate, ...told } }),
    onSuccess: backToGate("zib.confirm-data-dialog.success-receive-message.label"),
  });

function departVisitAction(
  { key, driver, licensePlate, arrival }: Visit,
  told: { departure: DateTime | Readable<DateTime>; additionalData: AdditionalDataValue[] },
): Action {
  const departure = typeof told.departure === "string" ? told.departure : told.departure.value;
  // Offices write times with zones of their own.
  if (arrival && Date.parse(arrival) > Date.parse(departure))
    return showToast({
      message: "zib.confirm-data-dialog.departue-before-arrival-error.label",
      type: "ERROR",
    });
  return runRequest({
    request: VisitApi.departVisit({ request: { visitKey: key, driver, licensePlate, ...told } }),
    onSuccess: backToGate("zib.confirm-data-dialog.success-depart-message.label"),
  });
}
