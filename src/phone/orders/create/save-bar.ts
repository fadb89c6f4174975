import { creatingButton } from "#library/creating-button.ts";
import { canSelfAssign, createOrder, type NewOrder } from "#library/orders/create/new-order.ts";
import { type Action, actionBar, bound, type Control, openDialog, returnToDialog } from "#platform";
import { OrderDetailDialog } from "../../openers.ts";

/** To the orders of the unit that the user was looking at, or to where he has chosen what to create. */
export const backToUnit = returnToDialog({
  dialogId: "vin-details-orders-dialog",
  elseBelow: true,
});

/** Who takes the new order himself goes on with it; for all others `saved` says where they go. */
export function saveBar(id: string, values: NewOrder, saved: Action): Control {
  const canTakeIt = canSelfAssign();
  return actionBar({
    id,
    actions: [
      creatingButton(values, {
        id: "self-assign",
        label: "zib.selfAssign",
        hidden: bound([canTakeIt], (can) => !can),
        isEnabled: values.isComplete,
        create: createOrder(values, {
          selfAssign: true,
          leave: (orderKey) =>
            openDialog({
              dialog: OrderDetailDialog,
              transition: "root",
              parameter: { orderKey },
            }),
        }),
      }),
      creatingButton(values, {
        id: "save",
        label: "zib.save",
        primary: true,
        isEnabled: values.isComplete,
        create: createOrder(values, { selfAssign: false, leave: () => saved }),
      }),
    ],
  });
}
