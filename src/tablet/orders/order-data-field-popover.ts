import { type Assignment, assignSelf } from "#library/orders/assignment.ts";
import { isAskedAtFinish, orderDataForm } from "#library/orders/order-data/order-data-fields.ts";
import {
  type Action,
  actionBar,
  closePopover,
  type DataModel,
  type DialogValues,
  does,
  modelOf,
  openPopover,
  type PopoverView,
  popoverView,
  runRequest,
  setDialogValue,
} from "#platform";
import type { AdditionalDataValue } from "#services/basics.ts";
import type { AssignAnswer, Order } from "#services/orders/orders.ts";

/** Goes on at once with an order that wants to know nothing, else with what the user has entered. */
export const askForOrderData = (
  order: Order,
  goOn: (orderDataFields?: AdditionalDataValue[]) => Action,
): Action => (order.orderDataFields?.some(isAskedAtFinish) ? enterOrderData(order, goOn) : goOn());

/** The same before an order is taken: the answer comes to `assignSelfResponse`. */
export const assignWithOrderData = (
  order: Order,
  how: Assignment,
  assignSelfResponse: DataModel<AssignAnswer | null | undefined>,
): Action =>
  enterOrderData(order, (orderDataFields) =>
    runRequest({
      request: assignSelf(order.key, { ...how, orderDataFields }),
      onSuccess: (answer) => setDialogValue(assignSelfResponse, answer),
    }),
  );

/** Nothing follows when the user gives up. */
function enterOrderData(order: Order, goOn: (entered: AdditionalDataValue[]) => Action): Action {
  const entered = modelOf<AdditionalDataValue[]>([]);
  return openPopover({
    popover: OrderDataFieldPopover,
    parameters: { order, entered },
    onSuccess: () => goOn(entered.value),
  });
}

function OrderDataFieldPopover(
  values: DialogValues<object>,
  { order, entered }: { order: Order; entered: DataModel<AdditionalDataValue[]> },
): PopoverView {
  const form = orderDataForm(order, values);
  return popoverView({
    id: "order-datafield-popover",
    header: { title: "zib.orderDataField.title", description: order.orderType?.name },
    content: form.content,
    footer: actionBar({
      id: "popover-action",
      actions: [
        {
          id: "order-datafield-dialog-save",
          label: "zib.orderdatafieldpopover.button.continue",
          primary: true,
          isEnabled: form.isComplete,
          action: [
            does(() => {
              entered.value = form.entered();
            }),
            closePopover(),
          ],
        },
      ],
    }),
  });
}
