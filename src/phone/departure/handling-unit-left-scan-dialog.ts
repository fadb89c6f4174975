import { ownUnitScan } from "#library/yard/unit-scan.ts";
import {
  type DialogValues,
  type DialogView,
  dialogView,
  observeActive,
  openDialog,
  vinInput,
} from "#platform";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import { HandlingUnitLeftDialog } from "./handling-unit-left-dialog.ts";

interface LeftScanValues {
  vin?: string | null;
  selectedVin?: HandlingUnit | null;
}

/** Which vehicle is about to leave, and may it? */
export function HandlingUnitLeftScanDialog({
  vin,
  selectedVin,
}: DialogValues<LeftScanValues>): DialogView {
  observeActive(
    [selectedVin],
    (handlingUnit) =>
      handlingUnit && openDialog({ dialog: HandlingUnitLeftDialog, parameter: { handlingUnit } }),
  );
  return dialogView({
    id: "handlingunit-left-scan-dialog",
    header: { title: "zib.dialog.handlingUnitLeftScan.title" },
    content: vinInput({
      id: "vin",
      label: "zib.performscan",
      data: vin,
      keepFocus: true,
      action: ownUnitScan({
        scanned: vin,
        selected: selectedVin,
        search: (search) => HandlingUnitApi.searchHandlingUnitsLeft({ search }),
      }),
    }),
  });
}
