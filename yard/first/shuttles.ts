/*
 * Lists shuttles and the routes they run, joined by key: SH-2 serves both routes, and its position
 * D1 lies on each.
 */
import type { YardShuttle, YardShuttleRoute } from "../terminal.ts";

export const shuttles = (): YardShuttle[] => [
  { key: "SH-1", position: "S1" },
  { key: "SH-2", position: "D1" },
];

export const shuttleRoutes = (): YardShuttleRoute[] => [
  {
    key: "RING",
    name: "Parts ring",
    positions: ["S1", "V1", "D1", "Y2"],
    shuttles: ["SH-1", "SH-2"],
  },
  { key: "DOCKS", name: "Dock line", positions: ["D1", "D2"], shuttles: ["SH-2"] },
];
