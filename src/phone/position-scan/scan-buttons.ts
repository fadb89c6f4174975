// Header, menu and footer of both position scans: steps by hand, other lanes, and the end of the walk.
import {
  type ButtonOptions,
  bound,
  button,
  type Control,
  callbackAction,
  type DialogValues,
  openDialog,
  row,
  setDialogValue,
  text,
} from "#platform";
import type { Header } from "#platform/views/view.ts";
import type { PositionScanDirection } from "#services/master-data/positions.ts";
import { type BlocksToChoose, ChangeLaneDialog } from "./change-lane-dialog.ts";
import { ChangeMaxSlotDialog } from "./change-max-slot-dialog.ts";
import { type OverviewOptions, PositionScanLaneOverviewDialog } from "./lane-overview-dialog.ts";
import { cancelScan } from "./scan-steps.ts";
import { hasSlot, here, isAtEnd } from "./scan-view.ts";
import { stepSlot, toggleScanDirection } from "./slots.ts";
import {
  buttons,
  laneHere,
  type PositionScanValues,
  report,
  slotHere,
  type Walk,
  walkOf,
} from "./walk.ts";

/** Lane and slot, with steps by hand in either direction. */
export function scanHeader(walk: Walk, menu: readonly ButtonOptions[]): Header {
  const { currentSlot } = walk;
  const slotShown = bound([here(walk)], ({ slot }) => slot);
  const step = (direction: PositionScanDirection, more: Partial<ButtonOptions>) =>
    button({
      id: buttons[direction],
      ...more,
      inTurn: "each",
      action: callbackAction(() =>
        setDialogValue(currentSlot, stepSlot(direction, currentSlot.value)),
      ),
    });
  return {
    title: bound([walk.positionScanInfo, walk.currentLane], () => laneHere(walk)?.lane),
    subTitle: text("zib.positionScanHeaderSubtitle", slotShown, walk.maxSlot),
    right: [
      step("DOWN", {
        label: "slot.previous",
        icon: "previous",
        isEnabled: bound([slotShown], (slot) => slot > 1),
      }),
      step("UP", { label: "slot.next", icon: "next" }),
    ],
    contextMenu: { actions: menu },
  };
}

export const changeDirection = ({ currentDirection }: Walk): ButtonOptions => ({
  id: buttons.turn,
  label: "zib.changeDirection",
  inTurn: true,
  action: callbackAction(() =>
    setDialogValue(currentDirection, toggleScanDirection(currentDirection.value)),
  ),
});
/** Of a scan of whole blocks, to another block as well. */
export const changeLane = (walk: Walk, blocks?: BlocksToChoose): ButtonOptions => ({
  id: "change-lane",
  label: blocks?.isMultipleBlockSelectionEnabled
    ? "zib.change-block-or-lane.button.label"
    : "zib.changeLane",
  inTurn: true,
  action: openDialog({
    dialog: ChangeLaneDialog,
    transition: "modal",
    parameter: { ...walk, ...blocks },
  }),
});
export const changeMaxSlot = ({ maxSlotEntered }: Walk): ButtonOptions => ({
  id: "change-max-slot",
  label: "zib.changeMaxSlot",
  inTurn: true,
  action: openDialog({
    dialog: ChangeMaxSlotDialog,
    transition: "modal",
    parameter: { maxSlot: maxSlotEntered },
  }),
});
export const cancelPositionScan = (order: string): ButtonOptions => ({
  id: "cancel-position-scan",
  label: "zib.cancelPositionScan",
  destructive: true,
  action: cancelScan(order),
});

export function scanFooter(
  values: DialogValues<PositionScanValues>,
  overview: OverviewOptions,
): Control {
  const walk = walkOf(values);
  return row({
    justify: "center",
    padded: false,
    content: bound([isAtEnd(walk)], (hasEnded) => [
      button({
        id: "finish-lane",
        label: "zib.finishLane",
        primary: hasEnded,
        // The last vehicle counts, too; when it could not be reported, the user stays.
        inTurn: true,
        action: [
          setDialogValue(values.isGpsEnabled, false),
          openDialog({
            dialog: PositionScanLaneOverviewDialog,
            parameter: { ...walk, ...overview },
          }),
        ],
      }),
      button({
        id: "empty",
        label: "zib.empty",
        primary: !hasEnded,
        isEnabled: hasSlot(walk),
        disabledDescription: text("form.missing", "zib.slot"),
        inTurn: "each",
        action: reportEmpty(values),
      }),
    ]),
  });
}
export const reportEmpty = (values: DialogValues<PositionScanValues>) =>
  callbackAction(() => report(values, { ...slotHere(walkOf(values)), unit: undefined }));
