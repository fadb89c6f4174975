import { formatDisplayName } from "#library/formatters.ts";
import { nextPlace, placeOfWagon, wagonNow } from "#library/trains/wagons.ts";
import { isProblemIcon } from "#library/visits/tally-scan.ts";
import {
  type Action,
  actionBar,
  actionSequence,
  bound,
  type Confirmation,
  type Control,
  callbackAction,
  commandSeries,
  type DialogValues,
  type DialogView,
  dialogView,
  dropWaitingScans,
  infoBox,
  list,
  listItem,
  type Nothing,
  observe,
  openDialog,
  outputField,
  readBeside,
  reportFailure,
  requestModel,
  returnToDialog,
  row,
  runRequest,
  scanInput,
  setDialogValue,
  showToast,
  tabView,
  textLabel,
} from "#platform";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import {
  type TallyDisplayIcon,
  type TallyScanRequest,
  type TallyScanResult,
  VisitApi,
} from "#services/visits/visit-api.ts";
import type { LoadingDirection, Trip, Visit } from "#services/visits/visits.ts";
import { VinDetailsDialog } from "../../openers.ts";
import type { YzfRailLoadingParameters } from "../../tally/train-set-up.ts";
import { tellGone } from "./rail-loading.ts";
import { RailLoadingRefuseDialog } from "./rail-loading-refuse-dialog.ts";

interface YzfRailLoadingValues {
  visit?: Visit;
  wagonsOnTrack?: Trip[];
  selectedWagon?: Trip;
  /** Accepted by the backend since this railcar's turn came. */
  markedVins: string[];
  scannedStr?: string | null;
  scanResultStr?: string;
  scanResultType?: TallyDisplayIcon;
  /** Its vehicle belongs to the railcar on the screen: nobody goes on before. */
  isScanOpen?: boolean;
  /** Its answer got lost: perhaps the vehicle is on this railcar. */
  unanswered?: TallyScanRequest;
}
type Values = DialogValues<YzfRailLoadingValues>;

/** What each direction has for itself. */
const directions = {
  LOADING: {
    done: "LOADED",
    scan: VisitApi.handleOutgoingTallyScan,
    completeWagon: VisitApi.handleOutgoingWagonCompleted,
    list: "zib.loading-list",
    instruction: "zib.rail-loading-dialog.scan.description",
    known: "zib.rail-loading-dialog.scan-result-info-badge.vehicle-already-loaded.title",
    stillOpen: "zib.rail-loading-dialog.next-wagon.confirmation.message-load",
  },
  UNLOADING: {
    done: "ON_TERMINAL",
    scan: VisitApi.handleIncomingTallyScan,
    completeWagon: VisitApi.handleIncomingWagonCompleted,
    list: "zib.unloading-list",
    instruction: "zib.rail-loading-dialog.scan-unload.description",
    known: "zib.rail-loading-dialog.scan-result-info-badge.vehicle-already-unloaded.title",
    stillOpen: "zib.rail-loading-dialog.next-wagon.confirmation.message-unload",
  },
} as const;

const isConfirmed = ({ handlingUnitStatus }: HandlingUnit, direction: LoadingDirection) =>
  handlingUnitStatus === directions[direction].done;
const isDone = (unit: HandlingUnit, direction: LoadingDirection, marked: readonly string[]) =>
  isConfirmed(unit, direction) || marked.includes(unit.key);

/** Railcar after railcar is loaded or unloaded. The backend alone judges each vehicle. */
export function YzfRailLoadingDialog(
  values: Values,
  parameters: YzfRailLoadingParameters,
): DialogView {
  const { trainId, direction, location } = parameters;
  const { wagonsOnTrack, selectedWagon, markedVins, isScanOpen } = values;
  markedVins.value = [];
  values.visit = requestModel(
    VisitApi.getTrainAtLocation({ trainId, location: location?.key ?? "", direction }),
  );
  followTrain(values, parameters);
  const mayGoOn = bound([selectedWagon, isScanOpen], (wagon, isOpen) => !!wagon && !isOpen);

  return dialogView({
    id: "rail-loading-dialog",
    about: { record: selectedWagon, list: wagonsOnTrack },
    reads: [values.visit],
    header: {
      title: bound([values.visit], (train) => train && formatDisplayName(train)),
      contextMenu: {
        title: "zib.rail-loading-dialog.context-menu.title",
        actions: [
          {
            id: "complete-and-set-left",
            label: "zib.rail-loading-dialog.context-menu.action.complete-visit-and-set-left",
            isEnabled: mayGoOn,
            action: settled(values, direction, completeTrainAction(values, parameters)),
          },
        ],
      },
    },
    content: tabView({
      tabs: [
        {
          id: "wagon-overview",
          title: "zib.wagon-overview",
          content: wagonOverviewContent(values, parameters),
        },
        {
          id: "loading",
          title: directions[direction].list,
          content: wagonLoadingListContent(values, parameters),
        },
      ],
    }),
    footer: actionBar({
      id: "rail-loading-action-bar",
      actions: [
        {
          id: "next-wagon",
          label: "zib.rail-loading-dialog.next-wagon.button.label",
          primary: true,
          isEnabled: mayGoOn,
          action: settled(values, direction, nextWagonAction(values, direction)),
        },
      ],
    }),
  });
}

/** Keeps to the railcar on the screen, however often the train is read again. */
function followTrain(
  { visit, wagonsOnTrack, selectedWagon, markedVins, unanswered, scanResultType }: Values,
  { selectedTrack, selectedWagon: first }: YzfRailLoadingParameters,
) {
  observe([visit, selectedWagon], (train, before) => {
    if (!train) return;
    const wagons = (train.trips ?? []).filter(
      ({ position }) => position?.code === selectedTrack.code,
    );
    const read = before
      ? wagonNow(before, wagonsOnTrack.value ?? [], wagons)
      : (wagons.find(({ key }) => key === first) ?? wagons[0]);
    const wagon = read && withMarked(read, before, markedVins.value);
    return [
      // What was said and done there does not hold for the next one.
      before &&
        wagon?.key !== before.key && [
          setDialogValue(markedVins, []),
          setDialogValue(unanswered, undefined),
          setDialogValue(scanResultType, undefined),
          tellGone(before),
        ],
      setDialogValue(wagonsOnTrack, wagons),
      setDialogValue(selectedWagon, wagon),
    ];
  });
}

/** The office lists what nobody has planned once the railcar is reported. */
function withMarked(wagon: Trip, before: Trip | undefined, marked: readonly string[]): Trip {
  const { handlingUnits = [] } = wagon;
  const isListed = (unit: HandlingUnit) => handlingUnits.some(({ key }) => key === unit.key);
  const added = (before?.key === wagon.key && before.handlingUnits) || [];
  const missing = added.filter((unit) => marked.includes(unit.key) && !isListed(unit));
  return missing.length ? { ...wagon, handlingUnits: [...handlingUnits, ...missing] } : wagon;
}

// ---- A scan

const scanWagonUnit = (values: Values, direction: LoadingDirection): Action =>
  callbackAction(() => {
    const { scannedStr, visit, selectedWagon, markedVins, unanswered } = values;
    const handlingunit = scannedStr.value;
    const [train, wagon] = [visit.value, selectedWagon.value];
    if (!handlingunit || !train || !wagon) return;
    if (markedVins.value.includes(handlingunit))
      return showResult(values, directions[direction].known, "ERROR");
    const isRepeated = unanswered.value?.handlingunit === handlingunit;
    return [
      // The field of the other tab would still show it.
      setDialogValue(scannedStr, ""),
      settled(
        values,
        direction,
        !isRepeated &&
          sendScan(values, direction, { handlingunit, visit: train.key, tripkey: wagon.key }),
      ),
    ];
  });

const sendScan = (
  values: Values,
  direction: LoadingDirection,
  tallyScanRequest: TallyScanRequest,
  next?: Action | Nothing,
): Action => [
  setDialogValue(values.isScanOpen, true),
  runRequest({
    request: directions[direction].scan({ tallyScanRequest }),
    onSuccess: (answer) => [
      setDialogValue(values.isScanOpen, false),
      setDialogValue(values.unanswered, undefined),
      applyWagonScanResult(values, answer),
      !isProblemIcon(answer.displayIcon) && next,
    ],
    onError: (failure) => [
      setDialogValue(values.isScanOpen, false),
      setDialogValue(values.unanswered, failure.unreachable ? tallyScanRequest : undefined),
      reportFailure(failure),
      dropWaitingScans,
    ],
  }),
];

/** The railcar is reported with all its vehicles: one whose answer got lost is asked about before anything else follows. */
const settled = (values: Values, direction: LoadingDirection, next: Action | Nothing): Action =>
  callbackAction(() => {
    const open = values.unanswered.value;
    return open ? sendScan(values, direction, open, next) : next;
  });

/** The next verdict would cover a problem before anybody has read it. */
const showResult = (
  { scanResultStr, scanResultType }: Values,
  result: string | undefined,
  type: TallyDisplayIcon | undefined,
): Action => [
  setDialogValue(scanResultStr, result),
  setDialogValue(scanResultType, type),
  isProblemIcon(type) && dropWaitingScans,
];

function applyWagonScanResult(values: Values, answer: TallyScanResult): Action {
  const { selectedWagon, markedVins } = values;
  const { displayMessage, displayIcon, handlingunit: unit } = answer;
  const wagon = selectedWagon.value;
  const isUnplanned = unit && !wagon?.handlingUnits?.some(({ key }) => key === unit.key);
  return [
    showResult(values, displayMessage, displayIcon),
    isProblemIcon(displayIcon) && readBeside,
    displayIcon === "LOAD" &&
      wagon &&
      isUnplanned &&
      setDialogValue(selectedWagon, {
        ...wagon,
        handlingUnits: [...(wagon.handlingUnits ?? []), unit],
      }),
    (displayIcon === "LOAD" || displayIcon === "UNLOAD") &&
      unit &&
      setDialogValue(markedVins, [...markedVins.value, unit.key]),
  ];
}

// ---- A railcar is done

const wagonCompleted = (
  { markedVins }: Values,
  { key: visitKey }: Trip,
  direction: LoadingDirection,
) => directions[direction].completeWagon({ markedVins: markedVins.value, visitKey });

/** Asked while vehicles of the railcar are still open. */
const stillOpen = (
  { markedVins }: Values,
  { handlingUnits = [] }: Trip,
  direction: LoadingDirection,
): Confirmation | undefined =>
  handlingUnits.every((unit) => isDone(unit, direction, markedVins.value))
    ? undefined
    : {
        title: "zib.rail-loading-dialog.next-wagon.confirmation.title",
        message: directions[direction].stillOpen,
        confirmLabel: "zib.rail-loading-dialog.next-wagon.confirmation.continue",
        cancelLabel: "zib.rail-loading-dialog.next-wagon.confirmation.cancel",
      };

const nextWagonAction = (values: Values, direction: LoadingDirection): Action =>
  callbackAction(() => {
    const { wagonsOnTrack, selectedWagon, markedVins, scanResultType } = values;
    const wagon = selectedWagon.value;
    if (!wagon) return;
    const walk = { wagons: wagonsOnTrack.value ?? [], levels: 1 };
    const next = nextPlace(walk, { wagon, level: 1 })?.wagon;
    const step = next
      ? [
          setDialogValue(selectedWagon, next),
          setDialogValue(scanResultType, undefined),
          setDialogValue(markedVins, []),
          readBeside,
        ]
      : returnToDialog({ dialogId: "tally-scan-restrictions-dialog" });
    if (!markedVins.value.length) return step;
    return runRequest({
      request: wagonCompleted(values, wagon, direction),
      confirmation: stillOpen(values, wagon, direction),
      onSuccess: step,
    });
  });

/** The railcar on the screen is the last one. When only the train is refused, the railcar is not completed again. */
const completeTrainAction = (
  values: Values,
  { trainId, direction }: YzfRailLoadingParameters,
): Action =>
  callbackAction(() => {
    const wagon = values.selectedWagon.value;
    if (!wagon) return;
    const commands = [
      wagonCompleted(values, wagon, direction),
      VisitApi.handleTrainCompleted({ trainId }),
    ];
    const complete = commandSeries(commands, {
      onSuccess: [
        returnToDialog({ dialogId: "tally-configuration-dialog" }),
        showToast({
          message: "zib.rail-loading-dialog.complete-visit-and-set-left.toast.success.message",
          type: "SUCCESS",
        }),
      ],
    });
    return actionSequence([complete], { confirmation: stillOpen(values, wagon, direction) });
  });

// ---- What the loader sees

const wagonNumber = ({ selectedWagon }: Values) =>
  bound([selectedWagon], (wagon) => wagon?.wagonInformation?.wagonNo);

const wagonScanControls = (values: Values, direction: LoadingDirection): Control[] => [
  textLabel({ id: "scan-process-label", text: "zib.rail-loading-dialog.scan-process.label" }),
  scanInput({
    id: "scan-vehicle",
    label: "zib.rail-loading-dialog.scan.label",
    instruction: directions[direction].instruction,
    data: values.scannedStr,
    keepFocus: true,
    action: scanWagonUnit(values, direction),
  }),
  infoBox({
    id: "scan-result-info-badge",
    color: bound([values.scanResultType], (type) =>
      type === "WARNING" ? "warning" : type === "ERROR" ? "error" : "success",
    ),
    title: values.scanResultStr,
    hidden: bound([values.scanResultType], (type) => !type),
  }),
];

function wagonOverviewContent(
  values: Values,
  { direction, selectedTrack }: YzfRailLoadingParameters,
): Control[] {
  const { visit, selectedWagon, wagonsOnTrack, markedVins } = values;
  /** Those that are on board: to be loaded they go up, to be unloaded they go down. */
  const onBoard = (trips: readonly (Trip | undefined)[], marked: readonly string[]) =>
    trips
      .flatMap((trip) => trip?.handlingUnits ?? [])
      .filter((unit) => isDone(unit, direction, marked) === (direction === "LOADING")).length;
  return [
    row({
      content: [
        outputField({
          id: "on-wagon-counter",
          label: "zib.rail-loading-dialog.on-wagon-counter.label",
          value: bound([selectedWagon, markedVins], (wagon, marked) => onBoard([wagon], marked)),
        }),
        outputField({
          id: "on-train-counter",
          label: "zib.rail-loading-dialog.on-train-counter.label",
          // The railcar on the screen may hold vehicles that the train was read without.
          value: bound([visit, selectedWagon, markedVins], (train, wagon, marked) =>
            onBoard(
              (train?.trips ?? []).map((trip) => (trip.key === wagon?.key ? wagon : trip)),
              marked,
            ),
          ),
        }),
      ],
    }),
    infoBox({
      id: "wagon-info-badge",
      color: "turquoise",
      title: wagonNumber(values),
      description: bound(
        [selectedWagon, wagonsOnTrack],
        (wagon, wagons) => wagons && `${placeOfWagon(wagons, wagon)}/${wagons.length}`,
      ),
    }),
    row({
      content: [
        outputField({
          id: "rail-loading-track",
          label: "zib.rail-loading-dialog.track.label",
          value: formatDisplayName(selectedTrack),
        }),
        outputField({
          id: "rail-loading-destination",
          label: "zib.rail-loading-dialog.destination.label",
          value: bound([selectedWagon], (wagon) => wagon?.destination?.name),
        }),
      ],
    }),
    ...wagonScanControls(values, direction),
  ];
}

const wagonLoadingListContent = (
  values: Values,
  parameters: YzfRailLoadingParameters,
): Control[] => [
  infoBox({ id: "wagon-info-badge", color: "turquoise", title: wagonNumber(values) }),
  ...wagonScanControls(values, parameters.direction),
  textLabel({ id: "load-vehicles-header", text: "zib.load-handlingUnits" }),
  list<HandlingUnit>({
    id: "vehicles",
    data: bound([values.selectedWagon], (wagon) => wagon?.handlingUnits),
    listItem: (unit) => vehicleRow(values, unit, parameters),
  }),
];

function vehicleRow(
  { selectedWagon, markedVins }: Values,
  handlingUnit: HandlingUnit,
  { direction, location }: YzfRailLoadingParameters,
): Control {
  const { key, makeData, modelData, finalDestination } = handlingUnit;
  return listItem({
    id: "vehicle",
    title: key,
    subTitle: [makeData, modelData].map(formatDisplayName).join(", "),
    longText: `${location?.name ?? ""} -> ${finalDestination?.name ?? ""}`,
    icon: bound([markedVins], (marked) => {
      if (!isDone(handlingUnit, direction, marked)) return { glyph: "circle" };
      return {
        glyph: "ok",
        color: isConfirmed(handlingUnit, direction) ? "success" : undefined,
      };
    }),
    contextMenu: {
      title: key,
      actions: [
        {
          id: "vehicle-details",
          label: "zib.load-details.context-menu-action.label",
          primary: true,
          action: openDialog({ dialog: VinDetailsDialog, parameter: { handlingUnit } }),
        },
        {
          id: "remove-vehicle",
          label: `zib.load-remove.context-menu-action.refuse-${direction.toLowerCase()}.label`,
          action: callbackAction(
            () =>
              selectedWagon.value &&
              openDialog({
                dialog: RailLoadingRefuseDialog,
                parameter: {
                  direction,
                  selectedWagon: selectedWagon.value,
                  handlingUnit,
                  markedVins,
                },
              }),
          ),
        },
      ],
    },
  });
}
