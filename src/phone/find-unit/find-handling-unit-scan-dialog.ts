import { placeOf } from "#library/map-features.ts";
import { searchHandlingUnitAction } from "#library/yard/unit-scan.ts";
import {
  type DialogValues,
  type DialogView,
  dialogView,
  observe,
  openDialog,
  showToast,
  vinInput,
} from "#platform";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import { FindHandlingUnitDialog } from "./find-handling-unit-dialog.ts";

interface FindHandlingUnitScanValues {
  scannedHandlingUnit?: string | null;
  selectedHandlingUnit?: HandlingUnit | null;
}

/** Which vehicle is looked for? */
export function FindHandlingUnitScanDialog(
  values: DialogValues<FindHandlingUnitScanValues>,
): DialogView {
  const { scannedHandlingUnit, selectedHandlingUnit } = values;
  observe(
    [selectedHandlingUnit],
    (unit) =>
      unit && [
        openDialog({ dialog: FindHandlingUnitDialog, parameter: { handlingUnit: unit } }),
        !placeOf(unit.gpsCoordinates) &&
          showToast({ message: "zib.noGpsLocationForHandlingUnit", type: "ERROR", sticky: true }),
      ],
  );
  return dialogView({
    id: "find-handlingunit-scan-dialog",
    header: { title: "zib.dialog.findHandlingUnitScan.title" },
    content: vinInput({
      id: "vin",
      label: "zib.performscan",
      data: scannedHandlingUnit,
      found: [selectedHandlingUnit],
      action: searchHandlingUnitAction(HandlingUnitApi.searchHandlingUnitsFindVehicle, values),
    }),
  });
}
