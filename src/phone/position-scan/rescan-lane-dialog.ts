import { positionScanDirectionButtons } from "#library/yard/direction-buttons.ts";
import {
  bound,
  button,
  callbackAction,
  type DialogValues,
  type DialogView,
  dialogView,
  lazyDialogs,
  observe,
  openDialog,
  row,
  setDialogValue,
} from "#platform";
import type { PositionScanDirection } from "#services/master-data/positions.ts";
import { PositionScanDialog } from "../openers.ts";
import { laneTitle } from "./scan-view.ts";
import { slotInput, tellBehindMaximum } from "./slot-input.ts";
import { beginsBehind, toggleScanDirection } from "./slots.ts";
import { laneHere, type Walk } from "./walk.ts";

// Named late: it leads here by way of the overview.
const { PositionScanWithDamageDialog } = lazyDialogs(
  () => import("./position-scan-with-damage-dialog.ts"),
);

interface RescanValues {
  startSlot?: number | null;
  selectedDirection: PositionScanDirection;
}

/** The same lane once more, in a scan of its own for the same order. */
export function RescanLaneDialog(
  { startSlot, selectedDirection }: DialogValues<RescanValues>,
  { order, withDamage, ...walk }: Walk & { order: string; withDamage?: boolean },
): DialogView {
  selectedDirection.value = toggleScanDirection(walk.currentDirection.value);
  observe(
    [selectedDirection],
    (direction) => setDialogValue(startSlot, direction === "UP" ? 1 : undefined),
    { atStart: true },
  );
  const isBehind = bound([walk.maxSlotEntered, startSlot, selectedDirection], beginsBehind);
  const start = callbackAction(() => {
    const maxSlot = walk.maxSlotEntered.value;
    const direction = selectedDirection.value;
    if (isBehind.value) return tellBehindMaximum(isBehind);
    return openDialog({
      dialog: withDamage ? PositionScanWithDamageDialog : PositionScanDialog,
      transition: "root",
      parameter: {
        direction,
        startPosition: { code: laneHere(walk)?.lane ?? "", name: "" },
        startSlot: startSlot.value,
        maxSlot,
        positionScanInfo: walk.positionScanInfo.value,
        order,
        currentLane: walk.currentLane.value,
      },
    });
  });
  return dialogView({
    id: "position-scan-rescan-lane",
    header: { title: laneTitle("zib.rescanLane", walk) },
    content: [
      slotInput("start-slot", startSlot),
      positionScanDirectionButtons({ data: selectedDirection }),
    ],
    footer: row({
      justify: "center",
      padded: false,
      content: button({
        id: "start-rescan-lane",
        label: "zib.startRescan",
        primary: true,
        useDialogValidation: true,
        action: start,
      }),
    }),
  });
}
