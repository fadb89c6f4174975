import {
  costcenterField,
  emailField,
  endField,
  endTimeField,
  photoFields,
  quantityField,
  remarkField,
  startField,
  startTimeField,
  transportTypeField,
  vehicleScanField,
} from "#library/orders/create/fields.ts";
import {
  choicesOfNewOrder,
  followUnit,
  isMove,
  type NewOrder,
  prepareNewOrder,
} from "#library/orders/create/new-order.ts";
import { bound, type DialogView, dialogView, roleAccessItemsModel } from "#platform";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import { backToUnit, saveBar } from "./save-bar.ts";

export interface NewOrderForUnit {
  selectedHandlingUnit?: HandlingUnit | null;
  /** The user looks at the unit already, and need not scan it. */
  vinInformationView?: boolean;
}

/** Brings a unit from where it stands to somewhere else. */
export function CreateMoveOrderDialog(
  values: NewOrder,
  { selectedHandlingUnit, vinInformationView }: NewOrderForUnit,
): DialogView {
  prepareNewOrder(values, isMove);
  values.quantity.value = 1;
  values.selectedHandlingUnit.value = selectedHandlingUnit;
  followUnit(values, "selectedStart");
  return dialogView({
    id: "create-move-order-dialog",
    header: {
      title: "zib.create-move-order-dialog.title",
      subTitle: vinInformationView && values.vin,
    },
    readonly: values.unanswered,
    reads: choicesOfNewOrder(values),
    content: bound([roleAccessItemsModel()], (rights) => [
      !vinInformationView && vehicleScanField(values, rights),
      transportTypeField(values, "zib.create-order.order-type.label", isMove),
      startField(values, true),
      endField(values, "zib.create-move-order-dialog.position.label"),
      remarkField(values),
      quantityField(values),
      startTimeField(values),
      endTimeField(values),
      costcenterField(values),
      emailField(values, rights),
      ...photoFields(values, rights),
    ]),
    footer: saveBar("create-move-order-actions", values, backToUnit),
  });
}
