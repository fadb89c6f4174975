// How many vehicles stand on which level of which railcar.
import type {
  LevelCounter,
  TripCounter,
  VisitLoadingInformation,
} from "#services/visits/visit-api.ts";
import type { Visit } from "#services/visits/visits.ts";
import type { WagonPlace } from "./wagons.ts";

type Counters = VisitLoadingInformation | undefined;

/** A vehicle, and where it was loaded: whoever takes it off again says so. */
export interface LoadedUnit extends WagonPlace {
  key: string;
  /** Known of those that this device has loaded. */
  slot?: number | null;
}

/** Level 0 stands for one that nobody has noted. */
export const loadedUnitsOf = ({ trips = [] }: Visit): LoadedUnit[] =>
  trips.flatMap((wagon) =>
    (wagon.handlingUnits ?? [])
      .filter(({ handlingUnitStatus }) => handlingUnitStatus === "LOADED")
      .map(({ key, loadingInformation }) => ({
        key,
        wagon,
        level: Number(loadingInformation?.level ?? 0),
      })),
  );

export const isOnPlace = (unit: WagonPlace, { wagon, level }: WagonPlace): boolean =>
  unit.wagon.key === wagon.key && unit.level === level;

/** Behind all that stand there; those from elsewhere are taken to stand without gaps. */
export function nextSlot(units: readonly LoadedUnit[] | undefined, place: WagonPlace): number {
  const here = (units ?? []).filter((unit) => isOnPlace(unit, place));
  return Math.max(here.length, ...here.map(({ slot }) => slot ?? 0)) + 1;
}

const isOnLevel = (counter: LevelCounter, level: number) => Number(counter.level) === level;
const levelsOf = (counters: Counters, wagon?: WagonPlace["wagon"]) =>
  (counters?.tripCounters ?? [])
    .filter(({ tripkey }) => !wagon || tripkey === wagon.key)
    .flatMap(({ levelCounters }) => levelCounters ?? []);

/** On the whole train, on one railcar, or on one level of it. */
export const loadedCount = (
  counters: Counters,
  { wagon, level }: Partial<WagonPlace> = {},
): number =>
  levelsOf(counters, wagon)
    .filter((counter) => level === undefined || isOnLevel(counter, level))
    .reduce((sum, { count }) => sum + count, 0);

export const isFull = (counters: Counters, { wagon, level }: WagonPlace): boolean =>
  !!levelsOf(counters, wagon).findLast((counter) => isOnLevel(counter, level))?.full;

/** The counters with one vehicle more, or one less. */
export function countUnit(
  counters: Counters,
  { wagon, level }: WagonPlace,
  by: 1 | -1 = 1,
): VisitLoadingInformation {
  const trips = counters?.tripCounters ?? [];
  const trip: TripCounter = trips.find(({ tripkey }) => tripkey === wagon.key) ?? {
    tripkey: wagon.key,
  };
  const levels = trip.levelCounters ?? [];
  const onLevel = levels.find((counter) => isOnLevel(counter, level)) ?? {
    level: String(level),
    count: 0,
  };
  const counted = { ...onLevel, count: Math.max(0, onLevel.count + by) };
  const levelCounters = replaced(levels, onLevel, counted);
  return { ...counters, tripCounters: replaced(trips, trip, { ...trip, levelCounters }) };
}
const replaced = <Item>(list: readonly Item[], before: Item, after: Item): Item[] =>
  list.includes(before) ? list.map((one) => (one === before ? after : one)) : [...list, after];
