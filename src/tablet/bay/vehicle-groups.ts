// Vehicles that wait for a bay, as their list shows them.
import { displayNameOf } from "#library/formatters.ts";
import { matchesSearch } from "#library/search.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import type { VpcVehicleEntry, VpcVehicleList } from "#services/units/unit-requests.ts";

type Search = string | null | undefined;

/** Known by its vehicle, however often the list is read. */
export interface WaitingVehicle extends VpcVehicleEntry {
  key: string;
}
/** The one that is moved out does not follow itself. */
export const vehiclesOf = (
  answer: VpcVehicleList | undefined,
  movedOut?: Pick<HandlingUnit, "key">,
): WaitingVehicle[] | undefined =>
  answer &&
  (answer.handlingUnits ?? [])
    .filter(({ handlingUnit }) => handlingUnit)
    .map((entry) => ({ ...entry, key: entry.handlingUnit.key }))
    .filter(({ key }) => key !== movedOut?.key);

const groupOf = ({ groupingValue }: VpcVehicleEntry) => groupingValue || "N/A";
export const vehiclesOfGroup = <Entry extends VpcVehicleEntry>(
  entries: readonly Entry[],
  group: string,
): Entry[] => entries.filter((entry) => groupOf(entry) === group);

export interface VehicleGroup {
  key: string;
  /** Of those that the search finds. */
  count: number;
}
/** In the order in which the first vehicle of each came. */
export function vpcVehicleGroups(
  entries: readonly VpcVehicleEntry[],
  search: Search,
): VehicleGroup[] {
  const found = entries.filter((entry) => matchesVpcVehicleSearch(search, entry));
  return [...new Set(entries.map(groupOf))]
    .map((key) => ({ key, count: vehiclesOfGroup(found, key).length }))
    .filter(({ count }) => count);
}

export const matchesVpcVehicleSearch = (search: Search, entry: VpcVehicleEntry): boolean =>
  matchesSearch(
    search,
    displayNameOf(entry.handlingUnit),
    displayNameOf(entry.handlingUnit.position),
    entry.orderDescriptions,
    entry.additionalDescription1,
    entry.additionalDescription2,
    entry.technicalReferenceNumber,
    entry.technicalInstruction,
    entry.technicalOrderDescription,
  );

const endOf = ({ lastedEnd }: VpcVehicleEntry) =>
  lastedEnd ? Date.parse(lastedEnd) : Number.MAX_VALUE;
/** What must be done first; last what has no time. */
export const lastedEndOrder = (one: VpcVehicleEntry, other: VpcVehicleEntry): number =>
  endOf(one) - endOf(other);
