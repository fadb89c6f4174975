import type { Position } from "#services/master-data/positions.ts";
import type { Shuttle, ShuttleApi, ShuttleRoute } from "#services/shuttle-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import {
  type Desk,
  findByCode,
  findByKey,
  type Handlers,
  refuse,
  workedResource,
} from "../desk.ts";
import { afterLastOrder, load, put, unitOf } from "../moves.ts";
import { isOpen, orderRecord, positionAt, positionRecord, unitRecord } from "../records.ts";
import type { Terminal, YardShuttle, YardShuttleRoute } from "../terminal.ts";
import { addOrder } from "./new-orders.ts";

const ordersOn = ({ orders }: Terminal, { key }: YardShuttle) =>
  orders.filter((order) => order.shuttle === key && isOpen(order));

function shuttleRecord(terminal: Terminal, shuttle: YardShuttle): Shuttle {
  const { key, position, resource, started } = shuttle;
  return {
    key,
    shuttleStatus: resource || started ? "STARTED" : "FREE",
    currentPosition: positionAt(terminal, position),
    startPosition: positionAt(terminal, started?.position),
    startTime: started?.time,
    orders: ordersOn(terminal, shuttle).map((order) => orderRecord(terminal, order)),
  };
}
/** As a unit that holds others: what it carries. */
export function shuttleUnit(terminal: Terminal, key: string): HandlingUnit | null {
  const shuttle = terminal.shuttles.find((one) => one.key === key);
  if (!shuttle) return null;
  const carried = ordersOn(terminal, shuttle).flatMap((order) => unitOf(terminal, order) ?? []);
  return {
    key,
    position: positionAt(terminal, shuttle.position),
    linkedHandlingUnits: carried.map((unit) => unitRecord(terminal, unit, true)),
  };
}
const routeRecord = (
  terminal: Terminal,
  { positions, shuttles, ...route }: YardShuttleRoute,
): ShuttleRoute => ({
  ...route,
  positions: positions.map((code) => positionAt(terminal, code) as Position),
  shuttles: shuttles.map((key) =>
    shuttleRecord(terminal, findByKey(terminal.shuttles, key, "Shuttle")),
  ),
});

/** Whatever waits there for a stop of the route, or for any place when the shuttle runs freely. */
function takeOrders(desk: Desk, shuttle: YardShuttle) {
  const { terminal } = desk;
  const { key, position, route } = shuttle;
  const stops = route && findByKey(terminal.shuttleRoutes, route, "Route").positions;
  const waiting = terminal.orders.filter(
    ({ status, start, end }) =>
      status === "new" && start === position && end && (!stops || stops.includes(end)),
  );
  // On a route it goes on, also when there is nothing to carry.
  const next = stops?.[(stops.indexOf(position) + 1) % stops.length];
  const taken =
    next && !waiting.length
      ? [addOrder(desk, { start: position, end: next, orderType: { name: "Empty run" } })]
      : waiting;
  for (const order of taken) {
    load(desk, order, workedResource(desk));
    order.shuttle = key;
  }
}

export const shuttles = {
  ShuttleApi: {
    getShuttleRoutes: (_, { terminal }) =>
      terminal.shuttleRoutes.map((route) => routeRecord(terminal, route)),
    getCurrentShuttleRoute(_, { terminal, resource }) {
      const shuttle = terminal.shuttles.find(
        (one) => one.route && one.resource === resource?.resourceCode,
      );
      if (!shuttle) return {};
      const route = findByKey(terminal.shuttleRoutes, shuttle.route!, "Route");
      return {
        route: routeRecord(terminal, route),
        position: positionAt(terminal, shuttle.position),
        shuttle: shuttleRecord(terminal, shuttle),
      };
    },
    setCurrentShuttleRoute({ currentShuttleRouteRequest: { route, position, shuttle } }, desk) {
      const { terminal } = desk;
      const { resourceCode } = workedResource(desk);
      const chosen = findByKey(terminal.shuttles, shuttle, "Shuttle");
      const { positions } = findByKey(terminal.shuttleRoutes, route, "Route");
      if (!positions.includes(position)) refuse(`${position} is not on the route`);
      if (chosen.resource && chosen.resource !== resourceCode)
        refuse(`${chosen.resource} drives ${shuttle}`);
      const before = terminal.shuttles.find((one) => one.resource === resourceCode);
      for (const one of [before, chosen])
        if (one?.started) refuse(`Shuttle ${one.key} is under way`);
      if (before) Object.assign(before, { route: undefined, resource: undefined });
      Object.assign(chosen, { route, position, resource: resourceCode });
    },

    startShuttle({ shuttleRequest: { position, shuttle: key } }, desk) {
      const { terminal, now } = desk;
      const { resourceCode } = workedResource(desk);
      const { code } = findByCode(terminal.positions, position, "Position");
      const known = terminal.shuttles.find((one) => one.key === key);
      if (known?.started) refuse(`Shuttle ${key} is under way`);
      if (known?.resource && known.resource !== resourceCode)
        refuse(`${known.resource} drives ${key}`);
      const shuttle = known ?? { key, position: code };
      if (!known) terminal.shuttles.push(shuttle);
      Object.assign(shuttle, { position: code, started: { position: code, time: now } });
      takeOrders(desk, shuttle);
    },
    /** All that it carries is put down there. */
    finishShuttle({ shuttleRequest: { position, shuttle: key } }, desk) {
      const { terminal } = desk;
      const { code } = findByCode(terminal.positions, position, "Position");
      const shuttle = findByKey(terminal.shuttles, key, "Shuttle");
      if (!shuttle.started) refuse(`Shuttle ${key} has not been started`);
      for (const order of ordersOn(terminal, shuttle)) {
        const unit = unitOf(terminal, order);
        if (unit) put(terminal, unit, { position: code });
        order.status = "completed";
        const driver = terminal.resources.find((one) => one.resourceCode === order.resource);
        if (!driver) continue;
        driver.position = code;
        afterLastOrder(desk, driver);
      }
      Object.assign(shuttle, { position: code, started: undefined });
    },

    getShuttleStartPositions: (_, { terminal }) => ({
      positions: terminal.positions.filter(({ use }) => use).map(positionRecord),
    }),
    getStartedShuttles: (_, { terminal }) => ({
      shuttles: terminal.shuttles
        .filter(({ started }) => started)
        .map((shuttle) => shuttleRecord(terminal, shuttle)),
    }),
  } satisfies Handlers<typeof ShuttleApi>,
};
