import { displayVin, formatDisplayName } from "#library/formatters.ts";
import { splitIntoRows } from "#library/lists.ts";
import {
  levelNumbers,
  nextPlace,
  numberOfLevels,
  placeOfWagon,
  previousPlace,
} from "#library/trains/wagons.ts";
import { PositionInputPopover } from "#library/visits/scan-questions.ts";
import {
  type Action,
  bound,
  button,
  type ContextMenu,
  type Control,
  callbackAction,
  column,
  commandSeries,
  type DialogValues,
  type DialogView,
  dialogView,
  featureFlagModel,
  hasAccessRight,
  infoBox,
  linkButton,
  modelOf,
  numberInput,
  openDialog,
  openPopover,
  outputField,
  returnToDialog,
  roleAccessItemsModel,
  row,
  scanInput,
  select,
  showToast,
  textLabel,
  unlessAtWork,
} from "#platform";
import { FeatureFlag } from "#services/session/session.ts";
import { VisitApi } from "#services/visits/visit-api.ts";
import type { Visit } from "#services/visits/visits.ts";
import type { RailLoadingParameters } from "../../tally/train-set-up.ts";
import { loadedCount } from "./loaded-units.ts";
import { RailLoading, type RailLoadingValues, railLoadingId } from "./rail-loading.ts";
import { RailLoadingVinDetailsDialog } from "./rail-loading-vin-details-dialog.ts";

/** Railcar after railcar and level after level: where the next vehicle goes is worked out here. */
export function RailLoadingDialog(
  values: DialogValues<RailLoadingValues>,
  parameters: RailLoadingParameters,
): DialogView {
  const loading = new RailLoading(values, parameters);
  const { scannedHandlingUnit, currentWagon, selectedLevel } = values;
  return dialogView({
    id: railLoadingId,
    reads: [values.visit],
    header: {
      title: bound([values.visit], formatDisplayName),
      contextMenu: bound(
        [roleAccessItemsModel(), values.lastScannedHandlingUnit, currentWagon, selectedLevel],
        () => trainMenu(loading),
      ),
    },
    content: [
      counters(values),
      outputField({
        id: "currentWagon-destination",
        label: "zib.rail-loading-dialog.currentwagon-destination.label",
        value: bound(
          [currentWagon],
          ({ destination }) => destination?.name || destination?.code || "",
        ),
      }),
      infoBox({
        id: "wagon-info-badge",
        color: "turquoise",
        title: bound([currentWagon], ({ wagonInformation }) => wagonInformation?.wagonNo),
        description: bound(
          [currentWagon, values.wagonsByTrack],
          (wagon, wagons) => `${placeOfWagon(wagons, wagon)}/${wagons.length}`,
        ),
      }),
      railLoadingPositionFields(loading),
      textLabel({ id: "scan-process-label", text: "zib.rail-loading-dialog.scan-process.label" }),
      scanInput({
        id: "scan-vehicle",
        label: "zib.rail-loading-dialog.scan.label",
        instruction: "zib.rail-loading-dialog.scan.description",
        data: scannedHandlingUnit,
        keepFocus: true,
        action: loading.scan,
      }),
      ...scanResult(values),
    ],
    footer: [nextWagon(loading), cancelLoading(loading)],
  });
}

const counters = ({
  visitLoadingInformation,
  currentWagon,
  selectedLevel,
}: DialogValues<RailLoadingValues>): Control => {
  const counter = (name: string, value: Parameters<typeof outputField>[0]["value"]) =>
    outputField({
      id: `on-${name}-counter`,
      label: `zib.rail-loading-dialog.on-${name}-counter.label`,
      value,
    });
  return row({
    content: [
      counter(
        "level",
        bound([visitLoadingInformation, currentWagon, selectedLevel], (loaded, wagon, level) =>
          loadedCount(loaded, { wagon, level }),
        ),
      ),
      counter(
        "wagon",
        bound([visitLoadingInformation, currentWagon], (loaded, wagon) =>
          loadedCount(loaded, { wagon }),
        ),
      ),
      counter(
        "train",
        bound([visitLoadingInformation], (loaded) => loadedCount(loaded)),
      ),
    ],
  });
};

const railLoadingPositionFields = ({ values, visit, track }: RailLoading): Control =>
  row({
    content: [
      select<number>({
        id: "rail-loading-level",
        label: "zib.rail-loading-dialog.level.label",
        sheetTitle: "zib.rail-loading-dialog.level.sheet-title",
        items: levelNumbers(numberOfLevels(visit)),
        title: String,
        data: values.selectedLevel,
        required: true,
      }),
      numberInput({
        id: "slot",
        label: "zib.tally-scan-restrictions-dialog.slot.label",
        data: values.selectedSlot,
        min: 1,
        decimals: 0,
        hidden: bound(
          [featureFlagModel(FeatureFlag.RAILLOADINGENABLESLOTRECORDING)],
          (isRecorded) => !isRecorded,
        ),
      }),
      outputField({
        id: "rail-loading-track",
        label: "zib.rail-loading-dialog.track.label",
        value: formatDisplayName(track),
      }),
    ],
  });

const colors = { SUCCESS: "success", WARNING: "warning", ERROR: "error" } as const;

const scanResult = ({
  scanResultStr,
  scanResultType,
  lastScannedHandlingUnit,
  scanAdditionalInformation,
}: DialogValues<RailLoadingValues>): Control[] => [
  infoBox({
    id: "scan-result-info-badge",
    color: bound([scanResultType], (type) => type && colors[type]),
    title: scanResultStr,
    hidden: bound([scanResultType], (type) => !type),
  }),
  row({
    hidden: bound([lastScannedHandlingUnit], (unit) => !unit),
    content: [
      outputField({
        id: "last-scanned-vin",
        label: "zib.rail-loading-dialog.last-scanned.vin.label",
        value: bound([lastScannedHandlingUnit], (unit) => displayVin(formatDisplayName(unit))),
      }),
      outputField({
        id: "last-scanned-vin-destination",
        label: "zib.rail-loading-dialog.destination.label",
        value: bound([lastScannedHandlingUnit], (unit) => formatDisplayName(unit?.nextDestination)),
      }),
    ],
  }),
  row({
    content: bound([scanAdditionalInformation], (lines) =>
      splitIntoRows(
        (lines ?? []).map(({ label, value }, index) =>
          outputField({ id: `additional-info-${index}`, label, value }),
        ),
        2,
      ).map((content) => column({ content })),
    ),
  }),
];

// ---- Footer

/** Codes that wait were read for the railcar on the screen: nobody steps on before they are through. */
const nextWagon = (loading: RailLoading): Control => {
  const { currentWagon, selectedLevel, nextWagonRests, displayAction } = loading.values;
  return linkButton({
    id: "next-wagon",
    label: "zib.rail-loading-dialog.next-wagon.button.label",
    hidden: bound([displayAction], (offered) => offered === "UNLOAD"),
    isEnabled: bound(
      [nextWagonRests, currentWagon, selectedLevel],
      (rests) => !rests && !!nextPlace(loading.walk, loading.place),
    ),
    action: unlessAtWork(callbackAction(loading.goOn)),
  });
};

const cancelLoading = (loading: RailLoading): Control => {
  const { displayAction, lastScannedHandlingUnit } = loading.values;
  return button({
    id: "cancel-loading",
    label: "zib.cancel-loading",
    primary: true,
    hidden: bound([displayAction], (offered) => offered !== "UNLOAD"),
    action: callbackAction(() => {
      const unit = lastScannedHandlingUnit.value;
      const answer = modelOf<string | null | undefined>(undefined);
      return (
        unit &&
        openPopover({
          popover: PositionInputPopover,
          parameters: {
            answer,
            lastScanned: unit.key,
            confirm: callbackAction(() => loading.cancel(unit, answer.value ?? "")),
          },
          onSuccess: showToast({ message: "zib.cancel-loading.success", type: "SUCCESS" }),
        })
      );
    }),
  });
};

// ---- Menu

function trainMenu(loading: RailLoading): ContextMenu {
  const { visit, values } = loading;
  const rights = roleAccessItemsModel().value;
  const handlingUnit = values.lastScannedHandlingUnit.value;
  return {
    actions: [
      hasAccessRight(rights, "ZIB.YMT.RAIL_LOADER.VISIT_COMPLETE_AND_SET_LEFT") && {
        id: "complete-and-set-left",
        label: "zib.rail-loading-dialog.context-menu.action.complete-visit-and-set-left",
        action: complete(visit, "complete-visit-and-set-left", VisitApi.visitLeft),
      },
      {
        id: "complete-visit",
        label: "zib.rail-loading-dialog.context-menu.action.complete-visit",
        action: complete(visit, "complete-visit"),
      },
      {
        id: "previous-wagon",
        label: "zib.rail-loading-dialog.context-menu.action.previous-wagon",
        isEnabled: !!previousPlace(loading.walk, loading.place),
        action: unlessAtWork(callbackAction(loading.goBack)),
      },
      !!handlingUnit &&
        hasAccessRight(rights, "ZIB.YMT.RAIL_LOADER.VIN_DETAILS") && {
          id: "show-vin-details",
          label: "zib.rail-loading-dialog.context-menu.action.how-vin-details",
          action: openDialog({ dialog: RailLoadingVinDetailsDialog, parameter: { handlingUnit } }),
        },
    ],
  };
}

/** A visit that is complete already is not completed again when only its departure has failed. */
const complete = (
  { key: visitKey }: Visit,
  done: string,
  ...more: (typeof VisitApi.visitLeft)[]
): Action =>
  unlessAtWork(
    commandSeries(
      [VisitApi.completeVisit, ...more].map((command) => command({ visitKey, request: {} })),
      {
        onSuccess: [
          returnToDialog({ dialogId: "tally-configuration-dialog" }),
          showToast({
            message: `zib.rail-loading-dialog.${done}.toast.success.message`,
            type: "SUCCESS",
          }),
        ],
      },
    ),
  );
