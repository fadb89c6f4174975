import { refusalOf } from "#library/commands.ts";
import { isResourceInSelection } from "#library/shell/status-routing.ts";
import { type Action, type Nothing, openDialog, returnToDialog, showToast, text } from "#platform";
import type { OrderCommandAnswer } from "#services/orders/orders.ts";
import { AssignedOrdersDialog, OrderDetailDialog } from "../openers.ts";

/** After a finish that a scan among the free orders has started: while the driver still chooses, back there. */
export function afterFreeScanFinishRouting(answer: OrderCommandAnswer | null): Action {
  const refusal = refusalOf(answer, "results");
  return [
    refusal && showToast({ message: text("zib.finishNotPossible", refusal), type: "ERROR" }),
    whereTo(answer),
  ];
}
function whereTo(answer: OrderCommandAnswer | null): Action | Nothing {
  const information = answer?.resourceInformation;
  if (isResourceInSelection(information))
    return returnToDialog({ dialogId: "free-load-orders-dialog" });
  const [first, ...others] = information?.assignedOrders ?? [];
  return first && !others.length
    ? openDialog({
        dialog: OrderDetailDialog,
        transition: "root",
        parameter: { orderKey: first.key },
      })
    : openDialog({ dialog: AssignedOrdersDialog, transition: "root" });
}
