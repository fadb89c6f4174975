import { actionBar, type DialogValues, type DialogView, dialogView } from "#platform";
import type { Order } from "#services/orders/orders.ts";
import {
  createSaveOrderDataFieldValueAction,
  filterOrderDataFields,
  isAskedAtFinish,
  orderDataFieldControls,
} from "./order-data-fields.ts";

/** Data that must be there before the order may end. */
export function SaveOrderDataFieldValueDialog(
  values: DialogValues<object>,
  { order }: { order: Order },
): DialogView {
  const fields = filterOrderDataFields(order.orderDataFields, order.subOrderType);
  return dialogView({
    id: "save-order-data-field-value-dialog",
    header: { title: "zib.orderDataField.title" },
    content: orderDataFieldControls(
      fields.filter((field) => !isAskedAtFinish(field)),
      values,
    ),
    footer: actionBar({
      id: "save-order-data-field-value-actionbar",
      actions: [
        {
          id: "save-order-data-field-value",
          label: "zib.save-order-data-field-value.button.label",
          primary: true,
          useDialogValidation: true,
          action: createSaveOrderDataFieldValueAction(order, values),
        },
      ],
    }),
  });
}
