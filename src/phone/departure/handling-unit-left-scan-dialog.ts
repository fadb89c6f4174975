import { openHolds } from "#library/yard/holds.ts";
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
import { HandlingUnitLeftDialog, tellOfHolds } from "./handling-unit-left-dialog.ts";

interface LeftScanValues {
  vin?: string | null;
  selectedVin?: HandlingUnit | null;
}

/** Which vehicle is about to leave, and may it? */
export function HandlingUnitLeftScanDialog({
  vin,
  selectedVin,
}: DialogValues<LeftScanValues>): DialogView {
  observeActive([selectedVin], (handlingUnit) => {
    if (!handlingUnit) return;
    const holds = handlingUnit.holds ?? [];
    const unreleasedHolds = openHolds(holds).length;
    const leftForbidden = holds.some((hold) => hold.handlingUnitLeftAllowed === false);
    return [
      openDialog({
        dialog: HandlingUnitLeftDialog,
        transition: "forward",
        parameter: { handlingUnit, leftForbidden, unreleasedHolds },
      }),
      leftForbidden
        ? tellOfHolds("zib.setLeftNotPossibleUnreleasedHolds", "ERROR")
        : unreleasedHolds > 0 && tellOfHolds("zib.setLeftPossibleUnreleasedHolds", "WARNING"),
    ];
  });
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
