import { additionalDataOutputControls } from "#library/additional-data.ts";
import { displayVin } from "#library/formatters.ts";
import { printLabelsAction } from "#library/printing.ts";
import { scanHandlingUnitAction } from "#library/yard/unit-scan.ts";
import {
  actionBar,
  bound,
  type DialogValues,
  type DialogView,
  dialogView,
  observe,
  returnToDialog,
  runRequest,
  scanInput,
  setDialogValue,
  showToast,
  textLabel,
  unlessAtWork,
} from "#platform";
import type { AdditionalDataValue, PrintingValue } from "#services/basics.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";

interface PrintLabelValues {
  scannedHandlingUnit?: string | null;
  selectedHandlingUnit?: HandlingUnit | null;
  /** Of the selected vehicle alone. */
  printingValues?: PrintingValue[];
  additionalData?: AdditionalDataValue[];
}

const tellPrinted = showToast({ message: "zib.print-label.print.success" });

/** A scanned vehicle gets its label. Some are printed by the backend itself, which then has no values for them. */
export function PrintLabelDialog(values: DialogValues<PrintLabelValues>): DialogView {
  const { selectedHandlingUnit, printingValues, additionalData } = values;
  observe(
    [selectedHandlingUnit],
    (unit) =>
      unit && [
        setDialogValue(printingValues, undefined),
        setDialogValue(additionalData, undefined),
        runRequest({
          request: HandlingUnitApi.getPrintingValuesByHandlingUnit({ handlingUnitKey: unit.key }),
          onSuccess: (answer) => [
            setDialogValue(printingValues, answer?.printingValues),
            setDialogValue(additionalData, answer?.additionalData),
            answer?.printingValues?.length === 0 && tellPrinted,
          ],
        }),
      ],
  );
  return dialogView({
    id: "print-label",
    header: { title: "zib.print-label.print-label-dialog.title" },
    content: bound([additionalData], (entries) => [
      scanInput({
        id: "vin-scan",
        label: "zib.print-label.vin-scan.label",
        instruction: "zib.print-label.vin-scan.instruction",
        data: values.scannedHandlingUnit,
        found: [selectedHandlingUnit, printingValues],
        action: scanHandlingUnitAction(HandlingUnitApi.searchHandlingUnitsForLabelPrinting, values),
      }),
      ...(entries
        ? [
            textLabel({
              id: "last-vin-info-label",
              text: "zib.print-label.last-vehicle.form-header",
            }),
            ...additionalDataOutputControls(entries),
          ]
        : []),
    ]),
    footer: bound([printingValues, selectedHandlingUnit], (known, unit) =>
      known?.length
        ? actionBar({
            id: "action-bar",
            actions: [
              {
                id: "print",
                label: "zib.print-label.print-label-dialog.print.label",
                // A scan may have been refused since.
                description: displayVin(unit),
                primary: true,
                // The next vehicle is being looked up: its label is not this one.
                action: unlessAtWork(
                  printLabelsAction({
                    useCase: "LABELPRINTING",
                    values: known,
                    selectedHandlingUnit: unit,
                    onSuccess: [returnToDialog(), tellPrinted],
                  }),
                ),
              },
            ],
          })
        : [],
    ),
  });
}
