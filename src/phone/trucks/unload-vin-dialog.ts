import { displayVin, formatDisplayName } from "#library/formatters.ts";
import { scanHandlingUnitAction } from "#library/yard/unit-scan.ts";
import {
  type DialogValues,
  type DialogView,
  dialogView,
  observeActive,
  runRequest,
  scanInput,
  showToast,
  text,
} from "#platform";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";

interface UnloadVinValues {
  scannedHandlingUnit?: string | null;
  selectedHandlingUnit?: HandlingUnit | null;
}

/** A vehicle is taken off the truck that it stands on. */
export function UnloadVinDialog(values: DialogValues<UnloadVinValues>): DialogView {
  observeActive([values.selectedHandlingUnit], (unit) => {
    if (!unit) return;
    const vin = displayVin(unit);
    return runRequest({
      request: HandlingUnitApi.unloadHandlingUnit({ huKey: unit.key }),
      confirmation: {
        title: text("zib.unload-vin.confirmation.title", vin),
        message: text("zib.unload-vin.confirmation.message", formatDisplayName(unit.onVisit)),
        confirmLabel: "zib.unload-vin.confirmation.okbutton.caption",
      },
      onSuccess: showToast({ message: text("zib.unload-vin.success-toast.message", vin) }),
    });
  });
  return dialogView({
    id: "unload-vin",
    header: { title: "zib.unload-vin.title" },
    content: scanInput({
      id: "scan-vin",
      label: "zib.unlaod-vin.scan.label",
      instruction: "zib.unload-vin.scan.instruction",
      data: values.scannedHandlingUnit,
      keepFocus: true,
      action: scanHandlingUnitAction(HandlingUnitApi.searchHandlingUnitsUnloadVin, values),
    }),
  });
}
