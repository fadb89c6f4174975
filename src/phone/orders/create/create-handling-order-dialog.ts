import {
  endField,
  remarkField,
  transportTypeField,
  vehicleScanField,
} from "#library/orders/create/fields.ts";
import {
  choicesOfNewOrder,
  followUnit,
  isHandling,
  type NewOrder,
  prepareNewOrder,
} from "#library/orders/create/new-order.ts";
import { bound, type DialogView, dialogView, roleAccessItemsModel } from "#platform";
import type { NewOrderForUnit } from "./create-move-order-dialog.ts";
import { backToUnit, saveBar } from "./save-bar.ts";

/** Work on a unit, mostly where it stands. */
export function CreateHandlingOrderDialog(
  values: NewOrder,
  { selectedHandlingUnit, vinInformationView }: NewOrderForUnit,
): DialogView {
  prepareNewOrder(values, isHandling);
  values.selectedHandlingUnit.value = selectedHandlingUnit;
  if (vinInformationView) values.selectedStart.value = selectedHandlingUnit?.position;
  followUnit(values, "selectedEnd");
  return dialogView({
    id: "create-handling-order-dialog",
    header: {
      title: "zib.create-handling-order-dialog.title",
      subTitle: vinInformationView && values.vin,
    },
    readonly: values.unanswered,
    reads: choicesOfNewOrder(values),
    content: bound([roleAccessItemsModel()], (rights) => [
      !vinInformationView && vehicleScanField(values, rights),
      transportTypeField(values, "zib.create-order.order-type.label", isHandling),
      endField(values, "zib.create-handling-order-dialog.position.label"),
      remarkField(values),
    ]),
    footer: saveBar("create-handling-order-actions", values, backToUnit),
  });
}
