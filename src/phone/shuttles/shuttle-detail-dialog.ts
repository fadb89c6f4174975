import { orderRow } from "#library/orders/lists/order-rows.ts";
import { getSubOrderTypeTag } from "#library/orders/presentation.ts";
import { positionSelect } from "#library/selects.ts";
import {
  actionBar,
  bound,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  list,
  momentText,
  openDialog,
  runRequest,
  showToast,
  text,
  textLabel,
} from "#platform";
import type { Position } from "#services/master-data/positions.ts";
import type { Order } from "#services/orders/orders.ts";
import { type Shuttle, ShuttleApi } from "#services/shuttle-api.ts";
import { ShuttleMenuDialog } from "../openers.ts";

interface ShuttleDetailParameters {
  shuttle: Shuttle;
  /** These are the list's own. */
  startedShuttles: DataModel<{ shuttles: Shuttle[] } | undefined>;
  /** Where the user looked for shuttles. */
  finishPosition: DataModel<Position | null | undefined>;
  finishPositions: DataModel<Position[]>;
}

/** What a shuttle has on board, and where it has arrived. */
export function ShuttleDetailDialog(
  values: DialogValues<{ finishPosition?: Position | null; hasPosition?: boolean }>,
  { shuttle, startedShuttles, finishPosition: lookedFor, finishPositions }: ShuttleDetailParameters,
): DialogView {
  const { finishPosition, hasPosition } = values;
  const { key } = shuttle;
  /** Nothing once somebody has finished it. */
  const started = bound([startedShuttles], (answer) =>
    answer?.shuttles?.find((one) => one.key === key),
  );
  // A value of its own: what is chosen for one shuttle must not wait for the next one.
  finishPosition.value = lookedFor.value;
  return dialogView({
    id: "detail-shuttle-dialog",
    reads: [startedShuttles],
    header: { title: "zib.dialog.detail-shuttle.title", subTitle: key },
    content: [
      positionSelect({
        id: "finish-position",
        label: "zib.shuttle.finish-position",
        title: ({ code }) => code,
        description: "name",
        items: bound([finishPositions, started], (positions, now) => {
          const { startPosition, orders } = now ?? shuttle;
          // Empty, it could end nowhere but where it has begun.
          const isKnown = positions.some(({ code }) => code === startPosition?.code);
          return orders?.length || !startPosition || isKnown
            ? positions
            : [...positions, startPosition];
        }),
        data: finishPosition,
        required: true,
        isValid: hasPosition,
      }),
      textLabel({ id: "shuttle-orders-label", text: "zib.shuttle.shuttle-orders" }),
      list<Order>({
        id: "shuttle-orders-list",
        data: bound([started], (now) => (now ?? shuttle).orders ?? []),
        noDataInfo: { title: "qev.shuttle.noOrders" },
        listItem: (order) =>
          orderRow(order, {
            timeInfo: momentText(order.dueTime),
            tags: [{ ...getSubOrderTypeTag(order), id: "sub-order-badge" }],
          }),
      }),
    ],
    footer: actionBar({
      actions: [
        {
          id: "finish-shuttle",
          label: "zib.shuttle.finish-shuttle",
          primary: true,
          isEnabled: bound([started, hasPosition], (isIt, placed) => isIt && placed),
          disabledDescription: bound(
            [started],
            (isIt) => !isIt && text("zib.noLongerAvailable", key),
          ),
          action: runRequest({
            request: ShuttleApi.finishShuttle({
              shuttleRequest: { position: finishPosition.member("code"), shuttle: key },
            }),
            onSuccess: [
              openDialog({ dialog: ShuttleMenuDialog, transition: "root" }),
              showToast({ message: "zib.shuttle.finished" }),
            ],
          }),
        },
      ],
    }),
  });
}
