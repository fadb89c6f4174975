import {
  actionBar,
  type DialogValues,
  type DialogView,
  dialogView,
  emptyState,
  openDialog,
  type Step,
  setDialogValue,
  typedScanInput,
} from "#platform";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import { VehicleDetailDialog } from "../openers.ts";
import { vpcVinSearchAction } from "./vehicle-scan.ts";

interface VehicleScanValues {
  scannedVin?: string | null;
  isVinScanned?: boolean;
}

/** Whoever stands before a vehicle opens its page by its VIN. */
export function VehicleScanDialog({
  scannedVin,
  isVinScanned,
}: DialogValues<VehicleScanValues>): DialogView {
  return dialogView({
    id: "vehicle-scan-dialog",
    header: { title: "zib.vehicle-scan.title" },
    content: emptyState({
      id: "noting-too-see",
      icon: { id: "car-icon", glyph: "car" },
      title: "Scan a Vehicle",
      subTitle: "Get all information, orders, damages, parts",
    }),
    footer: actionBar({
      id: "action-bar",
      scan: typedScanInput({
        id: "scan-hu",
        label: "zib.vehicle-scan.scan-hu",
        data: scannedVin,
        types: [{ id: "vin", label: "VIN", valid: isVinScanned }],
        validateSequence: false,
        typeValidation: { validate: () => "vin" },
        action: [
          // The field asks for the next one.
          setDialogValue(isVinScanned, false),
          vpcVinSearchAction(
            HandlingUnitApi.searchHandlingUnitsVpc,
            scannedVin,
            openVehicleDetailFromScan,
          ),
        ],
      }),
    }),
  });
}

const openVehicleDetailFromScan = (handlingUnit: HandlingUnit): Step =>
  openDialog({
    dialog: VehicleDetailDialog,
    parameter: { handlingUnit, callerContext: "VehicleScan" },
  });
