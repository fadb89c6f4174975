import {
  type Action,
  actionBar,
  closeDialog,
  conditionalAction,
  type Dialog,
  type DialogValues,
  dialogView,
  openDialog,
  radioList,
  runRequest,
  showToast,
} from "#platform";
import type { Position } from "#services/master-data/positions.ts";
import type { Order } from "#services/orders/orders.ts";
import { type AssignmentAnswer, TransportOrderApi } from "#services/orders/transport-order-api.ts";
import { formatDisplayName } from "../../formatters.ts";
import { allPositions } from "../../selects.ts";

interface CollectiveOrderNextValues {
  positions?: Position[];
  selectedPosition?: Position | null;
}

/** Where the tour goes on. The order of the next position opens in `orderDetailDialog`. */
export const collectiveOrderNextDialog =
  (orderDetailDialog: Dialog<{ orderKey?: string }>): Dialog<{ order: Order }> =>
  (values: DialogValues<CollectiveOrderNextValues>, { order }) => {
    const { selectedPosition } = values;
    values.positions = allPositions();
    return dialogView({
      id: "collective-order-next-dialog",
      header: { title: "zib.collective-order-next.dialog.title" },
      content: radioList<Position>({
        id: "select-end-position",
        items: values.positions,
        title: formatDisplayName,
        description: "code",
        data: selectedPosition,
        required: true,
        search: true,
      }),
      footer: actionBar({
        id: "collective-order-next-actionbar",
        actions: [
          {
            id: "collective-order-next-button",
            label: "zib.collective-order-next.dialog.next.button",
            primary: true,
            isEnabled: selectedPosition,
            action: conditionalAction([selectedPosition], (position) =>
              runRequest({
                request: TransportOrderApi.collectiveOrderNext({
                  key: order.key,
                  collectiveOrderNextRequest: { nextposition: position?.code ?? "" },
                }),
                onSuccess: (answer) => openNext(answer, orderDetailDialog),
              }),
            ),
          },
        ],
      }),
    });
  };

function openNext(answer: AssignmentAnswer | null, dialog: Dialog<{ orderKey?: string }>): Action {
  const orderKey = answer?.result?.assignmentKey;
  if (!orderKey)
    return showToast({ message: "zib.collective-order-next.error.notPossible", type: "ERROR" });
  return [
    closeDialog({ closeModalSession: true }),
    openDialog({ dialog, transition: "root", parameter: { orderKey } }),
  ];
}
