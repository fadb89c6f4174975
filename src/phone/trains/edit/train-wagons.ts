// The wagons of a train that is being edited. They are known by themselves: numbers may be missing, or stand twice.
import { inTrainOrder, numberWagons } from "#library/trains/wagons.ts";
import { hasSameContent } from "#platform/views/matching.ts";
import type { CodeAndName } from "#services/basics.ts";
import type { Position } from "#services/master-data/positions.ts";
import type { EditedTrip } from "#services/visits/visit-api.ts";
import { withoutBlanks } from "../capture/wagon-number.ts";

type Wagons = readonly EditedTrip[] | undefined;

export interface WagonDetails {
  wagonNo: string;
  destination: CodeAndName;
  position: Position;
  /** Its place in the train, from 1. */
  sequence: number;
}

/** What is not edited stays with the wagon. Without one it is new, and takes the place of one with the same number. */
export function applyWagonDetails(
  wagons: Wagons = [],
  wagon: EditedTrip | undefined,
  { wagonNo, destination, position, sequence }: WagonDetails,
): EditedTrip[] {
  const isReplaced = (one: EditedTrip) =>
    wagon ? one === wagon : withoutBlanks(one.wagonInformation?.wagonNo) === wagonNo;
  const placeBefore = inTrainOrder(wagons).find(isReplaced)?.wagonInformation?.sequenceInTrain;
  const edited: EditedTrip = {
    ...wagon,
    destination,
    position,
    wagonInformation: { ...wagon?.wagonInformation, wagonNo, sequenceInTrain: sequence },
  };
  const others = wagons.filter((one) => !isReplaced(one));
  const movesBack = placeBefore !== undefined && sequence > placeBefore;
  return numberWagons(inTrainOrder(movesBack ? [...others, edited] : [edited, ...others]));
}

export const deleteWagon = (wagons: Wagons = [], wagon: EditedTrip): EditedTrip[] =>
  numberWagons(inTrainOrder(wagons.filter((one) => one !== wagon)));

// ---- The same train, read again

/** What can be edited of it. */
const planOf = ({ destination, position, wagonInformation }: EditedTrip) => ({
  destination,
  position,
  wagonInformation,
});
export const hasSamePlan = (one: Wagons = [], other: Wagons = []): boolean =>
  hasSameContent(one.map(planOf), other.map(planOf));

export const withoutLoad = (wagons: Wagons = []): EditedTrip[] =>
  wagons.map((wagon) => ({ key: wagon.key, ...planOf(wagon) }));
/** What was edited, on the wagons as the office has them now: vehicles may have been loaded meanwhile. */
export function withPresentLoad(edited: Wagons = [], now: Wagons = []): EditedTrip[] {
  const known = new Map(now.map((wagon) => [wagon.key, wagon]));
  return edited.map((wagon) => ({
    ...wagon,
    ...(wagon.key && known.get(wagon.key)),
    ...planOf(wagon),
  }));
}
