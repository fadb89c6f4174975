import type { Surface } from "../dialogs/surface.ts";

const drawn = new WeakSet<Surface>();
/** The dialog stands in the page: what appears from now on is news. */
export const markDrawn = (surface: Surface) => drawn.add(surface);
export const isDrawn = (surface: Surface) => drawn.has(surface);
