/*
 * Collects order data in one of two situations and goes on accordingly. With an `assignment`, the
 * entered data goes along when the order is taken; without one, it joins the finish data and the
 * next finish page follows. The presence of `assignment` alone decides between the two.
 */
import type { Assignment } from "#library/orders/assignment.ts";
import { EnterOrderData } from "#library/orders/order-data/order-data-dialogs.ts";
import { fieldsAtFinish } from "#library/orders/order-data/order-data-fields.ts";
import { formatOrderRibbon } from "#library/orders/presentation.ts";
import { type DialogValues, type DialogView, hasAccessRight } from "#platform";
import type { FinishOrderData, Order, SubOrderType } from "#services/orders/orders.ts";
import { assignOrderToSelf } from "../next-order.ts";
import { type FinishPage, type FinishPageParameters, openFinishPage } from "./finish-pages.ts";
import { retourPage } from "./order-retour-dialogs.ts";
import { signaturePage } from "./order-signature-dialog.ts";

/** Before a finish, or, with `assignment`, before the order is taken. */
export type OrderDataFieldParameters = { half?: SubOrderType } & (
  | { order: Order; assignment: Assignment }
  | (Omit<FinishPageParameters, "finishOrderData"> & {
      /**
       * May be missing when nothing has been gathered yet. Spreading undefined adds nothing, so
       * `goOn` then starts the data with the order's key and the entered fields.
       */
      finishOrderData?: FinishOrderData;
      assignment?: undefined;
    })
);

export const orderDataFieldsPage: FinishPage = {
  // Whoever has this right skips the page, even if the order has fields to fill in.
  condition: (order, rights) =>
    !hasAccessRight(rights, "ORDER.RETOUR_CREATE_OPTION") && !!fieldsAtFinish(order).length,
  dialog: OrderDataFieldDialog,
};

/** Asks for the data that this kind of order collects. */
export function OrderDataFieldDialog(
  values: DialogValues<object>,
  given: OrderDataFieldParameters,
): DialogView {
  const { order, half } = given;
  return EnterOrderData(values, {
    id: "order-datafield-dialog",
    header: { ribbon: formatOrderRibbon(order) },
    order,
    half,
    // `half` is not consulted here: it only goes to the entry form.
    goOn: (orderDataFields) =>
      given.assignment
        ? assignOrderToSelf(order.key, { ...given.assignment, orderDataFields })
        : openFinishPage([retourPage, signaturePage], {
            ...given,
            finishOrderData: { ...given.finishOrderData, key: order.key, orderDataFields },
          }),
  });
}
