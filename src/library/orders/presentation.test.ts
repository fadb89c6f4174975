import { beforeEach, expect, test } from "vitest";
import { formatTime } from "#platform";
import { drive } from "#platform/testing/drive.ts";
import {
  dueTimeInfo,
  formatOrderRibbon,
  getOrderTags,
  mainDescription,
  secondaryDescription,
} from "./presentation.ts";
import { order } from "./testing/samples.ts";

beforeEach(() => {
  drive({ send: async () => ({ answer: null }) });
});

test.each([
  [secondaryDescription(order({ handlingUnit: { key: "wtarv1", type: "VEHICLE" } })), "WTARV1"],
  [secondaryDescription(order({ handlingUnit: { key: "7", displayCode: "TRL-1" } })), "TRL-1"],
  [secondaryDescription(order({ orderType: { name: "Inspection" } })), "Inspection"],
  [secondaryDescription(undefined), ""],
  [mainDescription(order({ startName: "A1", endPosition: { code: "B1" } })), "A1 → B1"],
  [mainDescription(order({ endName: "B1" })), "B1"],
  [formatOrderRibbon(order())?.title, "1001"],
  [formatOrderRibbon({} as never), undefined],
])("reads %j", (shown, expected) => {
  expect(shown).toBe(expected);
});

test("the date of a due time shows only when it is another day", () => {
  const today = "2027-01-01T09:30:00Z";
  expect(dueTimeInfo(order({ dueTime: today }))).toBe(formatTime(today));
  expect(dueTimeInfo(order({ dueTime: "2027-01-09T09:30:00Z" }))).toContain("2027");
});

test("a missing document that must be there is tagged", () => {
  const field = { documentationType: "PHOTO", dataAvailable: false, mandatory: true } as const;
  const tags = (mandatory: boolean) =>
    getOrderTags(
      order({ documentationDetails: { documentationsFields: [{ ...field, mandatory }] } }),
    ).map(({ value }) => value);
  expect(tags(true)).toEqual(["zib.subOrder.unload", "zib.ordertag.documentationDetails"]);
  expect(tags(false)).toEqual(["zib.subOrder.unload"]);
});
