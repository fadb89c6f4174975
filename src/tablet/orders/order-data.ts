import { type Assignment, assignSelf } from "#library/orders/assignment.ts";
import { EnterOrderData } from "#library/orders/order-data/order-data-dialogs.ts";
import { isAskedAtFinish } from "#library/orders/order-data/order-data-fields.ts";
import {
  type Action,
  closePopover,
  type DataModel,
  does,
  modelOf,
  openPopover,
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
    popover: EnterOrderData,
    parameters: {
      id: "order-datafield-popover",
      header: { description: order.orderType?.name },
      order,
      goOn: (fields) => [
        does(() => {
          entered.value = fields;
        }),
        closePopover(),
      ],
    },
    onSuccess: () => goOn(entered.value),
  });
}
