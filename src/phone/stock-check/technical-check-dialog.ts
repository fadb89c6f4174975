import { type CreatingValues, creatingButton } from "#library/creating-button.ts";
import { displayVin, formatMakeAndModel } from "#library/formatters.ts";
import {
  actionBar,
  bound,
  conditionalAction,
  type DialogValues,
  type DialogView,
  dialogView,
  heading,
  numberInput,
  openDialog,
  outputField,
  requestModel,
  roleAccessItemsModel,
  runRequest,
  showToast,
} from "#platform";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import { OrderDetailDialog } from "../openers.ts";
import { StockCheckVinInformationDialog } from "./stock-check-vin-information-dialog.ts";

export const TechnicalCheck = { BATTERY: 0 } as const;
export type TechnicalCheck = (typeof TechnicalCheck)[keyof typeof TechnicalCheck];

/** An empty list asks for all. */
const isTechnicalCheckRequested = (checks: readonly TechnicalCheck[], check: TechnicalCheck) =>
  !checks.length || checks.includes(check);

interface TechnicalCheckValues extends CreatingValues {
  handlingUnit?: HandlingUnit | null;
  batteryLevel?: number | null;
}

/** What the vehicle itself tells, before it is asked where it stands. */
export function TechnicalCheckDialog(
  values: DialogValues<TechnicalCheckValues>,
  { vin: key, technicalChecks }: { vin: string; technicalChecks: readonly TechnicalCheck[] },
): DialogView {
  const { batteryLevel } = values;
  values.handlingUnit = requestModel(HandlingUnitApi.getHandlingUnit({ key }));
  /** A low one makes an order. */
  const saveBatteryLevel = conditionalAction([batteryLevel], (level) =>
    runRequest({
      request: HandlingUnitApi.updateHandlingUnit({
        key,
        request: { handlingUnit: { key, batteryLevel: level ?? undefined } },
      }),
      onSuccess: (answer) => (answer?.orderKey ? goAndCharge(answer.orderKey) : checkPosition),
    }),
  );
  const checkPosition = conditionalAction(
    [values.handlingUnit],
    (unit) =>
      unit && [
        openDialog({ dialog: StockCheckVinInformationDialog, parameter: { vin: unit } }),
        showToast({ message: "zib.batteryLevel.confirmed" }),
      ],
  );
  return dialogView({
    id: "technical-check-dialog",
    header: { title: "zib.dialog.technicalCheck.title" },
    reads: [values.handlingUnit],
    readonly: values.unanswered,
    content: [
      heading({ id: "infoheader", text: "zib.vehicleInformation", style: "form-header" }),
      outputField({
        id: "vin",
        label: "zib.vin",
        value: bound([values.handlingUnit], displayVin),
      }),
      outputField({
        id: "make-model",
        label: "zib.makeAndModel",
        value: bound([values.handlingUnit, roleAccessItemsModel()], formatMakeAndModel),
      }),
      heading({ id: "infoheader", text: "zib.technicalInformation", style: "form-header" }),
      numberInput({
        id: "battery-level",
        label: "zib.batteryLevel",
        data: batteryLevel,
        min: 0,
        max: 100,
        hidden: !isTechnicalCheckRequested(technicalChecks, TechnicalCheck.BATTERY),
      }),
    ],
    footer: actionBar({
      id: "action-bar",
      actions: [
        creatingButton(values, {
          id: "confirm-handling-unit-data",
          label: "zib.updateTechnicalInformation",
          primary: true,
          isEnabled: bound([batteryLevel], (level) => typeof level === "number"),
          useDialogValidation: true,
          create: saveBatteryLevel,
        }),
      ],
    }),
  });
}

/** The backend has made an order for it: the vehicle is not moved here. */
const goAndCharge = (orderKey: string) => [
  openDialog({ dialog: OrderDetailDialog, transition: "root", parameter: { orderKey } }),
  showToast({ message: "zib.batteryLevel.tooLow", type: "WARNING" }),
];
