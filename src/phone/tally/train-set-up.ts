// Which railcar of a train is loaded, on which track and level.
import { formatDisplayName } from "#library/formatters.ts";
import { compareStrings } from "#library/search.ts";
import { compareWagons, levelNumbers, numberOfLevels } from "#library/trains/wagons.ts";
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
import type { Trip, Visit } from "#services/visits/visits.ts";
import { RailLoadingDialog, YzfRailLoadingDialog } from "../openers.ts";
import type { RestrictionParameters } from "./tally-scan-restrictions-dialog.ts";

const textsOf = (name: "track" | "wagon" | "level") => ({
  id: name,
  label: `zib.tally-scan-restrictions-dialog.${name}.label`,
  sheetTitle: `zib.tally-scan-restrictions-dialog.${name}.sheet-title`,
  required: true,
});

export interface TrainValues {
  selectedTrack?: Position | null;
  selectedWagon?: Trip | null;
  selectedLevel?: number | null;
  trackValidation?: boolean;
  wagonValidation?: boolean;
  levelValidation?: boolean;
  positionByTypeResponse?: { positions: Position[] };
}
export interface RailLoadingParameters {
  currentWagon: Trip;
  tracks: Position[];
  selectedTrack: Position;
  visit: Visit;
  wagons: Trip[];
  selectedLevel: number;
  selectedSlot?: number;
}
export interface YzfRailLoadingParameters
  extends Pick<RailLoadingParameters, "tracks" | "selectedTrack">,
    Pick<RestrictionParameters, "direction" | "location"> {
  trainId: string;
  selectedWagon: string;
}

const standsOn = (track: Position | null | undefined) => (wagon: Trip) =>
  !track || wagon.position?.code === track.code;

interface TrainSetUp {
  content: Control[];
  isComplete: Readable<boolean>;
  /** Nothing while nobody can load a train yet. */
  load: Action | false;
}
export function trainSetUp(
  values: DialogValues<RestrictionValues & TrainValues>,
  parameters: RestrictionParameters,
): TrainSetUp {
  const { visit, slot, selectedTrack, selectedWagon, selectedLevel } = values;
  const { isYzf, direction, location, visit: chosen } = parameters;
  values.positionByTypeResponse = requestModel(
    isYzf
      ? VisitApi.getTracksByTrain({ train: chosen.code ?? "" })
      : MasterDataApi.getPositionByType({ positionType: PositionType.Railtrack }),
  );
  const tracks = bound([values.positionByTypeResponse], (answer) => answer?.positions);
  const wagons = bound([visit, selectedTrack], (now, track) => now?.trips?.filter(standsOn(track)));
  followTrack(values);
  if (!isYzf) beginOnLevel(values);

  const load = callbackAction(() => {
    const [track, wagon, train] = [selectedTrack.value, selectedWagon.value, visit.value];
    if (!track || !wagon || !train) return;
    const onTrack = { tracks: tracks.value ?? [], selectedTrack: track };
    if (isYzf)
      return openDialog({
        dialog: YzfRailLoadingDialog,
        parameter: {
          ...onTrack,
          trainId: train.key,
          selectedWagon: wagon.key,
          direction,
          location,
        },
      });
    return openDialog({
      dialog: RailLoadingDialog,
      parameter: {
        ...onTrack,
        currentWagon: wagon,
        visit: train,
        wagons: train.trips ?? [],
        selectedLevel: selectedLevel.value ?? 1,
        selectedSlot: slot.value ?? undefined,
      },
    });
  });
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
        items: wagons,
        title: ({ wagonInformation }) => wagonInformation?.wagonNo ?? "<no wagon info>",
        description: ({ position, wagonInformation }) =>
          `${formatDisplayName(position)}, ${wagonInformation?.sequenceInTrain ?? ""}`,
        sort: compareWagons,
        data: selectedWagon,
        isValid: values.wagonValidation,
      }),
      select<number>({
        ...textsOf("level"),
        items: bound([visit], (now) => levelNumbers(now && numberOfLevels(now))),
        title: String,
        data: selectedLevel,
        isValid: values.levelValidation,
        hidden: isYzf,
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
    load,
  };
}

/** The train's own track, or the only one, is chosen by itself; so is the only railcar that stands there. */
function followTrack({
  visit,
  selectedTrack,
  selectedWagon,
  positionByTypeResponse,
}: DialogValues<RestrictionValues & TrainValues>) {
  observe(
    [positionByTypeResponse, visit, selectedTrack],
    (answer, now, track) =>
      !track &&
      now?.position &&
      setDialogValue(
        selectedTrack,
        answer?.positions.find(({ code }) => code === now.position) ??
          (answer?.positions.length === 1 ? answer.positions[0] : undefined),
      ),
  );
  observeActive([selectedTrack, selectedWagon, visit], (track, wagon, now) => {
    if (!track) return;
    const [first, ...others] = now?.trips?.filter(standsOn(track)) ?? [];
    if (first && !others.length) return setDialogValue(selectedWagon, first);
    return wagon && !standsOn(track)(wagon) && setDialogValue(selectedWagon, undefined);
  });
}

/** Trains are filled from the top or from the bottom. */
function beginOnLevel({
  visit,
  selectedLevel,
  slot,
}: DialogValues<RestrictionValues & TrainValues>) {
  observe(
    [visit, selectedLevel],
    (now, level) =>
      now?.trips?.length &&
      !level &&
      setDialogValue(selectedLevel, now.loadingMode === "DOWN" ? numberOfLevels(now) : 1),
    { atStart: true },
  );
  observeActive([selectedLevel], () => setDialogValue(slot, 1), { atStart: true });
}
