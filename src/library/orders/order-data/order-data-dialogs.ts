// Data that an order collects: some at its end, or when it is taken, some before.
import {
  type Action,
  actionBar,
  type ButtonOptions,
  callbackAction,
  type DialogValues,
  type DialogView,
  dialogView,
  type Header,
  type Nothing,
  type OpenDialogOptions,
  openDialog,
  type PopoverHeader,
  returnToDialog,
  runRequest,
} from "#platform";
import type { AdditionalDataValue } from "#services/basics.ts";
import type { Order, SubOrderType } from "#services/orders/orders.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import { showSuccessToast } from "../../commands.ts";
import {
  areOrderDataFieldsValid,
  fieldsAtFinish,
  fieldsBeforeFinish,
  getReturnedOrderDataFields,
  isAskedAtFinish,
  orderDataFieldControls,
} from "./order-data-fields.ts";

/** Asks for the data of the end. The phone opens it as a page, the tablet as a popover. */
export function EnterOrderData(
  values: DialogValues<object>,
  {
    id,
    header,
    order,
    half,
    goOn,
  }: {
    id: string;
    header: Pick<Header, "ribbon"> & Pick<PopoverHeader, "description">;
    order: Order;
    /** What is done now, where the order has both halves, or none. */
    half?: SubOrderType;
    goOn: (entered: AdditionalDataValue[]) => Action;
  },
): DialogView {
  const fields = fieldsAtFinish(order, half);
  return dialogView({
    id,
    header: { title: "zib.orderDataField.title", ...header },
    content: orderDataFieldControls(fields, values),
    footer: actionBar({
      id: "popover-action",
      actions: [
        {
          id: "order-datafield-dialog-save",
          label: "zib.orderdatafieldpopover.button.continue",
          primary: true,
          isEnabled: areOrderDataFieldsValid(fields, values),
          action: callbackAction(() => goOn(getReturnedOrderDataFields(fields, values))),
        },
      ],
    }),
  });
}

// ---- Before the end

/** In an order's menu. */
export const additionalDataEntry = (
  order: Order,
  transition?: OpenDialogOptions<object>["transition"],
): ButtonOptions | Nothing =>
  order.orderDataFields?.some((field) => !isAskedAtFinish(field)) && {
    id: "record-additional-data",
    label: "zib.record-additional-data.title",
    action: openDialog({
      dialog: SaveOrderDataFieldValueDialog,
      transition,
      parameter: { order },
    }),
  };

function SaveOrderDataFieldValueDialog(
  values: DialogValues<object>,
  { order }: { order: Order },
): DialogView {
  return dialogView({
    id: "save-order-data-field-value-dialog",
    header: { title: "zib.orderDataField.title" },
    content: orderDataFieldControls(fieldsBeforeFinish(order), values),
    footer: actionBar({
      id: "save-order-data-field-value-actionbar",
      actions: [
        {
          id: "save-order-data-field-value",
          label: "zib.save-order-data-field-value.button.label",
          primary: true,
          useDialogValidation: true,
          action: saveOrderData(order, values),
        },
      ],
    }),
  });
}

/** Keeps the entered fields with the order, and goes back to it. */
const saveOrderData = (order: Order, values: object): Action =>
  callbackAction(() =>
    runRequest({
      request: ResourceApi.saveOrderDataFields({
        key: order.key,
        orderDataFields: getReturnedOrderDataFields(order.orderDataFields, values),
      }),
      onSuccess: showSuccessToast(undefined, returnToDialog({ dialogId: "detailorderdialog" })),
    }),
  );
