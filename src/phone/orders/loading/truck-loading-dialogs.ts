// Vehicles are scanned onto a truck, one by one, until it is full.
import { formatDisplayName } from "#library/formatters.ts";
import {
  actionBar,
  afterWork,
  badge,
  beside,
  bound,
  type ContextMenu,
  type Control,
  callbackAction,
  type DialogValues,
  type DialogView,
  dialogView,
  formatDateTime,
  list,
  listItem,
  momentText,
  openDialog,
  playFeedback,
  readAgain,
  reportFailure,
  requestModel,
  row,
  runRequest,
  scanInput,
  setDialogValue,
  text,
  textLabel,
} from "#platform";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import { TruckApi } from "#services/visits/truck-api.ts";
import type { Visit } from "#services/visits/visits.ts";

export function TruckLoadingOverviewDialog(
  values: DialogValues<{ truckResponse?: { visits: Visit[] } }>,
): DialogView {
  const { truckResponse } = values;
  values.truckResponse = requestModel(TruckApi.getTrucksForVinLoading({}));
  return dialogView({
    id: "truck-loading-overview-dialog",
    header: { title: "zib.truck.loading-overview.title" },
    reads: [truckResponse],
    content: list<Visit>({
      id: "zib-truck-loading-overview-list",
      data: truckResponse.member("visits"),
      listItem: (truck) =>
        listItem({
          id: `truck-${truck.key}`,
          identifier: truck.key,
          title: truck.tour?.carrier?.name,
          shortText: truck.tour?.endLocation?.name,
          timeInfo: momentText(truck.arrival),
          action: openDialog({ dialog: TruckLoadingDetailDialog, parameter: { truck } }),
        }),
    }),
  });
}

const vehicleRow = (
  { key, make, model, color }: HandlingUnit,
  contextMenu?: ContextMenu,
): Control =>
  listItem({
    id: `loaded-${key}`,
    identifier: key,
    title: [make, model].filter(Boolean).join(" "),
    shortText: color,
    contextMenu,
  });

export function TruckLoadingDetailDialog(
  values: DialogValues<{
    loadedVinsResponse?: { loadedVins?: HandlingUnit[] };
    scannedCode?: string | null;
  }>,
  { truck: visit }: { truck: Visit },
): DialogView {
  const { loadedVinsResponse, scannedCode } = values;
  const truck = visit.key;
  values.loadedVinsResponse = requestModel(TruckApi.getLoadedVins({ truck }));

  /** The truck may be finished before the list has been read. */
  const noteLoaded = (key: string) =>
    callbackAction(() => {
      const { value: answer } = loadedVinsResponse;
      const others = answer?.loadedVins?.filter((one) => one.key !== key) ?? [];
      return answer && setDialogValue(loadedVinsResponse, { loadedVins: [...others, { key }] });
    });
  const add = callbackAction(() => {
    const vin = scannedCode.value;
    return (
      vin &&
      runRequest({
        request: TruckApi.addVinToTruck({ truck, vin }),
        confirmation: {
          title: "zib.truck-loading-detail.confirm-add.title",
          message: text("zib.truck-loading-detail.confirm-add.label", vin),
          confirmLabel: "zib.truck-loading-detail.confirm-add-button.label",
        },
        onSuccess: [
          noteLoaded(vin),
          beside(readAgain),
          playFeedback({
            sound: "SUCCESS",
            userFeedback: {
              message: "zib.truck-loading-detail.scan-vin.success",
              type: "SUCCESS",
            },
          }),
        ],
        onError: (failure) => [
          playFeedback({ sound: "ERROR", vibrate: true }),
          reportFailure(failure),
        ],
      })
    );
  });
  const remove = ({ key: vin }: HandlingUnit) =>
    runRequest({
      request: TruckApi.removeVinFromTruck({ truck, vin }),
      confirmation: {
        title: "zib.truck-loading-detail.confirm-remove.title",
        message: "zib.truck-loading-detail.confirm-remove.label",
        confirmLabel: "zib.truck-loading-detail.confirm-remove-button.label",
        destructive: true,
      },
    });
  const finish = callbackAction(() =>
    runRequest({
      request: TruckApi.finishTruckLoading({ truck }),
      onSuccess: callbackAction(() =>
        openDialog({
          dialog: TruckLoadingFinishDialog,
          transition: "replace",
          parameter: { truck: visit, vins: loadedVinsResponse.value?.loadedVins ?? [] },
        }),
      ),
    }),
  );

  return dialogView({
    id: "truck-loading-detail-dialog",
    reads: [loadedVinsResponse],
    header: { title: truck },
    content: [
      scanInput({
        id: "truck-loading-detail.scan-vin",
        label: "zib.truck-loading-detail.scan.label",
        instruction: "zib.truck-loading-detail.scan.instruction",
        data: scannedCode,
        fillsList: true,
        keepFocus: true,
        action: add,
      }),
      textLabel({
        id: "zib-truck-loading-detail-vin-list-header",
        text: "zib.truck-loading-detail.header",
        count: bound(
          [loadedVinsResponse],
          (answer) => answer && String(answer.loadedVins?.length ?? 0),
        ),
      }),
      list<HandlingUnit>({
        id: "zib-truck-loading-detail-vin-list",
        data: loadedVinsResponse.member("loadedVins"),
        listItem: (unit) =>
          vehicleRow(unit, {
            title: unit.key,
            actions: [
              {
                id: "zib-truck-loading-detail-remove-vin",
                label: "zib.truck-loading-detail.vin.context.remove.label",
                destructive: true,
                action: remove(unit),
              },
            ],
          }),
      }),
    ],
    footer: actionBar({
      id: "checklist-complete-action-bar",
      actions: [
        {
          id: "truck-loading-detail-finish-button",
          label: "zib.truck-loading-detail.finish-button.label",
          primary: true,
          // The driver reads first that nobody knows of the last vehicle.
          action: afterWork((isUnanswered) => !isUnanswered && finish),
        },
      ],
    }),
  });
}

/** What the truck leaves with. */
function TruckLoadingFinishDialog(
  _: DialogValues<object>,
  { truck: { key, tour, arrival }, vins }: { truck: Visit; vins: readonly HandlingUnit[] },
): DialogView {
  return dialogView({
    id: "truck-loading-finish-dialog",
    header: {
      title: key,
      ribbon: {
        title: tour?.carrier && formatDisplayName(tour.carrier),
        description: tour?.endLocation && formatDisplayName(tour.endLocation),
        color: "green",
      },
    },
    content: [
      row({
        content: [
          badge({
            id: "badge-status",
            value: "zib.truck-loading-finish.badge.value",
            color: "green",
          }),
          badge({ id: "badge-time", value: formatDateTime(arrival), color: "light-grey" }),
        ],
      }),
      textLabel({
        id: "zib-truck-loading-finish-vin-list-header",
        text: "zib.truck-loading-detail.header",
        count: String(vins.length),
      }),
      list<HandlingUnit>({
        id: "zib-truck-loading-finish-vin-list",
        data: vins,
        listItem: (unit) => vehicleRow(unit),
      }),
    ],
  });
}
