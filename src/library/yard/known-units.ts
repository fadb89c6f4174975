import type { HandlingUnit } from "#services/units/handling-units.ts";

/** What the device has read of lanes or of a visit, to go on without a connection. */
export type KnownUnits = { handlingUnits?: HandlingUnit[] } | undefined;

/** Where nothing was expected the list may be left out; what is found there is kept in it. */
export function unitsIn(known: KnownUnits): HandlingUnit[] {
  if (!known) return [];
  known.handlingUnits ??= [];
  return known.handlingUnits;
}
