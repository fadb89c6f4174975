// What a parcel or container tells about itself.
import { listItem } from "#platform";
import type { ListItemOptions } from "#platform/views/lists.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";

type Parcel = HandlingUnit | null | undefined;

/** Some entries only mark a unit, whatever their value. */
export const hasEntry = (unit: Parcel, key: string) =>
  !!unit?.additionalData?.some((entry) => entry.key === key);

/** The number of the parcel service is wanted and not known yet. */
export const needsExternalId = (unit: Parcel) => hasEntry(unit, "EXTERNALID") && !unit?.externalId;

export const destinationCodeOf = (unit: Parcel) => unit?.finalDestination?.code ?? "";

/** A container without a destination takes every parcel. */
export function hasOtherDestination(container: Parcel, parcel: Parcel) {
  const destination = destinationCodeOf(container);
  return destination !== "" && destinationCodeOf(parcel) !== destination;
}

/** A parcel and where it is to go. */
export const parcelRow = (parcel: HandlingUnit, more: ListItemOptions = {}) =>
  listItem({ id: "parcel", title: parcel.key, shortText: destinationCodeOf(parcel), ...more });
