import { storageDialog } from "#library/orders/storage-dialog.ts";
import { AssignedOrdersDialog } from "../openers.ts";

export const StorageDialog = storageDialog(AssignedOrdersDialog);
