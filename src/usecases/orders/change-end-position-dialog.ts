import {
  type Action,
  button,
  conditionalAction,
  type DialogValues,
  type DialogView,
  dialogView,
  featureFlagModel,
  openDialog,
} from "#platform";
import type { Order } from "#platform/backend/services/records/orders.ts";
import type { EndPositionType } from "../../library/orders/end-position.ts";
import {
  type ChangeEndPositionParameters,
  type ChangeEndPositionValues,
  changeEndPositionButtons,
  changeEndPositionContent,
} from "../../library/orders/end-position-form.ts";
import { formatOrderRibbon } from "../../library/orders/order-presentation.ts";
import type { FinishHandler } from "./finish-order.ts";
import { openFinishPage } from "./finish-pages.ts";
import { afterDetailFinishRouting, pagesElsewhere } from "./order-detail-finish.ts";
import type { OrderDetailValues } from "./order-detail-values.ts";

interface Parameters extends ChangeEndPositionParameters {
  order: Order;
  finalAction: (endPositionType: EndPositionType) => FinishHandler;
}

export const openChangeEndPositionDialog = (
  values: DialogValues<OrderDetailValues>,
  order: Order,
): Action =>
  conditionalAction(
    [
      featureFlagModel("FORCEPOSITIONSCANATCHANGEENDPOSITION"),
      featureFlagModel("FORCEPOSITIONSELECTIONATCHANGEENDPOSITION"),
    ],
    (forcesScan, forceSelection) =>
      openDialog({
        dialog: ChangeEndPositionDialog,
        transition: "modal",
        parameter: {
          order,
          forceScan: forcesScan && order.confirmationCodes,
          forceSelection,
          finalAction: (endPositionType) =>
            afterDetailFinishRouting(values, { order, endPositionType }),
        },
      }),
  );

/** Finishes the order at another place, for good or until somebody goes on from there. */
export function ChangeEndPositionDialog(
  values: DialogValues<ChangeEndPositionValues>,
  { finalAction, ...parameters }: Parameters,
): DialogView {
  const { order } = parameters;
  const buttons = changeEndPositionButtons(values, order, (end, endPositionType) =>
    openFinishPage(pagesElsewhere, {
      order,
      finishOrderData: { key: order.key, ...end },
      page: 1,
      finalAction: finalAction(endPositionType),
    }),
  );
  return dialogView({
    id: "changeendpositiondialog",
    header: { title: "zib.changeEndPosition.title", ribbon: formatOrderRibbon(order) },
    content: changeEndPositionContent(values, parameters),
    footer: buttons.map((options) => options && button(options)),
  });
}
