import { isGpsTracking, trackPosition } from "#library/yard/gps.ts";
import { ownUnitScan, refuseInvalidVin } from "#library/yard/unit-scan.ts";
import {
  type DialogValues,
  type DialogView,
  dialogView,
  featureFlagModel,
  globalValues,
  observe,
  openDialog,
  scanInput,
} from "#platform";
import { WorkflowUseCase } from "#services/master-data/master-data-api.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import { StockCheckVinInformationDialog } from "./stock-check-vin-information-dialog.ts";
import { TechnicalCheck, TechnicalCheckDialog } from "./technical-check-dialog.ts";

interface StockCheckScanValues {
  scannedVin?: string | null;
  selectedVin?: HandlingUnit | null;
  isGpsEnabled?: boolean;
}
interface StockCheckScanParameters {
  dialogTitle: string;
  /** Of every vehicle. */
  enableTechnicalCheck?: boolean;
  /** Of vehicles for which the backend wants it. */
  enableBatteryCheck?: boolean;
}

/** Which vehicle is checked, or moved? When it is done, the next one is scanned here. */
export function StockCheckScanVinDialog(
  values: DialogValues<StockCheckScanValues>,
  { dialogTitle, enableTechnicalCheck, enableBatteryCheck }: StockCheckScanParameters,
): DialogView {
  const { scannedVin, selectedVin } = values;
  const isVinValidation = featureFlagModel("VINVALIDATION");
  values.isGpsEnabled = isGpsTracking();
  trackPosition(values, WorkflowUseCase.POSITIONSCAN);
  observe([selectedVin], (unit) => {
    if (!unit) return;
    const isTechnicalCheckDue =
      enableTechnicalCheck || (enableBatteryCheck && unit.needsBatteryCheck);
    return isTechnicalCheckDue
      ? openDialog({
          dialog: TechnicalCheckDialog,
          parameter: {
            vin: unit.key,
            technicalChecks: enableBatteryCheck ? [TechnicalCheck.BATTERY] : [],
          },
        })
      : openDialog({ dialog: StockCheckVinInformationDialog, parameter: { vin: unit } });
  });
  return dialogView({
    id: "stock-check-scan-vin-dialog",
    header: { title: dialogTitle },
    content: scanInput({
      id: "vin",
      label: "zib.performscan",
      data: scannedVin,
      keepFocus: true,
      action: ownUnitScan({
        scanned: scannedVin,
        selected: selectedVin,
        search: (search) => HandlingUnitApi.searchHandlingUnitsStockCheck({ search }),
        validate: (scanned) =>
          isVinValidation.value &&
          refuseInvalidVin(scannedVin, scanned, globalValues.vinValidators.value),
      }),
    }),
  });
}
