// Vehicle after vehicle goes on a train: each gets the railcar, level and slot that are due, and moves them on.
import {
  inTrainOrder,
  nextPlace,
  numberOfLevels,
  previousPlace,
  type WagonPlace,
  type WagonWalk,
  wagonNow,
} from "#library/trains/wagons.ts";
import { askForDriver } from "#library/visits/scan-questions.ts";
import { scanHandlingUnitAction } from "#library/yard/unit-scan.ts";
import {
  type Action,
  afterRun,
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
  requestModel,
  runRequest,
  setDialogValue,
  showToast,
  text,
  timer,
} from "#platform";
import type { Position } from "#services/master-data/positions.ts";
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
import type { Trip, Visit } from "#services/visits/visits.ts";
import { inspectUnit, resumeAfterInspection } from "../../tally/inspection.ts";
import type { RailLoadingParameters } from "../../tally/train-set-up.ts";
import {
  checkRailLoadingScan,
  type RailLoadingResultType,
  type RailLoadingVerdict,
} from "./check-scan.ts";
import { countUnit, isFull, type LoadedUnit, loadedUnitsOf } from "./loaded-units.ts";

export const railLoadingId = "rail-loading-dialog";

/** A vehicle, what the device says about it, and where it was to go when it was scanned. */
interface LoadingScan extends WagonPlace {
  unit: HandlingUnit;
  verdict: RailLoadingVerdict;
  slot?: number | null;
  driver: string;
}
export interface RailLoadingValues {
  visit: Visit;
  currentWagon: Trip;
  selectedLevel: number;
  selectedSlot?: number | null;
  /** Of the chosen track, in the order of the train. */
  wagonsByTrack: Trip[];
  visitLoadingInformation?: VisitLoadingInformation;
  handlingUnitsOnVisit: LoadedUnit[];
  /** Those that the visit names, as they were when it was read last. */
  plannedUnits: HandlingUnit[];
  /** The text of the scan field. */
  scannedHandlingUnit?: string | null;
  selectedHandlingUnit?: HandlingUnit | null;
  lastScannedHandlingUnit?: HandlingUnit;
  scanResultStr?: string;
  scanResultType?: RailLoadingResultType;
  /** UNLOAD: the vehicle shown as scanned last can be taken off again. */
  displayAction?: TallyDisplayAction;
  scanAdditionalInformation?: TallyAdditionalInfo[];
  /** The last scan has loaded nothing: on its way, refused, or unknown. */
  isLoadingDue: boolean;
  /** Its answer got lost: perhaps the vehicle is loaded. */
  unanswered?: LoadingScan;
  /** Seconds for which nobody can mean the railcar that has just come by itself. */
  nextWagonRests?: number;
}

/** Nothing was booked: the backend offers what else could be done. */
const isRefused = ({ displayIcon, displayAction }: TallyScanResult) =>
  displayIcon === "ERROR" ||
  (displayIcon === "WARNING" && ["ALLOW", "ADD", "UNLOAD"].includes(displayAction ?? ""));

/** Made while its dialog is set up. */
export class RailLoading {
  readonly track: Position;

  constructor(
    readonly values: DialogValues<RailLoadingValues>,
    { visit, selectedTrack, currentWagon, selectedLevel, selectedSlot }: RailLoadingParameters,
  ) {
    this.track = selectedTrack;
    values.visit = requestModel(VisitApi.getVisit({ key: visit.key }), {
      fallbackValue: visit,
      isKnown: true,
    });
    values.currentWagon.value = currentWagon;
    values.selectedLevel.value = selectedLevel;
    values.selectedSlot.value = selectedSlot;
    values.wagonsByTrack.value = this.#wagonsOnTrack(visit);
    this.#takeUnits(visit);

    observe([values.visit], (now) => this.#take(now));
    observe([values.selectedHandlingUnit], (unit) => unit && this.#begin(unit));
    observe([values.selectedLevel], (level) => {
      const [wagon] = values.wagonsByTrack.value;
      return wagon && this.#stand({ wagon, level });
    });
    resumeAfterInspection(this);
  }

  // ---- What the office says of the train

  #wagonsOnTrack = ({ trips }: Visit) =>
    inTrainOrder(trips).filter(({ position }) => position?.code === this.track.code);
  /** The loader stays where he is, as long as the railcar does. */
  #take(visit: Visit): Action {
    const { wagonsByTrack, currentWagon, selectedLevel } = this.values;
    const wagons = this.#wagonsOnTrack(visit);
    const before = currentWagon.value;
    const wagon = wagonNow(before, wagonsByTrack.value, wagons) ?? before;
    return [
      does(() => this.#takeUnits(visit)),
      setDialogValue(wagonsByTrack, wagons),
      wagon.key === before.key
        ? setDialogValue(currentWagon, wagon)
        : [this.#stand({ wagon, level: selectedLevel.value }), tellGone(before)],
    ];
  }
  #takeUnits(visit: Visit) {
    const { handlingUnitsOnVisit, visitLoadingInformation, plannedUnits } = this.values;
    const loaded = loadedUnitsOf(visit);
    handlingUnitsOnVisit.value = loaded;
    visitLoadingInformation.value = loaded.reduce<VisitLoadingInformation>(
      (counters, unit) => countUnit(counters, unit),
      { visitkey: visit.key },
    );
    plannedUnits.value = visit.trips?.flatMap((trip) => trip.handlingUnits ?? []) ?? [];
  }

  /** What is on its way already may have been written down before the vehicle came or went. */
  #readOnce = () => this.values.visit.load && readBeside;

  // ---- Along the train

  get visit() {
    return this.values.visit.value;
  }
  get walk(): WagonWalk {
    const { wagonsByTrack } = this.values;
    const levels = numberOfLevels(this.visit) ?? 0;
    return { wagons: wagonsByTrack.value, levels, mode: this.visit.loadingMode };
  }
  get place(): WagonPlace {
    const { currentWagon, selectedLevel } = this.values;
    return { wagon: currentWagon.value, level: selectedLevel.value };
  }
  goOn = (): Action | Nothing => this.#goTo(nextPlace(this.walk, this.place));
  goBack = (): Action | Nothing => this.#goTo(previousPlace(this.walk, this.place));

  /** The level first: whoever chooses one himself begins there with the first railcar. */
  #goTo(place: WagonPlace | undefined): Action | Nothing {
    const { selectedLevel } = this.values;
    return (
      place && [
        place.level !== selectedLevel.value && setDialogValue(selectedLevel, place.level),
        this.#stand(place),
      ]
    );
  }
  #stand({ wagon }: WagonPlace): Action {
    const { currentWagon, selectedSlot } = this.values;
    return [setDialogValue(currentWagon, wagon), setDialogValue(selectedSlot, 1)];
  }
  #isHere({ wagon, level }: WagonPlace) {
    return wagon.key === this.place.wagon.key && level === this.place.level;
  }

  // ---- A scan

  /** The action of the scan field. What the visit says of its own vehicles is enough to refuse them. */
  get scan(): Action {
    return callbackAction(() => {
      const { values } = this;
      const scanned = values.scannedHandlingUnit.value;
      const planned = values.plannedUnits.value.find(({ key }) => key === scanned);
      const verdict = planned && !this.#wasUnanswered(planned) && this.#check(planned);
      return [
        this.#awaitLoading(),
        planned && verdict && !verdict.isSent
          ? // What was offered before is about another vehicle.
            [setDialogValue(values.displayAction, undefined), this.#show(planned, verdict)]
          : scanHandlingUnitAction(VisitApi.searchHandlingUnitsTally, values),
      ];
    });
  }
  /** Without a loaded vehicle the slot stays, and codes that were read behind this one would go there. */
  #awaitLoading(): Action {
    const { scanResultType, isLoadingDue } = this.values;
    return [
      setDialogValue(scanResultType, undefined),
      setDialogValue(isLoadingDue, true),
      afterRun(callbackAction(() => isLoadingDue.value && dropWaitingScans)),
    ];
  }

  #isOnVisit({ key }: HandlingUnit) {
    return this.values.handlingUnitsOnVisit.value.some((one) => one.key === key);
  }
  #check(unit: HandlingUnit) {
    return checkRailLoadingScan(unit, this.place.wagon, this.#isOnVisit(unit));
  }
  #wasUnanswered({ key }: HandlingUnit) {
    const sent = this.values.unanswered.value;
    const isSame =
      sent?.unit.key === key && this.#isHere(sent) && sent.slot === this.values.selectedSlot.value;
    return isSame ? sent : undefined;
  }

  #begin(unit: HandlingUnit): Action {
    const { displayAction, selectedSlot, unanswered } = this.values;
    const sent = this.#wasUnanswered(unit);
    if (sent) return this.#send(sent);
    const open = unanswered.value;
    if (open && open.unit.key !== unit.key) return this.#settle(open, unit);
    const verdict = this.#check(unit);
    if (verdict.isSent || displayAction.value === "UNLOAD")
      return this.#send({
        ...this.place,
        unit,
        verdict,
        slot: selectedSlot.value,
        driver: "",
      });
    const mayCancel = featureFlagModel(FeatureFlag.RAILLOADINGENABLECANCELLOADING).value;
    return [
      this.#show(unit, verdict),
      verdict.isLoaded && mayCancel && setDialogValue(displayAction, "UNLOAD"),
    ];
  }
  /** Perhaps the vehicle before stands in this very slot: its answer comes first. */
  #settle(open: LoadingScan, next: HandlingUnit): Action {
    return [
      this.#send(open),
      callbackAction(
        () =>
          this.#isOnVisit(open.unit) && [
            setDialogValue(this.values.isLoadingDue, true),
            this.#begin(next),
          ],
      ),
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
    const isOnTrack = !wagon.position || wagon.position.code === this.track.code;
    return {
      tripkey: wagon.key,
      visit: this.visit.key,
      handlingunit: unit.key,
      restrictions: {
        level: String(level),
        position: isOnTrack ? this.track : wagon.position,
        waggon: wagon.wagonInformation?.wagonNo,
      },
    };
  }
  #send(scan: LoadingScan): Action {
    const { unanswered } = this.values;
    const { restrictions, ...asked } = this.#requestFor(scan.unit, scan);
    const isSlotRecorded = featureFlagModel(FeatureFlag.RAILLOADINGENABLESLOTRECORDING).value;
    const slot = isSlotRecorded ? { slot: scan.slot ?? undefined } : {};
    return runRequest({
      request: VisitApi.handleOutgoingTallyScan({
        tallyScanRequest: {
          ...asked,
          driver: scan.driver,
          restrictions: { ...restrictions, ...slot },
        },
      }),
      onSuccess: (answer) => [setDialogValue(unanswered, undefined), this.#answered(scan, answer)],
      onError: (failure: Failure) => [
        setDialogValue(unanswered, failure.unreachable ? scan : undefined),
        playFeedback({ sound: "ERROR", vibrate: true }),
        reportFailure(failure),
      ],
    });
  }

  #answered(scan: LoadingScan, answer: TallyScanResult): Action | Nothing {
    const { lastScannedHandlingUnit, displayAction } = this.values;
    const inspection =
      answer.displayAction === "INSPECTION" && inspectUnit(modelOf(scan.unit), railLoadingId);
    if (inspection) return inspection;
    const asksForDriver = answer.displayAction === "DRIVER";
    if (!asksForDriver && answer.displayAction !== "INSPECTION" && !isRefused(answer))
      return this.#loaded(scan, answer);
    return [
      setDialogValue(lastScannedHandlingUnit, scan.unit),
      (!asksForDriver || isRefused(answer)) && [refusal(answer), readBeside],
      asksForDriver
        ? askForDriver(scan.driver, (driver) => this.#send({ ...scan, driver }))
        : setDialogValue(displayAction, answer.displayAction),
    ];
  }

  /** It counts where it was sent, wherever the user is by now. */
  #loaded(scan: LoadingScan, answer: TallyScanResult): Action {
    const { values } = this;
    const { handlingUnitsOnVisit, visitLoadingInformation } = values;
    const { unit, wagon, level } = scan;
    const others = handlingUnitsOnVisit.value;
    const isNew = !others.some(({ key }) => key === unit.key);
    return [
      setDialogValue(values.isLoadingDue, false),
      setDialogValue(values.displayAction, undefined),
      this.#show(unit, scan.verdict),
      isNew && [
        setDialogValue(
          visitLoadingInformation,
          countersIn(answer) ?? countUnit(visitLoadingInformation.value, scan),
        ),
        setDialogValue(handlingUnitsOnVisit, [...others, { key: unit.key, wagon, level }]),
      ],
      setDialogValue(values.scanAdditionalInformation, answer.additionalInformation ?? []),
      this.#readOnce(),
      this.#isHere(scan) && this.#moveOn(scan, answer),
    ];
  }
  /** To the next slot, or from a full level to the next railcar. */
  #moveOn(scan: LoadingScan, answer: TallyScanResult): Action | Nothing {
    const { selectedSlot, nextWagonRests } = this.values;
    const next = isFull(answer.loadingInformation, scan) && this.goOn();
    if (next) return [next, setDialogValue(nextWagonRests, timer({ start: 1, duration: 1 }))];
    const { slot } = scan;
    return slot && slot === selectedSlot.value && setDialogValue(selectedSlot, slot + 1);
  }

  // ---- Taking a vehicle off again

  /** For the button of the popover, which closes once the backend agrees. */
  cancel(unit: HandlingUnit, position: string): Action {
    const { values } = this;
    const { handlingUnitsOnVisit, visitLoadingInformation, plannedUnits } = values;
    const loaded = handlingUnitsOnVisit.value.find(({ key }) => key === unit.key);
    const place = {
      wagon: loaded?.wagon ?? this.place.wagon,
      level: loaded?.level || this.place.level,
    };
    const isOther = ({ key }: { key: string }) => key !== unit.key;
    return runRequest({
      request: VisitApi.handleOutgoingTallyScan({
        tallyScanRequest: { ...this.#requestFor(unit, place), unloadVin: true, position },
      }),
      onSuccess: (answer) =>
        answer.displayIcon === "ERROR"
          ? refusal(answer)
          : [
              setDialogValue(
                visitLoadingInformation,
                countersIn(answer) ?? countUnit(visitLoadingInformation.value, loaded ?? place, -1),
              ),
              setDialogValue(handlingUnitsOnVisit, handlingUnitsOnVisit.value.filter(isOther)),
              // What the visit said of it no longer holds: the next scan asks the backend.
              setDialogValue(plannedUnits, plannedUnits.value.filter(isOther)),
              setDialogValue(values.scanAdditionalInformation, answer.additionalInformation ?? []),
              setDialogValue(values.displayAction, undefined),
              setDialogValue(values.scanResultStr, answer.displayMessage),
              setDialogValue(values.scanResultType, undefined),
              closePopover(),
              this.#readOnce(),
            ],
    });
  }
}

/** The office has taken it away, and the user now stands at another one. */
export const tellGone = ({ key, wagonInformation }: Trip): Action =>
  showToast({
    message: text("zib.noLongerAvailable", wagonInformation?.wagonNo ?? key),
    type: "INFO",
  });

const countersIn = ({ loadingInformation }: TallyScanResult) =>
  loadingInformation?.tripCounters?.length ? loadingInformation : undefined;

const refusal = ({ displayMessage }: TallyScanResult) =>
  playFeedback({
    sound: "ERROR",
    vibrate: true,
    userFeedback: { message: displayMessage || "zib.serverError", type: "ERROR" },
  });
