/*
 * Works out where the resource is and which way an order takes, from the coordinates of the yard's
 * positions. A position that is unknown or has no coordinates gives null for the place and no
 * points for the way.
 */
import type { GpsCoordinates } from "#services/basics.ts";
import type { TransportOrderApi } from "#services/orders/transport-order-api.ts";
import type { ResourceApi } from "#services/resources/resource-api.ts";
import { type Handlers, refuse } from "../desk.ts";
import type { Terminal } from "../terminal.ts";

const gpsOf = ({ positions }: Terminal, position: string | undefined) =>
  positions.find(({ code }) => code === position)?.gps;

export const maps = {
  ResourceApi: {
    /** No key: the map takes the tiles of this yard. */
    getHereConfig: () => ({}),
    getCurrentGPSPosition: (_, { terminal, resource }) =>
      gpsOf(terminal, resource?.position) ?? null,
  } satisfies Handlers<typeof ResourceApi>,

  TransportOrderApi: {
    /** Along the lanes: first east, then north. */
    getRoute({ key }, { terminal, resource }) {
      const order =
        terminal.orders.find(({ nr }) => nr === key) ?? refuse(`Order ${key} is unknown`);
      // To load, the resource first drives from where it is to the order's start. For other orders
      // the way runs from start to end.
      const from = gpsOf(
        terminal,
        order.subOrderType === "LOAD" ? resource?.position : order.start,
      );
      const to = gpsOf(terminal, order.subOrderType === "LOAD" ? order.start : order.end);
      if (!from || !to) return { points: [] };
      // From longitude 8, latitude 53 to longitude 9, latitude 54 the corner is at 9 and 53.
      const corner: GpsCoordinates = { longitude: to.longitude, latitude: from.latitude };
      return { points: [from, corner, to] };
    },
  } satisfies Handlers<typeof TransportOrderApi>,
};
