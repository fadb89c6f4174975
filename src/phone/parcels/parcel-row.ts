import { listItem } from "#platform";
import type { ListItemOptions } from "#platform/views/lists.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import { destinationCodeOf } from "./parcel.ts";

/** A parcel and where it is to go. */
export const parcelRow = (parcel: HandlingUnit, more: ListItemOptions = {}) =>
  listItem({ id: "parcel", title: parcel.key, shortText: destinationCodeOf(parcel), ...more });
