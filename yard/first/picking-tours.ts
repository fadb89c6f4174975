/*
 * Makes picking items and a tour that refers to them by code, so a code changed in one list must
 * change in the other. The times of the tour come from the caller's timetable.
 */
import type { PickingItem, PickingItemStatus } from "#services/orders/orders.ts";
import type { Timetable, YardPickingTour } from "../terminal.ts";

/**
 * The status doubles as its description, and whatever is in more replaces the defaults.
 */
const item = (
  code: string,
  status: PickingItemStatus,
  more: Partial<PickingItem> = {},
): PickingItem => ({
  code,
  status,
  statusDescription: status,
  currentPosition: { code: "S1", name: "Shelf 1" },
  endPosition: { code: "V1", name: "Processing 1" },
  ...more,
});

export const pickingItems = (): PickingItem[] => [
  item("PI-1", "Ready", { startPosition: { code: "S1", name: "Shelf 1" }, content: "4711-1" }),
  item("PI-2", "Waiting"),
  item("PI-3", "Ready"),
];
/**
 * PI-3 belongs to no tour, though it is ready.
 */
export const pickingTours = (at: Timetable): YardPickingTour[] => [
  {
    code: "PT-1",
    items: ["PI-1", "PI-2"],
    dueIntervalFrom: at(60),
    dueIntervalTo: at(120),
  },
];
