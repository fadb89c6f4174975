// The wagons of a train: their order, their numbers, and the way along them from level to level.
import type { LoadingMode, Trip, Visit } from "#services/visits/visits.ts";
import { formatDisplayName } from "../formatters.ts";
import { compareStrings } from "../search.ts";

type Numbered = Pick<Trip, "wagonInformation">;

/** Those without a place in the train come last, as they were given. */
export function compareWagonsBySequence(one: Numbered, other: Numbered): number {
  const [left, right] = [one, other].map(
    ({ wagonInformation }) => wagonInformation?.sequenceInTrain ?? Number.POSITIVE_INFINITY,
  );
  return left === right ? 0 : left! - right!;
}

/** Track by track. */
export const compareWagons = (one: Trip, other: Trip): number =>
  compareStrings(formatDisplayName(one.position), formatDisplayName(other.position)) ||
  compareWagonsBySequence(one, other);

export const inTrainOrder = <W extends Numbered>(wagons: readonly W[] = []): W[] =>
  [...wagons].sort(compareWagonsBySequence);

/** As they stand in the list, whatever numbers they had. All else that is known of them stays. */
export const numberWagons = <W extends Numbered>(wagons: readonly W[], first = 1): W[] =>
  wagons.map((wagon, index) => ({
    ...wagon,
    wagonInformation: { wagonNo: "", ...wagon.wagonInformation, sequenceInTrain: first + index },
  }));

/** Counts from 1; 0 for one that is not among them. */
export const placeOfWagon = (
  wagons: readonly { key: string }[],
  wagon: { key: string } | null | undefined,
): number => wagons.findIndex(({ key }) => key === wagon?.key) + 1;

// ---- Levels

/** From 1 to the highest. */
export const levelNumbers = (count: number | undefined): number[] =>
  Array.from({ length: Math.max(0, count ?? 0) }, (_, index) => index + 1);

/** The first wagon speaks for the train; nothing without wagons. */
export const numberOfLevels = ({ trips }: Pick<Visit, "trips">): number | undefined =>
  trips?.length ? (trips[0]!.wagonInformation?.numberOfLevels ?? 2) : undefined;

// ---- The way along the train: all wagons on one level, then from the first again on the next level

export interface WagonPlace<W extends { key: string } = Trip> {
  wagon: W;
  /** 1 is the lowest. */
  level: number;
}
export interface WagonWalk<W extends { key: string } = Trip> {
  wagons: readonly W[];
  levels: number;
  /** DOWN begins on the highest level. */
  mode?: LoadingMode;
}

/** Nothing behind the last wagon of the last level. */
export const nextPlace = <W extends { key: string }>(
  walk: WagonWalk<W>,
  from: WagonPlace<W>,
): WagonPlace<W> | undefined => stepAlong(walk, from, 1);

/** Nothing before the first wagon of the first level. */
export const previousPlace = <W extends { key: string }>(
  walk: WagonWalk<W>,
  from: WagonPlace<W>,
): WagonPlace<W> | undefined => stepAlong(walk, from, -1);

function stepAlong<W extends { key: string }>(
  { wagons, levels, mode }: WagonWalk<W>,
  { wagon, level }: WagonPlace<W>,
  step: 1 | -1,
): WagonPlace<W> | undefined {
  const beside = wagons[placeOfWagon(wagons, wagon) - 1 + step];
  if (beside) return { wagon: beside, level };
  const onNextLevel = wagons.at(step === 1 ? 0 : -1);
  const nextLevel = level + (mode === "DOWN" ? -step : step);
  return onNextLevel && nextLevel >= 1 && nextLevel <= levels
    ? { wagon: onNextLevel, level: nextLevel }
    : undefined;
}

/** Where somebody stands who stood there before. Behind a wagon that has been taken away comes the next, behind the last one the last. */
export function placeNow<W extends { key: string }>(
  before: WagonWalk<W>,
  stood: WagonPlace<W>,
  now: readonly W[],
): WagonPlace<W> | undefined {
  const wasAmong = placeOfWagon(before.wagons, stood.wagon) > 0;
  for (let place: typeof stood | undefined = stood; place; ) {
    const { wagon: wanted, level } = place;
    const wagon = now.find(({ key }) => key === wanted.key);
    if (wagon) return { wagon, level };
    place = wasAmong ? nextPlace(before, place) : undefined;
  }
  const last = wasAmong && now.at(-1);
  return last ? { wagon: last, level: stood.level } : undefined;
}

/** All railcars on the track, in the order of the train, on level after level. */
export const walkAlong = (train: Visit, onTrack: readonly Trip[]): WagonWalk => ({
  wagons: inTrainOrder(onTrack),
  levels: numberOfLevels(train) ?? 0,
  mode: train.loadingMode,
});
