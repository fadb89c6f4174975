// The tally where there is no reception. The dialogs know nothing of it: they send the same requests, and what is
// declared here judges them on the device, as the backend would.
import { formatDisplayName } from "#library/formatters.ts";
import { type KnownUnits, unitsIn } from "#library/yard/known-units.ts";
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

interface Asked {
  tallyScanRequest: TallyScanRequest;
}

export function findVisitHandlingUnit(units: KnownUnits, key: string | undefined) {
  const wanted = key?.toLowerCase();
  return unitsIn(units).find((unit) => unit.key.toLowerCase() === wanted);
}

export const simulateTallyUnitSearchOffline = (
  { search }: { search: string },
  units: KnownUnits,
) => ({
  // Copies: the same vehicle scanned again is a new finding.
  handlingUnits: unitsIn(units)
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
  units: KnownUnits,
): TallyScanResult {
  const unit = findVisitHandlingUnit(units, asked.handlingunit);
  // Nobody is offered to allow an unknown one here: the backend has asked for it, and its answer got lost.
  if (!unit && asked.allow)
    return {
      displayIcon: "LOAD",
      displayMessage: "zib.vinLoaded",
      handlingunit: { key: asked.handlingunit },
    };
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
  units: KnownUnits,
  visit: Visit | undefined,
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
    displayMessage: formatDisplayName(unit?.nextPosition ?? visit?.position),
    displayMessageDetail: unit?.nextPosition ? "" : "zib.noPlannedPosition",
    handlingunit,
  };
}

// ---- What the device learns of the visit, whoever has judged a scan. So judgements build on each other.

/** Vehicles that the visit's count holds because of this device. They live as long as the cached vehicle does. */
const counted = new WeakSet<HandlingUnit>();
/** Vehicles that came or left with the visit although nobody had planned it. */
const unplanned = new WeakSet<HandlingUnit>();

function cachedUnit(units: KnownUnits, unit: HandlingUnit) {
  const known = findVisitHandlingUnit(units, unit.key);
  if (known) return known;
  const added = { ...unit };
  unplanned.add(added);
  unitsIn(units).push(added);
  return added;
}
const raise = (
  visit: Visit | undefined,
  count: "currentLoadCount" | "currentUnloadCount" | "totalUnloadCount",
  by: 1 | -1,
) => {
  if (visit) visit[count] = (visit[count] ?? 0) + by;
};

/** Without a visit only the vehicle is noted: its counts are read from the backend. */
export function noteOutgoing(
  { displayIcon, handlingunit }: TallyScanResult,
  units: KnownUnits,
  visit?: Visit,
) {
  if (!handlingunit?.key || (displayIcon !== "LOAD" && displayIcon !== "UNLOAD")) return;
  const unit = cachedUnit(units, handlingunit);
  const isCounted = counted.has(unit);
  const wasLoaded = unit.handlingUnitStatus === HandlingUnitStatus.LOADED;
  if (displayIcon === "LOAD") {
    unit.handlingUnitStatus = HandlingUnitStatus.LOADED;
    counted.add(unit);
    if (!isCounted) raise(visit, "currentLoadCount", 1);
    return;
  }
  unit.handlingUnitStatus = HandlingUnitStatus.ONTERMINAL;
  counted.delete(unit);
  if (isCounted) raise(visit, "currentLoadCount", -1);
  // On board before this device counted, it stays in the count, and is not added again.
  else if (visit && wasLoaded) counted.add(unit);
}

export function noteIncoming(
  { addVin }: TallyScanRequest,
  { displayIcon, handlingunit }: TallyScanResult,
  units: KnownUnits,
  visit?: Visit,
) {
  if (!handlingunit?.key || displayIcon !== "UNLOAD") return;
  const unit = cachedUnit(units, handlingunit);
  const isDone = counted.has(unit) || unit.handlingUnitStatus === HandlingUnitStatus.ONTERMINAL;
  unit.handlingUnitStatus = HandlingUnitStatus.ONTERMINAL;
  counted.add(unit);
  if (isDone) return;
  raise(visit, "currentUnloadCount", 1);
  if (addVin) raise(visit, "totalUnloadCount", 1);
}

// ---- What is kept

export const markOutgoingTallyScanOffline = ({ tallyScanRequest: asked }: Asked): Asked => ({
  tallyScanRequest: { ...asked, offline: true, addVin: !!asked.allow },
});
export const markIncomingTallyScanOffline = (
  { tallyScanRequest: asked }: Asked,
  units: KnownUnits,
): Asked => {
  const unit = findVisitHandlingUnit(units, asked.handlingunit);
  const isPlanned = unit && !unplanned.has(unit);
  return { tallyScanRequest: { ...asked, offline: true, addVin: !isPlanned && !!asked.allow } };
};

// ---- The sessions

type Sources = readonly [BackendRequest<KnownUnits>, BackendRequest<Visit>];
const unitOf = ({ tallyScanRequest }: Asked) => tallyScanRequest.handlingunit;

/** Opens the tally so that it goes on without a connection, where that is wanted. */
const withTallySession =
  (
    flag: FeatureFlag,
    direction: "OUTGOING" | "INCOMING",
    judged: (dataSources: Sources) => OfflineAction,
  ) =>
  ({ key }: Visit, open: Action): Action =>
    conditionalAction([featureFlagModel(flag)], (worksOffline) => {
      if (!worksOffline) return open;
      const units = VisitApi.getHandlingUnitsOfVisit({ visitKey: key, direction });
      const visit = VisitApi.getVisit({ key });
      const visitAnswers = {
        dataSources: [visit] as const,
        queue: false,
        // A copy: whoever shows it sees that something has changed.
        simulate: (_: unknown, known: Visit | undefined): Visit => ({ key, ...known }),
        onAccepted: (_: unknown, answer: Visit, known: Visit | undefined) => {
          if (known) Object.assign(known, answer);
        },
      };
      return startOfflineSession({
        datasources: [units, visit],
        actions: [
          offlineAction(VisitApi.searchHandlingUnitsTally, {
            dataSources: [units],
            queue: false,
            simulate: simulateTallyUnitSearchOffline,
          }),
          offlineAction(VisitApi.getVisit, visitAnswers),
          offlineAction(VisitApi.getVisitByDirection, visitAnswers),
          judged([units, visit]),
        ],
        onSuccess: open,
      });
    });

export const withOutgoingTallySession = withTallySession(
  FeatureFlag.OFFLINETALLYOUTGOING,
  "OUTGOING",
  (dataSources) =>
    offlineAction(VisitApi.handleOutgoingTallyScan, {
      dataSources,
      simulate(asked, units, visit) {
        const answer = checkOutgoingTallyScanOffline(asked, units);
        noteOutgoing(answer, units, visit);
        return answer;
      },
      isHopeless,
      onAccepted: (_, answer, units) => noteOutgoing(answer, units),
      mapParameter: markOutgoingTallyScanOffline,
      unit: unitOf,
    }),
);

export const withIncomingTallySession = withTallySession(
  FeatureFlag.OFFLINETALLYINCOMING,
  "INCOMING",
  (dataSources) =>
    offlineAction(VisitApi.handleIncomingTallyScan, {
      dataSources,
      simulate(asked, units, visit) {
        const answer = simulateIncomingTallyScanOffline(asked, units, visit);
        noteIncoming(asked.tallyScanRequest, answer, units, visit);
        return answer;
      },
      onAccepted: ({ tallyScanRequest }, answer, units) =>
        noteIncoming(tallyScanRequest, answer, units),
      mapParameter: markIncomingTallyScanOffline,
      unit: unitOf,
    }),
);
