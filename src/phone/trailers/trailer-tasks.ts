import type { TrailerTask } from "#library/trailers/trailer-menu.ts";

/** In the order of the menu. */
export const trailerTasks = [
  "create-trailer-move",
  "create-trailer-request",
  "trailer-full",
  "trailer-free",
  "trailer-info",
  "receive-trailer",
  "change-trailer-position",
] as const satisfies TrailerTask[];
