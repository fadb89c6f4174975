// A code that is read among the orders that can be taken.
import { refuseScan } from "#library/commands.ts";
import { assignSelf } from "#library/orders/assignment.ts";
import {
  type AvailableOrdersValues,
  asksBeforeLoading,
  findAvailableOrderByScan,
} from "#library/orders/available/available-orders.ts";
import { confirmationOf } from "#library/orders/finish/confirm-position-popover.ts";
import { type FinishHandler, finishSingleOrder } from "#library/orders/finish/finish-order.ts";
import { inSightFirst } from "#library/orders/lists/order-rows.ts";
import { whyNotDone } from "#library/orders/menu/cancel-order.ts";
import { isManualEntry } from "#library/orders/scan/confirmation-codes.ts";
import { isResourceInSelection } from "#library/shell/status-routing.ts";
import {
  type Action,
  conditionalAction,
  type DialogValues,
  type Nothing,
  openDialog,
  reportFailure,
  returnToDialog,
  runRequest,
  type ScanInputType,
  setDialogValue,
  showToast,
  toRepeat,
} from "#platform";
import type { Order, OrderCommandAnswer } from "#services/orders/orders.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import { AssignedOrdersDialog, OrderDetailDialog } from "../../openers.ts";
import { afterAssignRouting, afterRefusedCommand } from "../../routing.ts";
import { OrderDataFieldDialog } from "../finish-pages/order-data-field-dialog.ts";
import { afterRefusedAssign, assignOrderToSelf } from "../next-order.ts";

export interface FreeScanValues extends AvailableOrdersValues {
  scanorder?: string | null;
  scanInputType?: ScanInputType;
  search?: string | null;
  /** Taken by a scan, and still to be finished: the same code goes on with it. */
  begun?: { code: string; finish: Action };
}
type Values = DialogValues<FreeScanValues>;

/** Takes the order that the code belongs to. */
export const freeLoadScanAction = (values: Values): Action =>
  conditionalAction(
    [values.scanorder, values.availableOrders, values.scanInputType, values.begun],
    (code, answer, scannedBy, begun) => {
      if (code && begun?.code === code) return toRepeat(code) ?? begun.finish;
      const how = { scanValue: code ?? "", context: answer?.context };
      const orders = inSightFirst(values.search.value, answer?.orders);
      const order = code && findAvailableOrderByScan(code, orders);
      if (order)
        return asksBeforeLoading(order)
          ? openDialog({
              dialog: OrderDataFieldDialog,
              transition: "modal",
              parameter: { order, half: "LOAD", assignment: how },
            })
          : assignOrderToSelf(order.key, { ...how, orderScanned: !isManualEntry(scannedBy) });
      if (code && answer?.allowFreeScanning) return takeUnlisted(values, how);
      return refuseScan("zib.orderNotFound");
    },
  );

/** The backend looks for the order. Who has scanned it stands before it, so that it is finished at once. */
const takeUnlisted = (values: Values, how: { scanValue: string; context?: string }): Action =>
  runRequest({
    request: assignSelf("", how),
    once: how.scanValue,
    onSuccess: (answer) => {
      const goOn = afterAssignRouting(answer);
      return answer?.orderKey && answer.assignResult !== "FAILED"
        ? finishTaken(values, answer.orderKey, how.scanValue, goOn)
        : goOn;
    },
    onError: afterRefusedAssign,
  });

function finishTaken(values: Values, key: string, code: string, otherwise: Action): Action {
  const finish = runRequest({
    request: ResourceApi.getOrder({ key }),
    onSuccess: (orders) => {
      const order = orders?.[0];
      return order
        ? [
            showToast({ message: "zib.orderAssigned", about: key }),
            finishAtOnce(values, order, code),
          ]
        : otherwise;
    },
    onError: (failure) => [reportFailure(failure), otherwise],
  });
  return [setDialogValue(values.begun, { code, finish }), finish];
}

function finishAtOnce(values: Values, order: Order, code: string): Action {
  const finalAction: FinishHandler = {
    deed: code,
    answered: (answer) => [
      setDialogValue(values.begun, undefined),
      !whyNotDone(answer, "zib.finishNotPossible") &&
        !confirmationOf(answer) &&
        showToast({
          message: order.subOrderType === "LOAD" ? "zib.orderIsLoaded" : "zib.orderIsFinished",
          about: order.key,
        }),
      afterFreeScanFinishRouting(answer),
    ],
    refused: (failure) => [
      setDialogValue(values.begun, undefined),
      afterRefusedCommand("SELECTION")(failure),
    ],
  };
  return asksBeforeLoading(order)
    ? openDialog({
        dialog: OrderDataFieldDialog,
        transition: "modal",
        parameter: { order, half: "LOAD", finalAction },
      })
    : finishSingleOrder(order, { key: order.key }, finalAction);
}

/** After a finish that a scan among the free orders has started: while the driver still chooses, back there. */
export function afterFreeScanFinishRouting(answer: OrderCommandAnswer | null): Action {
  const message = whyNotDone(answer, "zib.finishNotPossible");
  // Where words alone don't tell what the resource works on now, its status does.
  if (message && !answer?.resourceInformation) return afterRefusedCommand("SELECTION")({ message });
  return [message && showToast({ message, type: "ERROR" }), whereTo(answer)];
}
function whereTo(answer: OrderCommandAnswer | null): Action | Nothing {
  const information = answer?.resourceInformation;
  if (isResourceInSelection(information))
    return returnToDialog({ dialogId: "free-load-orders-dialog" });
  const [first, ...others] = information?.assignedOrders ?? [];
  return first && !others.length
    ? openDialog({
        dialog: OrderDetailDialog,
        transition: "root",
        parameter: { orderKey: first.key },
      })
    : openDialog({ dialog: AssignedOrdersDialog, transition: "root" });
}
