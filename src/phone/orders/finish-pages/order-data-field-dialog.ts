import { type Assignment, assignSelf } from "#library/orders/assignment.ts";
import {
  filterOrderDataFields,
  isAskedAtFinish,
  orderDataForm,
} from "#library/orders/order-data/order-data-fields.ts";
import { formatOrderRibbon } from "#library/orders/presentation.ts";
import {
  button,
  callbackAction,
  type DialogValues,
  type DialogView,
  dialogView,
  hasAccessRight,
  runRequest,
} from "#platform";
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
  const { content, isComplete, entered } = orderDataForm(order, values);
  const goOn = callbackAction(() => {
    const orderDataFields = entered();
    if (assignment)
      return runRequest({
        request: assignSelf(order.key, { ...assignment, orderDataFields }),
        onSuccess: afterAssignRouting,
      });
    return openFinishPage([retourPage, signaturePage], {
      ...given,
      finishOrderData: { ...given.finishOrderData, key: order.key, orderDataFields },
    });
  });
  return dialogView({
    id: "order-datafield-dialog",
    header: { title: "zib.orderDataField.title", ribbon: formatOrderRibbon(order) },
    content,
    footer: button({
      id: "order-datafield-dialog-save",
      label: "zib.continue",
      primary: true,
      isEnabled: isComplete,
      action: goOn,
    }),
  });
}
