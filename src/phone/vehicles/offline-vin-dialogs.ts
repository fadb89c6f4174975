// Vehicles of one visit, looked up on the device.
import { detailFieldsLayout, storedDataControls } from "#library/additional-data.ts";
import { chooseUnit, unknownVin } from "#library/yard/unit-scan.ts";
import {
  bound,
  callbackAction,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  observeActive,
  openDialog,
  outputField,
  scanInput,
  setDialogValue,
} from "#platform";
import type { AdditionalDataDefinition } from "#services/basics.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import { statusBadge } from "./vehicle-block.ts";
import { handlingUnitRibbon } from "./vehicle-ribbon.ts";

interface OfflineParameters {
  huAdditionalInformation: DataModel<AdditionalDataDefinition[] | undefined>;
}

/** The list is there for as long as this dialog is. */
export function OfflineVinSearchDialog(
  {
    scannedHandlingUnit,
    selectedHandlingUnit,
  }: DialogValues<{
    scannedHandlingUnit?: string | null;
    selectedHandlingUnit?: HandlingUnit | null;
  }>,
  {
    handlingUnits,
    huAdditionalInformation,
  }: OfflineParameters & { handlingUnits: readonly HandlingUnit[] },
): DialogView {
  observeActive(
    [selectedHandlingUnit],
    (handlingUnit) =>
      handlingUnit && [
        openDialog({
          dialog: OfflineVinDetailsDialog,
          transition: "forward",
          parameter: { handlingUnit, huAdditionalInformation },
        }),
        // The same one can be picked again.
        setDialogValue(selectedHandlingUnit, undefined),
      ],
  );
  return dialogView({
    id: "search-offline-vin-details",
    header: { title: "zib.offline-vin-scan.dialog.title" },
    content: scanInput({
      id: "scan-vin",
      label: "zib.vin-information.scan.label",
      instruction: "zib.vin-information.scan.instruction",
      data: scannedHandlingUnit,
      keepFocus: true,
      action: callbackAction(() => {
        const scannedValue = scannedHandlingUnit.value ?? "";
        const found = handlingUnits.filter((unit) => unit?.key.includes(scannedValue));
        return found.length
          ? chooseUnit(found, { selected: selectedHandlingUnit, scannedValue })
          : unknownVin;
      }),
    }),
  });
}

function OfflineVinDetailsDialog(
  values: DialogValues<{ selectedHandlingUnit: HandlingUnit }>,
  {
    handlingUnit: unit,
    huAdditionalInformation,
  }: OfflineParameters & { handlingUnit: HandlingUnit },
): DialogView {
  values.selectedHandlingUnit.value = unit;
  const field = (id: string, value: string | number | undefined) =>
    value ? [outputField({ id, label: `zib.vin-details-dialog.${id}.label`, value })] : [];
  const details = detailFieldsLayout([
    statusBadge("hu-status", unit),
    ...field("next-location", unit.nextLocation),
    ...field("additional_id", unit.additionalId),
    ...field("length", unit.length),
    ...field("width", unit.width),
    ...field("height", unit.height),
    ...field("port-of-origin", unit.portOfOrigin),
    ...field("remark", unit.remark),
  ]);
  return dialogView({
    id: "search-offline-vin-details",
    header: { title: "zib.vin-details-dialog.title", ribbon: handlingUnitRibbon(values) },
    content: bound([huAdditionalInformation], (definitions) => [
      ...details,
      ...storedDataControls(values, definitions, unit.additionalData, true),
    ]),
  });
}
