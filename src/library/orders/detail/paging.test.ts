/*
 * Pins down which record is shown and where paging leads, first on the bare index functions with
 * four shared orders, then in a driven dialog over a caller's list of jobs. The dialog case is one
 * sequence: each expectation builds on the tap or the new list before it.
 */
import { expect, test } from "vitest";
import { bound, type DialogValues, dialogView, modelOf } from "#platform";
import { drive } from "#platform/testing/drive.ts";
import type { Job } from "#services/jobs/jobs.ts";
import { order } from "../testing/samples.ts";
import {
  currentOrderFromList,
  nextOrderIndex,
  orderOnScreen,
  type PageValues,
  pageButtons,
  pageSubtitle,
  pagesOf,
  previousOrderIndex,
  showOneOrder,
} from "./paging.ts";

// The unit of order 2 is still to be loaded.
const orders = [
  order({ key: "a", nr: "1" }),
  order({ key: "b", nr: "2" }),
  order({ key: "c", nr: "2", subOrderType: "LOAD" }),
  order({ key: "d", nr: "3" }),
];

// Index 1 is passed over both ways. At either end the index stays as it is, and from -1, where
// nothing is chosen yet, the way on leads to 0.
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

// Number 2 fits two orders, and the hidden one is skipped. With an unknown key the index counts: 2
// gives "c", but 1 holds the hidden order, so the first shown one is taken, as it is for 9, beyond
// the end.
test.each([
  ["d", 0, "d"],
  ["3", 0, "d"],
  ["2", 0, "c"],
  ["gone", 2, "c"],
  ["gone", 1, "a"],
  [null, 9, "a"],
])("wanted %s, at %i before: %s is shown", (wanted, index, key) => {
  const shown = currentOrderFromList(orders, wanted, index);
  expect(shown).toBe(orders.find((one) => one.key === key));
});

test("any list can be paged through, and says itself what is passed over", async () => {
  const job = (key: string, jobStatus: Job["jobStatus"] = "NEW"): Job => ({
    key,
    jobClassification: "ORDER",
    jobStatus,
  });
  const ofCaller = modelOf<Job[] | undefined>([job("a"), job("b", "BLOCKED"), job("c")]);
  const app = drive({ send: async () => ({ answer: null }) });
  await app.open((values: DialogValues<PageValues<Job>>) => {
    const pages = pagesOf(values, ofCaller, ({ jobStatus }) => jobStatus === "BLOCKED");
    values.orderKey.value = "c";
    showOneOrder(pages, { whenGone: "neighbour" });
    const title = bound([orderOnScreen(pages)], (shown) => shown?.key);
    const header = { title, subTitle: pageSubtitle(pages), right: pageButtons(pages) };
    return dialogView({ id: "jobs", header });
  });
  // The place counts shown jobs only: "c" has index 2 but is 2 of 2. When "a" leaves, index 0
  // holds the blocked job, so "c" follows as 1 of 1.
  const seen = () => [app.title, app.subTitle];
  expect(seen()).toEqual(["c", "zib.orderDetailHeaderSubtitle|2|2"]);
  await app.tap("prevorderbutton");
  expect(seen()).toEqual(["a", "zib.orderDetailHeaderSubtitle|1|2"]);
  await app.set(ofCaller, [job("b", "BLOCKED"), job("c")]);
  expect(seen()).toEqual(["c", "zib.orderDetailHeaderSubtitle|1|1"]);
});
