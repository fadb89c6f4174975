// What the app reads of the things that are stored. Everything that follows from others is computed here.

import type { Position } from "#services/master-data/positions.ts";
import type { CheckList } from "#services/orders/check-lists.ts";
import type { Order } from "#services/orders/orders.ts";
import type { ResourceInformation, ResourceStatus } from "#services/resources/resources.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import type { Trip, Visit } from "#services/visits/visits.ts";
import type {
  Terminal,
  Unit,
  WorkResource,
  YardCheckList,
  YardOrder,
  YardPosition,
  YardTrip,
  YardVisit,
} from "./terminal.ts";

export function positionRecord({
  gps,
  slots,
  closed,
  use,
  needsDriver,
  ...position
}: YardPosition): Position {
  return position;
}
export function positionAt(terminal: Terminal, code: string | undefined): Position | undefined {
  const position = terminal.positions.find((one) => one.code === code);
  return position && positionRecord(position);
}

export const isBlocking = (unit: Unit) =>
  unit.holds.some(({ released, preventsLoading }) => !released && preventsLoading);

/** Where a unit is, whatever carries it. */
export function whereabouts(terminal: Terminal, unit: Unit): { position?: string; slot?: number } {
  const { place } = unit;
  if (!place || "trip" in place) return {};
  if ("position" in place) return place;
  if ("resource" in place)
    return {
      position: terminal.resources.find((one) => one.resourceCode === place.resource)?.position,
    };
  const parent = terminal.units.find(({ key }) => key === place.parent);
  return parent ? { position: whereabouts(terminal, parent).position } : {};
}

/** `isInside`: of a unit within another record, without its own parent and contents. */
export function unitRecord(terminal: Terminal, unit: Unit, isInside = false): HandlingUnit {
  const { place, planned, holds, damages, attachments, events, processing, ...stored } = unit;
  const { position, slot } = whereabouts(terminal, unit);
  const record: HandlingUnit = {
    ...stored,
    displayCode: stored.displayCode ?? stored.key,
    position: positionAt(terminal, position),
    slot,
    gpsCoordinates:
      stored.gpsCoordinates ?? terminal.positions.find(({ code }) => code === position)?.gps,
    hasBlockingHold: isBlocking(unit),
    loadingInformation: {
      level: place && "trip" in place ? place.level : undefined,
      hasHoldsPreventLoading: isBlocking(unit),
    },
    holds: holds.map(({ confirmationCode, preventsLoading, ...hold }) => hold),
    damages: damages.map(({ photos, signature, ...damage }) => damage),
  };
  if (planned)
    record.nextPosition = { ...positionAt(terminal, planned.position)!, slot: planned.slot };
  if (isInside) return record;
  const parent =
    place && "parent" in place && terminal.units.find(({ key }) => key === place.parent);
  if (parent) record.parentHandlingUnit = unitRecord(terminal, parent, true);
  const linked = terminal.units.filter(
    (one) => one.place && "parent" in one.place && one.place.parent === unit.key,
  );
  if (linked.length)
    record.linkedHandlingUnits = linked.map((one) => unitRecord(terminal, one, true));
  return record;
}

export const isOnTrip = ({ place }: Unit, { key }: { key: string }) =>
  place !== undefined && "trip" in place && place.trip === key;
export const isOnVisit = (unit: Unit, visit: YardVisit) =>
  [visit, ...(visit.wagons ?? [])].some((trip) => isOnTrip(unit, trip));

export const unitsIn = ({ units }: Terminal, keys: readonly string[]) => {
  const wanted = new Set(keys);
  return units.filter(({ key }) => wanted.has(key));
};

export function visitRecord(terminal: Terminal, visit: YardVisit): Visit {
  const { brings, loads, wagons, trips, usedSlots, additionalData, ...stored } = visit;
  const toLoad = unitsIn(terminal, loads);
  return {
    ...stored,
    totalLoadCount: loads.length,
    currentLoadCount: toLoad.filter(({ handlingUnitStatus }) => handlingUnitStatus === "LOADED")
      .length,
    totalUnloadCount: brings.length,
    currentUnloadCount: unitsIn(terminal, brings).filter((unit) => !isOnVisit(unit, visit)).length,
    trips:
      trips?.map((trip) => tripRecord(terminal, trip)) ??
      wagons?.map(({ position, planned, plan = [], room, ...wagon }) => ({
        ...wagon,
        position: positionAt(terminal, position),
        loadLane: positionAt(terminal, planned),
        handlingUnits: terminal.units
          .filter((unit) => isOnTrip(unit, wagon) || plan.includes(unit.key))
          .map((unit) => unitRecord(terminal, unit)),
      })),
  };
}

export const tripRecord = (
  terminal: Terminal,
  { loadLane, units, found, isVerified, ...trip }: YardTrip,
): Trip => ({
  ...trip,
  loadLane: positionAt(terminal, loadLane),
  handlingUnits: unitsIn(terminal, units).map((unit) => unitRecord(terminal, unit)),
});

export const checkListRecord = ({ checkListItems, ...checkList }: YardCheckList): CheckList => ({
  ...checkList,
  checkListItems: checkListItems.map(({ photos, ...item }) => ({
    ...item,
    hasAttachedPhotos: !!photos?.length,
  })),
});

export function orderRecord(terminal: Terminal, order: YardOrder): Order {
  const {
    unit: key,
    start,
    end,
    finalEnd,
    resource,
    documents = [],
    neededDocuments = [],
    loadItems,
    checkLists,
    pickingList,
    positionQuestion,
    problem,
    shuttle,
    ...stored
  } = order;
  const unit = terminal.units.find((one) => one.key === key);
  const startPosition = positionAt(terminal, start);
  const endPosition = positionAt(terminal, end);
  return {
    ...stored,
    handlingUnit: unit && unitRecord(terminal, unit),
    startPosition,
    startName: startPosition?.name,
    endPosition,
    endName: endPosition?.name,
    finalEndPosition: positionAt(terminal, finalEnd),
    documentationDetails: {
      documents,
      documentationsFields: neededDocuments.map((documentationType) => ({
        documentationType,
        mandatory: true,
        dataAvailable: documents.some((one) => one.documentationType === documentationType),
      })),
    },
    // The end is asked for when the unit is put down there.
    confirmationCodes: stored.confirmationCodes && {
      ...stored.confirmationCodes,
      codes: stored.confirmationCodes.codes.filter(
        ({ group }) => group !== "ENDPOSITION" || order.subOrderType !== "LOAD",
      ),
    },
    hasLoaditemInformation: Boolean(loadItems),
    checkLists: checkLists?.map(checkListRecord),
  };
}

export const isOpen = ({ status }: YardOrder) => status === "assigned" || status === "started";
export const ordersOf = (terminal: Terminal, { resourceCode }: WorkResource) =>
  terminal.orders.filter((order) => order.resource === resourceCode && isOpen(order));

export function statusOf(terminal: Terminal, resource: WorkResource): ResourceStatus {
  if (resource.break) return "PAUSED";
  if (resource.wait) return "WAITING";
  if (resource.selection) return "SELECTION";
  return ordersOf(terminal, resource).length ? "BUSY" : "FREE";
}

export const resourceRecord = (
  terminal: Terminal,
  resource: WorkResource,
): ResourceInformation => ({
  resourceStatus: statusOf(terminal, resource),
  assignedOrders: ordersOf(terminal, resource).map((order) => orderRecord(terminal, order)),
  selectionInformation: resource.selection,
  lastPosition: positionAt(terminal, resource.position),
  lastHandlingUnitKey: resource.lastHandlingUnitKey,
});
