/*
 * Creates what stands in the yard or is expected there: vehicles, trailers, railcars, containers
 * and parcels. All of them go through unit(), which spreads the given fields last, so even a field
 * passed as undefined replaces its default. The status comes from the place: with any place a unit
 * is on the terminal, without one it is announced. A place can name a position, a trip or the key
 * of a parent unit, and vehicle() derives the looks of a car from its number, so the same number
 * gives the same car at every start.
 */
import type { Place, StoredDamage, StoredHold, Unit } from "../terminal.ts";

/** A unit with the fields that matter, and the rest as most have it. */
export const unit = (fields: Partial<Unit> & { key: string }): Unit => ({
  type: "VEHICLE",
  handlingUnitStatus: fields.place ? "ON_TERMINAL" : "ANNOUNCED",
  holds: [],
  damages: [],
  rft: true,
  rfp: true,
  ...fields,
});

/** 1 gives the key "WTARV000000000001". */
export const vin = (number: number) => `WTARV${String(number).padStart(12, "0")}`;

const colours = ["white", "black", "blue", "red"];
/**
 * Make, model, colour and fuel follow from remainders, which gives a mixed yard without chance.
 * Number 8 is a white Taro Cargo on petrol, 10 a blue Taro Mira and electric, 15 a red Velin Nova
 * and electric. What is in more wins over all of it, the place included.
 */
export const vehicle = (number: number, place?: Place, more: Partial<Unit> = {}) => {
  // Counts only where the number does not divide by 3: 12 divides by both and is a Nova. Colours
  // also repeat after 4, so a Cargo is white unless more says otherwise.
  const isVan = number % 4 === 0;
  return unit({
    key: vin(number),
    make: number % 3 ? "Taro" : "Velin",
    makeData:
      number % 3
        ? { key: "M1", code: "TAR", name: "Taro" }
        : { key: "M2", code: "VEL", name: "Velin" },
    model: number % 3 ? (isVan ? "Cargo" : "Mira") : "Nova",
    modelData:
      number % 3 === 0
        ? { key: "MO3", code: "V4", name: "Nova", height: 1620 }
        : isVan
          ? { key: "MO2", code: "TV", name: "Cargo", height: 2150 }
          : { key: "MO1", code: "T1", name: "Mira", height: 1480 },
    color: colours[number % colours.length]!,
    fuelType:
      number % 5 ? { code: "PETROL", name: "Petrol" } : { code: "ELECTRIC", name: "Electric" },
    place,
    ...more,
  });
};

/** Who sorts parcels may put it into a container. */
const byHand = { key: "MANUAL", value: "" };
/**
 * A list of additionalData in more replaces the default one instead of joining it, which is why
 * PKG-3 names byHand again.
 */
export const parcel = (key: string, more: Partial<Unit> = {}) =>
  unit({
    key,
    type: "GENERAL_CARGO",
    finalDestination: { code: "D2", name: "Dock 2" },
    additionalData: [byHand],
    ...more,
  });

/**
 * The keys are the codes that boundFor() accepts, so a new port has to be added here before a unit
 * can be bound for it.
 */
const ports = { BRV: "Brevik", HLS: "Halmsted" };
/** Where it is to go by sea. */
export const boundFor = (code: keyof typeof ports): Partial<Unit> => ({
  nextDestination: { code, name: ports[code] },
  nextLocation: code,
});

/**
 * Released also picks the remark: vehicle 1 has D1, seen at the gate and still open, and D2,
 * polished and released.
 */
const damage = (key: string, released: boolean): StoredDamage => ({
  key,
  type: { key: "01", name: "Scratch" },
  area: { key: "20", name: "Left door" },
  severity: { key: "2", name: "3 to 10 cm" },
  remark: released ? "Polished" : "Seen at the gate",
  released,
  photos: [],
});

/** A hold does what its type does, whoever makes it. */
export const hold = (fields: Pick<StoredHold, "key" | "type" | "remark">): StoredHold => ({
  released: false,
  isReleaseHoldAllowed: true,
  handlingUnitLeftAllowed: false,
  preventsLoading: true,
  confirmationCode: fields.type.confirmationCodeRequired ? "4711" : undefined,
  ...fields,
});
/**
 * A function, so that each vehicle gets a hold of its own. As its type asks for a confirmation
 * code, hold() fills one in; for other types it stays undefined.
 */
const qualityHold = () =>
  hold({
    key: "H1",
    type: { code: "QUALITY", name: "Quality", confirmationCodeRequired: true },
    remark: "Brakes to be checked",
  });

/** By the number that stands on its orange plate. */
const dangerous = (unNumber: string): Partial<Unit> => ({
  additionalData: [{ key: "UNNUMBER", value: unNumber }],
});

/**
 * Vehicles 7 to 9 are still on a trip, but a trip is a place too, so they must state ANNOUNCED or
 * unit() would put them on the terminal. A parent has to be the key of another unit in this list,
 * and the position is then found through it: PKG-1 is in CON-2, which stands at S1. Vehicles 1 to
 * 4 fill all four slots of A1, so another one there would need a longer lane.
 */
export const units = (): Unit[] => [
  vehicle(1, { position: "A1", slot: 1 }, { damages: [damage("D1", false), damage("D2", true)] }),
  vehicle(2, { position: "A1", slot: 2 }),
  vehicle(3, { position: "A1", slot: 3 }, { holds: [qualityHold()], ...boundFor("HLS") }),
  vehicle(4, { position: "A1", slot: 4 }),
  vehicle(5, { position: "A2", slot: 1 }, boundFor("BRV")),
  vehicle(6, { position: "A2", slot: 2 }, boundFor("BRV")),
  vehicle(7, { trip: "VS1" }, { handlingUnitStatus: "ANNOUNCED", planned: { position: "B2" } }),
  vehicle(8, { trip: "VS1" }, { handlingUnitStatus: "ANNOUNCED" }),
  vehicle(9, { trip: "W1" }, { handlingUnitStatus: "ANNOUNCED" }),
  vehicle(10, { position: "V1" }, boundFor("BRV")),
  vehicle(11, { position: "V0" }, { processing: { group: "PDI", remark: "Keys at the gate" } }),
  vehicle(12, { position: "L1" }),
  vehicle(13, { position: "V0" }, { processing: { group: "PDI" } }),
  vehicle(14, { position: "V0" }),
  unit({
    key: "TRL-1",
    type: "TRAILER",
    trailerType: "BOX",
    trailerStatus: "FREE",
    place: { position: "Y1" },
  }),
  unit({
    key: "TRL-2",
    type: "TRAILER",
    trailerType: "FLAT",
    trailerStatus: "TO_LOAD",
    place: { position: "D1" },
  }),
  unit({ key: "RC-1", type: "RAILCAR", place: { position: "R1" } }),
  // A train that has come by itself: nobody has announced it.
  unit({ key: "081745210934", type: "RAILCAR", place: { position: "R2" } }),
  unit({ key: "081745210942", type: "RAILCAR", place: { position: "R2" }, ...dangerous("1203") }),
  unit({ key: "317045108826", type: "RAILCAR", place: { position: "R2" } }),
  unit({ key: "TARU1234565", type: "CONTAINER", place: { parent: "081745210934" } }),
  unit({
    key: "TARU7654321",
    type: "CONTAINER",
    place: { parent: "081745210934" },
    ...dangerous("1950"),
  }),
  unit({ key: "CON-1", type: "CONTAINER", containerSize: "40", place: { parent: "RC-1" } }),
  unit({ key: "CON-2", type: "CONTAINER", containerSize: "20", place: { position: "S1" } }),
  parcel("PKG-1", { place: { parent: "CON-2" } }),
  parcel("PKG-2", { place: { position: "S1" } }),
  // The number of its parcel service is still missing.
  parcel("PKG-3", {
    place: { position: "S1" },
    additionalData: [byHand, { key: "EXTERNALID", value: "" }],
  }),
  parcel("PKG-4"),
  unit({
    key: "GC-1",
    type: "GENERAL_CARGO",
    additionalData: [
      { key: "weight", value: "800" },
      { key: "pieces", value: "4" },
    ],
    place: { position: "D2" },
  }),
];
