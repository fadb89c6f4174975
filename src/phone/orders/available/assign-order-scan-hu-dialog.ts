import {
  conditionalAction,
  type DialogValues,
  type DialogView,
  dialogView,
  scanInput,
} from "#platform";
import { refreshOnResourceInformationUpdate } from "../../routing.ts";
import { assignOrderToSelf } from "../next-order.ts";

/** Whatever unit is scanned, its order is the next one. */
export function AssignOrderScanHuDialog({
  scannedHu,
}: DialogValues<{ scannedHu?: string | null }>): DialogView {
  return dialogView({
    id: "assign-order-scan-hu-dialog",
    header: { title: "zib.assign-order-scan-hu.title" },
    onEntityUpdate: (entity) =>
      entity === "RESOURCEINFORMATION" && refreshOnResourceInformationUpdate(["SELECTION"]),
    content: scanInput({
      id: "scan-vin",
      label: "zib.assign-order-scan-hu.scan-hu.label",
      instruction: "zib.assign-order-scan-hu.scan-vin.description",
      data: scannedHu,
      keepFocus: true,
      action: conditionalAction(
        [scannedHu],
        (scanValue) =>
          !!scanValue && assignOrderToSelf("", { scanValue, orderScanned: false, context: "" }),
      ),
    }),
  });
}
