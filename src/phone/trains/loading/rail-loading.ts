// Vehicle after vehicle goes on a train: each gets the railcar, level and slot that are due, and moves them on.
import { refuseScan } from "#library/commands.ts";
import {
  countUnit,
  isFull,
  loadedCount,
  loadedUnitsOf,
  nextSlot,
} from "#library/trains/loaded-units.ts";
import { placeOf, type TrainPlace } from "#library/trains/place.ts";
import {
  nextPlace,
  previousPlace,
  type WagonPlace,
  type WagonWalk,
  walkAlong,
} from "#library/trains/wagons.ts";
import { questionFor } from "#library/visits/scan-questions.ts";
import {
  isBooked,
  onceAllAreBooked,
  vehicleDeed,
  vehicleInTurn,
} from "#library/visits/scanned-vehicle.ts";
import { scanHandlingUnitAction } from "#library/yard/unit-scan.ts";
import {
  type Action,
  afterRun,
  type Confirmation,
  callbackAction,
  closePopover,
  type DialogValues,
  does,
  dropWaitingScans,
  type Failure,
  featureFlagModel,
  modelOf,
  type Nothing,
  observe,
  playFeedback,
  readBeside,
  reportFailure,
  runRequest,
  setDialogValue,
  text,
  timer,
} from "#platform";
import { FeatureFlag } from "#services/session/session.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import {
  type TallyAdditionalInfo,
  type TallyDisplayAction,
  type TallyScanRequest,
  type TallyScanResult,
  VisitApi,
  type VisitLoadingInformation,
} from "#services/visits/visit-api.ts";
import type { Visit } from "#services/visits/visits.ts";
import { inspectUnit, resumeAfterInspection } from "../../tally/inspection.ts";
import {
  checkRailLoadingScan,
  type RailLoadingResultType,
  type RailLoadingVerdict,
} from "./check-scan.ts";

export const railLoadingId = "rail-loading-dialog";

/** Where the loader stood when he read a code. */
interface ScannedAt extends WagonPlace {
  code: string;
  slot?: number | null;
}
/** A vehicle, what the device says about it, and what the backend was told on request. */
interface LoadingScan extends ScannedAt {
  unit: HandlingUnit;
  verdict: RailLoadingVerdict;
  told: Partial<TallyScanRequest>;
}
export interface RailLoadingValues {
  visitLoadingInformation?: VisitLoadingInformation;
  /** Those that the visit names, as they were when it was read last. */
  plannedUnits: HandlingUnit[];
  /** The text of the scan field. */
  scannedHandlingUnit?: string | null;
  scannedAt?: ScannedAt;
  selectedHandlingUnit?: HandlingUnit | null;
  lastScannedHandlingUnit?: HandlingUnit;
  scanResultStr?: string;
  scanResultType?: RailLoadingResultType;
  /** UNLOAD: the vehicle shown as scanned last can be taken off again. */
  displayAction?: TallyDisplayAction;
  scanAdditionalInformation?: TallyAdditionalInfo[];
  /** The last scan has loaded nothing: on its way, refused, or unknown. */
  isLoadingDue: boolean;
  /** Seconds for which nobody can mean the railcar that has just come by itself. */
  nextWagonRests?: number;
}

export type RailLoadingTrain = DialogValues<TrainPlace & { visit: Visit }>;

/** Made while its dialog is set up. */
export class RailLoading {
  constructor(
    readonly values: DialogValues<RailLoadingValues>,
    /** The set-up's own: it follows the loading. */
    readonly train: RailLoadingTrain,
  ) {
    this.#takeUnits(train.visit.value);
    observe([train.visit], (now) => does(() => this.#takeUnits(now)));
    observe([values.selectedHandlingUnit], (unit) => unit && this.#begin(unit));
    resumeAfterInspection(this);
  }

  // ---- What the office says of the train

  get visit() {
    return this.train.visit.value;
  }
  #takeUnits(visit: Visit) {
    const { visitLoadingInformation, plannedUnits } = this.values;
    visitLoadingInformation.value = loadedUnitsOf(visit).reduce<VisitLoadingInformation>(
      (counters, unit) => countUnit(counters, unit),
      { visitkey: visit.key },
    );
    plannedUnits.value = visit.trips?.flatMap((trip) => trip.handlingUnits ?? []) ?? [];
  }
  /** Planned for a railcar or for the train, and not on board yet. What is only announced comes with the train. */
  get openCount() {
    const { visitLoadingInformation, plannedUnits } = this.values;
    const isOpen = (unit: HandlingUnit) =>
      !["LOADED", "ANNOUNCED"].includes(unit.handlingUnitStatus ?? "") && !this.#isOnVisit(unit);
    const { totalLoadCount = 0 } = this.visit;
    return Math.max(
      plannedUnits.value.filter(isOpen).length,
      totalLoadCount - loadedCount(visitLoadingInformation.value),
    );
  }
  #isOnVisit({ key }: HandlingUnit) {
    return !!this.train.loadedUnits.value?.some((one) => one.key === key);
  }
  /** What is on its way already may have been written down before the vehicle came or went. */
  #readOnce = () => this.train.visit.load && readBeside;

  // ---- Along the train

  get walk(): WagonWalk {
    return walkAlong(this.visit, this.train.wagonsOnTrack.value ?? []);
  }
  /** Nothing when the office has left no railcar on the track. */
  get place() {
    return placeOf(this.train);
  }
  get next() {
    return this.place && nextPlace(this.walk, this.place);
  }
  get previous() {
    return this.place && previousPlace(this.walk, this.place);
  }
  /** An answer that comes meanwhile may have led on already. */
  leave(where: "next" | "previous"): Action {
    const { place: stood } = this;
    return onceAllAreBooked(callbackAction(() => this.#isHere(stood) && this.#stand(this[where])));
  }
  /** Whoever chooses a level begins there with the first railcar. */
  beginLevel = (): Action | Nothing => {
    const [wagon] = this.walk.wagons;
    const level = this.train.selectedLevel.value;
    return wagon && !!level && this.#stand({ wagon, level });
  };
  #stand(place: WagonPlace | undefined): Action | Nothing {
    const { selectedWagon, selectedLevel, slot, loadedUnits } = this.train;
    return (
      place && [
        setDialogValue(selectedWagon, place.wagon),
        setDialogValue(selectedLevel, place.level),
        setDialogValue(slot, nextSlot(loadedUnits.value, place)),
      ]
    );
  }
  #isHere(place: WagonPlace | undefined) {
    const { wagon, level } = this.place ?? {};
    return wagon?.key === place?.wagon.key && level === place?.level;
  }

  // ---- A scan

  /** The action of the scan field. What the visit says of its own vehicles is enough to refuse them. */
  get scan(): Action {
    const { scannedHandlingUnit, scannedAt, displayAction, isLoadingDue } = this.values;
    return callbackAction(() => {
      const code = scannedHandlingUnit.value ?? "";
      return [
        this.#awaitLoading(),
        // Without a loaded vehicle the slot stays, and codes that were read behind this one would go there.
        afterRun(callbackAction(() => isLoadingDue.value && dropWaitingScans)),
        vehicleInTurn(
          code,
          callbackAction(() => {
            const { place } = this;
            if (!place)
              return refuseScan(
                text("form.missing", text("zib.tally-scan-restrictions-dialog.wagon.label")),
              );
            const planned = this.values.plannedUnits.value.find(({ key }) => key === code);
            const verdict = planned && this.#check(planned, place);
            return [
              this.#awaitLoading(),
              setDialogValue(scannedAt, { ...place, code, slot: this.train.slot.value }),
              planned && verdict && !verdict.isSent
                ? // What was offered before is about another vehicle.
                  [setDialogValue(displayAction, undefined), this.#show(planned, verdict)]
                : scanHandlingUnitAction(VisitApi.searchHandlingUnitsTally, this.values),
            ];
          }),
        ),
      ];
    });
  }
  #awaitLoading(): Action {
    const { scanResultType, isLoadingDue } = this.values;
    return [setDialogValue(scanResultType, undefined), setDialogValue(isLoadingDue, true)];
  }
  #check(unit: HandlingUnit, { wagon }: WagonPlace) {
    return checkRailLoadingScan(unit, wagon, this.#isOnVisit(unit));
  }

  #begin(unit: HandlingUnit): Action | Nothing {
    const { displayAction, scannedAt } = this.values;
    const at = scannedAt.value;
    const wagon = this.walk.wagons.find(({ key }) => key === at?.wagon.key);
    // The office has taken it away while the vehicle was looked up: the user has read that.
    if (!at || !wagon) return playFeedback({ sound: "ERROR", vibrate: true });
    const scan = { ...at, wagon };
    const verdict = this.#check(unit, scan);
    if (verdict.isSent || displayAction.value === "UNLOAD")
      return this.#send({ ...scan, unit, verdict, told: { driver: "" } });
    const mayCancel = featureFlagModel(FeatureFlag.RAILLOADINGENABLECANCELLOADING).value;
    return [
      this.#show(unit, verdict),
      verdict.isLoaded && mayCancel && setDialogValue(displayAction, "UNLOAD"),
    ];
  }
  /** An inspected vehicle is scanned again. */
  resume(unit: HandlingUnit): Action {
    return [this.#awaitLoading(), setDialogValue(this.values.selectedHandlingUnit, { ...unit })];
  }

  /** Heard each time, also when the same comes again. */
  #show(unit: HandlingUnit, { result, type }: RailLoadingVerdict): Action {
    const { scanResultStr, scanResultType, lastScannedHandlingUnit } = this.values;
    return [
      setDialogValue(scanResultStr, result),
      setDialogValue(scanResultType, type),
      setDialogValue(lastScannedHandlingUnit, unit),
      playFeedback({ sound: type === "WARNING" ? "ALERT" : type }),
    ];
  }

  // ---- The backend's answer

  #requestFor(unit: HandlingUnit, { wagon, level }: WagonPlace): TallyScanRequest {
    const track = this.train.selectedTrack.value;
    const isOnTrack = !wagon.position || wagon.position.code === track?.code;
    return {
      tripkey: wagon.key,
      visit: this.visit.key,
      handlingunit: unit.key,
      restrictions: {
        level: String(level),
        position: (isOnTrack && track) || wagon.position,
        waggon: wagon.wagonInformation?.wagonNo,
      },
    };
  }
  #send(scan: LoadingScan): Action {
    const { restrictions, ...asked } = this.#requestFor(scan.unit, scan);
    const isSlotRecorded = featureFlagModel(FeatureFlag.RAILLOADINGENABLESLOTRECORDING).value;
    const slot = isSlotRecorded ? { slot: scan.slot ?? undefined } : {};
    return runRequest({
      request: VisitApi.handleOutgoingTallyScan({
        tallyScanRequest: { ...asked, ...scan.told, restrictions: { ...restrictions, ...slot } },
      }),
      ...vehicleDeed(scan.code),
      onSuccess: (answer) => this.#answered(scan, answer),
      onError: (failure: Failure) => [
        playFeedback({ sound: "ERROR", vibrate: true }),
        reportFailure(failure),
      ],
    });
  }

  #answered(scan: LoadingScan, answer: TallyScanResult): Action | Nothing {
    if (isBooked(answer)) return this.#loaded(scan, answer);
    if (answer.displayAction === "INSPECTION")
      return inspectUnit(modelOf(scan.unit), railLoadingId);
    const { lastScannedHandlingUnit, displayAction } = this.values;
    const question = questionFor(answer, { handlingunit: scan.unit.key, ...scan.told }, (more) =>
      this.#send({ ...scan, told: { ...scan.told, ...more } }),
    );
    return [
      setDialogValue(lastScannedHandlingUnit, scan.unit),
      (!question || answer.displayIcon === "ERROR") && [refusal(answer), readBeside],
      question || setDialogValue(displayAction, answer.displayAction),
    ];
  }

  /** It counts where it was sent, wherever the user is by now. */
  #loaded(scan: LoadingScan, answer: TallyScanResult): Action {
    const { values, train } = this;
    const { visitLoadingInformation } = values;
    const { unit, wagon, level, slot } = scan;
    const others = train.loadedUnits.value?.filter(({ key }) => key !== unit.key) ?? [];
    const { scannedHandlingUnit } = values;
    return [
      // Whoever has asked about it, nothing is left to be sent.
      scannedHandlingUnit.value === scan.code && setDialogValue(scannedHandlingUnit, ""),
      setDialogValue(values.isLoadingDue, false),
      setDialogValue(values.displayAction, undefined),
      this.#show(unit, scan.verdict),
      !this.#isOnVisit(unit) &&
        setDialogValue(
          visitLoadingInformation,
          countersIn(answer) ?? countUnit(visitLoadingInformation.value, scan),
        ),
      setDialogValue(train.loadedUnits, [...others, { key: unit.key, wagon, level, slot }]),
      setDialogValue(values.scanAdditionalInformation, answer.additionalInformation ?? []),
      this.#readOnce(),
      this.#isHere(scan) && this.#moveOn(scan, answer),
    ];
  }
  /** To the next slot, or from a full level to the next railcar. */
  #moveOn(scan: LoadingScan, answer: TallyScanResult): Action | Nothing {
    const { slot } = this.train;
    if (isFull(answer.loadingInformation, scan) && this.next)
      return [
        callbackAction(() => this.#stand(this.next)),
        setDialogValue(this.values.nextWagonRests, timer({ start: 1, duration: 1 })),
      ];
    return scan.slot && scan.slot === slot.value && setDialogValue(slot, scan.slot + 1);
  }

  // ---- Taking a vehicle off again

  /** For the button of the popover, which closes once the backend agrees. */
  cancel(unit: HandlingUnit, position: string): Action | Nothing {
    const { values, train } = this;
    const { visitLoadingInformation, plannedUnits } = values;
    const units = train.loadedUnits.value ?? [];
    const loaded = units.find(({ key }) => key === unit.key);
    const wagon = loaded?.wagon ?? this.place?.wagon;
    if (!wagon) return;
    const place = { wagon, level: loaded?.level || (this.place?.level ?? 1) };
    const isOther = ({ key }: { key: string }) => key !== unit.key;
    return runRequest({
      request: VisitApi.handleOutgoingTallyScan({
        tallyScanRequest: { ...this.#requestFor(unit, place), unloadVin: true, position },
      }),
      onSuccess: (answer) =>
        isBooked(answer)
          ? [
              setDialogValue(
                visitLoadingInformation,
                countersIn(answer) ?? countUnit(visitLoadingInformation.value, loaded ?? place, -1),
              ),
              setDialogValue(train.loadedUnits, units.filter(isOther)),
              // What the visit said of it no longer holds: the next scan asks the backend.
              setDialogValue(plannedUnits, plannedUnits.value.filter(isOther)),
              setDialogValue(values.scanAdditionalInformation, answer.additionalInformation ?? []),
              setDialogValue(values.displayAction, undefined),
              setDialogValue(values.scanResultStr, answer.displayMessage),
              setDialogValue(values.scanResultType, undefined),
              closePopover(),
              readBeside, // the next scan waits for nothing
            ]
          : refusal(answer),
    });
  }
}

const countersIn = ({ loadingInformation }: TallyScanResult) =>
  loadingInformation?.tripCounters?.length ? loadingInformation : undefined;

const refusal = ({ displayMessage }: TallyScanResult) =>
  playFeedback({
    sound: "ERROR",
    vibrate: true,
    userFeedback: { message: displayMessage || "zib.serverError", type: "ERROR" },
  });

/** Asked while vehicles are still to be handled: the train would leave without them. */
export const finishQuestion = (open: number, entry: string): Confirmation | undefined => {
  const label = `zib.rail-loading-dialog.context-menu.action.${entry}`;
  return open
    ? {
        title: label,
        message: text("zib.rail-loading-dialog.finish.open-vehicles", open),
        confirmLabel: label,
        cancelLabel: "zib.rail-loading-dialog.next-wagon.confirmation.cancel",
      }
    : undefined;
};
