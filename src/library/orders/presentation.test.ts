import { beforeEach, expect, test } from "vitest";
import { drive } from "#platform/testing/drive.ts";
import {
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

test("a missing document that must be there is tagged", () => {
  const field = { documentationType: "PHOTO", dataAvailable: false, mandatory: true } as const;
  const tags = (mandatory: boolean) =>
    getOrderTags(
      order({ documentationDetails: { documentationsFields: [{ ...field, mandatory }] } }),
    ).map(({ value }) => value);
  expect(tags(true)).toEqual(["zib.subOrder.unload", "zib.ordertag.documentationDetails"]);
  expect(tags(false)).toEqual(["zib.subOrder.unload"]);
});
