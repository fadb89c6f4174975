// Where a shuttle is on its route, and where it goes next. A route has no end: after its last position comes the first.
import type { Position } from "#services/master-data/positions.ts";
import type { Order } from "#services/orders/orders.ts";
import type { ResourceInformation } from "#services/resources/resources.ts";
import {
  type CurrentShuttleRoute,
  type Shuttle,
  type ShuttleRoute,
  ShuttleStatus,
} from "#services/shuttle-api.ts";

type Current = CurrentShuttleRoute | null | undefined;
type Orders = readonly Order[] | null | undefined;
/** Chosen by the user for the present run; an empty record for none. */
export type Destination = Partial<Position>;

/** The user's own shuttle, and those that stand free at the position. */
export const shuttlesForPosition = (
  route: ShuttleRoute | null | undefined,
  current: Current,
  position: Position | null | undefined,
): Shuttle[] =>
  (route?.shuttles ?? []).filter(
    ({ key, shuttleStatus, currentPosition }) =>
      key === current?.shuttle?.key ||
      (shuttleStatus === ShuttleStatus.FREE &&
        !!position &&
        currentPosition?.code === position.code),
  );

export const shuttleRouteName = (current: Current): string => current?.route?.name ?? "";

export function nextRoutePosition(current: Current): Position | undefined {
  const positions = current?.route?.positions ?? [];
  const index = positions.findIndex(({ code }) => code === current?.position?.code);
  return index < 0 ? undefined : positions[(index + 1) % positions.length];
}

/** Where the present run ends; nothing when nobody can tell. */
export function finishPosition(
  current: Current,
  orders: Orders,
  destination: Destination | undefined,
): Destination | undefined {
  if (destination?.code) return destination;
  const [order] = orders ?? [];
  return order ? order.endPosition : nextRoutePosition(current);
}

/** Of the run: its orders know it best. */
export const startPosition = (current: Current, orders: Orders): Position | undefined =>
  orders?.[0] ? orders[0].startPosition : current?.position;

/** "S1 → V1" */
export function shuttleRouteText(
  current: Current,
  orders: Orders,
  destination: Destination | undefined,
): string {
  const start = startPosition(current, orders)?.code ?? "";
  if (!start && !orders?.length) return "";
  const end = finishPosition(current, orders, destination)?.code;
  return end ? `${start} → ${end}` : start;
}

export const hasAssignedOrders = (information: ResourceInformation | null | undefined): boolean =>
  !!information?.assignedOrders?.length;
