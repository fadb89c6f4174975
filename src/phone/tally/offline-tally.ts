// The tally where there is no reception. The dialogs know nothing of it: they send the same requests, and what is
// declared here judges them on the device, as the backend would.
import { formatDisplayName } from "#library/formatters.ts";
import {
  type Action,
  type BackendRequest,
  conditionalAction,
  featureFlagModel,
  matchesSearch,
  offlineAction,
  startOfflineSession,
} from "#platform";
import type { OfflineAction } from "#platform/offline/declaration.ts";
import { FeatureFlag } from "#services/session/session.ts";
import { type HandlingUnit, HandlingUnitStatus } from "#services/units/handling-units.ts";
import {
  type TallyScanRequest,
  type TallyScanResult,
  VisitApi,
} from "#services/visits/visit-api.ts";
import type { Visit } from "#services/visits/visits.ts";

type VisitUnits = { handlingUnits: HandlingUnit[] } | undefined;
interface Asked {
  tallyScanRequest: TallyScanRequest;
}

export function findVisitHandlingUnit(units: VisitUnits, key: string | undefined) {
  const wanted = key?.toLowerCase();
  return units?.handlingUnits.find((unit) => unit.key.toLowerCase() === wanted);
}

export const simulateTallyUnitSearchOffline = (
  { search }: { search: string },
  units: VisitUnits,
) => ({
  // Copies: the same vehicle scanned again is a new finding.
  handlingUnits: (units?.handlingUnits ?? [])
    .filter(({ key, displayCode }) => matchesSearch(search, key, displayCode))
    .map((unit) => ({ ...unit })),
});

// ---- Loading

const error = (displayMessage: string): TallyScanResult => ({
  displayIcon: "ERROR",
  displayMessage,
});
const violated = (displayMessageDetail: string): TallyScanResult => ({
  ...error("zib.restrictionViolated"),
  displayAction: "ALLOW",
  displayMessageDetail,
});

export function checkOutgoingTallyScanOffline(
  { tallyScanRequest: asked }: Asked,
  units: VisitUnits,
): TallyScanResult {
  const unit = findVisitHandlingUnit(units, asked.handlingunit);
  if (!unit) return { ...error("zib.vinUnkown"), handlingunit: { key: "" } };
  return { ...(judgeLoaded(unit, asked) ?? judgeUnit(unit, asked)), handlingunit: { ...unit } };
}
function judgeLoaded(unit: HandlingUnit, asked: TallyScanRequest): TallyScanResult | undefined {
  const isLoaded = unit.handlingUnitStatus === HandlingUnitStatus.LOADED;
  if (isLoaded && asked.updateRestrictions)
    return { displayIcon: "UPDATE", displayMessage: "zib.restrictionsUpdated" };
  if (asked.unloadVin) return { displayIcon: "UNLOAD", displayMessage: "zib.vinUnloaded" };
  if (isLoaded)
    return {
      displayAction: "UNLOAD",
      displayIcon: "WARNING",
      displayMessage: "zib.warning.vinAlreadyLoaded",
    };
}
function judgeUnit(unit: HandlingUnit, asked: TallyScanRequest): TallyScanResult {
  if (!unit.rft) return error("zib.vinNotRft");
  if (!unit.rfp) return error("zib.vinNotRfp");
  if (unit.hasBlockingHold) return error("zib.vinHasHold");
  return (
    (!asked.allow && judgeRestrictions(unit, asked)) || {
      displayIcon: "LOAD",
      displayMessage: "zib.vinLoaded",
    }
  );
}
function judgeRestrictions(
  { nextDestination, nextLocation, modelData, fuelType }: HandlingUnit,
  { restrictions = {} }: TallyScanRequest,
): TallyScanResult | undefined {
  const { loadDestinations = [], height: limit, fuelTypes = [] } = restrictions;
  const isAmong = (codes: readonly string[], code: string) =>
    codes.some((one) => one.toLowerCase() === code.toLowerCase());
  const destination = nextDestination?.code;
  if (destination && loadDestinations.length && !isAmong(loadDestinations, destination))
    return violated(`Destination: ${nextLocation ?? destination} wrong`);
  const height = modelData?.dimensions?.height ?? modelData?.height;
  if (limit !== undefined && Number(height) > limit)
    return violated(`::zib.vinWrongDimension::${height}`);
  const fuel = fuelType?.code;
  if (fuel && fuelTypes.length && !fuelTypes.includes(fuel))
    return violated(`::zib.vinWrongFuelType::${fuel}`);
}

/** Neither the user nor time can change it. */
const isHopeless = ({ displayIcon, displayAction }: TallyScanResult) =>
  displayIcon === "ERROR" && !displayAction;

// ---- Unloading

export function simulateIncomingTallyScanOffline(
  { tallyScanRequest: asked }: Asked,
  units: VisitUnits,
  visit: Visit,
): TallyScanResult {
  const unit = findVisitHandlingUnit(units, asked.handlingunit);
  const handlingunit = unit ? { ...unit } : { key: asked.handlingunit };
  if (!unit && !asked.allow && !asked.addVin)
    return {
      displayAction: "ALLOW",
      displayIcon: "WARNING",
      displayMessage: "zib.vinNotPlannedOnVisit",
      handlingunit,
    };
  return {
    displayIcon: "UNLOAD",
    displayMessage: formatDisplayName(unit?.nextPosition ?? visit.position),
    displayMessageDetail: unit?.nextPosition ? "" : "zib.noPlannedPosition",
    handlingunit,
  };
}

// ---- What is kept

export const markOutgoingTallyScanOffline = ({ tallyScanRequest: asked }: Asked): Asked => ({
  tallyScanRequest: { ...asked, offline: true, addVin: !!asked.allow },
});
export const markIncomingTallyScanOffline = (
  { tallyScanRequest: asked }: Asked,
  units: VisitUnits,
): Asked => {
  const isPlanned = !!findVisitHandlingUnit(units, asked.handlingunit);
  return { tallyScanRequest: { ...asked, offline: true, addVin: !isPlanned && !!asked.allow } };
};

// ---- What the device knows of the visit

/**
 * Its counts as the backend told them last, and what has been scanned since, whoever has judged it. So judgements
 * build on each other, also when the connection goes in the middle of the work.
 */
export class KnownVisit {
  #visit: Visit;
  /** Vehicles that this tally has added to the count. */
  readonly #counted = new Set<string>();
  /** Taken off board here, but still in the count that the backend told. */
  readonly #stillCounted = new Set<string>();

  constructor(visit: Visit) {
    this.#visit = visit;
  }
  /** A copy: whoever shows it sees that something has changed. */
  get record(): Visit {
    return { ...this.#visit };
  }
  read(visit: Visit) {
    this.#visit = visit;
    this.#stillCounted.clear();
  }

  noteOutgoing({ displayIcon, handlingunit }: TallyScanResult, units: VisitUnits) {
    if (displayIcon !== "LOAD" && displayIcon !== "UNLOAD") return;
    const isLoaded = displayIcon === "LOAD";
    if (!handlingunit?.key) return;
    const known = findVisitHandlingUnit(units, handlingunit.key);
    const unit = known ?? { ...handlingunit };
    // The backend has let one on board that was not planned: it can be unloaded here, too.
    if (!known) units?.handlingUnits.push(unit);
    unit.handlingUnitStatus = isLoaded ? HandlingUnitStatus.LOADED : HandlingUnitStatus.ONTERMINAL;
    const { key } = unit;
    if (!isLoaded) {
      if (this.#counted.delete(key)) this.#add("currentLoadCount", -1);
      else this.#stillCounted.add(key);
    } else if (!this.#stillCounted.delete(key) && !this.#counted.has(key)) {
      this.#counted.add(key);
      this.#add("currentLoadCount", 1);
    }
  }
  noteIncoming(
    { addVin }: TallyScanRequest,
    { displayIcon, handlingunit }: TallyScanResult,
    units: VisitUnits,
  ) {
    const key = handlingunit?.key;
    if (displayIcon !== "UNLOAD" || !key) return;
    const unit = findVisitHandlingUnit(units, key);
    const isDone =
      this.#counted.has(key) || unit?.handlingUnitStatus === HandlingUnitStatus.ONTERMINAL;
    if (unit) unit.handlingUnitStatus = HandlingUnitStatus.ONTERMINAL;
    if (isDone) return;
    this.#counted.add(key);
    this.#add("currentUnloadCount", 1);
    if (addVin) this.#add("totalUnloadCount", 1);
  }
  #add(count: "currentLoadCount" | "currentUnloadCount" | "totalUnloadCount", number: number) {
    this.#visit = { ...this.#visit, [count]: (this.#visit[count] ?? 0) + number };
  }
}

// ---- The sessions

const unitOf = ({ tallyScanRequest }: Asked) => tallyScanRequest.handlingunit;

/** Opens the tally so that it goes on without a connection. */
function startTallySession(
  visit: Visit,
  direction: "OUTGOING" | "INCOMING",
  judged: (known: KnownVisit, dataSources: readonly [BackendRequest<VisitUnits>]) => OfflineAction,
  open: Action,
): Action {
  const units = VisitApi.getHandlingUnitsOfVisit({ visitKey: visit.key, direction });
  const known = new KnownVisit(visit);
  const visitAnswers = {
    queue: false,
    simulate: () => known.record,
    onAccepted: (_: unknown, answer: Visit | null) => answer && known.read(answer),
  };
  return startOfflineSession({
    datasources: [units],
    actions: [
      offlineAction(VisitApi.searchHandlingUnitsTally, {
        dataSources: [units],
        queue: false,
        simulate: simulateTallyUnitSearchOffline,
      }),
      offlineAction(VisitApi.getVisit, visitAnswers),
      offlineAction(VisitApi.getVisitByDirection, visitAnswers),
      judged(known, [units]),
    ],
    onSuccess: open,
  });
}

export const withOutgoingTallySession = (visit: Visit, open: Action): Action =>
  conditionalAction([featureFlagModel(FeatureFlag.OFFLINETALLYOUTGOING)], (worksOffline) =>
    worksOffline ? startTallySession(visit, "OUTGOING", judgeOutgoing, open) : open,
  );
const judgeOutgoing = (known: KnownVisit, dataSources: readonly [BackendRequest<VisitUnits>]) =>
  offlineAction(VisitApi.handleOutgoingTallyScan, {
    dataSources,
    simulate(asked, units) {
      const answer = checkOutgoingTallyScanOffline(asked, units);
      known.noteOutgoing(answer, units);
      return answer;
    },
    isHopeless,
    onAccepted: (_, answer, units) => known.noteOutgoing(answer, units),
    mapParameter: markOutgoingTallyScanOffline,
    unit: unitOf,
  });

export const withIncomingTallySession = (visit: Visit, open: Action): Action =>
  conditionalAction([featureFlagModel(FeatureFlag.OFFLINETALLYINCOMING)], (worksOffline) =>
    worksOffline ? startTallySession(visit, "INCOMING", judgeIncoming, open) : open,
  );
const judgeIncoming = (known: KnownVisit, dataSources: readonly [BackendRequest<VisitUnits>]) =>
  offlineAction(VisitApi.handleIncomingTallyScan, {
    dataSources,
    simulate(asked, units) {
      const answer = simulateIncomingTallyScanOffline(asked, units, known.record);
      known.noteIncoming(asked.tallyScanRequest, answer, units);
      return answer;
    },
    onAccepted: ({ tallyScanRequest }, answer, units) =>
      known.noteIncoming(tallyScanRequest, answer, units),
    mapParameter: markIncomingTallyScanOffline,
    unit: unitOf,
  });
