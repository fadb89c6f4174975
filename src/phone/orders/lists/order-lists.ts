// The phone's lists of orders that the backend keeps.
import {
  orderListDialog,
  orderListOrderDetailsDialog,
  selectOrderListsDialog,
} from "#library/orders/lists/order-lists.ts";
import { orderRow } from "#library/orders/lists/order-rows.ts";
import { getStatusTag, getTagBarRow } from "#library/orders/presentation.ts";
import { patientInfoBlock, transportDetailsBlock } from "#library/orders/sections/order-blocks.ts";
import {
  orderDetailSections,
  orderFieldsRow,
  remarkField,
  startEndNameRow,
} from "#library/orders/sections/order-fields.ts";
import { handlingUnitInfoCard } from "#library/orders/sections/unit-details.ts";
import { openStartDialog } from "#platform";
import { afterCancelOrderRouting } from "../../routing.ts";
import { giveBack } from "../shared-dialogs.ts";

const OrderListOrderDetailsDialog = orderListOrderDetailsDialog(
  (order, rights, hidesTransportHeader) => [
    getTagBarRow(order, true),
    ...orderDetailSections(order, orderFieldsRow, startEndNameRow, remarkField),
    handlingUnitInfoCard(order, rights),
    patientInfoBlock(order),
    transportDetailsBlock(order, hidesTransportHeader),
  ],
);

const OrderListDialog = orderListDialog({
  row: (order, contextMenu) => orderRow(order, { tags: [getStatusTag(order)], contextMenu }),
  cancel: (order, orders) =>
    giveBack(order, {
      onSuccess: (answer) => afterCancelOrderRouting(answer, orders) ?? openStartDialog(),
    }),
  detailsDialog: OrderListOrderDetailsDialog,
});
export const SelectOrderListsDialog = selectOrderListsDialog(OrderListDialog);
