import {
  type Action,
  actionBar,
  type ButtonOptions,
  callbackAction,
  type DialogValues,
  type DialogView,
  dialogView,
  openDialog,
} from "#platform";
import type { FinishOrderData, Order } from "#services/orders/orders.ts";
import { hasRequiredSlotInput, hasVirtualEndPosition } from "./end-position.ts";
import {
  type UpdateEndPositionParameters,
  type UpdateEndPositionValues,
  updateEndPositionForm,
} from "./end-position-form.ts";

interface Parameters extends UpdateEndPositionParameters {
  /** Follows with the place where the order ends; the dialog is still open then. */
  finish: (order: Order, finishOrderData: FinishOrderData) => Action;
}

/** For an order whose planned end is only a block, or a lane without a slot. */
export const finishAndSetEndPositionButton = (
  order: Order,
  finish: Parameters["finish"],
): ButtonOptions => ({
  id: "finish-and-set-endposition",
  label: "zib.finishAndSetEndposition",
  primary: true,
  action: openDialog({
    dialog: UpdateEndPositionDialog,
    parameter: {
      orderKey: order.key,
      masterPositionKey: order.endPosition?.code,
      laneWithRequiredSlotInput: hasRequiredSlotInput(order) && !hasVirtualEndPosition(order),
      finish,
    },
  }),
});

export function UpdateEndPositionDialog(
  values: DialogValues<UpdateEndPositionValues>,
  { finish, ...parameters }: Parameters,
): DialogView {
  const { content, endpositionValidation } = updateEndPositionForm(values, parameters);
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
          isEnabled: endpositionValidation,
          action: callbackAction(() => {
            const order = values.order.value;
            return (
              order &&
              finish(order, {
                key: order.key,
                lastStep: true,
                alternativeTarget: values.position.value?.code,
                alternativeSlot: values.slot.value || undefined,
              })
            );
          }),
        },
      ],
    }),
  });
}
