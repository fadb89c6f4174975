/*
 * Receives booked general cargo as units of the yard and divides cargo that has been weighed.
 * Receiving turns an open booking into a new unit and marks the booking, which takes it out of the
 * next search. Splitting lowers the data of the old unit and adds a second one for the rest, whose
 * data can then be confirmed. Both ways create the unit through addCargo and share the search in
 * found.
 */
import type { AdditionalDataValue, PrintingValue } from "#services/basics.ts";
import type { GeneralCargo, GeneralCargoApi } from "#services/units/general-cargo-api.ts";
import { type Desk, findByKey, type Handlers, newKey, refuse } from "../desk.ts";
import { cargoFields } from "../first/general-cargo.ts";
import { unit as newUnit } from "../first/units.ts";
import type { Terminal, Unit, YardBooking } from "../terminal.ts";

/** A whole number finds one, a part of four signs or more all that hold it. */
function found<Item extends { key: string }>(items: readonly Item[], text: string): Item[] {
  // Trimmed and in capitals, " gc-12 " looks for GC-12. If no key equals that, its five signs are
  // enough to find GC-120 and GC-121.
  const search = text.trim().toUpperCase();
  const same = items.filter(({ key }) => key === search);
  return same.length || search.length < 4 ? same : items.filter(({ key }) => key.includes(search));
}

const openBookings = ({ bookings }: Terminal) => bookings.filter(({ received }) => !received);
/**
 * Takes the two inner fields out of the answer; the stored booking keeps them.
 */
const bookingRecord = ({ hasNoLabel, received, ...booking }: YardBooking): GeneralCargo => booking;

/** What somebody has weighed can be divided. */
const divisible = ({ units }: Terminal) =>
  units.filter(({ type, additionalData }) => type === "GENERAL_CARGO" && weightOf(additionalData));
const cargoRecord = ({ key, additionalData }: Unit): GeneralCargo => ({ key, additionalData });

/**
 * A missing field counts as 0, so cargo without a weight is not offered for splitting.
 */
const numberIn = (data: AdditionalDataValue[] | undefined, field: string) =>
  Number(data?.find(({ key }) => key === field)?.value ?? 0);
const weightOf = (data: AdditionalDataValue[] | undefined) => numberIn(data, "weight");

/**
 * The new unit lies where the resource is, or at S1 if there is no resource or it has no position.
 */
function addCargo({ terminal, resource }: Desk, additionalData: AdditionalDataValue[]): Unit {
  const cargo = newUnit({
    key: `GC-${newKey(terminal)}`,
    type: "GENERAL_CARGO",
    additionalData,
    place: { position: resource?.position ?? "S1" },
  });
  terminal.units.push(cargo);
  return cargo;
}
const labelOf = ({ key, additionalData }: Unit): PrintingValue[] => [
  { key: "{CARGO}", value: key },
  { key: "{WEIGHT}", value: String(weightOf(additionalData)) },
];

export const generalCargo = {
  GeneralCargoApi: {
    getAdditionalDataForGeneralCargoReceive: () => ({ additionalData: [...cargoFields] }),
    searchGeneralCargoReceive: ({ search }, { terminal }) =>
      found(openBookings(terminal), search).map(bookingRecord),
    receiveGeneralCargo({ request }, desk) {
      const booking = findByKey(desk.terminal.bookings, request.key, "Booking");
      if (booking.received) refuse(`${booking.key} has been received`);
      const arrived = addCargo(desk, request.additionalData);
      // Setting this closes the booking: openBookings skips it and a second receipt is refused.
      booking.received = { ...request, unit: arrived.key };
      return {
        huKey: arrived.key,
        printingValues: booking.hasNoLabel ? undefined : labelOf(arrived),
      };
    },
    uploadReceiveGeneralCargoPhotos({ huKey, request: { photos } }, { terminal }) {
      const arrived = findByKey(terminal.units, huKey, "Cargo");
      arrived.attachments = [...(arrived.attachments ?? []), ...photos];
    },

    getAdditionalDataForGeneralCargoSplit: () => ({ additionalData: [...cargoFields] }),
    searchGeneralCargoSplit: ({ search }, { terminal }) =>
      found(divisible(terminal), search).map(cargoRecord),
    /** What is told stays under the old number, the rest gets a new one. */
    splitGeneralCargo({ request: { key, additionalData } }, desk) {
      const whole = findByKey(desk.terminal.units, key, "Cargo");
      // From 100 kg with 40 told, 60 are left for the new unit. The rest must be above 0, so
      // telling the full 100 is refused.
      const rest = weightOf(whole.additionalData) - weightOf(additionalData);
      if (rest <= 0) refuse(`${key} weighs ${weightOf(whole.additionalData)} kg in all`);
      // Both differences must be taken before the next line overwrites the old data. With no
      // pieces left over, the new unit gets no pieces field.
      const pieces = numberIn(whole.additionalData, "pieces") - numberIn(additionalData, "pieces");
      whole.additionalData = additionalData;
      const remaining = addCargo(desk, [
        { key: "weight", value: String(rest) },
        ...(pieces > 0 ? [{ key: "pieces", value: String(pieces) }] : []),
      ]);
      return { remainingCargo: cargoRecord(remaining) };
    },
    confirmRemainingGeneralCargo({ request: { key, additionalData } }, { terminal }) {
      const remaining = findByKey(terminal.units, key, "Cargo");
      // Replaces the computed data as a whole, so the label shows the confirmed weight.
      remaining.additionalData = additionalData;
      return { printingValues: labelOf(remaining) };
    },
  } satisfies Handlers<typeof GeneralCargoApi>,
};
