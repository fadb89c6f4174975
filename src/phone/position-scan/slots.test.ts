import { expect, test } from "vitest";
import type { LaneScan, PositionScanDirection } from "#services/master-data/positions.ts";
import { laneOverviewEntries, nextSlotIndex, stepSlot } from "./slots.ts";

test.each<[from: number, steps: number[], reports: number[]]>([
  // by hand up and down; after a report up and down
  [1, [2, 1], [2, 0]],
  [0, [1, 1], [1, 0]],
  [7, [8, 6], [8, 6]],
])("from slot %i", (slot, steps, reports) => {
  expect([stepSlot("UP", slot), stepSlot("DOWN", slot)]).toEqual(steps);
  expect([nextSlotIndex(slot, "UP"), nextSlotIndex(slot, "DOWN")]).toEqual(reports);
});

/** Five slots, of which the second is taken. */
const lane: LaneScan = {
  lane: "A12",
  handlingUnitLimit: 5,
  slots: [null, { handlingunit: { key: "V2" } }, null, null, null],
};
test.each<
  [
    maxSlot: number | undefined,
    direction: PositionScanDirection,
    startSlot: number | undefined,
    highestSlotScanned: number,
    shown: [first: number, last: number],
  ]
>([
  [undefined, "UP", undefined, 0, [1, 5]],
  [10, "UP", undefined, 0, [1, 10]],
  [10, "DOWN", undefined, 0, [1, 5]],
  [3, "UP", undefined, 0, [1, 3]],
  [3, "UP", undefined, 4, [1, 4]],
  [5, "UP", 4, 0, [4, 5]],
  [5, "DOWN", 4, 0, [1, 4]],
  [5, "DOWN", 4, 5, [1, 5]],
])(
  "a lane up to %s, counted %s from %s, reported up to %i",
  (maxSlot, direction, startSlot, highestSlotScanned, [first, last]) => {
    const entries = laneOverviewEntries(
      lane,
      { maxSlot, direction, startSlot, highestSlotScanned },
      [],
    );
    expect([entries[0]?.timeInfo, entries.at(-1)?.timeInfo]).toEqual([
      `A12-${first}`,
      `A12-${last}`,
    ]);
    expect(entries.filter(({ isVin }) => isVin)).toHaveLength(first <= 2 ? 1 : 0);
  },
);
