// Several orders, done stop by stop: the user says where he goes, and gets the order for that position.
import {
  type Action,
  actionBar,
  type BackendRequest,
  closeDialog,
  conditionalAction,
  type Dialog,
  type DialogValues,
  type DialogView,
  dialogView,
  does,
  openDialog,
  radioList,
  reportFailure,
  runRequest,
  whileMissing,
} from "#platform";
import type { Position } from "#services/master-data/positions.ts";
import type { Order } from "#services/orders/orders.ts";
import { type AssignmentAnswer, TransportOrderApi } from "#services/orders/transport-order-api.ts";
import { type CreatingValues, creatingButton } from "../creating-button.ts";
import { formatDisplayName } from "../formatters.ts";
import { allPositions } from "../selects.ts";
import { forgetOrder } from "./news.ts";

interface StopValues extends CreatingValues {
  positions?: Position[];
  selectedPosition?: Position | null;
}
type OrderDetail = Dialog<{ orderKey?: string }>;

/** Where the tour begins. The order of that position opens in `orderDetailDialog`. */
export const collectiveOrderStartDialog =
  (orderDetailDialog: OrderDetail): Dialog<object> =>
  (values) =>
    chooseStop(values, "start", orderDetailDialog, (end) =>
      TransportOrderApi.collectiveOrderStart({ collectiveOrderStartRequest: { end } }),
    );
/** Where the tour goes on after this order. */
export const collectiveOrderNextDialog =
  (orderDetailDialog: OrderDetail): Dialog<{ order: Order }> =>
  (values, { order: { key } }) =>
    chooseStop(values, "next", orderDetailDialog, (nextposition) =>
      TransportOrderApi.collectiveOrderNext({ key, collectiveOrderNextRequest: { nextposition } }),
    );

function chooseStop(
  values: DialogValues<StopValues>,
  step: "start" | "next",
  orderDetailDialog: OrderDetail,
  goTo: (position: string) => BackendRequest<AssignmentAnswer>,
): DialogView {
  const { selectedPosition } = values;
  values.positions = allPositions();
  const begin = (answer: AssignmentAnswer | null): Action => {
    const orderKey = answer?.result?.assignmentKey ?? answer?.assignmentKey;
    if (!orderKey)
      return reportFailure({ message: `zib.collective-order-${step}.error.notPossible` });
    return [
      does(() => forgetOrder(orderKey)),
      closeDialog({ closeModalSession: true }),
      openDialog({ dialog: orderDetailDialog, transition: "root", parameter: { orderKey } }),
    ];
  };
  return dialogView({
    id: `collective-order-${step}-dialog`,
    header: { title: `zib.collective-order-${step}.dialog.title` },
    reads: [whileMissing(values.positions)],
    readonly: values.unanswered,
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
      id: `collective-order-${step}-actionbar`,
      actions: [
        creatingButton(values, {
          id: `collective-order-${step}-button`,
          label: `zib.collective-order-${step}.dialog.${step}.button`,
          primary: true,
          isEnabled: selectedPosition,
          create: conditionalAction(
            [selectedPosition],
            (position) =>
              position && runRequest({ request: goTo(position.code), onSuccess: begin }),
          ),
        }),
      ],
    }),
  });
}
