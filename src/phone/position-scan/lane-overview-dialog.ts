import {
  observeOfflineSwitch,
  offlineHeader,
  offlineSwitch,
} from "#library/tools/offline-switch.ts";
import {
  type Action,
  bound,
  button,
  callbackAction,
  closeDialog,
  type DialogValues,
  type DialogView,
  dialogView,
  featureFlagModel,
  heading,
  list,
  listItem,
  openDialog,
  progressBar,
  roleAccessItemsModel,
  row,
} from "#platform";
import { FeatureFlag } from "#services/session/session.ts";
import { RescanLaneDialog } from "./rescan-lane-dialog.ts";
import { finishScan } from "./scan-steps.ts";
import { laneTitle } from "./scan-view.ts";
import {
  highestSlot,
  type LaneOverviewEntry,
  laneOverviewEntries,
  toggleScanDirection,
} from "./slots.ts";
import { goTo, highestScannedHere, laneHere, lanesOf, startSlotHere, type Walk } from "./walk.ts";

export interface OverviewOptions {
  /** The key of the scan's order. */
  order: string;
  withDamage?: boolean;
  /** The user may go on without a connection. */
  offlineSwitchEnabled?: boolean;
}

/** Lanes are walked there and back. */
const startNextLaneAction = (walk: Walk): Action =>
  callbackAction(() => {
    const lane = walk.currentLane.value + 1;
    const maxSlot = highestSlot(lanesOf(walk)[lane], walk.maxSlotEntered.value);
    const direction = toggleScanDirection(walk.currentDirection.value);
    return [goTo(walk, { lane, direction, maxSlot }), closeDialog()];
  });

/** A lane is done: what stands in it, and where the walk goes on. */
export function PositionScanLaneOverviewDialog(
  _values: DialogValues<object>,
  { order, withDamage, offlineSwitchEnabled, ...walk }: Walk & OverviewOptions,
): DialogView {
  observeOfflineSwitch();
  const isLastLane = bound(
    [walk.positionScanInfo, walk.currentLane],
    (_, index) => index >= lanesOf(walk).length - 1,
  );
  const entries = bound(
    [
      walk.positionScanInfo,
      walk.currentLane,
      walk.currentDirection,
      walk.maxSlot,
      roleAccessItemsModel(),
    ],
    (_info, _index, direction, maxSlot, rights) => {
      const covered = {
        direction,
        maxSlot,
        startSlot: startSlotHere(walk),
        highestSlotScanned: highestScannedHere(walk),
      };
      return laneOverviewEntries(laneHere(walk), covered, rights);
    },
  );
  const finish = finishScan(order);

  return dialogView({
    id: "position-scan-lane-overview",
    header: {
      title: laneTitle("zib.lane", walk),
      contextMenu: {
        actions: [{ id: "finish-position-scan-context", label: "zib.finishScan", action: finish }],
      },
    },
    content: bound(
      [featureFlagModel(FeatureFlag.OFFLINEPOSITIONSCANANDDAMAGECAPTURE)],
      (worksOffline) => [
        ...(worksOffline && offlineSwitchEnabled ? [offlineHeader(), offlineSwitch()] : []),
        heading({ id: "lane-summary-header", text: "zib.laneSummary", style: "form-header" }),
        progressBar({
          id: "positions-with-vins-progress",
          label: "zib.positionsWithVins",
          value: bound([entries], (all) => all.filter(({ isVin }) => isVin).length),
          maximum: bound([entries], (all) => all.length),
        }),
        heading({ id: "position-overview-header", text: "zib.positions" }),
        list({
          id: "positions-overview",
          data: entries,
          listItem: ({ identifier, title, timeInfo, isVin }: LaneOverviewEntry) =>
            listItem({
              // Codes are compared; that a slot is empty may be said quietly.
              ...(isVin ? { title: identifier, subTitle: title } : { identifier }),
              timeInfo,
              highlighted: isVin,
              highlightColor: "primary",
            }),
        }),
      ],
    ),
    footer: row({
      justify: "center",
      padded: false,
      content: [
        button({
          id: "rescan-lane",
          label: "zib.rescanLane",
          action: openDialog({
            dialog: RescanLaneDialog,
            parameter: { ...walk, order, withDamage },
          }),
        }),
        button({
          id: "start-next-lane",
          label: "zib.startNextLane",
          primary: true,
          hidden: isLastLane,
          action: startNextLaneAction(walk),
        }),
        button({
          id: "finish-position-scan",
          label: "zib.finishScan",
          primary: true,
          hidden: bound([isLastLane], (isLast) => !isLast),
          action: finish,
        }),
      ],
    }),
  });
}
