/*
 * Declares the calls around shuttles and the routes they belong to. Reads take no input and answer
 * with nested records: a route holds its positions and shuttles, and a shuttle may hold orders.
 * Writes send only strings that name route, position and shuttle, and they answer nothing, so a
 * caller that needs the new state has to read it again.
 */
import { type NoInput, operation, service } from "#platform/backend/request.ts";
import type { DateTime } from "./basics.ts";
import { members, type Value } from "./enumeration.ts";
import type { Position } from "./master-data/positions.ts";
import type { Order } from "./orders/orders.ts";

export interface ShuttleRoute {
  key: string;
  name: string;
  /** In the order of the route. */
  positions: Position[];
  shuttles: Shuttle[];
}

export interface Shuttle {
  /** Also the name. */
  key: string;
  shuttleStatus?: ShuttleStatus;
  currentPosition?: Position;
  startPosition?: Position;
  startTime?: DateTime;
  orders?: Order[];
}

export const ShuttleStatus = members("FREE", "STARTED");
export type ShuttleStatus = Value<typeof ShuttleStatus>;

/**
 * `straighten` keeps an answer that is `null` as a whole but deletes members that are `null`, so a
 * reader checks the record first and then each of its parts.
 */
export interface CurrentShuttleRoute {
  route?: ShuttleRoute;
  position?: Position;
  shuttle?: Shuttle;
}

export interface SetCurrentShuttleRouteRequest {
  route: string;
  position: string;
  shuttle: string;
}

export const ShuttleApi = service("ShuttleApi", {
  getShuttleRoutes: operation<NoInput, ShuttleRoute[]>(),
  getCurrentShuttleRoute: operation<NoInput, CurrentShuttleRoute | null>(),
  setCurrentShuttleRoute: operation<
    { currentShuttleRouteRequest: SetCurrentShuttleRouteRequest },
    void
  >(),
  /** `shuttle` is its key, or the name that was typed. */
  startShuttle: operation<{ shuttleRequest: { position: string; shuttle: string } }, void>(),
  finishShuttle: operation<{ shuttleRequest: { position: string; shuttle: string } }, void>(),
  getShuttleStartPositions: operation<NoInput, { positions: Position[] }>(),
  getStartedShuttles: operation<NoInput, { shuttles: Shuttle[] }>(),
});
