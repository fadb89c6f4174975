import { ChangeEndPosition } from "#library/orders/end-position/other-end.ts";
import { formatOrderRibbon } from "#library/orders/presentation.ts";
import {
  type Action,
  conditionalAction,
  type DialogValues,
  featureFlagModel,
  openDialog,
} from "#platform";
import type { Order } from "#services/orders/orders.ts";
import { finishElsewhere } from "../detail/order-detail-finish.ts";
import type { OrderDetailValues } from "../detail/order-detail-values.ts";

/** Finishes the order at another place, for good or until somebody goes on from there. */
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
        dialog: ChangeEndPosition,
        transition: "modal",
        parameter: {
          id: "changeendpositiondialog",
          ribbon: formatOrderRibbon(order),
          order,
          forceScan: forcesScan && order.confirmationCodes,
          forceSelection,
          finish: (end, endPositionType) => finishElsewhere(values, order, end, endPositionType),
        },
      }),
  );
