// What can be done with the order on screen besides finishing it.

import { hasChangeEndpositionOption } from "#library/orders/end-position/end-position.ts";
import { changeEndPositionEntry } from "#library/orders/end-position/other-end.ts";
import { assistEntries } from "#library/orders/menu/assistance.ts";
import { cancelOrder, onlyOptionOf } from "#library/orders/menu/cancel-order.ts";
import {
  retourOrderEntry,
  startWaitingEntry,
  waitingReasonsOfUser,
} from "#library/orders/menu/entries.ts";
import { reportProblemEntry } from "#library/orders/menu/problems.ts";
import { canChangeQuantity, changeQuantityEntry } from "#library/orders/menu/quantity.ts";
import { canChangeTrailer } from "#library/orders/menu/trailer.ts";
import { additionalDataEntry } from "#library/orders/order-data/order-data-dialogs.ts";
import {
  type Action,
  actionSheet,
  type ButtonOptions,
  bound,
  callbackAction,
  type DialogValues,
  hasAccessRight,
  openDialog,
  openPopover,
  type RoleAccessItem,
  roleAccessItemsModel,
} from "#platform";
import type { Order } from "#services/orders/orders.ts";
import { AvailableOrdersDialog, StartWaitingDialog } from "../../openers.ts";
import type { OrderDetailValues } from "../detail/order-detail-values.ts";
import { callAssistAtPosition, changeTrailer } from "../shared-dialogs.ts";
import { CancelOrderPopover, cancelBranches } from "./cancel-order-popover.ts";
import { openChangeEndPosition } from "./change-end-position.ts";

type Values = DialogValues<OrderDetailValues>;
type Rights = readonly RoleAccessItem[];

const hasCancelReasons = ({ cancelReasons }: Order) => !!cancelReasons?.length;
const maySelectMore = (rights: Rights) => hasAccessRight(rights, "ZIB.START_FREELOADING");

/** Opens the options; where a cancel reason is the only one, it stands there itself. */
export function orderOptionsButton(values: Values, order: Order, rights: Rights): ButtonOptions {
  const onlyOption = onlyOptionOf(order);
  if (onlyOption)
    return {
      id: "cancel-order-option",
      label: onlyOption.displayText,
      destructive: true,
      action: cancelOrder(order.key, { code: onlyOption.code }, cancelBranches(order)),
    };
  return {
    id: "oderdetail-options",
    label: "zib.options",
    isEnabled:
      maySelectMore(rights) ||
      canChangeQuantity(order) ||
      canChangeTrailer(rights, order) ||
      hasChangeEndpositionOption(order) ||
      hasAccessRight(rights, "ZIB.CALL_ASSIST") ||
      hasCancelReasons(order) ||
      hasAccessRight(rights, "ZIB.START_WAITING"),
    action: orderOptionsSheet(values, order),
  };
}

/** The sheet follows its order. */
const orderOptionsSheet = (values: Values, opened: Order): Action =>
  callbackAction(() =>
    actionSheet({
      title: "zib.dialog.options",
      entries: bound([roleAccessItemsModel(), values.assignedOrders], (rights, orders) =>
        optionsOf(values, orders?.find(({ key }) => key === opened.key) ?? opened, rights),
      ),
    }),
  );

const optionsOf = (values: Values, order: Order, rights: Rights) => [
  maySelectMore(rights) && {
    id: "orderdetail-select",
    label: "zib.additionalOrderSelect",
    action: openDialog({
      dialog: AvailableOrdersDialog,
      transition: "root",
      parameter: { isFurther: true },
    }),
  },
  changeQuantityEntry(order, values.assignedOrders),
  canChangeTrailer(rights, order) && {
    id: "orderdetail-change-trailer",
    label: "zib.changeTrailer",
    action: changeTrailer(order),
  },
  changeEndPositionEntry(
    order,
    values.scannedConfirmationCodes,
    openChangeEndPosition(values, order),
  ),
  ...assistEntries(order, rights, callAssistAtPosition(order)),
  {
    id: "cancel",
    label: "zib.dialog.workOrderCancel.title",
    destructive: true,
    isEnabled: hasCancelReasons(order),
    disabledDescription: "select.noReason",
    action: openPopover({ popover: CancelOrderPopover(order) }),
  },
  startWaitingEntry(order, rights, waitingReasonsOfUser(), StartWaitingDialog),
  order.orderRetourOption &&
    hasAccessRight(rights, "ORDER.RETOUR_CREATE_OPTION") &&
    retourOrderEntry(order.nr),
  reportProblemEntry(order),
  additionalDataEntry(order),
];
