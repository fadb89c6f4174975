// The tablet's lists of orders that the backend keeps.
import {
  orderListDialog,
  orderListOrderDetailsDialog,
  selectOrderListsDialog,
} from "#library/orders/lists/order-lists.ts";
import { threeColumnOrderRow } from "#library/orders/lists/order-rows.ts";
import { CancelWithReason, cancelOrder } from "#library/orders/menu/cancel-order.ts";
import { getStatusTag, getTagBarRow, priorityIcon } from "#library/orders/presentation.ts";
import {
  addOrderDetailFields,
  orderDetailSections,
} from "#library/orders/sections/order-fields.ts";
import {
  type Action,
  closePopover,
  openPopover,
  outputField,
  row,
  showToast,
  sideBySideColumns,
  text,
  titledSection,
} from "#platform";
import type { Order } from "#services/orders/orders.ts";
import {
  handlingUnitDetailSection,
  orderRemarkDetails,
  transportDetailsSection,
} from "../detail/order-detail-content.ts";

const orderNameDetails = ({ startName, endName }: Order) =>
  !!(startName || endName) &&
  titledSection({
    id: "name-details",
    content: row({
      content: [
        startName && outputField({ id: "startname", label: "zib.startname", value: startName }),
        endName && outputField({ id: "endname", label: "zib.endname", value: endName }),
      ],
    }),
  });

const OrderListOrderDetailsDialog = orderListOrderDetailsDialog(
  (order, rights, hidesTransportTitle) => [
    getTagBarRow(order, true),
    sideBySideColumns({
      content: [
        titledSection({
          id: "order-details",
          content: row({ content: addOrderDetailFields(order) }),
        }),
        ...orderDetailSections(order, orderNameDetails, orderRemarkDetails),
        handlingUnitDetailSection(order, rights),
        transportDetailsSection(order, hidesTransportTitle),
      ],
    }),
  ],
);

function cancelListed({ key, nr, cancelReasons }: Order): Action {
  const onSuccess = () => showToast({ message: text("zib.orderCancelSuccess", nr) });
  return cancelReasons?.length
    ? openPopover({
        popover: CancelWithReason,
        parameters: {
          id: "cancel-order-popover",
          buttonId: "cancel-order-button",
          cancelReasons,
          cancel: (reason) => cancelOrder(key, reason, { answered: closePopover(), onSuccess }),
        },
      })
    : cancelOrder(key, {}, { onSuccess });
}

const OrderListDialog = orderListDialog({
  row: (order, contextMenu) =>
    threeColumnOrderRow(order, {
      titleLeft: getStatusTag(order),
      titleIcon: priorityIcon(order),
      contextMenu,
    }),
  cancel: cancelListed,
  detailsDialog: OrderListOrderDetailsDialog,
});
export const SelectOrderListsDialog = selectOrderListsDialog(OrderListDialog);
