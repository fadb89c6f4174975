import type { Trip, Visit } from "#services/visits/visits.ts";
import { formatDisplayName } from "../formatters.ts";
import { compareStrings } from "../search.ts";

/** From 1 to the highest. */
export const levelNumbers = (count: number | undefined): number[] =>
  Array.from({ length: Math.max(0, count ?? 0) }, (_, index) => index + 1);

/** The first railcar speaks for the train; nothing without railcars. */
export const numberOfLevels = ({ trips }: Visit): number | undefined =>
  trips?.length ? (trips[0]!.wagonInformation?.numberOfLevels ?? 2) : undefined;

/** Those without a place in the train come last, as they were given. */
export function compareWagonsBySequence(one: Trip, other: Trip): number {
  const [left, right] = [one, other].map(
    ({ wagonInformation }) => wagonInformation?.sequenceInTrain ?? Number.POSITIVE_INFINITY,
  );
  return left === right ? 0 : left! - right!;
}

/** Track by track. */
export const compareWagons = (one: Trip, other: Trip): number =>
  compareStrings(formatDisplayName(one.position), formatDisplayName(other.position)) ||
  compareWagonsBySequence(one, other);
