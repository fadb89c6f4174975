import { positionScanDirectionButtons } from "#library/yard/direction-buttons.ts";
import { letSlotFollow } from "#library/yard/slot-input.ts";
import {
  actionBar,
  bound,
  callbackAction,
  closeDialog,
  type DialogValues,
  type DialogView,
  dialogView,
  heading,
  observe,
  requestModel,
  select,
  setDialogValue,
  whileMissing,
} from "#platform";
import { MasterDataApi } from "#services/master-data/master-data-api.ts";
import type { LaneScan, Position, PositionScanDirection } from "#services/master-data/positions.ts";
import { positionInfo } from "./scan-view.ts";
import { slotInput } from "./slot-input.ts";
import { highestSlot, toggleScanDirection } from "./slots.ts";
import { goTo, laneHere, lanesOf, type Walk } from "./walk.ts";

/** Of a scan that covers whole blocks. */
export interface BlocksToChoose {
  isMultipleBlockSelectionEnabled?: boolean;
  selectedBlocks?: readonly Position[];
}
interface ChangeLaneValues {
  positions?: Position[];
  selectedBlock?: Position | null;
  selectedLane?: LaneScan | null;
  selectedSlot?: number | null;
  selectedDirection: PositionScanDirection;
}

/** The walk goes on in another lane. */
export function ChangeLaneDialog(
  values: DialogValues<ChangeLaneValues>,
  { isMultipleBlockSelectionEnabled, selectedBlocks, ...walk }: Walk & BlocksToChoose,
): DialogView {
  const { positions, selectedBlock, selectedLane, selectedSlot, selectedDirection } = values;
  values.positions = requestModel(MasterDataApi.getLanePositions({}));
  selectedDirection.value = toggleScanDirection(walk.currentDirection.value);
  // A lane that is no longer offered would still be the one to go to.
  observe([selectedBlock], () => setDialogValue(selectedLane, undefined));
  letSlotFollow(selectedLane.member("lane"), selectedSlot);

  const lanes = bound(
    [walk.positionScanInfo, walk.currentLane, selectedBlock, positions],
    (_info, _index, block, all) => {
      const isInBlock = ({ lane }: LaneScan) =>
        all?.some(({ code, master }) => code === lane && master === block?.code);
      return lanesOf(walk).filter((lane) => (block ? isInBlock(lane) : lane !== laneHere(walk)));
    },
  );
  const save = callbackAction(() => {
    const index = lanesOf(walk).findIndex(({ lane }) => lane === selectedLane.value?.lane);
    const slot = selectedSlot.value;
    const direction = selectedDirection.value;
    // Counting down, the slot where he begins is the lane's last for this walk.
    const maximum = direction === "DOWN" ? slot : walk.maxSlotEntered.value;
    const maxSlot = highestSlot(lanesOf(walk)[index], maximum);
    return [
      goTo(walk, { lane: index, direction, slot, maxSlot }),
      closeDialog({ closeModalSession: true }),
    ];
  });

  return dialogView({
    id: "change-lane-dialog",
    header: { title: "zib.dialog.change-lane.title" },
    reads: [whileMissing(positions)],
    content: [
      heading({ id: "change-lane-current-position-label", text: "zib.position" }),
      positionInfo(walk),
      isMultipleBlockSelectionEnabled &&
        select<Position>({
          id: "block-select",
          label: "zib.block-select",
          items: selectedBlocks,
          title: "code",
          data: selectedBlock,
        }),
      select<LaneScan>({
        id: "lane-select",
        label: "zib.lane-select",
        items: lanes,
        title: "lane",
        data: selectedLane,
        required: true,
      }),
      slotInput("start-slot", selectedSlot),
      positionScanDirectionButtons({ data: selectedDirection }),
    ],
    footer: actionBar({
      id: "change-lane-actionbar",
      actions: [
        {
          id: "save-lane-action",
          label: "zib.lane.save.button",
          primary: true,
          useDialogValidation: true,
          action: save,
        },
      ],
    }),
  });
}
