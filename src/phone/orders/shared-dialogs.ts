import { collectiveOrderNextDialog } from "#library/orders/finish/collective-order-next-dialog.ts";
import { OrderDetailDialog } from "../openers.ts";

export const CollectiveOrderNextDialog = collectiveOrderNextDialog(OrderDetailDialog);
