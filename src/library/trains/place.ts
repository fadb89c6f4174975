// Where a loader stands along a train. The set-up and the loading share it: whoever steps back by accident, or has to start
// the app anew, goes on where he was. Railcars are looked up by their keys in the train that was read last.
import {
  type Action,
  callbackAction,
  type DataModel,
  type DialogValues,
  type Nothing,
  observe,
  setDialogValue,
  text,
} from "#platform";
import type { Position } from "#services/master-data/positions.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import type { Trip, Visit } from "#services/visits/visits.ts";
import { tellNews } from "../commands.ts";
import { isOnPlace, type LoadedUnit, loadedUnitsOf, nextSlot } from "./loaded-units.ts";
import { placeNow, type WagonPlace, type WagonWalk } from "./wagons.ts";

export interface TrainPlace {
  selectedTrack?: Position | null;
  selectedWagon?: Trip | null;
  /** 1 is the lowest. */
  selectedLevel?: number | null;
  slot?: number | null;
  /** All that stand on the track, as they were read last. */
  wagonsOnTrack?: Trip[];
  loadedUnits?: LoadedUnit[];
  /** By railcar: accepted, but not reported with it yet. */
  markedUnits?: Record<string, HandlingUnit[] | undefined>;
}
type Values = DialogValues<TrainPlace>;

export const wagonsOn = (
  train: Visit | undefined,
  track: Position | null | undefined,
): Trip[] | undefined =>
  train?.trips?.filter(({ position }) => !track || position?.code === track.code);

export function placeOf({ selectedWagon, selectedLevel }: Values): WagonPlace | undefined {
  const [wagon, level] = [selectedWagon.value, selectedLevel.value];
  return wagon && level ? { wagon, level } : undefined;
}

/** To another railcar or level: behind the vehicles that stand there already. */
export const proposeSlot = (values: Values): Action | Nothing => {
  const place = placeOf(values);
  return setDialogValue(values.slot, place ? nextSlot(values.loadedUnits.value, place) : 1);
};

// ---- The train is read again

/** The loader stays where he is. When his railcar has gone, he reads that and goes on behind it. */
export function followTrain(
  values: Values,
  train: DataModel<Visit | undefined>,
  walkOf = (_: Visit, onTrack: readonly Trip[]): WagonWalk => ({ wagons: onTrack, levels: 1 }),
) {
  const { selectedTrack, selectedWagon, selectedLevel, wagonsOnTrack } = values;
  observe([train], (now) => {
    if (!now) return;
    const { wagons } = walkOf(now, wagonsOn(now, selectedTrack.value) ?? []);
    const [stood, level] = [selectedWagon.value, selectedLevel.value];
    const before = walkOf(now, wagonsOnTrack.value ?? []);
    const place = stood && placeNow(before, { wagon: stood, level: level ?? 1 }, wagons);
    const hasGone = stood && place?.wagon.key !== stood.key;
    return [
      setDialogValue(wagonsOnTrack, [...wagons]),
      setDialogValue(selectedWagon, place?.wagon),
      hasGone && [
        !!level && setDialogValue(selectedLevel, place?.level ?? level),
        callbackAction(() => proposeSlot(values)),
        tellGone(stood),
      ],
    ];
  });
}
const tellGone = ({ key, wagonInformation }: Trip) =>
  tellNews(text("zib.noLongerAvailable", wagonInformation?.wagonNo ?? key), { sticky: true });

/** Others load here, too, and an answer may have got lost: nobody gets a slot that is taken. */
export function followLoadedUnits(values: Values, train: DataModel<Visit>) {
  const { loadedUnits, slot } = values;
  observe(
    [train],
    (now) => {
      const known = new Map(loadedUnits.value?.map((unit) => [unit.key, unit]));
      const units = loadedUnitsOf(now).map((unit) => ({
        ...unit,
        slot: known.get(unit.key)?.slot,
      }));
      const place = placeOf(values);
      const isNew = (unit: LoadedUnit) => !known.has(unit.key) && isOnPlace(unit, place!);
      return [
        setDialogValue(loadedUnits, units),
        place &&
          slot.value &&
          units.some(isNew) &&
          setDialogValue(slot, Math.max(slot.value, nextSlot(units, place))),
      ];
    },
    { atStart: true },
  );
}
