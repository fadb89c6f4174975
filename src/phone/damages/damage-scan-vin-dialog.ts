import { type DialogValues, type DialogView, dialogView, openDialog, scanInput } from "#platform";
import { DamageListDialog } from "./damage-list-dialog.ts";
import { type DamageScanValues, damageScan } from "./damage-scan.ts";

/** Which vehicle is damaged? */
export function DamageScanVinDialog(values: DialogValues<DamageScanValues>): DialogView {
  const search = damageScan(values, (vin) =>
    openDialog({ dialog: DamageListDialog, parameter: { vin, useCase: "DAMAGECAPTURE" } }),
  );
  return dialogView({
    id: "scanVin",
    header: { title: "zib.dialog.scanVin.title" },
    content: scanInput({
      id: "vin",
      label: "zib.performscan",
      instruction: "zib.damageCapture.content-scan.instruction",
      data: values.vin,
      keepFocus: true,
      action: search,
    }),
  });
}
