import {
  callbackAction,
  type DialogValues,
  type DialogView,
  dialogView,
  openDialog,
  runRequest,
  scanInput,
  showToast,
} from "#platform";
import { PurchaseOrderApi } from "#services/parts/purchase-order-api.ts";
import { PartDetailsDialog } from "./part-details-dialog.ts";

interface PartStorageValues {
  partNr?: string | null;
}

/** Which part is looked for? */
export const PartStorageDialog = ({ partNr }: DialogValues<PartStorageValues>): DialogView =>
  dialogView({
    id: "part-storage-dialog",
    header: { title: "zib.dialog.part-storage.title" },
    content: scanInput({
      id: "part-scan",
      label: "zib.dialog.part-storage.part.scan.label",
      data: partNr,
      keepFocus: true,
      action: callbackAction(() => findPart(partNr.value ?? "")),
    }),
  });

const findPart = (partNr: string) =>
  runRequest({
    request: PurchaseOrderApi.getStoragePart({ partNo: partNr }),
    onSuccess: (answer) =>
      answer?.part
        ? openDialog({ dialog: PartDetailsDialog, parameter: { partNr, part: answer.part } })
        : showToast({ message: "bxl.actionScan.unknownValue", type: "ERROR" }),
  });
