// Orders that are worked place by place.
import {
  type Action,
  bound,
  button,
  type Control,
  column,
  type DialogValues,
  heading,
  type Nothing,
} from "#platform";
import type { Position } from "#services/master-data/positions.ts";
import type { Order, SubOrderType } from "#services/orders/orders.ts";
import type { AssignedOrdersDialogControl } from "#services/orders/transport-order-api.ts";
import type { Flags } from "../../dialog-config.ts";
import { displayNameOf } from "../../formatters.ts";
import { shownOf } from "../detail/paging.ts";

type Orders = readonly Order[] | null | undefined;

/** The backend wants the orders by route position. */
export const showsRoutePositions = (
  config: { dynamicControls: Flags<typeof AssignedOrdersDialogControl> } | null | undefined,
): boolean => !!config?.dynamicControls.ROUTEPOSITIONS;

const isPickedUp = ({ subOrderType }: Order) =>
  subOrderType === "LOAD" || subOrderType === "SUPPLY";
/** Where the order is worked now. */
const positionOf = (order: Order): Position | undefined =>
  isPickedUp(order) ? order.startPosition : order.endPosition;

/** What is worked next: all that stands at the place of the first order. What waits for its first half isn't there yet. */
export function ordersHere(orders: Orders): { position: Position | undefined; here: Order[] } {
  const shown = shownOf(orders);
  const position = shown[0] && positionOf(shown[0]);
  const here = shown.filter((order) => position && positionOf(order)?.code === position.code);
  return { position, here };
}

const finishLabels: Record<SubOrderType, string> = {
  LOAD: "zib.subOrder.load.plural",
  UNLOAD: "zib.subOrder.Unload.plural",
  LOADUNLOAD: "zib.subOrder.loadUnload.plural",
  SUPPLY: "zib.subOrder.supply.plural",
};
/** The current position, with one button for all that is to be loaded there, one for all to be unloaded, and so on. */
export const routePositionSection = (
  values: DialogValues<{ assignedOrders?: Order[]; isRead?: boolean }>,
  finish: (listed: Order, here: readonly Order[]) => Action | Nothing,
): Control =>
  column({
    id: "route-position",
    content: bound([values.assignedOrders], (orders) => {
      const { position, here } = ordersHere(orders);
      const types = new Set(here.flatMap(({ subOrderType }) => subOrderType ?? []));
      return [
        heading({ text: displayNameOf(position) }),
        ...[...types].map((type) =>
          button({
            id: `route-position-${type}`,
            label: finishLabels[type],
            isEnabled: values.isRead,
            action: finish(
              orders![0]!,
              here.filter(({ subOrderType }) => subOrderType === type),
            ),
          }),
        ),
      ];
    }),
  });
