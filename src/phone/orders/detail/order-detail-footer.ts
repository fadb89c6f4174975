import { isEndToBeTold, isUnloadType } from "#library/orders/end-position/end-position.ts";
import { finishAndSetEndPositionButton } from "#library/orders/end-position/exact-end.ts";
import { completeButtons, isFinishedByScan } from "#library/orders/finish/ways-to-finish.ts";
import {
  documentationIsMissing,
  hasStatus,
  subOrderTypeText,
} from "#library/orders/presentation.ts";
import { isManualEntry, matchConfirmationCode } from "#library/orders/scan/confirmation-codes.ts";
import { typedConfirmationScan } from "#library/orders/scan/confirmation-scan.ts";
import { hasGroups } from "#library/orders/scan/scan-types.ts";
import { areLoadItemsChecked } from "#library/orders/sections/process-details.ts";
import { isYzfSystem } from "#library/session/system-type.ts";
import { isMissing } from "#library/shell/missing-dialog.ts";
import {
  type Action,
  type ButtonOptions,
  bound,
  button,
  type Content,
  type Control,
  conditionalAction,
  connectionTypeModel,
  type DialogValues,
  does,
  type Nothing,
  openDialog,
  playFeedback,
  scanInput,
  setDialogValue,
  text,
} from "#platform";
import type { Order } from "#services/orders/orders.ts";
import { PartPickingListDialog } from "../../openers.ts";
import { CollectiveOrderNextDialog } from "../shared-dialogs.ts";
import { finishElsewhere } from "./order-detail-finish.ts";
import type { OrderDetailValues } from "./order-detail-values.ts";

type Values = DialogValues<OrderDetailValues>;

const confirmScanAction = (values: Values) => setDialogValue(values.confirmed, true);

/** How the order on screen is finished: by a button, or by its codes. */
export const orderDetailFooter = (values: Values): Content =>
  bound(
    [values.currentOrder, connectionTypeModel(), values.vinInformationView],
    (order, systemType, isVinView) => {
      if (!order) return;
      const isYzf = isYzfSystem(systemType);
      if (!isYzf && documentationIsMissing(order)) return;
      const service = isYzf && serviceButton(values, order);
      return service ? [service] : confirmationControls(values, order, !!isVinView);
    },
  );

function serviceButton({ confirmedCps }: Values, order: Order): Control | undefined {
  if (hasStatus(order, "completed", "cancelled")) return undefined;
  return button({
    id: "complete",
    label: "zib.actionLabel.EXECUTE.button",
    primary: true,
    action: setDialogValue(confirmedCps, true),
  });
}

function confirmationControls(
  values: Values,
  order: Order,
  isVinView: boolean,
): readonly (Control | Nothing)[] {
  if (isUnloadType(order) && order.vehicleSwapOrder) return [swapScan(values, order)];
  if (isFinishedByScan(order)) return [orderScanControl(values, order)];
  if (!hasStatus(order, "assigned", "started")) return [];
  if (order.workOrderType === "PICKING") return [partPickingButton(order)];
  if (isEndToBeTold(order))
    return [
      button(
        finishAndSetEndPositionButton(order, (current, end) =>
          finishElsewhere(values, current, end),
        ),
      ),
    ];
  const complete = completeButton(values, isVinView && hasStatus(order, "assigned"));
  return [
    isUnloadType(order) && order.endPosition?.handlingUnit && reportFullButton(values, order),
    ...completeButtons(order, complete, CollectiveOrderNextDialog).map((one) => one && button(one)),
  ];
}

const partPickingButton = ({ nr }: Order): Control | Nothing =>
  !isMissing(PartPickingListDialog) &&
  button({
    id: "start-part-picking",
    label: "zib.detail-order-dialog.start-part-picking.button.label",
    primary: true,
    action: openDialog({ dialog: PartPickingListDialog, parameter: { key: nr } }),
  });

const completeButton = (values: Values, isStillToBegin: boolean): ButtonOptions => ({
  id: "complete",
  isEnabled: bound(
    [values.isCompleteButtonDelayActive, values.loaditemInformation, values.confirmed],
    (mayPress, items, confirmed) =>
      mayPress && (items?.loaditems ? areLoadItemsChecked(items) : !confirmed),
  ),
  action: confirmScanAction(values),
  ...(isStillToBegin && { label: "zib.actionLabel.EXECUTE.button" }),
});
const reportFullButton = (values: Values, order: Order): Control =>
  button({
    id: "complete-and-report-full",
    label: text("zib.complecteAndReportFull", subOrderTypeText(order)),
    action: [setDialogValue(values.reportsFull, true), confirmScanAction(values)],
  });

// ---- Scans

/** Any code that the order knows confirms it; with groups one of each does. */
const orderScanControl = (values: Values, order: Order): Control =>
  hasGroups(order)
    ? typedConfirmationScan(values, order, { action: confirmScanAction(values), takesSlots: true })
    : scanInput({
        id: "scan-control",
        label: "zib.scanConfirm",
        data: values.scannedValue,
        scanInputType: values.scanInputType,
        action: conditionalAction([values.scannedValue, values.scanInputType], (value, by) =>
          matchConfirmationCode(value, order.confirmationCodes)
            ? confirmWith(values, value!, isManualEntry(by))
            : playFeedback({ sound: "ERROR" }),
        ),
      });

const confirmWith = (values: Values, code: string, manual: boolean): Action => [
  does(() => {
    values.scannedConfirmationCodes.value = [
      ...values.scannedConfirmationCodes.value,
      { code, manual },
    ];
  }),
  confirmScanAction(values),
];

/** The driver takes another vehicle along: its code proves that it is the right one. */
const swapScan = (values: Values, { vehicleSwapOrder }: Order): Control =>
  scanInput({
    id: "scan-swap-vehicle",
    label: "zib.detail-order-dialog.vehicle-swap-scan-label",
    data: values.scannedValue,
    action: conditionalAction([values.scannedValue], (value) =>
      value && vehicleSwapOrder?.scanValues?.includes(value)
        ? [
            setDialogValue(values.vehicleSwapConfirmation, { type: "SWAPPED" }),
            confirmWith(values, value, false),
          ]
        : playFeedback({
            sound: "ERROR",
            userFeedback: {
              message: "zib.detail-order-dialog.vehicle-swap-scan-error-message",
              type: "ERROR",
            },
          }),
    ),
  });
