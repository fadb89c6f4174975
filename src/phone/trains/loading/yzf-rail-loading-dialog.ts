import { refuseScan } from "#library/commands.ts";
import { formatDisplayName } from "#library/formatters.ts";
import { followTrain, type TrainPlace } from "#library/trains/place.ts";
import { nextPlace, placeOfWagon } from "#library/trains/wagons.ts";
import { keptLoad } from "#library/visits/kept-place.ts";
import { questionFor } from "#library/visits/scan-questions.ts";
import {
  iconOf,
  isBooked,
  isProblemIcon,
  onceAllAreBooked,
  vehicleDeed,
  vehicleInTurn,
} from "#library/visits/scanned-vehicle.ts";
import {
  type Action,
  actionBar,
  actionSequence,
  type BackendRequest,
  bound,
  type Control,
  callbackAction,
  commandSeries,
  conditionalAction,
  type DialogValues,
  type DialogView,
  dialogView,
  dropWaitingScans,
  infoBox,
  list,
  listItem,
  type Nothing,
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
  text,
  textLabel,
} from "#platform";
import type { Location } from "#services/master-data/positions.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import {
  type TallyDisplayIcon,
  type TallyScanRequest,
  type TallyScanResult,
  VisitApi,
} from "#services/visits/visit-api.ts";
import type { LoadingDirection, Trip, Visit } from "#services/visits/visits.ts";
import { VinDetailsDialog } from "../../openers.ts";
import { finishQuestion } from "./rail-loading.ts";
import { RailLoadingRefuseDialog } from "./rail-loading-refuse-dialog.ts";

interface YzfRailLoadingValues {
  visit?: Visit;
  scannedStr?: string | null;
  scanResultStr?: string;
  scanResultType?: TallyDisplayIcon;
  /** Its vehicle belongs to the railcar on the screen: nobody goes on before. */
  isScanOpen?: boolean;
  /** The railcar that the result is about. */
  scannedOn?: string;
}
type Values = DialogValues<YzfRailLoadingValues>;

export interface YzfRailLoadingParameters {
  trainId: string;
  /** The set-up's own: it follows the loading. */
  train: DialogValues<TrainPlace>;
  direction: LoadingDirection;
  location?: Location | null;
}

/** What each direction has for itself. */
const directions = {
  LOADING: {
    done: "LOADED",
    opposite: "UNLOADING",
    scan: VisitApi.handleOutgoingTallyScan,
    completeWagon: VisitApi.handleOutgoingWagonCompleted,
    list: "zib.loading-list",
    instruction: "zib.rail-loading-dialog.scan.description",
    known: "zib.rail-loading-dialog.scan-result-info-badge.vehicle-already-loaded.title",
    stillOpen: "zib.rail-loading-dialog.next-wagon.confirmation.message-load",
  },
  UNLOADING: {
    done: "ON_TERMINAL",
    opposite: "LOADING",
    scan: VisitApi.handleIncomingTallyScan,
    completeWagon: VisitApi.handleIncomingWagonCompleted,
    list: "zib.unloading-list",
    instruction: "zib.rail-loading-dialog.scan-unload.description",
    known: "zib.rail-loading-dialog.scan-result-info-badge.vehicle-already-unloaded.title",
    stillOpen: "zib.rail-loading-dialog.next-wagon.confirmation.message-unload",
  },
} as const;

type Marked = TrainPlace["markedUnits"];
const markedOn = (marked: Marked, wagon: Trip | null | undefined): readonly HandlingUnit[] =>
  (wagon && marked?.[wagon.key]) || [];
const isAmong = (units: readonly HandlingUnit[], { key }: HandlingUnit) =>
  units.some((one) => one.key === key);

const isConfirmed = ({ handlingUnitStatus }: HandlingUnit, direction: LoadingDirection) =>
  handlingUnitStatus === directions[direction].done;

/** The office lists what nobody has planned once the railcar is reported. */
function unitsOn(wagon: Trip | null | undefined, marked: Marked, direction: LoadingDirection) {
  const listed = wagon?.handlingUnits ?? [];
  const added = direction === "LOADING" ? markedOn(marked, wagon) : [];
  return [...listed, ...added.filter((unit) => !isAmong(listed, unit))];
}
const splitUnits = (
  wagon: Trip | null | undefined,
  marked: Marked,
  direction: LoadingDirection,
) => {
  const done = markedOn(marked, wagon);
  const units = unitsOn(wagon, marked, direction);
  const isDone = (unit: HandlingUnit) => isConfirmed(unit, direction) || isAmong(done, unit);
  return { done: units.filter(isDone), open: units.filter((unit) => !isDone(unit)) };
};

const keepMarked = (
  marked: Marked,
  isKept: (unit: HandlingUnit, wagon: string) => boolean,
): Marked =>
  Object.fromEntries(
    Object.entries(marked ?? {}).map(([wagon, units]) => [
      wagon,
      units?.filter((unit) => isKept(unit, wagon)),
    ]),
  );
/** What the books had there, and have no more, others have taken off since, or put back on. */
const stillMarked = (marked: Marked, { trips = [] }: Visit, direction: LoadingDirection) =>
  keepMarked(marked, (unit, wagon) => {
    const listed = trips.find(({ key }) => key === wagon)?.handlingUnits;
    const now = listed?.find(({ key }) => key === unit.key);
    return !now || !isConfirmed(unit, direction) || isConfirmed(now, direction);
  });

/** Railcar after railcar is loaded or unloaded. The backend alone judges each vehicle. */
export function YzfRailLoadingDialog(
  values: Values,
  parameters: YzfRailLoadingParameters,
): DialogView {
  const { trainId, train, direction, location } = parameters;
  const { selectedWagon, wagonsOnTrack, markedUnits } = train;
  values.visit = requestModel(
    VisitApi.getTrainAtLocation({ trainId, location: location?.key ?? "", direction }),
  );
  followTrain(train, values.visit);
  const mayGoOn = bound([selectedWagon, values.isScanOpen], (wagon, isOpen) => !!wagon && !isOpen);

  return dialogView({
    id: "rail-loading-dialog",
    about: { record: selectedWagon, list: wagonsOnTrack },
    reads: [values.visit],
    // Only now: later the train may have been read before the last vehicle was scanned.
    onShow: (isFirst) =>
      isFirst &&
      markedUnits.value &&
      conditionalAction(
        [values.visit],
        (visit) =>
          visit && setDialogValue(markedUnits, stillMarked(markedUnits.value, visit, direction)),
      ),
    header: {
      title: bound([values.visit], (visit) => visit && formatDisplayName(visit)),
      contextMenu: {
        title: "zib.rail-loading-dialog.context-menu.title",
        actions: [
          {
            id: "complete-and-set-left",
            label: "zib.rail-loading-dialog.context-menu.action.complete-visit-and-set-left",
            isEnabled: mayGoOn,
            action: onceAllAreBooked(completeTrain(values, parameters)),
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
          inTurn: true,
          action: onceAllAreBooked(goToNextWagon(parameters)),
        },
      ],
    }),
  });
}

// ---- A scan

const scanVehicle = (values: Values, parameters: YzfRailLoadingParameters): Action =>
  callbackAction(() => {
    const { train, direction } = parameters;
    const code = values.scannedStr.value;
    if (!code) return;
    return [
      // Whatever becomes of this vehicle: the answer on the one before is none to it.
      setDialogValue(values.scanResultType, undefined),
      vehicleInTurn(
        code,
        callbackAction(() => {
          const [visit, wagon] = [values.visit.value, train.selectedWagon.value];
          if (!visit || !wagon)
            return refuseScan(
              text("form.missing", text("zib.tally-scan-restrictions-dialog.wagon.label")),
            );
          if (isAmong(markedOn(train.markedUnits.value, wagon), { key: code }))
            return showResult(values, wagon, {
              displayMessage: directions[direction].known,
              displayIcon: "ERROR",
            });
          const asked = { handlingunit: code, visit: visit.key, tripkey: wagon.key };
          return sendScan(values, parameters, wagon, asked);
        }),
      ),
    ];
  });

const sendScan = (
  values: Values,
  parameters: YzfRailLoadingParameters,
  wagon: Trip,
  asked: TallyScanRequest,
): Action => [
  setDialogValue(values.isScanOpen, true),
  runRequest({
    request: directions[parameters.direction].scan({ tallyScanRequest: asked }),
    ...vehicleDeed(asked.handlingunit),
    onSuccess: (answer) => [
      setDialogValue(values.isScanOpen, false),
      showResult(values, wagon, answer),
      isBooked(answer) ? mark(parameters, wagon, answer) : readBeside,
      questionFor(answer, asked, (more) =>
        sendScan(values, parameters, wagon, { ...asked, ...more }),
      ),
    ],
    onError: (failure) => [
      setDialogValue(values.isScanOpen, false),
      reportFailure(failure),
      dropWaitingScans,
    ],
  }),
];

/** The next verdict would cover a problem before anybody has read it. */
const showResult = (values: Values, { key }: Trip, answer: TallyScanResult): Action => [
  // The field of the other tab would still show it.
  setDialogValue(values.scannedStr, ""),
  setDialogValue(values.scannedOn, key),
  setDialogValue(values.scanResultStr, answer.displayMessage),
  setDialogValue(values.scanResultType, iconOf(answer)),
  isProblemIcon(iconOf(answer)) && dropWaitingScans,
];

/** It stands in one place: what was loaded elsewhere, or has come off, is not reported there any more. */
function mark(
  { train: { markedUnits }, trainId, direction }: YzfRailLoadingParameters,
  wagon: Trip,
  { displayIcon, handlingunit: unit }: TallyScanResult,
): Action | Nothing {
  if (!unit || (displayIcon !== "LOAD" && displayIcon !== "UNLOAD")) return;
  const before = keptLoad<Marked>(directions[direction].opposite, trainId, "markedUnits");
  const others = withoutUnit(markedUnits.value, unit);
  return [
    before.value && setDialogValue(before, withoutUnit(before.value, unit)),
    setDialogValue(markedUnits, { ...others, [wagon.key]: [...markedOn(others, wagon), unit] }),
  ];
}
const withoutUnit = (marked: Marked, { key }: HandlingUnit) =>
  keepMarked(marked, (unit) => unit.key !== key);

// ---- A railcar is done

const wagonCompleted = (
  { train, direction }: YzfRailLoadingParameters,
  wagon: Trip,
): BackendRequest<void> =>
  directions[direction].completeWagon({
    markedVins: markedOn(train.markedUnits.value, wagon).map(({ key }) => key),
    visitKey: wagon.key,
  });

const goToNextWagon = (parameters: YzfRailLoadingParameters): Action =>
  callbackAction(() => {
    const { train, direction } = parameters;
    const { selectedWagon, wagonsOnTrack, markedUnits } = train;
    const wagon = selectedWagon.value;
    if (!wagon) return;
    const walk = { wagons: wagonsOnTrack.value ?? [], levels: 1 };
    const next = nextPlace(walk, { wagon, level: 1 })?.wagon;
    const step = [
      setDialogValue(markedUnits.member(wagon.key), undefined),
      next
        ? [setDialogValue(selectedWagon, next), readBeside]
        : returnToDialog({ dialogId: "tally-scan-restrictions-dialog" }),
    ];
    // Nothing was done here: nothing is reported.
    if (!markedOn(markedUnits.value, wagon).length) return step;
    const { open } = splitUnits(wagon, markedUnits.value, direction);
    return runRequest({
      request: wagonCompleted(parameters, wagon),
      confirmation: open.length
        ? {
            title: "zib.rail-loading-dialog.next-wagon.confirmation.title",
            message: directions[direction].stillOpen,
            confirmLabel: "zib.rail-loading-dialog.next-wagon.confirmation.continue",
            cancelLabel: "zib.rail-loading-dialog.next-wagon.confirmation.cancel",
          }
        : undefined,
      onSuccess: step,
    });
  });

/** All railcars with vehicles that were not reported yet, the one on the screen last. What was accepted is not sent again. */
const completeTrain = (values: Values, parameters: YzfRailLoadingParameters): Action =>
  callbackAction(() => {
    const { train, trainId, direction } = parameters;
    const { selectedWagon, markedUnits } = train;
    const [wagon, marked] = [selectedWagon.value, markedUnits.value];
    if (!wagon) return;
    const trips = values.visit.value?.trips ?? [];
    const others = trips.filter((trip) => trip.key !== wagon.key && markedOn(marked, trip).length);
    const open = trips.flatMap((trip) => splitUnits(trip, marked, direction).open);
    const complete = commandSeries(
      [
        ...[...others, wagon].map((trip) => wagonCompleted(parameters, trip)),
        VisitApi.handleTrainCompleted({ trainId }),
      ],
      {
        onSuccess: [
          setDialogValue(markedUnits, undefined),
          returnToDialog({ dialogId: "tally-configuration-dialog" }),
          showToast({
            message: "zib.rail-loading-dialog.complete-visit-and-set-left.toast.success.message",
            type: "SUCCESS",
          }),
        ],
      },
    );
    return actionSequence([complete], {
      confirmation: finishQuestion(open.length, "complete-visit-and-set-left"),
    });
  });

// ---- What the loader sees

const wagonNumber = ({ train: { selectedWagon } }: YzfRailLoadingParameters) =>
  bound([selectedWagon], (wagon) => wagon?.wagonInformation?.wagonNo);

const wagonScanControls = (values: Values, parameters: YzfRailLoadingParameters): Control[] => [
  textLabel({ id: "scan-process-label", text: "zib.rail-loading-dialog.scan-process.label" }),
  scanInput({
    id: "scan-vehicle",
    label: "zib.rail-loading-dialog.scan.label",
    instruction: directions[parameters.direction].instruction,
    data: values.scannedStr,
    keepFocus: true,
    inTurn: true,
    action: scanVehicle(values, parameters),
  }),
  infoBox({
    id: "scan-result-info-badge",
    color: bound([values.scanResultType], (type) =>
      type === "WARNING" ? "warning" : type === "ERROR" ? "error" : "success",
    ),
    title: values.scanResultStr,
    hidden: bound(
      [values.scanResultType, values.scannedOn, parameters.train.selectedWagon],
      (type, scannedOn, wagon) => !type || scannedOn !== wagon?.key,
    ),
  }),
];

function wagonOverviewContent(values: Values, parameters: YzfRailLoadingParameters): Control[] {
  const { train, direction } = parameters;
  const { selectedWagon, selectedTrack, wagonsOnTrack, markedUnits } = train;
  /** To be loaded they go up, to be unloaded they go down. */
  const onBoard = (trips: readonly (Trip | null | undefined)[], marked: Marked) =>
    trips.flatMap((trip) => {
      const { done, open } = splitUnits(trip, marked, direction);
      return direction === "LOADING" ? done : open;
    }).length;
  return [
    row({
      content: [
        outputField({
          id: "on-wagon-counter",
          label: "zib.rail-loading-dialog.on-wagon-counter.label",
          value: bound([selectedWagon, markedUnits], (wagon, marked) => onBoard([wagon], marked)),
        }),
        outputField({
          id: "on-train-counter",
          label: "zib.rail-loading-dialog.on-train-counter.label",
          value: bound([values.visit, markedUnits], (visit, marked) =>
            onBoard(visit?.trips ?? [], marked),
          ),
        }),
      ],
    }),
    infoBox({
      id: "wagon-info-badge",
      color: "turquoise",
      title: wagonNumber(parameters),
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
          value: bound([selectedTrack], formatDisplayName),
        }),
        outputField({
          id: "rail-loading-destination",
          label: "zib.rail-loading-dialog.destination.label",
          value: bound([selectedWagon], (wagon) => wagon?.destination?.name),
        }),
      ],
    }),
    ...wagonScanControls(values, parameters),
  ];
}

const wagonLoadingListContent = (
  values: Values,
  parameters: YzfRailLoadingParameters,
): Control[] => [
  infoBox({ id: "wagon-info-badge", color: "turquoise", title: wagonNumber(parameters) }),
  ...wagonScanControls(values, parameters),
  textLabel({ id: "load-vehicles-header", text: "zib.load-handlingUnits" }),
  list<HandlingUnit>({
    id: "vehicles",
    data: bound([parameters.train.selectedWagon, parameters.train.markedUnits], (wagon, marked) =>
      unitsOn(wagon, marked, parameters.direction),
    ),
    listItem: (unit) => vehicleRow(unit, parameters),
  }),
];

function vehicleRow(
  handlingUnit: HandlingUnit,
  { train: { selectedWagon, markedUnits }, direction, location }: YzfRailLoadingParameters,
): Control {
  const { key, makeData, modelData, finalDestination } = handlingUnit;
  return listItem({
    id: "vehicle",
    title: key,
    subTitle: [makeData, modelData].map(formatDisplayName).join(", "),
    longText: `${location?.name ?? ""} -> ${finalDestination?.name ?? ""}`,
    icon: bound([markedUnits, selectedWagon], (marked, wagon) => {
      if (isConfirmed(handlingUnit, direction)) return { glyph: "ok", color: "success" };
      return { glyph: isAmong(markedOn(marked, wagon), handlingUnit) ? "ok" : "circle" };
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
                  marked: markedUnits.member(selectedWagon.value.key),
                },
              }),
          ),
        },
      ],
    },
  });
}
