// What holds whenever something is moved: a unit in one place, one unit in a slot, an order with one resource.
import { type Desk, findByCode, findByKey, refuse } from "./desk.ts";
import { isOnVisit, ordersOf } from "./records.ts";
import type { Place, Terminal, Unit, WorkResource, YardOrder, YardVisit } from "./terminal.ts";

export const standsIn = ({ place }: Unit, position: string, slot: number) =>
  place !== undefined && "position" in place && place.position === position && place.slot === slot;

/** Who stands there, or has the slot kept. */
export const unitInSlot = ({ units }: Terminal, position: string, slot: number) =>
  units.find(
    (unit) =>
      standsIn(unit, position, slot) ||
      (unit.planned?.position === position && unit.planned.slot === slot),
  );

/** Whoever was thought to be there stands somewhere in the same lane; a kept slot is given up. */
export function vacate(terminal: Terminal, position: string, slot: number, newcomer?: Unit) {
  const other = unitInSlot(terminal, position, slot);
  if (!other || other === newcomer) return;
  if (standsIn(other, position, slot)) put(terminal, other, { position });
  else other.planned = undefined;
}

export function freeSlot(terminal: Terminal, code: string) {
  const { slots = 0 } = findByCode(terminal.positions, code, "Position");
  for (let slot = 1; slot <= slots; slot++) if (!unitInSlot(terminal, code, slot)) return slot;
}

export const lanesWithRoom = (terminal: Terminal) =>
  terminal.positions.filter(({ type, code }) => type === "Lane" && freeSlot(terminal, code));

/** What stays where it is keeps its slot, and what is expected gets the one that is kept for it. */
export function slotFor(terminal: Terminal, { place, planned }: Unit, code: string) {
  const own = [place, planned].find(
    (one) => one && "position" in one && one.position === code && one.slot,
  );
  return own && "slot" in own ? own.slot : freeSlot(terminal, code);
}

/** What the unit is in, and what that is in. */
function carriersOf(terminal: Terminal, place: Place | undefined): Unit[] {
  const carrier =
    place && "parent" in place && terminal.units.find(({ key }) => key === place.parent);
  return carrier ? [carrier, ...carriersOf(terminal, carrier.place)] : [];
}

/** Takes the unit away from wherever it was. */
export function put(terminal: Terminal, unit: Unit, place: Place | undefined) {
  if (place && "position" in place) {
    const position = findByCode(terminal.positions, place.position, "Position");
    if (position.closed) refuse(position.closed);
    if (position.handlingUnit) return put(terminal, unit, { parent: position.handlingUnit });
    if (place.slot !== undefined) {
      if (position.slots && (place.slot < 1 || place.slot > position.slots))
        refuse(`${position.code} has no slot ${place.slot}`);
      const other = unitInSlot(terminal, position.code, place.slot);
      if (other && other !== unit) refuse(`${other.key} stands in ${position.code} ${place.slot}`);
    }
    unit.handlingUnitStatus = "ON_TERMINAL";
    unit.planned = undefined;
  }
  if (carriersOf(terminal, place).includes(unit)) refuse(`${unit.key} can't stand in itself`);
  unit.place = place;
  unit.movedAt = terminal.given;
}

const gone = ["DEPARTED", "LEFT"];
export const hasDeparted = ({ visitStatus = "" }: YardVisit) => gone.includes(visitStatus);
/** Takes along whatever stands on it. */
export function depart(terminal: Terminal, visit: YardVisit, visitStatus: "DEPARTED" | "LEFT") {
  for (const unit of terminal.units.filter((one) => isOnVisit(one, visit))) {
    put(terminal, unit, undefined);
    unit.handlingUnitStatus = "LEFT";
  }
  visit.visitStatus = visitStatus;
}

export function assign(order: YardOrder, { resourceCode }: WorkResource) {
  order.resource = resourceCode;
  order.status = "assigned";
}

export const unitOf = ({ units }: Terminal, { unit }: YardOrder) =>
  unit === undefined ? undefined : findByKey(units, unit, "Unit");

/** The unit is on its way with the resource, and is put down next. */
export function load({ terminal }: Desk, order: YardOrder, resource: WorkResource) {
  const unit = unitOf(terminal, order);
  const { resourceCode } = resource;
  const place = unit?.place;
  if (place && "resource" in place && place.resource !== resourceCode)
    refuse(`${place.resource} has ${order.unit}`);
  if (unit) put(terminal, unit, { resource: resourceCode });
  order.resource = resourceCode;
  order.status = "started";
  order.subOrderType = "UNLOAD";
  resource.lastHandlingUnitKey = order.unit;
  if (order.start) resource.position = order.start;
}

/** What was put off until the last order was done: a break, or going home. */
export function afterLastOrder(desk: Desk, resource: WorkResource) {
  if (ordersOf(desk.terminal, resource).length) return;
  if (resource.nextBreak) resource.break = { ...resource.nextBreak, started: desk.now };
  resource.nextBreak = undefined;
  if (resource.logsOutLater) leave(desk, resource);
}

/** The user works on without it. Open orders stay with the resource, but the next user is on no break of his. */
export function leave({ session }: Pick<Desk, "session">, resource: WorkResource) {
  const over = ["user", "break", "nextBreak", "wait", "selection", "logsOutLater"] as const;
  for (const name of over) resource[name] = undefined;
  session.resource = undefined;
}
