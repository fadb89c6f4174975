import type { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type {
  TallyScanRequest,
  TallyScanResult,
  VisitApi,
  VisitLoadingInformation,
} from "#services/visits/visit-api.ts";
import type { LoadingDirection, TransportMeans } from "#services/visits/visits.ts";
import { type Desk, findByKey, type Handlers, refuse } from "../desk.ts";
import { unit as newUnit } from "../first/units.ts";
import { depart, hasDeparted, lanesWithRoom, put, slotFor } from "../moves.ts";
import {
  isBlocking,
  isOnTrip,
  isOnVisit,
  isOpen,
  positionAt,
  unitRecord,
  unitsIn,
  visitRecord,
} from "../records.ts";
import type { Terminal, Unit, YardVisit } from "../terminal.ts";
import { addOrder } from "./new-orders.ts";
import { searchUnits } from "./units.ts";

interface Asked {
  transportMeans: TransportMeans;
  direction?: LoadingDirection | null;
}
const visitsFor = ({ transportMeans, direction }: Asked, { terminal }: Desk) =>
  terminal.visits
    .filter((visit) => {
      const { visitType, brings, loads } = visit;
      const isMeant = { UNLOADING: brings.length > 0, LOADING: loads.length > 0 };
      const isThere = visitType === transportMeans && !hasDeparted(visit);
      return isThere && (!direction || isMeant[direction]);
    })
    .map((visit) => visitRecord(terminal, visit));

const visit = ({ key }: { key: string }, { terminal }: Desk) =>
  visitRecord(terminal, findByKey(terminal.visits, key, "Visit"));

const records = (terminal: Terminal, units: Unit[]) => ({
  handlingUnits: units.map((unit) => unitRecord(terminal, unit)),
});

/** Where a unit is put of which nobody has said where it goes. */
const anywhere = ({ positions }: Terminal) => ({
  position: positions.find(({ virtual }) => virtual)!.code,
});

// ---- Onto a visit

/** Why the unit must not be loaded, and what the user may do about it. */
function refusalOf(unit: Unit, asked: TallyScanRequest, visit: YardVisit): TallyScanResult | false {
  const { height, loadDestinations = [], fuelTypes = [] } = asked.restrictions ?? {};
  const error = (displayMessage: string): TallyScanResult => ({
    displayIcon: "ERROR",
    displayMessage,
  });
  const violated = (displayMessageDetail: string): TallyScanResult => ({
    ...error("zib.restrictionViolated"),
    displayAction: "ALLOW",
    displayMessageDetail,
  });
  if (unit.handlingUnitStatus === "LEFT") return error(`${unit.key} has left the yard`);
  if (!unit.rft) return error("zib.vinNotRft");
  if (!unit.rfp) return error("zib.vinNotRfp");
  if (isBlocking(unit)) return error("zib.vinHasHold");
  if (asked.allow) return false;

  const destination = unit.nextDestination?.code;
  if (destination && loadDestinations.length && !loadDestinations.includes(destination))
    return violated(`Destination: ${unit.nextLocation} wrong`);
  const unitHeight = unit.modelData?.height;
  if (height && unitHeight && unitHeight > height)
    return violated(`::zib.vinWrongDimension::${unitHeight}`);
  const fuel = unit.fuelType?.code;
  if (fuel && fuelTypes.length && !fuelTypes.includes(fuel))
    return violated(`::zib.vinWrongFuelType::${fuel}`);
  if (!visit.loads.includes(unit.key))
    return {
      displayAction: "ALLOW",
      displayIcon: "WARNING",
      displayMessage: "zib.vinNotPlannedOnVisit",
    };
  return false;
}

function loadUnit(terminal: Terminal, unit: Unit, asked: TallyScanRequest, visit: YardVisit) {
  put(terminal, unit, { trip: asked.tripkey ?? visit.key, level: asked.restrictions?.level });
  unit.planned = undefined;
  unit.handlingUnitStatus = "LOADED";
  if (!visit.loads.includes(unit.key)) visit.loads.push(unit.key);
  noteSlot(asked, visit);
}
function noteSlot({ restrictions = {} }: TallyScanRequest, visit: YardVisit) {
  const { deck, section, slot } = restrictions;
  if (!deck || !section || !slot) return;
  const others = (visit.usedSlots ?? []).filter(
    (one) => one.deck !== deck || one.section !== section,
  );
  visit.usedSlots = [...others, { deck, section, slot }];
}

/** How many stand on each level of each railcar, and where no more fit on. */
const loadedOn = (
  { units }: Terminal,
  { key, wagons = [] }: YardVisit,
): VisitLoadingInformation => ({
  visitkey: key,
  tripCounters: wagons.map((wagon) => {
    const counts = new Map<string, number>();
    for (const { place, handlingUnitStatus } of units)
      if (place && "trip" in place && place.trip === wagon.key && handlingUnitStatus === "LOADED")
        counts.set(place.level ?? "", (counts.get(place.level ?? "") ?? 0) + 1);
    return {
      tripkey: wagon.key,
      levelCounters: [...counts].map(([level, count]) => ({
        level,
        count,
        full: count >= (wagon.room ?? Infinity),
      })),
    };
  }),
});

const isInspected = ({ orders }: Terminal, { key }: Unit) =>
  orders.some(
    (order) => order.unit === key && order.workOrderType === "INSPECTION" && isOpen(order),
  );

function scanOut(asked: TallyScanRequest, { terminal }: Desk, visit: YardVisit, unit: Unit) {
  const isLoaded = unit.handlingUnitStatus === "LOADED";
  if (isInspected(terminal, unit) && !isLoaded)
    return { displayAction: "INSPECTION", displayMessage: "Inspection is open" } as const;
  if (isLoaded && asked.updateRestrictions) {
    noteSlot(asked, visit);
    return { displayIcon: "UPDATE", displayMessage: "zib.restrictionsUpdated" } as const;
  }
  if (asked.unloadVin) {
    if (isLoaded)
      put(terminal, unit, asked.position ? placeOf(asked.position) : anywhere(terminal));
    return { displayIcon: "UNLOAD", displayMessage: "zib.vinUnloaded" } as const;
  }
  if (isLoaded)
    return {
      displayAction: "UNLOAD",
      displayIcon: "WARNING",
      displayMessage: "zib.warning.vinAlreadyLoaded",
    } as const;
  const refusal = refusalOf(unit, asked, visit);
  if (refusal) return refusal;
  loadUnit(terminal, unit, asked, visit);
  return { displayIcon: "LOAD", displayMessage: "zib.vinLoaded" } as const;
}

// ---- Off a visit

/** From the quay a driver takes it on to a lane. */
function bringAshore(desk: Desk, unit: Unit, quay: string) {
  const { terminal } = desk;
  const end = unit.planned?.position ?? lanesWithRoom(terminal)[0]?.code;
  const slot = end && slotFor(terminal, unit, end);
  put(terminal, unit, { position: quay });
  if (!end) return;
  if (slot) unit.planned = { position: end, slot };
  addOrder(desk, { unit: unit.key, start: quay, end });
}

function scanIn(asked: TallyScanRequest, desk: Desk, visit: YardVisit, unit: Unit) {
  const { terminal } = desk;
  const isExpected = visit.brings.includes(unit.key);
  if (!isExpected && !asked.allow && !asked.addVin)
    return {
      displayAction: "ADD",
      displayIcon: "WARNING",
      displayMessage: "zib.vinNotPlannedOnVisit",
    } as const;
  const isStillToCome = visit.wagons?.some((wagon) => !wagon.position && isOnTrip(unit, wagon));
  if (isStillToCome)
    return {
      displayAction: "TRIPARRIVE",
      displayIcon: "WARNING",
      displayMessage: "The railcar has not arrived",
    } as const;

  const { planned } = unit;
  if (!isExpected) visit.brings.push(unit.key);
  // Scanned again, it stays where it was put meanwhile.
  if (isOnVisit(unit, visit) || !unit.place) {
    if (visit.visitType === "VESSEL" && visit.position && !asked.position)
      bringAshore(desk, unit, visit.position);
    else
      put(
        terminal,
        unit,
        planned ?? (asked.position ? placeOf(asked.position) : anywhere(terminal)),
      );
  }
  return {
    displayIcon: "UNLOAD",
    displayMessage:
      positionAt(terminal, planned?.position ?? visit.position)?.name ?? visit.position ?? "",
    displayMessageDetail: planned ? "" : "zib.noPlannedPosition",
  } as const;
}
/** "B1.3" or "B1". */
function placeOf(text: string) {
  const [position = "", slot] = text.split(".");
  return { position, slot: slot ? Number(slot) : undefined };
}

/** Nobody has announced it, but it came with the visit and the user has said so. */
function addedUnit(asked: TallyScanRequest, terminal: Terminal) {
  if (!asked.addVin && !asked.allow) return;
  const unit = newUnit({ key: asked.handlingunit });
  terminal.units.push(unit);
  return unit;
}

const tallyScan =
  (judge: typeof scanOut | typeof scanIn) =>
  ({ tallyScanRequest: asked }: { tallyScanRequest: TallyScanRequest }, desk: Desk) => {
    const { terminal } = desk;
    const visit = findByKey(terminal.visits, asked.visit, "Visit");
    if (hasDeparted(visit)) refuse(`${visit.code ?? visit.key} has departed`);
    const isIncoming = judge === scanIn;
    const known =
      terminal.units.find(({ key }) => key.toLowerCase() === asked.handlingunit.toLowerCase()) ??
      (isIncoming && addedUnit(asked, terminal));
    if (!known)
      return {
        displayIcon: isIncoming ? "WARNING" : "ERROR",
        displayMessage: isIncoming ? "zib.vinNotPlannedOnVisit" : "zib.vinUnkown",
        displayAction: isIncoming ? "ADD" : undefined,
        handlingunit: { key: "" },
      } satisfies TallyScanResult;
    const verdict = judge(asked, desk, visit, known);
    return {
      ...verdict,
      handlingunit: unitRecord(terminal, known),
      driver: asked.driver,
      barcode: asked.barcode,
      loadingInformation: asked.tripkey ? loadedOn(terminal, visit) : undefined,
    } satisfies TallyScanResult;
  };

const serviceIcons: Record<string, string> = { WASH: "WASHING", CHARGE: "BATTERY" };

export const visits = {
  VisitApi: {
    getVisit: visit,
    getVisitByDirection: visit,
    getVisits: visitsFor,
    getVisitsByLocation: visitsFor,
    getVisitsBySearchValue: ({ searchValue, ...asked }, desk) => {
      const { terminal } = desk;
      const found = new Set(searchUnits(terminal, searchValue).map(({ key }) => key));
      return visitsFor(asked, desk).filter(({ key, name }) => {
        const { brings, loads } = findByKey(terminal.visits, key, "Visit");
        const isNamed = [key, name].some((one) => one?.toLowerCase() === searchValue.toLowerCase());
        return isNamed || [...brings, ...loads].some((unit) => found.has(unit));
      });
    },
    getTracksByTrain: ({ train }, { terminal }) => {
      const { wagons = [] } = findByKey(terminal.visits, train, "Train");
      const codes = new Set(wagons.map(({ position }) => position));
      return {
        positions: [...codes].flatMap((code) => positionAt(terminal, code) ?? []),
      };
    },
    getHandlingUnitsOfVisit: ({ visitKey, direction }, { terminal }) => {
      const { brings, loads } = findByKey(terminal.visits, visitKey, "Visit");
      return records(terminal, unitsIn(terminal, direction === "OUTGOING" ? loads : brings));
    },
    getBargeInfoOfVisit: ({ visitKey }, { terminal }) => ({
      bargeInfo: findByKey(terminal.visits, visitKey, "Visit").usedSlots ?? [],
    }),

    getTransportMeans: () => ["TRAIN", "TRUCK", "VESSEL"],
    getTallyConfigurationDialogConfig: () => ({ tabs: [], actions: [], dynamicControls: [] }),
    getAddtionalServices: (_, { terminal }) =>
      terminal.catalogues.services.map(({ code, name }) => ({
        key: code,
        label: name,
        icon: serviceIcons[code] ?? "WRENCH",
      })),

    searchHandlingUnitsTally: ({ search }, { terminal }) => ({
      code: 200,
      ...records(terminal, searchUnits(terminal, search)),
    }),
    handleOutgoingTallyScan: tallyScan(scanOut),
    handleIncomingTallyScan: tallyScan(scanIn),
    receiveTrip({ request: { visitKey, tripKey, position } }, { terminal }) {
      const { wagons = [] } = findByKey(terminal.visits, visitKey, "Visit");
      const wagon = findByKey(wagons, tripKey, "Railcar");
      const isTrack = terminal.positions.some(
        ({ code, type }) => code === position && type === "Railtrack",
      );
      if (!isTrack) refuse(`${position} is no track`);
      wagon.position = position;
    },
    getTrainAtLocation: ({ trainId }, desk) => visit({ key: trainId }, desk),
    handleOutgoingWagonCompleted({ markedVins, visitKey }, { terminal }) {
      const stranger = unitsIn(terminal, markedVins).find(
        (one) => !isOnTrip(one, { key: visitKey }),
      );
      if (stranger) refuse(`${stranger.key} is not on ${visitKey}`);
    },
    handleIncomingWagonCompleted({ markedVins, visitKey }, { terminal }) {
      const left = unitsIn(terminal, markedVins).find((one) => isOnTrip(one, { key: visitKey }));
      if (left) refuse(`${left.key} is still on ${visitKey}`);
    },
    handleTrainCompleted({ trainId }, { terminal }) {
      findByKey(terminal.visits, trainId, "Train").visitStatus = "COMPLETED";
    },
    refuseHandlingUnit({ request: { handlingUnitCode: key, visitCode } }, { terminal }) {
      const isOther = (one: string) => one !== key;
      const train = terminal.visits.find(({ wagons }) =>
        wagons?.some((wagon) => wagon.key === visitCode),
      );
      const wagon = findByKey(train?.wagons ?? [], visitCode, "Railcar");
      const refused = findByKey(terminal.units, key, "Vehicle");
      wagon.plan = wagon.plan?.filter(isOther);
      train!.loads = train!.loads.filter(isOther);
      // It goes back with the train.
      if (isOnTrip(refused, wagon)) {
        put(terminal, refused, undefined);
        refused.handlingUnitStatus = "LEFT";
      }
    },
    completeVisit({ visitKey }, { terminal }) {
      const visit = findByKey(terminal.visits, visitKey, "Visit");
      if (visit.visitStatus === "COMPLETED") refuse(`${visitKey} is complete already`);
      visit.visitStatus = "COMPLETED";
    },
    visitLeft({ visitKey }, { terminal }) {
      depart(terminal, findByKey(terminal.visits, visitKey, "Visit"), "LEFT");
    },
  } satisfies Handlers<typeof VisitApi>,

  HandlingUnitApi: {
    getOfflineVehiclesForVisit({ visitKey }, { terminal }) {
      const { brings, loads } = findByKey(terminal.visits, visitKey, "Visit");
      return records(terminal, unitsIn(terminal, [...brings, ...loads]));
    },
  } satisfies Handlers<typeof HandlingUnitApi>,
};
