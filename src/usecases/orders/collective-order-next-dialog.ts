import { collectiveOrderNextDialog } from "#library/orders/collective-order-next-dialog.ts";
import { OrderDetailDialog } from "../../shell/openers.ts";

export const CollectiveOrderNextDialog = collectiveOrderNextDialog(OrderDetailDialog);
