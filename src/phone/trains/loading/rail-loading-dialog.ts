import { displayVin, formatDisplayName } from "#library/formatters.ts";
import { splitIntoRows } from "#library/lists.ts";
import { loadedCount } from "#library/trains/loaded-units.ts";
import { levelNumbers, numberOfLevels, placeOfWagon } from "#library/trains/wagons.ts";
import { PositionInputPopover } from "#library/visits/scan-questions.ts";
import { onceAllAreBooked } from "#library/visits/scanned-vehicle.ts";
import {
  type Action,
  actionSequence,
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
import {
  finishQuestion,
  RailLoading,
  type RailLoadingTrain,
  type RailLoadingValues,
  railLoadingId,
} from "./rail-loading.ts";
import { RailLoadingVinDetailsDialog } from "./rail-loading-vin-details-dialog.ts";

/** Railcar after railcar and level after level: where the next vehicle goes is worked out here. */
export function RailLoadingDialog(
  values: DialogValues<RailLoadingValues>,
  { train }: { train: RailLoadingTrain },
): DialogView {
  const loading = new RailLoading(values, train);
  const { visit, selectedWagon, selectedLevel, wagonsOnTrack } = train;
  return dialogView({
    id: railLoadingId,
    reads: [visit],
    header: {
      title: bound([visit], formatDisplayName),
      contextMenu: bound(
        [roleAccessItemsModel(), values.lastScannedHandlingUnit, selectedWagon, selectedLevel],
        () => trainMenu(loading),
      ),
    },
    content: [
      counters(loading),
      outputField({
        id: "currentWagon-destination",
        label: "zib.rail-loading-dialog.currentwagon-destination.label",
        value: bound(
          [selectedWagon],
          (wagon) => wagon?.destination?.name || wagon?.destination?.code || "",
        ),
      }),
      infoBox({
        id: "wagon-info-badge",
        color: "turquoise",
        title: bound([selectedWagon], (wagon) => wagon?.wagonInformation?.wagonNo),
        description: bound(
          [selectedWagon, wagonsOnTrack],
          (wagon, wagons) => `${placeOfWagon(wagons ?? [], wagon)}/${wagons?.length ?? 0}`,
        ),
      }),
      railLoadingPositionFields(loading),
      textLabel({ id: "scan-process-label", text: "zib.rail-loading-dialog.scan-process.label" }),
      scanInput({
        id: "scan-vehicle",
        label: "zib.rail-loading-dialog.scan.label",
        instruction: "zib.rail-loading-dialog.scan.description",
        data: values.scannedHandlingUnit,
        keepFocus: true,
        inTurn: true,
        action: loading.scan,
      }),
      ...scanResult(values),
    ],
    footer: [nextWagon(loading), cancelLoading(loading)],
  });
}

const counters = ({ values, train: { selectedWagon, selectedLevel } }: RailLoading): Control => {
  const { visitLoadingInformation } = values;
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
        bound([visitLoadingInformation, selectedWagon, selectedLevel], (loaded, wagon, level) =>
          wagon && level ? loadedCount(loaded, { wagon, level }) : 0,
        ),
      ),
      counter(
        "wagon",
        bound([visitLoadingInformation, selectedWagon], (loaded, wagon) =>
          wagon ? loadedCount(loaded, { wagon }) : 0,
        ),
      ),
      counter(
        "train",
        bound([visitLoadingInformation], (loaded) => loadedCount(loaded)),
      ),
    ],
  });
};

const railLoadingPositionFields = ({ train, beginLevel }: RailLoading): Control =>
  row({
    content: [
      select<number>({
        id: "rail-loading-level",
        label: "zib.rail-loading-dialog.level.label",
        sheetTitle: "zib.rail-loading-dialog.level.sheet-title",
        items: bound([train.visit], (visit) => levelNumbers(numberOfLevels(visit))),
        title: String,
        data: train.selectedLevel,
        required: true,
        onSelect: beginLevel,
      }),
      numberInput({
        id: "slot",
        label: "zib.tally-scan-restrictions-dialog.slot.label",
        data: train.slot,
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
        value: bound([train.selectedTrack], formatDisplayName),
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

/** Behind the codes that were read for the railcar on the screen, and before those that were read since. */
const nextWagon = (loading: RailLoading): Control => {
  const { nextWagonRests, displayAction } = loading.values;
  const { selectedWagon, selectedLevel, wagonsOnTrack } = loading.train;
  return linkButton({
    id: "next-wagon",
    label: "zib.rail-loading-dialog.next-wagon.button.label",
    hidden: bound([displayAction], (offered) => offered === "UNLOAD"),
    isEnabled: bound(
      [nextWagonRests, selectedWagon, selectedLevel, wagonsOnTrack],
      (rests) => !rests && !!loading.next,
    ),
    inTurn: true,
    action: callbackAction(() => loading.leave("next")),
  });
};

const cancelLoading = (loading: RailLoading): Control => {
  const { displayAction, lastScannedHandlingUnit } = loading.values;
  return button({
    id: "cancel-loading",
    label: "zib.cancel-loading",
    destructive: true,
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
  const rights = roleAccessItemsModel().value;
  const handlingUnit = loading.values.lastScannedHandlingUnit.value;
  return {
    actions: [
      {
        id: "previous-wagon",
        label: "zib.rail-loading-dialog.context-menu.action.previous-wagon",
        isEnabled: !!loading.previous,
        action: unlessAtWork(callbackAction(() => loading.leave("previous"))),
      },
      !!handlingUnit &&
        hasAccessRight(rights, "ZIB.YMT.RAIL_LOADER.VIN_DETAILS") && {
          id: "show-vin-details",
          label: "zib.rail-loading-dialog.context-menu.action.how-vin-details",
          action: openDialog({ dialog: RailLoadingVinDetailsDialog, parameter: { handlingUnit } }),
        },
      {
        id: "complete-visit",
        label: "zib.rail-loading-dialog.context-menu.action.complete-visit",
        action: complete(loading, "complete-visit"),
      },
      hasAccessRight(rights, "ZIB.YMT.RAIL_LOADER.VISIT_COMPLETE_AND_SET_LEFT") && {
        id: "complete-and-set-left",
        label: "zib.rail-loading-dialog.context-menu.action.complete-visit-and-set-left",
        action: complete(loading, "complete-visit-and-set-left", VisitApi.visitLeft),
      },
    ],
  };
}

/** A visit that is complete already is not completed again when only its departure has failed. */
const complete = (
  loading: RailLoading,
  done: "complete-visit" | "complete-visit-and-set-left",
  ...more: (typeof VisitApi.visitLeft)[]
): Action =>
  unlessAtWork(
    onceAllAreBooked(
      callbackAction(() => {
        const { key: visitKey } = loading.visit;
        const commands = [VisitApi.completeVisit, ...more].map((command) =>
          command({ visitKey, request: {} }),
        );
        const series = commandSeries(commands, {
          onSuccess: [
            returnToDialog({ dialogId: "tally-configuration-dialog" }),
            showToast({
              message: `zib.rail-loading-dialog.${done}.toast.success.message`,
              type: "SUCCESS",
            }),
          ],
        });
        return actionSequence([series], {
          confirmation: finishQuestion(loading.openCount, done),
        });
      }),
    ),
  );
