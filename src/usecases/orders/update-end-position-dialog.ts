import {
  type Action,
  actionBar,
  callbackAction,
  type DialogValues,
  type DialogView,
  dialogView,
  openDialog,
} from "#platform";
import type { Order } from "#platform/backend/services/records/orders.ts";
import { hasRequiredSlotInput, hasVirtualEndPosition } from "../../library/orders/end-position.ts";
import {
  type UpdateEndPositionParameters,
  type UpdateEndPositionValues,
  updateEndPositionForm,
} from "../../library/orders/end-position-form.ts";
import type { FinishHandler } from "./finish-order.ts";
import { openFinishPage } from "./finish-pages.ts";
import { afterDetailFinishRouting, pagesElsewhere } from "./order-detail-finish.ts";
import type { OrderDetailValues } from "./order-detail-values.ts";

interface Parameters extends UpdateEndPositionParameters {
  finalAction: FinishHandler;
}

/** For an order whose planned end is only a block, or a lane without a slot. */
export const openUpdateEndPosition = (
  values: DialogValues<OrderDetailValues>,
  order: Order,
): Action =>
  openDialog({
    dialog: UpdateEndPositionDialog,
    parameter: {
      orderKey: order.key,
      masterPositionKey: order.endPosition?.code,
      laneWithRequiredSlotInput: hasRequiredSlotInput(order) && !hasVirtualEndPosition(order),
      finalAction: afterDetailFinishRouting(values, { order }),
    },
  });

export function UpdateEndPositionDialog(
  values: DialogValues<UpdateEndPositionValues>,
  { finalAction, ...parameters }: Parameters,
): DialogView {
  const { content, isComplete } = updateEndPositionForm(values, parameters);
  const finish = callbackAction(() => {
    const order = values.order.value;
    if (!order) return;
    return openFinishPage(pagesElsewhere, {
      order,
      finishOrderData: {
        key: order.key,
        lastStep: true,
        alternativeTarget: values.position.value?.code,
        alternativeSlot: values.slot.value || undefined,
      },
      page: 1,
      finalAction,
    });
  });
  return dialogView({
    id: "update-end-position-dialog",
    header: { title: "zib.updateEndpositionDialog.title" },
    content,
    footer: actionBar({
      id: "update-end-position-bar",
      actions: [
        {
          id: "finish-order",
          label: "zib.confirmEndposition",
          primary: true,
          isEnabled: isComplete,
          action: finish,
        },
      ],
    }),
  });
}
