import { EnterOrderData } from "#library/orders/order-data/order-data-dialogs.ts";
import { isAskedAtFinish } from "#library/orders/order-data/order-data-fields.ts";
import { type Action, closePopover, does, modelOf, openPopover } from "#platform";
import type { AdditionalDataValue } from "#services/basics.ts";
import type { Order, SubOrderType } from "#services/orders/orders.ts";

/** Goes on at once with an order that wants to know nothing, else with what the user has entered. */
export const askForOrderData = (
  order: Order,
  goOn: (orderDataFields?: AdditionalDataValue[]) => Action,
): Action => (order.orderDataFields?.some(isAskedAtFinish) ? enterOrderData(order, goOn) : goOn());

/** Nothing follows when the user gives up. */
export function enterOrderData(
  order: Order,
  goOn: (entered: AdditionalDataValue[]) => Action,
  half?: SubOrderType,
): Action {
  const entered = modelOf<AdditionalDataValue[]>([]);
  return openPopover({
    popover: EnterOrderData,
    parameters: {
      id: "order-datafield-popover",
      header: { description: order.orderType?.name },
      order,
      half,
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
