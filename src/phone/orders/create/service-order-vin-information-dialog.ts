import { scanHandlingUnitAction } from "#library/yard/unit-scan.ts";
import {
  type DialogValues,
  type DialogView,
  dialogView,
  observeActive,
  openDialog,
  scanInput,
} from "#platform";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import { ChooseCreateOrderTypeDialog } from "./choose-create-order-type-dialog.ts";

interface ScannedUnitValues {
  scannedHandlingUnit?: string | null;
  selectedHandlingUnit?: HandlingUnit | null;
}

/** Which vehicle needs a service? */
export function ServiceOrderVinInformationDialog(
  values: DialogValues<ScannedUnitValues>,
): DialogView {
  observeActive(
    [values.selectedHandlingUnit],
    (selectedHandlingUnit) =>
      selectedHandlingUnit &&
      openDialog({
        dialog: ChooseCreateOrderTypeDialog,
        parameter: {
          selectedHandlingUnit,
          vinInformationView: true,
          usecase: "ADHOC_SERVICE_ORDER_HANDLING",
        },
      }),
  );
  return dialogView({
    id: "vin-information",
    header: { title: "zib.vin-information.title" },
    content: scanInput({
      id: "scan-vin",
      label: "zib.vin-information.scan.label",
      instruction: "zib.vin-information.scan.instruction",
      data: values.scannedHandlingUnit,
      action: scanHandlingUnitAction(HandlingUnitApi.searchHandlingUnitsVinInformation, values),
    }),
  });
}
