import { wantedFuel } from "#library/orders/sections/order-blocks.ts";
import { compareStrings } from "#library/search.ts";
import {
  actionBar,
  callbackAction,
  type DialogValues,
  type DialogView,
  dialogView,
  numberInput,
  outputField,
  select,
} from "#platform";
import type { FuelType } from "#services/units/handling-units.ts";
import { endFinish, type FinishPage, type FinishPageParameters } from "./finish-pages.ts";

interface RefuelInputValues {
  selectedFuelType?: FuelType | null;
  fuelQuantity?: number | null;
}

export const refuelPage: FinishPage = {
  condition: ({ refuelingInstruction }) => !!refuelingInstruction,
  dialog: RefuelInputDialog,
};

/** What went into the tank. */
export function RefuelInputDialog(
  { selectedFuelType, fuelQuantity }: DialogValues<RefuelInputValues>,
  given: FinishPageParameters,
): DialogView {
  const instruction = given.order.refuelingInstruction ?? {};
  selectedFuelType.value = instruction.suggestedFuelType;
  const finish = callbackAction(() =>
    endFinish({
      ...given,
      finishOrderData: {
        ...given.finishOrderData,
        refuelingConfirmation: { fuelType: selectedFuelType.value!, quantity: fuelQuantity.value! },
      },
    }),
  );
  return dialogView({
    id: "refuel-input-dialog",
    header: { title: "zib.order.refuel-input-dialog.title" },
    content: [
      outputField({
        id: "desired-quantity",
        label: "zib.order.refuel-input-dialog.desired-quantity",
        value: wantedFuel(instruction),
      }),
      outputField({
        id: "unit",
        label: "zib.order.refuel-input-dialog.unit",
        value: instruction.unit,
      }),
      select<FuelType>({
        id: "select-fuel-type",
        label: "zib.order.refuel-input-dialog.fuel-type",
        items: instruction.allowedFuelTypes,
        title: "name",
        sort: (one, other) => compareStrings(one.name, other.name),
        search: true,
        required: true,
        data: selectedFuelType,
      }),
      numberInput({
        id: "fuel-quantity-input",
        label: "zib.order.refuel-input-dialog.fuel-quantity",
        required: true,
        min: 0,
        data: fuelQuantity,
      }),
    ],
    footer: actionBar({
      id: "refuel-input-action",
      actions: [
        {
          id: "refuel-input-action-button",
          label: "zib.order.refuel-input-dialog.finish-refueling",
          primary: true,
          useDialogValidation: true,
          action: finish,
        },
      ],
    }),
  });
}
