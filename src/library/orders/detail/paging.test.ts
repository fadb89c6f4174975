import { expect, test } from "vitest";
import { order } from "../testing/samples.ts";
import { currentOrderFromList, nextOrderIndex, previousOrderIndex } from "./paging.ts";

// The unit of order 2 is still to be loaded.
const orders = [
  order({ key: "a", nr: "1" }),
  order({ key: "b", nr: "2" }),
  order({ key: "c", nr: "2", subOrderType: "LOAD" }),
  order({ key: "d", nr: "3" }),
];

test.each([
  [0, 0, 2],
  [2, 0, 3],
  [3, 2, 3],
  [-1, -1, 0],
])("from %i back to %i and on to %i", (index, previous, next) => {
  expect([previousOrderIndex(index, orders), nextOrderIndex(index, orders)]).toEqual([
    previous,
    next,
  ]);
});

test.each([
  ["d", 0, "d"],
  ["3", 0, "d"],
  ["gone", 2, "c"],
  ["gone", 1, "a"],
  [null, 9, "a"],
])("wanted %s, at %i before: %s is shown", (wanted, index, key) => {
  const shown = currentOrderFromList(orders, wanted, index);
  expect(shown).toBe(orders.find((one) => one.key === key));
});
