// From the vehicles on a load lane to a dealer's tour with its papers.
import { showSuccessToast } from "#library/commands.ts";
import { displayNameOf, formatDisplayName } from "#library/formatters.ts";
import { matchesSearch } from "#library/search.ts";
import {
  type Action,
  actionBar,
  type BackendRequest,
  type ButtonOptions,
  bound,
  type Confirmation,
  type Control,
  callbackAction,
  closeDialog,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  globalValues,
  list,
  listItem,
  localStorageValue,
  observe,
  openDialog,
  requestModel,
  returnToDialog,
  runRequest,
  type SortableGroup,
  setDialogValue,
  sortableList,
  textInput,
  textLabel,
} from "#platform";
import { findSame } from "#platform/views/matching.ts";
import type { Location } from "#services/master-data/positions.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import { type LoadLane, LoadLaneApi } from "#services/visits/load-lane-api.ts";
import { type Tour, TourApi } from "#services/visits/tour-api.ts";
import { badgeAdditionalDataFormatter, nextDestinationOf } from "./lane-vehicles.ts";

// ---- Which lane?

interface SelectLoadLaneValues {
  userLocation?: Location;
  loadLanesResponse?: { loadLanes: LoadLane[] };
  search?: string | null;
}

export function TourCreationSelectLoadLaneDialog(
  values: DialogValues<SelectLoadLaneValues>,
): DialogView {
  const { userLocation, loadLanesResponse } = values;
  values.userLocation = localStorageValue<Location>("userLocation");
  values.loadLanesResponse = requestModel(
    LoadLaneApi.getLoadLaneByLocation({ location: userLocation.member("key") as never }),
  );
  return dialogView({
    id: "tour-creation-select-load-lane",
    header: { title: "zib.tour-creation-select-load-lane-dialog.title" },
    markForGoBackAction: true,
    reads: [loadLanesResponse],
    content: loadLaneListContent(values),
  });
}

const loadLaneListContent = ({
  loadLanesResponse,
  search,
}: DialogValues<SelectLoadLaneValues>): Control[] => [
  textLabel({
    id: "load-lane-list-header",
    text: "zib.tour-creation-select-load-lane-dialog.load-lane-list.header",
  }),
  textInput({
    id: "load-lane-search",
    type: "search",
    label: "zib.tour-creation-select-load-lane-dialog.searchbar.title",
    data: search,
  }),
  list<LoadLane>({
    id: "load-lane-list",
    data: loadLanesResponse.member("loadLanes"),
    filter: bound(
      [search],
      (text) => (lane: LoadLane) =>
        lane.isReady && matchesSearch(text, displayNameOf(lane), lane.code),
    ),
    listItem: (lane) =>
      listItem({
        id: "load-lane",
        title: formatDisplayName(lane),
        subTitle: nextDestinationOf(lane),
        quantity: lane.handlingUnits?.length || undefined,
        readState: "UNREAD",
        highlighted: lane.isTourFinalized,
        highlightColor: lane.isTourFinalized ? "green" : undefined,
        action: openDialog({
          dialog: TourCreationDetailsDialog,
          parameter: { loadLaneCode: lane.code },
        }),
      }),
  }),
];

// ---- Its vehicles and their tour

const badgesOf = badgeAdditionalDataFormatter(({ key, name }, value) =>
  name === "Printed"
    ? { id: key, value, color: "green", icon: "check" }
    : { id: key, value, color: "light-orange" },
);

/** The place in the loading order counts from 1. */
const tourVehicleListItem = (lane: LoadLane, unit: HandlingUnit, index: number): Control =>
  listItem({
    id: "vehicle",
    title: [unit.make, unit.model].filter(Boolean).join(" "),
    subTitle: unit.color,
    identifier: formatDisplayName(unit),
    timeInfo: String(index + 1),
    shortText: nextDestinationOf(lane),
    tags: bound([globalValues.huAdditionalInformation], (all) => badgesOf(all, unit)),
  });

interface TourDetailsValues {
  loadLane?: LoadLane;
  tourCode?: string;
  tourResponse?: { tour?: Tour };
}
type Values = DialogValues<TourDetailsValues>;
const texts = "zib.tour-creation-details-dialog.";

export const tourCodeOf = ({ handlingUnits = [] }: LoadLane) =>
  handlingUnits.map(({ tour }) => tour).find(Boolean);

function TourCreationDetailsDialog(
  values: Values,
  { loadLaneCode }: { loadLaneCode: string },
): DialogView {
  const { loadLane, tourCode } = values;
  values.loadLane = requestModel(LoadLaneApi.getLoadLane({ loadLaneCode }));
  observe([loadLane], (lane) => {
    tourCode.value = lane && tourCodeOf(lane);
  });
  values.tourResponse = requestModel(TourApi.getTour({ tourCode: tourCode as never }), {
    dependsOn: [tourCode],
    loadDataCondition: (code) => code,
  });
  return dialogView({
    id: "tour-creation-details",
    header: {
      title: bound([loadLane], (lane) => displayNameOf(lane) || loadLaneCode),
      contextMenu: {
        title: `${texts}context-menu.title`,
        actions: [reorderVehicles(values)],
      },
    },
    reads: [loadLane, values.tourResponse],
    content: tourVehicleListContent(loadLane),
    footer: bound([loadLane, tourCode, values.tourResponse], (lane, code, answer) =>
      actionBar({
        id: "tour-creation-action-bar",
        actions: [
          lane && {
            primary: true,
            ...tourAction(lane, code, answer?.tour),
          },
        ],
      }),
    ),
  });
}

const tourVehicleListContent = (loadLane: DataModel<LoadLane | undefined>): Control[] => [
  textLabel({
    id: "vehicle-list-header",
    text: `${texts}vehicle-list.header`,
    count: bound([loadLane], (lane) => lane?.handlingUnits?.length ?? 0),
  }),
  list<HandlingUnit>({
    id: "vehicle-list",
    data: loadLane.member("handlingUnits"),
    listItem: (unit, index) => tourVehicleListItem(loadLane.value!, unit, index),
  }),
];

const reorderVehicles = ({ loadLane, tourCode }: Values): ButtonOptions => ({
  id: "reorder-vehicles-action",
  label: `${texts}reorder-vehicles-action.label`,
  primary: true,
  isEnabled: bound([loadLane, tourCode], (lane, code) => !!lane && !code),
  disabledDescription: `${texts}reorder-vehicles-action.disabled-description`,
  action: openDialog({
    dialog: TourCreationReorderVehiclesDialog,
    transition: "modal",
    parameter: { loadLane },
  }),
});

// ---- The one step that comes next

const isWithoutPapers = ({ additionalData }: HandlingUnit) =>
  !!additionalData?.length && !additionalData.some(({ value }) => value === "Printed");

/** A tour is created, gets its papers, and is closed. */
function tourAction(
  { code, handlingUnits = [] }: LoadLane,
  tourCode: string | undefined,
  tour: Tour | undefined,
): ButtonOptions {
  const step = (
    name: "create-tour" | "print-documents" | "finalize-tour",
    request: BackendRequest<void>,
    next?: Action,
    question?: Confirmation,
  ) => ({
    id: `${name}-action`,
    label: `${texts}${name}-action.label`,
    action: runRequest({
      request,
      confirmation: question,
      onSuccess: showSuccessToast(`${texts}${name}-action.success.message`, next),
    }),
  });

  if (!tourCode)
    return step("create-tour", TourApi.createTourFromLoadLane({ request: { loadLaneCode: code } }));
  if (handlingUnits.some(isWithoutPapers))
    return step("print-documents", TourApi.completeDealerTour({ loadLane: code }));
  const known = tour?.code === tourCode ? tour : undefined;
  return {
    ...step("finalize-tour", TourApi.finalizeTour({ tourCode }), returnToDialog(), {
      title: `${texts}finalize-tour-action.confirm.title`,
      message: `${texts}finalize-tour-action.confirm.message`,
      confirmLabel: `${texts}finalize-tour-action.confirm.button.ok`,
      cancelLabel: `${texts}finalize-tour-action.confirm.button.cancel`,
    }),
    isEnabled: known?.tourStatus === "CREATED",
    disabledDescription: known && `${texts}finalize-tour-action.disabled-description`,
  };
}

// ---- The loading order

interface ReorderValues {
  data: SortableGroup<HandlingUnit>[];
}

/** Somebody may have put a vehicle on the lane meanwhile, or taken one off: the others stay as the user has sorted them. */
const sortedAsBefore = (before: readonly HandlingUnit[], now: readonly HandlingUnit[]) => [
  ...before.flatMap((unit) => findSame(now, unit) ?? []),
  ...now.filter((unit) => !findSame(before, unit)),
];

function TourCreationReorderVehiclesDialog(
  { data }: DialogValues<ReorderValues>,
  { loadLane }: { loadLane: DataModel<LoadLane | undefined> },
): DialogView {
  const vehicles = () => (data.value ?? []).flatMap(({ items }) => items);
  observe(
    [loadLane],
    (lane) =>
      setDialogValue(data, [
        {
          id: "vehicle-list",
          title: "zib.tour-creation-reorder-vehicles-dialog.vehicle-list.title",
          items: sortedAsBefore(vehicles(), lane?.handlingUnits ?? []),
        },
      ]),
    { atStart: true },
  );
  return dialogView({
    id: "tour-creation-reorder-vehicles",
    header: {
      title: "zib.tour-creation-reorder-vehicles-dialog.title",
      subTitle: bound([loadLane], formatDisplayName),
    },
    reads: [loadLane],
    content: sortableList<HandlingUnit>({
      id: "vehicle-reorder-list",
      data,
      listItem: (unit, index) => tourVehicleListItem(loadLane.value!, unit, index),
    }),
    footer: actionBar({
      id: "footer",
      actions: [
        {
          id: "save-changes",
          label: "zib.tour-creation-reorder-vehicles-dialog.save-changes.label",
          primary: true,
          action: callbackAction(() =>
            runRequest({
              request: LoadLaneApi.loadLaneAddHandlingUnits({
                request: {
                  loadLaneCode: loadLane.value!.code,
                  handlingUnitCodes: vehicles().map(({ key }) => key),
                },
              }),
              onSuccess: showSuccessToast(undefined, closeDialog()),
            }),
          ),
        },
      ],
    }),
  });
}
