import { showSuccessToast } from "#library/commands.ts";
import { displayVin, formatDisplayName } from "#library/formatters.ts";
import {
  actionBar,
  bound,
  callbackAction,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  emptyState,
  playFeedback,
  runRequest,
  scanInput,
  setDialogValue,
  stickyTopLayout,
  type Tab,
  tabView,
  text,
} from "#platform";
import type { Position } from "#services/master-data/positions.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";

interface BlackboxValues {
  selectedTab?: string;
  entranceScanValue?: string | null;
  exitScanValue?: string | null;
  nextPosition?: Position;
  /** The vehicle that is to go there, whatever stands in the field by now. */
  leavingVin?: string;
}

/** Vehicles go in and come out by their VIN. Out there, each has a position to go to. */
export function VpcBlackboxDialog(values: DialogValues<BlackboxValues>): DialogView {
  return dialogView({
    id: "vpc-blackbox",
    header: { title: "zib.vpc-blackbox.title" },
    content: tabView({
      selectedTab: values.selectedTab,
      tabs: [entranceTab(values), exitTab(values)],
    }),
  });
}

function entranceTab({ entranceScanValue }: DialogValues<BlackboxValues>): Tab {
  const enter = (vin: string) =>
    runRequest({
      request: HandlingUnitApi.vpcBlackboxEntrance({ vin, request: {} }),
      onSuccess: showSuccessToast(
        "zib.vpc-blackbox.entrance-tab.entrance-scan.on-success.message",
        setDialogValue(entranceScanValue, undefined),
      ),
    });
  return {
    id: "entrance-tab",
    title: "zib.vpc-blackbox.entrance-tab.title",
    content: stickyTopLayout({
      padded: true,
      fixedContentTop: scanInput({
        id: "entrance-scan",
        label: "zib.vpc-blackbox.entrance-tab.entrance-scan.label",
        instruction: "zib.vpc-blackbox.entrance-tab.entrance-scan.instruction",
        data: entranceScanValue,
        keepScannedValue: true,
        action: callbackAction(() => entranceScanValue.value && enter(entranceScanValue.value)),
      }),
      content: [],
    }),
  };
}

function exitTab(values: DialogValues<BlackboxValues>): Tab {
  const { exitScanValue, nextPosition, leavingVin } = values;
  const findPosition = (vin: string) =>
    runRequest({
      request: HandlingUnitApi.vpcBlackboxGetNextPosition({ vin }),
      // Heard only: "saved" would read as if the vehicle were out.
      onSuccess: (answer) => [
        playFeedback({ sound: "SUCCESS" }),
        setDialogValue(leavingVin, vin),
        setDialogValue(nextPosition, answer?.nextPosition),
      ],
    });
  return {
    id: "exit-tab",
    title: "zib.vpc-blackbox.exit-tab.title",
    content: stickyTopLayout({
      padded: true,
      fixedContentTop: scanInput({
        id: "exit-scan",
        label: "zib.vpc-blackbox.exit-tab.exit-scan.label",
        instruction: "zib.vpc-blackbox.exit-tab.exit-scan.instruction",
        data: exitScanValue,
        keepScannedValue: true,
        found: [nextPosition, leavingVin],
        action: callbackAction(() => exitScanValue.value && findPosition(exitScanValue.value)),
      }),
      content: emptyState({
        id: "next-position",
        icon: { id: "next-position-icon", glyph: "place" },
        title: bound([nextPosition], (position) => position && wayTo(position)),
        subTitle: bound([leavingVin], displayVin),
        hidden: bound([nextPosition], (position) => !position),
      }),
    }),
    footer: actionBar({
      id: "exit-tab-action-bar",
      actions: [
        {
          id: "confirm-position",
          label: "zib.vpc-blackbox.exit-tab.confirm-position.label",
          primary: true,
          isEnabled: nextPosition,
          action: callbackAction(() => {
            const [vin, position] = [leavingVin.value, nextPosition.value];
            return (
              vin &&
              position &&
              runRequest({
                request: HandlingUnitApi.vpcBlackboxExit({
                  vin,
                  request: { position: { code: position.code } },
                }),
                onSuccess: showSuccessToast(
                  "zib.vpc-blackbox.exit-tab.confirm-position.on-success.message",
                  [exitScanValue, nextPosition, leavingVin].map((model) =>
                    setDialogValue(model as DataModel<unknown>, undefined),
                  ),
                ),
              })
            );
          }),
        },
      ],
    }),
  };
}

const wayTo = (position: Position) =>
  position.slot
    ? text(
        "zib.vpc-blackbox.exit-tab.next-position-with-slot.title",
        formatDisplayName(position),
        position.slot,
      )
    : text(
        "zib.vpc-blackbox.exit-tab.next-position-without-slot.title",
        formatDisplayName(position),
      );
