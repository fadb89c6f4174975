import {
  type Action,
  actionBar,
  type ButtonOptions,
  type DialogValues,
  type DialogView,
  dialogView,
  type Nothing,
} from "#platform";
import type { Order } from "#services/orders/orders.ts";
import {
  createSaveOrderDataFieldValueAction,
  filterOrderDataFields,
  isAskedAtFinish,
  orderDataFieldControls,
} from "./order-data-fields.ts";

/** In an order's menu, for data that must be there before the order may end. */
export const additionalDataEntry = (order: Order, action: Action): ButtonOptions | Nothing =>
  order.orderDataFields?.some(({ enterBeforeFinish }) => enterBeforeFinish) && {
    id: "record-additional-data",
    label: "zib.record-additional-data.title",
    action,
  };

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
