import { onceRead } from "#library/orders/detail/paging.ts";
import { isEndToBeTold } from "#library/orders/end-position/end-position.ts";
import { finishAndSetEndPositionButton } from "#library/orders/end-position/exact-end.ts";
import { completeButtons, isFinishedByScan } from "#library/orders/finish/ways-to-finish.ts";
import { typedConfirmationScan } from "#library/orders/scan/confirmation-scan.ts";
import { needsScanning } from "#library/orders/scan/scan-types.ts";
import {
  actionBar,
  type ButtonOptions,
  bound,
  type Control,
  type DialogValues,
  type Nothing,
  type Readable,
  roleAccessItemsModel,
} from "#platform";
import type { Order } from "#services/orders/orders.ts";
import { confirmBeforeFinish, finishWithAlternativeTarget } from "../finish-order.ts";
import { orderOptionsButton } from "../menu/order-menu.ts";
import { CollectiveOrderNextDialog } from "../shared-dialogs.ts";
import type { OrderDetailValues } from "./order-detail-values.ts";

type Values = DialogValues<OrderDetailValues>;

/** What else can be done with the order on screen, and how it is finished: by a button, or by its codes. */
export const orderDetailFooter = (values: Values, shown: Readable<Order | undefined>): Control =>
  actionBar({
    id: "orderdetail-action-bar",
    actions: bound([shown, roleAccessItemsModel()], (order, rights) =>
      (order?.key
        ? [orderOptionsButton(values, order, rights), ...finishButtons(values, order)]
        : []
      ).map((one) => one && onceRead(values, one)),
    ),
    scan: bound([shown], (order) => {
      if (!order || !isFinishedByScan(order)) return;
      const scan = typedConfirmationScan(values, order, {
        action: confirmBeforeFinish(values, order),
      });
      return { ...scan, options: onceRead(values, scan.options) };
    }),
  });

function finishButtons(values: Values, order: Order): (ButtonOptions | Nothing)[] {
  if (isEndToBeTold(order))
    return [finishAndSetEndPositionButton(order, finishWithAlternativeTarget(values, order))];
  if (needsScanning(order)) return [];
  const complete = {
    id: "orderdetail-complete",
    isEnabled: values.isCompleteButtonDelayActive,
    action: confirmBeforeFinish(values, order),
  };
  return completeButtons(order, complete, CollectiveOrderNextDialog);
}
