// The wagons of a train by the track that each is put on, until the sorting is sent.
import type { SortableGroup } from "#platform";
import type { SortedWagon } from "#services/visits/visit-api.ts";
import type { Trip } from "#services/visits/visits.ts";

/** Wagons by their track. Its name may be no number. */
export type SortedWagons = ReadonlyMap<string, readonly Trip[]>;

export interface WagonTrackGroup extends SortableGroup<Trip> {
  /** -1 for the wagons without a track; nothing when its name is no number. */
  trackNumber?: number;
}
const withoutTrack = -1;

const numberOf = (track: string) => (/^\d+$/.test(track) ? Number(track) : undefined);

const hasTrack = ({ position }: Trip) => !!position && position.code !== "<no track>";

/** As the wagons stand already. */
export function wagonsOnTracks(trips: readonly Trip[] = []): SortedWagons {
  const sorted = new Map<string, Trip[]>();
  for (const trip of trips.filter(hasTrack)) {
    const { code } = trip.position!;
    sorted.set(code, [...(sorted.get(code) ?? []), trip]);
  }
  return sorted;
}

/** Behind those that are there already. */
export function putOnTrack(
  sorted: SortedWagons,
  track: number,
  wagons: readonly Trip[],
): SortedWagons {
  const known = [...sorted.keys()].find((name) => numberOf(name) === track) ?? String(track);
  return new Map([...sorted, [known, [...(sorted.get(known) ?? []), ...wagons]]]);
}

export function wagonsWithoutTrack(
  trips: readonly Trip[] | undefined,
  sorted: SortedWagons | undefined,
): Trip[] {
  const taken = new Set([...(sorted?.values() ?? [])].flat().map(({ key }) => key));
  return (trips ?? []).filter((trip) => !hasTrack(trip) && !taken.has(trip.key));
}

/** What was sorted, of the wagons that the train still has. */
export function stillSorted(
  sorted: SortedWagons | undefined,
  trips: readonly Trip[] = [],
): SortedWagons {
  const now = new Map(trips.map((trip) => [trip.key, trip]));
  const present = (wagons: readonly Trip[]) => wagons.flatMap(({ key }) => now.get(key) ?? []);
  return new Map([...(sorted ?? [])].map(([track, wagons]) => [track, present(wagons)]));
}

/** By number; tracks with another name follow as they are, and last those that have none. */
const inOrder = (groups: readonly WagonTrackGroup[]): WagonTrackGroup[] => {
  const place = ({ trackNumber = Number.MAX_SAFE_INTEGER }: WagonTrackGroup) =>
    trackNumber === withoutTrack ? Number.POSITIVE_INFINITY : trackNumber;
  return groups.toSorted((one, other) =>
    place(one) === place(other) ? 0 : place(one) - place(other),
  );
};

export const groupsOfTracks = (
  sorted: SortedWagons | undefined,
  others: readonly Trip[],
): WagonTrackGroup[] =>
  inOrder([
    ...[...(sorted ?? [])].map(([track, items]) => ({
      id: track,
      trackNumber: numberOf(track),
      title: `Track ${track}`,
      items,
    })),
    {
      id: "",
      trackNumber: withoutTrack,
      title: "zib.capture-train-yzf.select-wagon-dialog.track-data.title",
      items: others,
    },
  ]);

export const sortedIn = (groups: readonly WagonTrackGroup[]): SortedWagons =>
  new Map(
    groups
      .filter(({ trackNumber }) => trackNumber !== withoutTrack)
      .map(({ id, items }) => [id, items]),
  );

/** `place` counts from 1; behind the last one it is the end. */
export function moveWagon(
  groups: readonly WagonTrackGroup[],
  wagon: Trip,
  { track, place }: { track: number; place: number },
): WagonTrackGroup[] {
  const left = groups.map((group) => ({
    ...group,
    items: group.items.filter(({ key }) => key !== wagon.key),
  }));
  const target = left.find(({ trackNumber }) => trackNumber === track);
  if (target) target.items = target.items.toSpliced(place - 1, 0, wagon);
  else
    left.push({ id: String(track), trackNumber: track, title: `Track: ${track}`, items: [wagon] });
  return inOrder(left);
}

/** From the first track to the last, as the train is put together again. */
export const sortingOf = (groups: readonly WagonTrackGroup[]): SortedWagon[] =>
  groups
    .flatMap(({ trackNumber = withoutTrack, items }) =>
      items.map(({ key }) => ({ key, position: trackNumber >= 0 ? trackNumber : undefined })),
    )
    .map((wagon, sequenceInTrain) => ({ ...wagon, sequenceInTrain }));
