import { type CreatingValues, creatingButton } from "#library/creating-button.ts";
import { isBlankText } from "#library/search.ts";
import { followUnit } from "#library/yard/look-up-unit.ts";
import {
  actionBar,
  beside,
  bound,
  callbackAction,
  column,
  type DialogValues,
  type DialogView,
  dialogView,
  openDialog,
  runRequest,
  scanInput,
  textLabel,
} from "#platform";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import { MoveOrderDialog, vehicleSummary } from "./move-order-dialog.ts";
import { type HandoverUseCase, linkToDriver, slipPrinter, slipValues } from "./slip.ts";

interface LinkDriverValues extends CreatingValues {
  unit: HandlingUnit;
  scannedDriver?: string | null;
}
export interface LinkDriverParameters {
  handlingUnit: HandlingUnit;
  printingUseCase?: HandoverUseCase;
}

/** Who takes the vehicle? */
export function LinkDriverDialog(
  values: DialogValues<LinkDriverValues>,
  { handlingUnit, printingUseCase = "LINKVINTODRIVER" }: LinkDriverParameters,
): DialogView {
  const { unit, scannedDriver } = values;
  values.unit = followUnit(handlingUnit);
  return dialogView({
    id: "link-driver-dialog",
    header: { title: "zib.link-driver.title" },
    readonly: values.unanswered,
    reads: [unit],
    content: [
      textLabel({ id: "vehicle-details", text: "zib.link-driver.vehicle-details.label" }),
      column({ content: bound([unit], vehicleSummary) }),
      textLabel({ id: "driver-details", text: "zib.link-driver.driver-details.label" }),
      scanInput({
        id: "driver-scan",
        label: "zib.link-driver.diver-scan-info.label",
        instruction: "zib.link-driver.diver-scan-instruction.label",
        data: scannedDriver,
        keepFocus: true,
        keepScannedValue: true,
        required: true,
      }),
    ],
    footer: actionBar({
      id: "link-driver-action-bar",
      actions: [
        creatingButton(values, {
          id: "link-driver-action-button",
          label: "zib.link-driver.link-driver-to-vin.label",
          primary: true,
          isEnabled: bound([scannedDriver], (driver) => !isBlankText(driver)),
          create: callbackAction(() => {
            const driver = scannedDriver.value ?? "";
            return runRequest({
              request: linkToDriver(printingUseCase, handlingUnit, driver),
              onSuccess: ({ order, printingValues }) => {
                const printSlip = slipPrinter(
                  printingUseCase,
                  slipValues(printingUseCase, order, driver, printingValues),
                );
                return [
                  // In the place of this dialog: the way back must not lead to a second order.
                  openDialog({
                    dialog: MoveOrderDialog,
                    transition: "replace",
                    parameter: { driver, order, printSlip },
                  }),
                  printSlip && beside(printSlip),
                ];
              },
            });
          }),
        }),
      ],
    }),
  });
}
