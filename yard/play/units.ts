/*
 * Finds units and creates, receives, changes, moves and links them for the handlers below. The
 * searches share searchUnits and answer with unit records rather than the stored units. Changes of
 * place go through put, while other fields are written straight onto the unit, after ownFields has
 * sifted those that come from a request as a group. An update can also lead to a charge order when
 * a vehicle's battery is low.
 */
import type { AdditionalDataDefinition } from "#services/basics.ts";
import type { DamageApi } from "#services/units/damage-api.ts";
import type { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit, HandlingUnitSearchResult } from "#services/units/handling-units.ts";
import type { TrainInfo } from "#services/units/unit-requests.ts";
import { type Desk, findByCode, findByKey, type Handlers, refuse } from "../desk.ts";
import { unit as newUnit } from "../first/units.ts";
import { assign, freeSlot, put, slotFor, unitInSlot, vacate } from "../moves.ts";
import { orderRecord, unitRecord, whereabouts } from "../records.ts";
import type { Terminal, Unit } from "../terminal.ts";
import { addOrder } from "./new-orders.ts";
import { shuttleUnit } from "./shuttles.ts";

/** A whole code finds one unit; a part of four signs or more finds all that hold it. */
export function searchUnits({ units }: Terminal, text: string): Unit[] {
  // Case and outer blanks don't count, on either the text or the codes compared with it as far as
  // case goes.
  const search = text.trim().toLowerCase();
  const codes = ({ key, displayCode, externalId }: Unit) =>
    [key, displayCode, externalId].map((code) =>
      typeof code === "string" ? code.toLowerCase() : "",
    );
  const same = units.filter((unit) => codes(unit).includes(search));
  // Whole matches win, so a key that is also part of longer codes finds just its own unit. A text
  // of three signs without a whole match finds nothing, and one of four goes on to the search by
  // part.
  if (same.length || search.length < 4) return same;
  return units.filter((unit) => codes(unit).some((code) => code.includes(search)));
}

const records = (terminal: Terminal, units: Unit[]) =>
  units.map((unit) => unitRecord(terminal, unit));

const search = ({ search }: { search: string }, { terminal }: Desk): HandlingUnitSearchResult => ({
  code: 200,
  handlingUnits: records(terminal, searchUnits(terminal, search)),
});
const searchByKey = ({ key }: { key: string }, desk: Desk) => search({ search: key }, desk);
/**
 * Adds to the plain search a flag that is true when nothing was found.
 */
const searchOrCreate = (asked: { search: string }, desk: Desk): HandlingUnitSearchResult => {
  const found = search(asked, desk);
  return { ...found, createHandlingUnit: !found.handlingUnits?.length };
};

/**
 * Fields without a value are left out, and an unknown unit gives an empty list. The key is the
 * name in capitals, so Fuel is sent as FUEL.
 */
export function shownData(unit: Unit | undefined): AdditionalDataDefinition[] {
  const fields = {
    Colour: unit?.color,
    Fuel: unit?.fuelType?.name,
    Destination: unit?.finalDestination?.name,
    Dealer: unit?.dealer?.name,
  };
  return Object.entries(fields).flatMap(([name, value]) =>
    value ? [{ key: name.toUpperCase(), name, value, type: "TEXT" as const }] : [],
  );
}

/** What has to be told of a trailer, and of its load. */
const trailerData: Record<string, AdditionalDataDefinition[]> = {
  RECEIVETRAILER: [{ key: "seal", name: "Seal", type: "TEXT" }],
  UPDATETRAILER: [{ key: "tyres", name: "Tyres", type: "TEXT" }],
  LOADCARGO: [{ key: "remark", name: "Temperature", type: "NUMBER" }],
};

/** A vehicle's sheet is complete without; at its departure the truck is written down. */
function dataFor(useCase: string, unit: Unit | undefined): AdditionalDataDefinition[] {
  // Any use case with this beginning ends here, before the trailer table and the unit's own data
  // are considered.
  if (useCase.startsWith("VIN_DETAILS")) return [];
  if (trailerData[useCase]) return trailerData[useCase];
  return useCase === "TRUCK_INFORMATION"
    ? [{ key: "licensePlate", name: "License plate", type: "TEXT", mandatory: true }]
    : shownData(unit);
}

/**
 * Looks only at units whose place is a position. Those linked to a parent or standing on a trip
 * are left out, even if the parent is in the lane.
 */
const unitsIn = (terminal: Terminal, isLane: (code: string) => boolean) => ({
  handlingUnits: records(
    terminal,
    terminal.units.filter(({ place }) => place && "position" in place && isLane(place.position)),
  ),
});

/** From one lane to another, in the yard's order; without an end, one lane. */
export function lanesBetween({ positions }: Terminal, start: string, end = start) {
  // The order of terminal.positions is the yard's order, so rearranging that list changes which
  // lanes lie between two others.
  const lanes = positions.filter(({ type }) => type === "Lane").map(({ code }) => code);
  // The default covers an end that is undefined, and the second fallback one that is sent empty.
  const [from, to] = [lanes.indexOf(start), lanes.indexOf(end || start)];
  if (from < 0 || to < 0) refuse(`${from < 0 ? start : end} is no lane`);
  // Both ends are included and the direction is kept. With lanes A, B, C, D, going from B to D
  // gives B, C, D, and from D to B the same slice is turned round to D, C, B.
  return from <= to ? lanes.slice(from, to + 1) : lanes.slice(to, from + 1).reverse();
}

export const units = {
  HandlingUnitApi: {
    getHandlingUnit({ key: asked }, { terminal }) {
      const key = asked.replace(/^QEPHU:/, ""); // as some labels of parcels begin
      const unit = terminal.units.find((one) => one.key === key);
      // A key that is no unit of the terminal is not refused here but passed on to shuttleUnit.
      return unit ? unitRecord(terminal, unit) : shuttleUnit(terminal, key);
    },
    // Reads the link from the child's side, as linkHandlingUnit writes it: the parent keeps no
    // list of its own.
    getLinkedHandlingUnit: ({ key }, { terminal }) =>
      records(
        terminal,
        terminal.units.filter(({ place }) => place && "parent" in place && place.parent === key),
      ),
    getHandlingUnitsByUnitType: ({ handlingUnitType }, { terminal }) =>
      records(
        terminal,
        terminal.units.filter(({ type }) => type === handlingUnitType),
      ),
    // A work order type or status that is not given does not narrow the result.
    getOrdersForHandlingunit: ({ key, workOrderType, orderStatus }, { terminal }) =>
      terminal.orders
        .filter(
          (order) =>
            order.unit === key &&
            (!workOrderType || order.workOrderType === workOrderType) &&
            (!orderStatus || order.status === orderStatus),
        )
        .map((order) => orderRecord(terminal, order)),
    getVinsOnLanes: ({ start, end }, { terminal }) => {
      const lanes = lanesBetween(terminal, start, end);
      return unitsIn(terminal, (code) => lanes.includes(code));
    },
    // Units know their position but not their block, so the block is taken from the master of that
    // position.
    getVinsOnBlocks: ({ blocks }, { terminal }) =>
      unitsIn(terminal, (code) =>
        blocks.includes(terminal.positions.find((one) => one.code === code)?.master ?? ""),
      ),

    // Both limits together ask for exactly 17 signs.
    getVinValidators: () => ({
      vinValidators: [
        { type: "MINLENGTH", value: "17" },
        { type: "MAXLENGTH", value: "17" },
      ],
    }),
    getHandlingUnitAdditionalInformation: () => ({
      additionalInformation: [
        { key: "keys", name: "Keys", type: "TEXT" },
        { key: "PAPERS", name: "Printed", type: "BADGE" },
      ],
      handlingUnitActions: ["DAMAGE", "HOLD"],
    }),
    getAdditionalData: ({ key, useCase }, { terminal }) => ({
      additionalData: dataFor(
        useCase,
        terminal.units.find((one) => one.key === key),
      ),
      displayOptions: ["TWOCOLUMNS"],
    }),

    // Without a text the filters run over all units, and a filter that is not given lets
    // everything through. The position is compared with what whereabouts reports, not with the
    // unit's own place.
    searchHandlingUnits({ search, handlingUnitType, position, trailerStatus, trailerType }, desk) {
      const { terminal } = desk;
      const found = (search ? searchUnits(terminal, search) : terminal.units).filter(
        (unit) =>
          (!handlingUnitType || unit.type === handlingUnitType) &&
          (!position || whereabouts(terminal, unit).position === position) &&
          (!trailerStatus || unit.trailerStatus === trailerStatus) &&
          (!trailerType || unit.trailerType === trailerType),
      );
      return { code: 200, handlingUnits: records(terminal, found) };
    },
    searchHandlingUnitsCreateOrder: search,
    searchHandlingUnitsFindVehicle: search,
    searchHandlingUnitsForLabelPrinting: search,
    searchHandlingUnitsLeft: search,
    searchHandlingUnitsLinkVinToDriver: search,
    searchHandlingUnitsPositionScan: searchByKey,
    searchHandlingUnitsReceive: searchOrCreate,
    searchHandlingUnitsReleaseHold: search,
    searchHandlingUnitsStockCheck: search,
    searchHandlingUnitsVinInformation: search,
    searchHandlingUnitsVpc: search,
    // Nothing is printed: the unit is looked up and the result dropped.
    printServiceList: ({ key }, { terminal }) => void findByKey(terminal.units, key, "Unit"),

    createHandlingUnit({ key, request: { type, gps, positionKey } }, { terminal }) {
      // Keys must stay unique, because the other handlers find a unit by its key alone.
      if (terminal.units.some((one) => one.key === key)) refuse(`${key} exists already`);
      const unit = newUnit({ key, type, gpsCoordinates: gps });
      terminal.units.push(unit);
      if (positionKey) put(terminal, unit, { position: positionKey });
      return { handlingUnit: unitRecord(terminal, unit) };
    },
    // Writes the fields first, then the place, and last sees whether the vehicle has to be
    // charged. The answer is a warning, a plain success or a success with the key of the charge
    // order.
    updateHandlingUnit({ key, request: { handlingUnit } }, desk) {
      const { terminal } = desk;
      const unit = findByKey(terminal.units, key, "Unit");
      const { position, slot, additionalData = [], ...fields } = handlingUnit;
      const { externalId } = fields;
      const isConfirmed = additionalData.some((entry) => entry.key === "KEP_NUMBER_CONFIRMED");
      // The warning comes before anything is written, so the same request can simply be sent
      // again. An externalId of seven digits gets it, one of eight digits passes, and an entry
      // KEP_NUMBER_CONFIRMED lets any other through.
      if (externalId && !isConfirmed && !/^\d{8,}$/.test(externalId))
        return { responsetype: "WARNING", message: "KEP_NUMBER_CONFIRMATION_NEEDED" };
      const changed = additionalData.map((entry) => entry.key);
      // Entries are merged by key: with seal and papers stored and a new seal sent, papers stays
      // and the new seal follows it.
      const kept = unit.additionalData?.filter((entry) => !changed.includes(entry.key)) ?? [];
      Object.assign(unit, ownFields(fields), { additionalData: [...kept, ...additionalData] });
      if (position) put(terminal, unit, { position: position.code, slot });
      // An unknown battery level counts as 100 and leads to no order. With the limit at 20, a
      // level of 19 does and 20 does not.
      if (!unit.type || unit.type !== "VEHICLE" || (unit.batteryLevel ?? 100) >= lowBattery)
        return { responsetype: "SUCCESS" };
      // Read after the put above, so the order starts where the vehicle stands now.
      const { position: start } = whereabouts(terminal, unit);
      const charge = addOrder(desk, { unit: key, start, end: "V0", orderType: { name: "Charge" } });
      if (desk.resource) assign(charge, desk.resource);
      return { responsetype: "SUCCESS", orderKey: charge.key };
    },

    handlingUnitPositionChange({ key, positionChangeParameter: asked }, desk) {
      const { terminal, session, resource } = desk;
      const unit = findByKey(terminal.units, key, "Unit");
      // The coordinates are written before any check, so they are kept even if the unit is not
      // moved in the end.
      unit.gpsCoordinates = asked.gpsCoordinates ?? unit.gpsCoordinates;
      // For this system type the new position is plain text: it is kept as a remark, and the
      // unit's place stays as it was.
      if (session.person.systemType === "YZF") {
        unit.remark = asked.newPosition ?? unit.remark;
        return;
      }
      // Without a new position the unit goes to where the caller's resource is. If that is unknown
      // too, the call ends with the coordinates alone.
      const position = asked.newPosition || resource?.position;
      if (!position) return;
      const { needsDriver } = findByCode(terminal.positions, position, "Position");
      // A driver is asked for only when the unit really changes its position, not for another slot
      // in the same one.
      if (needsDriver && whereabouts(terminal, unit).position !== position && !asked.driver)
        refuse(`Who drives to ${position}?`, "DRIVERREQUIRED");
      // A slot that is missing, zero or no number falls back to slotFor.
      const slot = Number(asked.newSlot) || slotFor(terminal, unit, position);
      const other = slot && unitInSlot(terminal, position, slot);
      if (other && other !== unit) {
        // The first call is refused with the code CONFIRMOCCUPIED. When the call is repeated with
        // that code, the other unit is dealt with by vacate before this one is put into the slot.
        if (asked.confirmationCode !== "CONFIRMOCCUPIED")
          refuse(`${other.key} stands in ${position} ${slot}`, "CONFIRMOCCUPIED");
        vacate(terminal, position, slot, unit);
      }
      put(terminal, unit, { position, slot });
    },
    changeHandlingUnitPosition({ key, request: { position, slot } }, { terminal }) {
      const unit = findByKey(terminal.units, key, "Unit");
      // This way of moving asks neither for a driver nor for a confirmation.
      put(terminal, unit, { position, slot: slot ?? slotFor(terminal, unit, position) });
    },
    /** It must be somewhere on the terminal. */
    handlingUnitNotFound({ key }, { terminal }) {
      // The first virtual position stands for anywhere on the terminal. Without one, the unit is
      // left with no place.
      const anywhere = terminal.positions.find(({ virtual }) => virtual);
      const unit = findByKey(terminal.units, key, "Unit");
      put(terminal, unit, anywhere && { position: anywhere.code });
      // The old coordinates would still point to where it was not found.
      unit.gpsCoordinates = undefined;
    },

    receiveHandlingUnit({ key, request }, { terminal }) {
      // Train and wagon are checked first, ahead of any change to the unit or the creation of a
      // new one.
      if (request.trainInfo) noteTrain(terminal, key, request.trainInfo);
      let unit = terminal.units.find((one) => one.key === key);
      if (!unit) {
        unit = newUnit({ key });
        terminal.units.push(unit);
      }
      const { make, model, color, position, slot, gpsCoordinates, vehicleStates } = request;
      const { makes, models } = terminal.catalogues;
      // Values that were not sent are dropped, so receiving a known unit again does not wipe its
      // colour or states.
      Object.assign(unit, ownFields({ color, gpsCoordinates, vehicleStates }));
      // The request names make and model by catalogue key. An unknown key keeps what the unit had,
      // and the names below follow from the entry that was found.
      unit.makeData = makes.find((one) => one.key === make) ?? unit.makeData;
      unit.modelData = models.find((one) => one.key === model) ?? unit.modelData;
      unit.make = unit.makeData?.name ?? unit.make;
      unit.model = unit.modelData?.name ?? unit.model;
      unit.additionalData = request.additionalData ?? unit.additionalData;
      // A text that is no position code is not refused but kept as the remark, and the unit is
      // then not moved.
      const known = terminal.positions.find(({ code }) => code === position);
      if (known)
        put(terminal, unit, {
          position: known.code,
          slot: Number(slot) || slotFor(terminal, unit, known.code),
        });
      else if (position) unit.remark = position;
      unit.handlingUnitStatus = "ON_TERMINAL";
      // Looked up after the put, so the unit's new place is already settled. If no lane has a free
      // slot, an earlier plan stays as it is.
      const lane = terminal.positions.find(
        ({ code, type }) => type === "Lane" && freeSlot(terminal, code),
      );
      if (lane) unit.planned = { position: lane.code, slot: freeSlot(terminal, lane.code) };
      return { handlingUnit: unitRecord(terminal, unit), additionalData: unit.additionalData };
    },
    // The assertions on name and value rest on shownData, which sets both in each entry it
    // returns.
    getPrintingValuesByHandlingUnit({ handlingUnitKey }, { terminal }) {
      const unit = findByKey(terminal.units, handlingUnitKey, "Unit");
      return {
        printingValues: [{ key: "{vin}", value: unit.key }],
        additionalData: shownData(unit).map(({ name, value }) => ({ key: name!, value: value! })),
      };
    },
    getPrintingValuesByHandlingUnitForAdvancedReceive: ({ handlingUnitKey }) => ({
      printingValues: [{ key: "{vin}", value: handlingUnitKey }],
    }),
    // The units are linked one after another, so those ahead of an unknown key are linked before
    // it is met.
    linkHandlingUnit({ key, linkHandlingUnits }, { terminal }) {
      findByKey(terminal.units, key, "Unit");
      for (const one of linkHandlingUnits)
        put(terminal, findByKey(terminal.units, one.key, "Unit"), { parent: key });
    },
    unlinkHandlingUnit({ key, unlinkHandlingUnits }, { terminal }) {
      // Unlinked units are set down at the position of the unit they were linked to, or left
      // without a place if it has none.
      const { position } = whereabouts(terminal, findByKey(terminal.units, key, "Unit"));
      for (const one of unlinkHandlingUnits) {
        const linked = findByKey(terminal.units, one.key, "Unit");
        put(terminal, linked, position ? { position } : undefined);
      }
    },
  } satisfies Handlers<typeof HandlingUnitApi>,

  DamageApi: { searchHandlingUnitsDamage: searchByKey } satisfies Handlers<typeof DamageApi>,
};

/**
 * The wagon only has to exist on that train. The unit is noted once in the visit's brings, without
 * the wagon.
 */
function noteTrain({ visits }: Terminal, unit: string, { visitKey, wagonKey }: TrainInfo) {
  const { wagons = [], brings } = findByKey(visits, visitKey, "Train");
  findByKey(wagons, wagonKey, "Wagon");
  if (!brings.includes(unit)) brings.push(unit);
}

/** Below this, a vehicle is sent to be charged. */
const lowBattery = 20;

/** What a command may change: set fields, and none that the yard works out by itself. */
function ownFields(fields: Partial<HandlingUnit>): Partial<Unit> {
  // These names are taken out just to be left behind. The key must not change, as orders and trips
  // refer to it, and the links are derived from places.
  const { key, holds, damages, parentHandlingUnit, linkedHandlingUnits, ...rest } = fields;
  const { nextPosition, hasBlockingHold, onVisit, ...own } = rest;
  // Object.assign would copy undefined over a stored value, so such entries are dropped. Null is
  // kept and overwrites the field.
  return Object.fromEntries(Object.entries(own).filter(([, value]) => value !== undefined));
}
