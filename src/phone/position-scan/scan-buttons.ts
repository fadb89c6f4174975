// Header, menu and footer of both position scans: steps by hand, other lanes, and the end of the walk.
import {
  type Action,
  afterWork,
  type ButtonOptions,
  bound,
  button,
  type Control,
  callbackAction,
  type DialogValues,
  numberWaiting,
  openDialog,
  playFeedback,
  row,
  setDialogValue,
  text,
  unlessAtWork,
} from "#platform";
import type { Header } from "#platform/views/view.ts";
import type { PositionScanDirection } from "#services/master-data/positions.ts";
import { type BlocksToChoose, ChangeLaneDialog } from "./change-lane-dialog.ts";
import { ChangeMaxSlotDialog } from "./change-max-slot-dialog.ts";
import { type OverviewOptions, PositionScanLaneOverviewDialog } from "./lane-overview-dialog.ts";
import { cancelScan } from "./scan-steps.ts";
import { hasSlot, here, isAtEnd } from "./scan-view.ts";
import { stepSlot, toggleScanDirection } from "./slots.ts";
import { laneHere, type PositionScanValues, report, slotHere, type Walk, walkOf } from "./walk.ts";

/** Whatever still waits for its turn belongs to the slots that come next: nothing may lead elsewhere before. */
const unlessWaiting = (action: Action) =>
  callbackAction(() =>
    numberWaiting.value ? playFeedback({ sound: "ERROR", vibrate: true }) : action,
  );

/** Lane and slot, with steps by hand in either direction. */
export function scanHeader(walk: Walk, menu: readonly ButtonOptions[]): Header {
  const { currentSlot } = walk;
  const slotShown = bound([here(walk)], ({ slot }) => slot);
  const step = (direction: PositionScanDirection) =>
    unlessWaiting(
      callbackAction(() => setDialogValue(currentSlot, stepSlot(direction, currentSlot.value))),
    );
  return {
    title: bound([walk.positionScanInfo, walk.currentLane], () => laneHere(walk)?.lane),
    subTitle: text("zib.positionScanHeaderSubtitle", slotShown, walk.maxSlot),
    right: [
      button({
        id: "previous-slot-button",
        label: "slot.previous",
        icon: "previous",
        isEnabled: bound([slotShown], (slot) => slot > 1),
        action: step("DOWN"),
      }),
      button({ id: "next-slot-button", label: "slot.next", icon: "next", action: step("UP") }),
    ],
    contextMenu: { actions: menu },
  };
}

export const changeDirection = ({ currentDirection }: Walk): ButtonOptions => ({
  id: "change-direction",
  label: "zib.changeDirection",
  action: unlessWaiting(
    callbackAction(() =>
      setDialogValue(currentDirection, toggleScanDirection(currentDirection.value)),
    ),
  ),
});
/** Of a scan of whole blocks, to another block as well. */
export const changeLane = (walk: Walk, blocks?: BlocksToChoose): ButtonOptions => ({
  id: "change-lane",
  label: blocks?.isMultipleBlockSelectionEnabled
    ? "zib.change-block-or-lane.button.label"
    : "zib.changeLane",
  action: unlessWaiting(
    openDialog({
      dialog: ChangeLaneDialog,
      transition: "modal",
      parameter: { ...walk, ...blocks },
    }),
  ),
});
export const changeMaxSlot = ({ maxSlotEntered }: Walk): ButtonOptions => ({
  id: "change-max-slot",
  label: "zib.changeMaxSlot",
  // A new maximum may lead back to the lane's beginning, which is on its way.
  action: unlessAtWork(
    openDialog({
      dialog: ChangeMaxSlotDialog,
      transition: "modal",
      parameter: { maxSlot: maxSlotEntered },
    }),
  ),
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
        action: onceReported(values, [
          setDialogValue(values.isGpsEnabled, false),
          openDialog({
            dialog: PositionScanLaneOverviewDialog,
            parameter: { ...walk, ...overview },
          }),
        ]),
      }),
      button({
        id: "empty",
        label: "zib.empty",
        primary: !hasEnded,
        isEnabled: hasSlot(walk),
        disabledDescription: text("form.missing", "zib.slot"),
        inTurn: true,
        action: reportEmpty(values),
      }),
    ]),
  });
}
/** The last vehicle counts, too. Whoever goes on before its answer stays when it could not be reported. */
const onceReported = ({ isReportDue }: DialogValues<PositionScanValues>, next: Action) =>
  afterWork((hasWaited) => !(hasWaited && isReportDue.value) && unlessWaiting(next));

export const reportEmpty = (values: DialogValues<PositionScanValues>) =>
  callbackAction(() => report(values, { ...slotHere(walkOf(values)), unit: undefined }));
