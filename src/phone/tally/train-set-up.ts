// Which railcar of a train is loaded, on which track and level.
import { formatDisplayName } from "#library/formatters.ts";
import { compareStrings } from "#library/search.ts";
import {
  followLoadedUnits,
  followTrain,
  proposeSlot,
  type TrainPlace,
  wagonsOn,
} from "#library/trains/place.ts";
import {
  compareWagons,
  inTrainOrder,
  levelNumbers,
  numberOfLevels,
  walkAlong,
} from "#library/trains/wagons.ts";
import { keepPlace } from "#library/visits/kept-place.ts";
import type { RestrictionValues } from "#library/visits/restrictions.ts";
import {
  type Action,
  bound,
  type Control,
  callbackAction,
  type DialogValues,
  featureFlagModel,
  numberInput,
  observe,
  observeActive,
  openDialog,
  type Readable,
  requestModel,
  select,
  setDialogValue,
} from "#platform";
import { MasterDataApi } from "#services/master-data/master-data-api.ts";
import { type Position, PositionType } from "#services/master-data/positions.ts";
import { FeatureFlag } from "#services/session/session.ts";
import { VisitApi } from "#services/visits/visit-api.ts";
import type { Trip } from "#services/visits/visits.ts";
import { RailLoadingDialog, YzfRailLoadingDialog } from "../openers.ts";
import type { RestrictionParameters } from "./tally-scan-restrictions-dialog.ts";

const textsOf = (name: "track" | "wagon" | "level") => ({
  id: name,
  label: `zib.tally-scan-restrictions-dialog.${name}.label`,
  sheetTitle: `zib.tally-scan-restrictions-dialog.${name}.sheet-title`,
  required: true,
});

export interface TrainValues extends TrainPlace {
  trackValidation?: boolean;
  wagonValidation?: boolean;
  levelValidation?: boolean;
  positionByTypeResponse?: { positions: Position[] };
}
type Values = DialogValues<RestrictionValues & TrainValues>;

interface TrainSetUp {
  content: Control[];
  isComplete: Readable<boolean>;
  load: Action;
}
/** The loading shares these values: it goes on where the user has stood, and he comes back to where it has led. */
export function trainSetUp(values: Values, parameters: RestrictionParameters): TrainSetUp {
  const { visit, slot, selectedTrack, selectedWagon, selectedLevel } = values;
  const { wagonsOnTrack, markedUnits } = values;
  const { isYzf, direction, location, visit: chosen } = parameters;
  values.positionByTypeResponse = requestModel(
    isYzf
      ? VisitApi.getTracksByTrain({ train: chosen.code ?? "" })
      : MasterDataApi.getPositionByType({ positionType: PositionType.Railtrack }),
  );
  const tracks = bound([values.positionByTypeResponse], (answer) => answer?.positions);
  const place = { selectedTrack, selectedWagon, selectedLevel, slot };
  keepPlace(direction, chosen.key, place, { markedUnits });
  followTrack(values);
  followTrain(values, visit, isYzf ? undefined : walkAlong);
  if (!isYzf) {
    followLoadedUnits(values, visit);
    beginOnLevel(values);
  }
  const propose = callbackAction(() => proposeSlot(values));

  return {
    content: [
      select<Position>({
        ...textsOf("track"),
        items: tracks,
        title: formatDisplayName,
        sort: (one, other) => compareStrings(formatDisplayName(one), formatDisplayName(other)),
        data: selectedTrack,
        isValid: values.trackValidation,
      }),
      select<Trip>({
        ...textsOf("wagon"),
        items: wagonsOnTrack,
        title: ({ wagonInformation }) => wagonInformation?.wagonNo ?? "<no wagon info>",
        description: ({ position, wagonInformation }) =>
          `${formatDisplayName(position)}, ${wagonInformation?.sequenceInTrain ?? ""}`,
        sort: compareWagons,
        data: selectedWagon,
        isValid: values.wagonValidation,
        onSelect: propose,
      }),
      select<number>({
        ...textsOf("level"),
        items: bound([visit], (now) => levelNumbers(now && numberOfLevels(now))),
        title: String,
        data: selectedLevel,
        isValid: values.levelValidation,
        hidden: isYzf,
        onSelect: propose,
      }),
      numberInput({
        id: "slot",
        label: "zib.tally-scan-restrictions-dialog.slot.label",
        data: slot,
        decimals: 0,
        hidden: bound(
          [featureFlagModel(FeatureFlag.RAILLOADINGENABLESLOTRECORDING)],
          (isRecorded) => !isRecorded,
        ),
      }),
    ],
    isComplete: bound(
      [values.trackValidation, values.wagonValidation, values.levelValidation],
      (...valid) => valid.slice(0, isYzf ? 2 : 3).every(Boolean),
    ),
    load: callbackAction(() =>
      isYzf
        ? openDialog({
            dialog: YzfRailLoadingDialog,
            parameter: { trainId: visit.value.key, train: values, direction, location },
          })
        : openDialog({ dialog: RailLoadingDialog, parameter: { train: values } }),
    ),
  };
}

/** The train's own track, or the only one, is chosen by itself; so is the only railcar that stands there. */
function followTrack(values: Values) {
  const { visit, selectedTrack, selectedWagon, wagonsOnTrack, positionByTypeResponse } = values;
  observe(
    [positionByTypeResponse, visit, selectedTrack],
    (answer, now, track) =>
      !track &&
      now?.position &&
      setDialogValue(
        selectedTrack,
        answer?.positions?.find(({ code }) => code === now.position) ??
          (answer?.positions?.length === 1 ? answer.positions[0] : undefined),
      ),
  );
  observeActive([selectedTrack, selectedWagon, visit], (track, wagon, now) => {
    const wagons = inTrainOrder(wagonsOn(now, track));
    const [first, ...others] = wagons;
    const isThere = wagons.some(({ key }) => key === wagon?.key);
    const isOnly = track && first && !others.length;
    return [
      setDialogValue(wagonsOnTrack, wagons),
      !isThere && [
        setDialogValue(selectedWagon, isOnly ? first : undefined),
        callbackAction(() => proposeSlot(values)),
      ],
    ];
  });
}

/** Trains are filled from the top or from the bottom. */
function beginOnLevel({ visit, selectedLevel, slot }: Values) {
  observe(
    [visit, selectedLevel],
    (now, level) =>
      now?.trips?.length &&
      !level && [
        setDialogValue(selectedLevel, now.loadingMode === "DOWN" ? numberOfLevels(now) : 1),
        !slot.value && setDialogValue(slot, 1),
      ],
    { atStart: true },
  );
}
