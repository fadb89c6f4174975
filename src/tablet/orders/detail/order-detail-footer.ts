import {
  hasRequiredSlotInput,
  hasSlotManagementBlockEndPosition,
  hasVirtualEndPosition,
  isUnloadType,
} from "#library/orders/end-position/end-position.ts";
import { finishAndSetEndPositionButton } from "#library/orders/end-position/exact-end.ts";
import {
  collectiveOrderNextButton,
  collectiveOrderNextDialog,
} from "#library/orders/finish/collective-order-next-dialog.ts";
import {
  hideFinishButton,
  isCollectiveUnloadOrder,
  subOrderTypeText,
} from "#library/orders/presentation.ts";
import { codesOf } from "#library/orders/scan/confirmation-codes.ts";
import { typedConfirmationScan } from "#library/orders/scan/confirmation-scan.ts";
import {
  actionBar,
  type ButtonOptions,
  bound,
  type Control,
  type DialogValues,
  type Nothing,
  roleAccessItemsModel,
} from "#platform";
import type { Order } from "#services/orders/orders.ts";
import { OrderDetailDialog } from "../../openers.ts";
import { confirmBeforeFinish, finishWithAlternativeTarget } from "../finish-order.ts";
import { orderOptionsButton } from "../menu/order-menu.ts";
import type { OrderDetailValues } from "./order-detail-values.ts";

type Values = DialogValues<OrderDetailValues>;

/** What else can be done with the order on screen, and how it is finished: by a button, or by its codes. */
export const orderDetailFooter = (values: Values): Control =>
  actionBar({
    id: "orderdetail-action-bar",
    actions: bound([values.currentOrder, roleAccessItemsModel()], (order, rights) =>
      order?.key
        ? [orderOptionsButton(values, order, rights), ...finishButtons(values, order)]
        : [],
    ),
    scan: bound(
      [values.currentOrder],
      (order) =>
        order &&
        codesOf(order.confirmationCodes).length > 0 &&
        !isFoundLater(order) &&
        typedConfirmationScan(values, order, { action: confirmBeforeFinish(values, order) }),
    ),
  });

/** Of the planned end only the yard or a block is known. */
const isFoundLater = (order: Order) =>
  isUnloadType(order) && (hasVirtualEndPosition(order) || hasSlotManagementBlockEndPosition(order));

function finishButtons(values: Values, order: Order): (ButtonOptions | Nothing)[] {
  if (isFoundLater(order) || (isUnloadType(order) && hasRequiredSlotInput(order)))
    return [finishAndSetEndPositionButton(order, finishWithAlternativeTarget(values))];
  if (codesOf(order.confirmationCodes).length) return [];
  const isCollective = isCollectiveUnloadOrder(order);
  return [
    {
      id: "orderdetail-complete",
      label: isCollective
        ? "zib.collective-order.finishTour.button"
        : `${subOrderTypeText(order)}.button`,
      primary: !isCollective,
      hidden: hideFinishButton(order),
      isEnabled: values.isCompleteButtonDelayActive,
      action: confirmBeforeFinish(values, order),
    },
    isCollective && collectiveOrderNextButton(CollectiveOrderNextDialog, order),
  ];
}

const CollectiveOrderNextDialog = collectiveOrderNextDialog(OrderDetailDialog);
