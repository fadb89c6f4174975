import { refuseScan } from "#library/commands.ts";
import { onceRead } from "#library/orders/detail/paging.ts";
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
import { isYzfSystem } from "#library/session/session-values.ts";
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
  type Readable,
  roleAccessItemsModel,
  scanInput,
  text,
} from "#platform";
import type { Order, ScannedConfirmationCode } from "#services/orders/orders.ts";
import { PartPickingListDialog } from "../../openers.ts";
import { serviceOrderCompleteOrCancel } from "../service-order.ts";
import { CollectiveOrderNextDialog } from "../shared-dialogs.ts";
import { hasLoadItems } from "./current-order.ts";
import { confirmOrder, finishElsewhere, type Told } from "./order-detail-finish.ts";
import type { OrderDetailValues } from "./order-detail-values.ts";

type Values = DialogValues<OrderDetailValues>;

/** How the order on screen is finished: by a button, or by its codes. */
export const orderDetailFooter = (values: Values, shown: Readable<Order | undefined>): Content =>
  bound(
    [shown, connectionTypeModel(), values.vinInformationView],
    (order, systemType, isVinView) => {
      if (!order) return;
      const isYzf = isYzfSystem(systemType);
      if (!isYzf && documentationIsMissing(order)) return;
      const service = isYzf && serviceButton(order);
      const controls = service ? [service] : confirmationControls(values, order, !!isVinView);
      return controls.map((one) => one && { ...one, options: onceRead(values, one.options) });
    },
  );

function serviceButton(order: Order): Control | undefined {
  if (hasStatus(order, "completed", "cancelled")) return undefined;
  return button({
    id: "complete",
    label: "zib.actionLabel.EXECUTE.button",
    primary: true,
    action: serviceOrderCompleteOrCancel(order, "COMPLETE"),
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
      button(finishAndSetEndPositionButton(order, (end) => finishElsewhere(values, order, end))),
    ];
  const complete: ButtonOptions = {
    id: "complete",
    ...whenLoadIsChecked(values, order),
    action: confirmOrder(values, order),
    ...(isVinView && hasStatus(order, "assigned") && { label: "zib.actionLabel.EXECUTE.button" }),
  };
  return [
    isUnloadType(order) && order.endPosition?.handlingUnit && reportFullButton(values, order),
    ...completeButtons(order, complete, CollectiveOrderNextDialog).map((one) => one && button(one)),
  ];
}

const partPickingButton = ({ nr }: Order): Control | Nothing =>
  button({
    id: "start-part-picking",
    label: "zib.detail-order-dialog.start-part-picking.button.label",
    primary: true,
    action: openDialog({ dialog: PartPickingListDialog, parameter: { key: nr } }),
  });

/** A load that has to be checked is not finished before all of it is, nor while nobody has read what it is. */
function whenLoadIsChecked(
  { isCompleteButtonDelayActive, loaditemInformation, confirmed }: Values,
  order: Order,
): Pick<ButtonOptions, "isEnabled" | "disabledDescription"> {
  const isOpen = bound(
    [loaditemInformation, roleAccessItemsModel()],
    (items, rights) => hasLoadItems(order, rights) && !(items && areLoadItemsChecked(items)),
  );
  return {
    isEnabled: bound(
      [isCompleteButtonDelayActive, isOpen, confirmed],
      (mayPress, isStillOpen, isUnderWay) => mayPress && !isStillOpen && !isUnderWay,
    ),
    disabledDescription: bound(
      [isOpen, loaditemInformation],
      (isStillOpen, items) =>
        isStillOpen && (items ? "zib.loaditem-list.dialog.check.label" : "zib.pullForAUpdating"),
    ),
  };
}
const reportFullButton = (values: Values, order: Order): Control =>
  button({
    id: "complete-and-report-full",
    label: text("zib.complecteAndReportFull", subOrderTypeText(order)),
    ...whenLoadIsChecked(values, order),
    action: confirmOrder(values, order, { reportsFull: true }),
  });

// ---- Scans

/** Any code that the order knows confirms it; with groups one of each does. */
const orderScanControl = (values: Values, order: Order): Control =>
  hasGroups(order)
    ? typedConfirmationScan(values, order, {
        action: confirmOrder(values, order),
        takesSlots: true,
      })
    : scanInput({
        id: "scan-control",
        label: "zib.scanConfirm",
        data: values.scannedValue,
        scanInputType: values.scanInputType,
        action: conditionalAction([values.scannedValue, values.scanInputType], (value, by) =>
          matchConfirmationCode(value, order.confirmationCodes)
            ? confirmWith(values, order, { code: value!, manual: isManualEntry(by) })
            : playFeedback({ sound: "ERROR" }),
        ),
      });

const confirmWith = (
  values: Values,
  order: Order,
  code: ScannedConfirmationCode,
  told?: Told,
): Action => [
  does(() => {
    values.scannedConfirmationCodes.value = [code];
  }),
  confirmOrder(values, order, told),
];

/** The driver takes another vehicle along: its code proves that it is the right one. */
const swapScan = (values: Values, order: Order): Control =>
  scanInput({
    id: "scan-swap-vehicle",
    label: "zib.detail-order-dialog.vehicle-swap-scan-label",
    data: values.scannedValue,
    action: conditionalAction([values.scannedValue], (value) =>
      value && order.vehicleSwapOrder?.scanValues?.includes(value)
        ? confirmWith(
            values,
            order,
            { code: value, manual: false },
            { vehicleSwapConfirmation: { type: "SWAPPED" } },
          )
        : refuseScan("zib.detail-order-dialog.vehicle-swap-scan-error-message"),
    ),
  });
