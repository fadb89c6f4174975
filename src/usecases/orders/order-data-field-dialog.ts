import {
  button,
  callbackAction,
  type DialogValues,
  type DialogView,
  dialogView,
  hasAccessRight,
  runRequest,
} from "#platform";
import type { FinishOrderData, Order } from "#platform/backend/services/records/orders.ts";
import { ResourceApi } from "#platform/backend/services/resource-api.ts";
import {
  areOrderDataFieldsValid,
  filterOrderDataFields,
  getReturnedOrderDataFields,
  orderDataFieldControls,
} from "../../library/orders/order-data-fields.ts";
import { formatOrderRibbon } from "../../library/orders/order-presentation.ts";
import { afterAssignRouting } from "../../shell/routing.ts";
import { type FinishPage, type FinishPageParameters, openFinishPage } from "./finish-pages.ts";
import { retourPage } from "./order-retour-dialogs.ts";
import { signaturePage } from "./order-signature-dialog.ts";

/** Before a finish, or, with `assignSelfParameter`, before the order is taken. */
export type OrderDataFieldParameters = Omit<FinishPageParameters, "finishOrderData"> & {
  finishOrderData?: FinishOrderData;
  assignSelfParameter?: { scanValue: string; context?: string };
};

const fieldsOf = ({ orderDataFields, subOrderType }: Order) =>
  filterOrderDataFields(orderDataFields, subOrderType);
const isAskedAtFinish = ({ enterBeforeFinish }: { enterBeforeFinish?: boolean }) =>
  !enterBeforeFinish;

export const orderDataFieldsPage: FinishPage = {
  condition: (order, rights) =>
    !hasAccessRight(rights, "ORDER.RETOUR_CREATE_OPTION") && fieldsOf(order).some(isAskedAtFinish),
  dialog: OrderDataFieldDialog,
};

/** Asks for the data that this kind of order collects. */
export function OrderDataFieldDialog(
  values: DialogValues<object>,
  given: OrderDataFieldParameters,
): DialogView {
  const { order, assignSelfParameter } = given;
  const fields = fieldsOf(order);
  const asked = fields.filter(isAskedAtFinish);
  const goOn = callbackAction(() => {
    const orderDataFields = getReturnedOrderDataFields(fields, values);
    if (assignSelfParameter)
      return runRequest({
        request: ResourceApi.assignSelf({
          assignSelfRequest: {
            ...assignSelfParameter,
            orderkey: order.key,
            orderScanned: !!assignSelfParameter.scanValue,
            orderDataFields,
          },
        }),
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
    content: orderDataFieldControls(asked, values),
    footer: button({
      id: "order-datafield-dialog-save",
      label: "zib.continue",
      primary: true,
      isEnabled: areOrderDataFieldsValid(asked, values),
      action: goOn,
    }),
  });
}
