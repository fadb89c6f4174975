// The wagons of a train that is being registered. Nobody but this device knows them yet; two may look alike.
import { inTrainOrder } from "#library/trains/wagons.ts";
import type { CapturedWagon } from "#services/trains/rail-plan-api.ts";
import type { Visit } from "#services/visits/visits.ts";
import type { TrainDraft } from "./add-wagon-dialog.ts";
import { withoutBlanks } from "./wagon-number.ts";

type Wagons = readonly CapturedWagon[] | undefined;

/** Behind those that hold the same place already. */
export const addWagon = (wagons: Wagons, wagon: CapturedWagon): CapturedWagon[] =>
  inTrainOrder([...(wagons ?? []), wagon]);

/** Those behind it move up, and so does the next one to come. Of the last one the place stays free. */
export function removeWagon(wagons: Wagons = [], wagon: CapturedWagon, nextPlace: number) {
  const index = wagons.indexOf(wagon);
  if (index < 0) return { wagons: [...wagons], nextPlace };
  const behind = wagons.slice(index + 1).map((one) => ({
    ...one,
    wagonInformation: {
      ...one.wagonInformation,
      sequenceInTrain: (one.wagonInformation.sequenceInTrain ?? 1) - 1,
    },
  }));
  return {
    wagons: [...wagons.slice(0, index), ...behind],
    nextPlace: behind.length ? nextPlace - 1 : nextPlace,
  };
}

export const replaceWagon = (
  wagons: Wagons,
  wagon: CapturedWagon,
  edited: CapturedWagon,
): CapturedWagon[] => (wagons ?? []).map((one) => (one === wagon ? edited : one));

/** Railcars that the office has got since, from a colleague, would stand twice. What was sent can only be sent again as it was. */
export function withoutSaved(draft: TrainDraft, visit: Visit | undefined): TrainDraft {
  if (!visit || draft.unanswered) return draft;
  const known = (visit.trips ?? []).map((trip) => withoutBlanks(trip.wagonInformation?.wagonNo));
  const { known: before = known } = draft;
  const isSaved = ({ wagonInformation: { wagonNo = "" } }: CapturedWagon) =>
    known.includes(wagonNo) && !before.includes(wagonNo);
  return { ...draft, wagons: draft.wagons?.filter((wagon) => !isSaved(wagon)), known };
}
