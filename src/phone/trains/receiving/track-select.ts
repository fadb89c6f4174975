import { positionSelect } from "#library/selects.ts";
import {
  type Control,
  type DataModel,
  type DialogValues,
  observe,
  requestModel,
  setDialogValue,
} from "#platform";
import type { Position } from "#services/master-data/positions.ts";
import { ReceiveTrainApi } from "#services/trains/receive-train-api.ts";

export interface TrackValues {
  positions?: Position[];
}
type Track = DataModel<Position | null | undefined>;

/** Where trains and wagons can stand. The one that is known already is chosen as soon as it is on offer. */
export function offerTracks(
  values: DialogValues<TrackValues>,
  chosen: Track,
  known: Position | undefined,
) {
  values.positions = requestModel(ReceiveTrainApi.getTrainPositions({}));
  observe(
    [values.positions],
    (tracks) =>
      known &&
      !chosen.value &&
      setDialogValue(
        chosen,
        tracks?.find(({ code }) => code === known.code),
      ),
  );
}

export const trackSelect = (
  { positions }: DialogValues<TrackValues>,
  data: Track,
  id = "position",
): Control =>
  positionSelect({
    id,
    label: "zib.receive-train.position",
    items: positions,
    data,
    required: true,
  });
