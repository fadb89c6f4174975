// Finishing orders from their list: scan the place, then what stands there.

import {
  type Action,
  type Control,
  callbackAction,
  type DialogValues,
  type Nothing,
  observeActive,
  type ScanInputType,
  setDialogValue,
  showToast,
  typedScanInput,
} from "#platform";
import type { FinishOrderData, Order, ScannedConfirmationCode } from "#services/orders/orders.ts";
import { shownOf } from "../detail/paging.ts";
import { inSightFirst } from "../lists/order-rows.ts";
import {
  codesOf,
  findOrderAtPosition,
  findOrderByScannedCode,
  groupOf,
  isKnownPositionCode,
  isManualEntry,
  orderScanCodeGroups,
  positionCodeGroups,
  scannedCodeGroup,
} from "./confirmation-codes.ts";

export interface OrderListScanValues {
  assignedOrders?: Order[];
  isRead?: boolean;
  search?: string | null;
  scannedValue?: string | null;
  scanInputType?: ScanInputType;
  /** The place is known; one order after the other is scanned there. */
  positionScanned?: boolean;
  orderScanned?: boolean;
}

export interface OrderListScan {
  /** The field for a list with this order on top; nothing when its codes don't name it. */
  assignedOrdersScanControl(first: Order | undefined): Control | undefined;
  /** After a finish: keeps the place while orders are left there. */
  leavePosition: Action;
}

/** The scans of one open list. They outlive its reloads, and a new list starts without them. */
export function orderListScan(
  values: DialogValues<OrderListScanValues>,
  finish: (order: Order, data: FinishOrderData) => Action | Nothing,
): OrderListScan {
  const { assignedOrders, search, positionScanned, orderScanned, scanInputType } = values;
  let positionScanRequired = true;
  /** The code of the place where the user stands. */
  let positionScanEntry = "";
  let scannedOrder: Order | undefined;
  let orderScanEntry: ScannedConfirmationCode | undefined;
  search.value = "";
  positionScanned.value = false;

  observeActive([positionScanned], (isScanned) =>
    isScanned
      ? [
          showToast({ message: "zib.assigned-orders-dialog.message.positionConfirmd" }),
          setDialogValue(search, positionScanEntry),
        ]
      : undefined,
  );
  observeActive([search], (text) => {
    if (text === positionScanEntry) return;
    positionScanEntry = "";
    return setDialogValue(positionScanned, false);
  });

  // Somebody has taken the last one there: the next code is that of another place.
  observeActive([assignedOrders], () => positionScanEntry && leavePosition);

  /** Whether the codes name the order. By the way it is settled whether they want the place first. */
  const needsOrderScan = (order: Order | undefined): boolean => {
    const groups = codesOf(order?.confirmationCodes).map(groupOf);
    if (!groups.length) return false;
    positionScanRequired = groups.some((group) => positionCodeGroups.includes(group));
    return groups.some((group) => orderScanCodeGroups.includes(group));
  };
  const orderScanGroups = () => [
    ...(positionScanRequired
      ? [{ id: "position", label: "zib.scangroup.position", valid: positionScanned }]
      : []),
    { id: "order", label: "zib.scangroup.load", valid: orderScanned },
  ];
  const validate = (code: string): "position" | "order" | undefined => {
    // What waits for its first half is not in the list.
    const orders = shownOf(assignedOrders.value);
    if (positionScanRequired && !positionScanEntry) {
      if (!isKnownPositionCode(code, orders)) return undefined;
      positionScanEntry = code;
      return "position";
    }
    scannedOrder = positionScanRequired
      ? findOrderAtPosition(positionScanEntry, code, orders)
      : findOrderByScannedCode(code, inSightFirst(search.value, orders));
    if (!scannedOrder) return undefined;
    orderScanEntry = {
      code,
      group: scannedCodeGroup(code, scannedOrder.confirmationCodes),
      manual: isManualEntry(scanInputType.value),
    };
    return "order";
  };

  const leavePosition = callbackAction(
    () =>
      !isKnownPositionCode(positionScanEntry, shownOf(assignedOrders.value)) &&
      setDialogValue(search, ""),
  );

  return {
    leavePosition,
    assignedOrdersScanControl: (first) =>
      needsOrderScan(first)
        ? typedScanInput({
            id: "assignedorders-scan",
            label: "zib.scanConfirm",
            data: values.scannedValue,
            scanInputType,
            isEnabled: values.isRead,
            keepFocus: true,
            fillsList: true,
            validateSequence: true,
            types: orderScanGroups(),
            typeValidation: { validate },
            action: callbackAction(
              () =>
                scannedOrder &&
                orderScanEntry && [
                  finish(scannedOrder, { key: scannedOrder.key, scannedCodes: [orderScanEntry] }),
                  setDialogValue(orderScanned, false),
                ],
            ),
          })
        : undefined,
  };
}
