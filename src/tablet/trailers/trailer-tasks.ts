import type { TrailerTask } from "#library/trailers/trailer-menu.ts";

/** In the order of the menu. */
export const trailerTasks = [
  "create-trailer-move",
  "create-trailer-request",
  "trailer-full",
  "trailer-free",
  "change-trailer-position",
  "trailer-info",
] as const satisfies TrailerTask[];
