import { type Assignment, assignSelf } from "#library/orders/assignment.ts";
import { EnterOrderData } from "#library/orders/order-data/order-data-dialogs.ts";
import {
  filterOrderDataFields,
  isAskedAtFinish,
} from "#library/orders/order-data/order-data-fields.ts";
import { formatOrderRibbon } from "#library/orders/presentation.ts";
import { type DialogValues, type DialogView, hasAccessRight, runRequest } from "#platform";
import type { FinishOrderData } from "#services/orders/orders.ts";
import { afterAssignRouting } from "../../routing.ts";
import { type FinishPage, type FinishPageParameters, openFinishPage } from "./finish-pages.ts";
import { retourPage } from "./order-retour-dialogs.ts";
import { signaturePage } from "./order-signature-dialog.ts";

/** Before a finish, or, with `assignment`, before the order is taken. */
export type OrderDataFieldParameters = Omit<FinishPageParameters, "finishOrderData"> & {
  finishOrderData?: FinishOrderData;
  assignment?: Assignment;
};

export const orderDataFieldsPage: FinishPage = {
  condition: (order, rights) =>
    !hasAccessRight(rights, "ORDER.RETOUR_CREATE_OPTION") &&
    filterOrderDataFields(order.orderDataFields, order.subOrderType).some(isAskedAtFinish),
  dialog: OrderDataFieldDialog,
};

/** Asks for the data that this kind of order collects. */
export function OrderDataFieldDialog(
  values: DialogValues<object>,
  given: OrderDataFieldParameters,
): DialogView {
  const { order, assignment } = given;
  return EnterOrderData(values, {
    id: "order-datafield-dialog",
    header: { ribbon: formatOrderRibbon(order) },
    order,
    goOn: (orderDataFields) =>
      assignment
        ? runRequest({
            request: assignSelf(order.key, { ...assignment, orderDataFields }),
            onSuccess: afterAssignRouting,
          })
        : openFinishPage([retourPage, signaturePage], {
            ...given,
            finishOrderData: { ...given.finishOrderData, key: order.key, orderDataFields },
          }),
  });
}
