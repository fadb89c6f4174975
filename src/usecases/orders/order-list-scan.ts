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
import type { FinishOrderData, Order } from "#platform/backend/services/records/orders.ts";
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
} from "../../library/orders/confirmation-codes.ts";

export interface OrderListScanValues {
  assignedOrders?: Order[];
  search?: string | null;
  scannedValue?: string | null;
  scanInputType?: ScanInputType;
  /** The place is known; one order after the other is scanned there. */
  positionScanned?: boolean;
  orderScanned?: boolean;
}

export interface OrderListScan {
  /** The field for a list with this order on top; nothing when its codes don't name it. */
  field(first: Order | undefined): Control | undefined;
  /** After a finish: keeps the place while orders are left there. */
  leavePosition: Action;
}

/** The scans of one open list. They outlive its reloads, and a new list starts without them. */
export function orderListScan(
  values: DialogValues<OrderListScanValues>,
  finish: (order: Order, data: FinishOrderData) => Action | Nothing,
): OrderListScan {
  const { assignedOrders, search, positionScanned, orderScanned, scanInputType } = values;
  let needsPosition = true;
  let position = "";
  let found: { order: Order; data: FinishOrderData } | undefined;
  search.value = "";
  positionScanned.value = false;

  observeActive([positionScanned], (isScanned) =>
    isScanned
      ? [
          showToast({ message: "zib.assigned-orders-dialog.message.positionConfirmd" }),
          setDialogValue(search, position),
        ]
      : undefined,
  );
  observeActive([search], (text) => {
    if (text === position) return;
    position = "";
    return setDialogValue(positionScanned, false);
  });

  const classify = (code: string): "position" | "order" | undefined => {
    const orders = assignedOrders.value;
    if (needsPosition && !position) {
      if (!isKnownPositionCode(code, orders)) return undefined;
      position = code;
      return "position";
    }
    const order = needsPosition
      ? findOrderAtPosition(position, code, orders)
      : findOrderByScannedCode(code, orders);
    found = order && {
      order,
      data: {
        key: order.key,
        scannedCodes: [
          {
            code,
            group: scannedCodeGroup(code, order.confirmationCodes),
            manual: isManualEntry(scanInputType.value),
          },
        ],
      },
    };
    return order && "order";
  };
  const types = () => [
    ...(needsPosition
      ? [{ id: "position", label: "zib.scangroup.position", valid: positionScanned }]
      : []),
    { id: "order", label: "zib.scangroup.load", valid: orderScanned },
  ];

  return {
    field(first) {
      const groups = codesOf(first?.confirmationCodes).map(groupOf);
      if (!groups.length) return undefined;
      needsPosition = groups.some((group) => positionCodeGroups.includes(group));
      if (!groups.some((group) => orderScanCodeGroups.includes(group))) return undefined;
      return typedScanInput({
        id: "assignedorders-scan",
        label: "zib.scanConfirm",
        data: values.scannedValue,
        scanInputType,
        keepFocus: true,
        validateSequence: true,
        types: types(),
        typeValidation: { validate: classify },
        action: callbackAction(
          () => found && [finish(found.order, found.data), setDialogValue(orderScanned, false)],
        ),
      });
    },
    leavePosition: callbackAction(
      () => !isKnownPositionCode(position, assignedOrders.value) && setDialogValue(search, ""),
    ),
  };
}
