/*
 * Checks the form fields that the backend describes, from stored text to entered value and back to
 * the text that a command takes. Two tests work on the functions directly, with a plain object
 * that identifies the form; the last one drives a real dialog through its controls.
 */
import { beforeEach, expect, test } from "vitest";
import { button, dialogView } from "#platform";
import { type Driver, drive } from "#platform/testing/drive.ts";
import type { AdditionalDataDefinition } from "#services/basics.ts";
import {
  additionalDataControls,
  additionalValue,
  collectFields,
  initAdditionalDataValues,
  resetFormAction,
  setAdditionalDataValues,
} from "./additional-data.ts";

let app: Driver;
beforeEach(() => {
  app = drive({ send: async () => ({ answer: null }) });
});

const items = ["A", "B", "C"].map((code) => ({ code }));
/**
 * "__proto__" is a key like the others here: fields are kept in a Map, where on a plain object it
 * would reach the prototype.
 */
const definitions: AdditionalDataDefinition[] = [
  { key: "remark", name: "Remark", value: "old" },
  { key: "__proto__", type: "NUMBER", value: "12" },
  { key: "washed", type: "BOOLEAN", value: "false" },
  { key: "service", type: "SELECT", items, value: "B", mandatory: true },
  {
    key: "extras",
    type: "SELECT",
    items,
    selectionData: { selectedItems: [{ code: "A" }, { code: "C" }], selectionType: "MULTISELECT" },
  },
];

test("what is stored comes back as text; what is empty, 0 or unticked does not", () => {
  const values = {};
  initAdditionalDataValues(definitions, values);
  expect(additionalValue(values, "service").value).toBe(items[1]);
  // "washed" is missing because "false" is read as a boolean, and an unticked box is not sent.
  // "extras" has no value of its own, so its selected items are joined to "A,C".
  expect(collectFields(values, definitions)).toEqual([
    { key: "remark", value: "old" },
    { key: "__proto__", value: "12" },
    { key: "service", value: "B" },
    { key: "extras", value: "A,C" },
  ]);
  setAdditionalDataValues([{ key: "service", value: "C" }], values);
  expect(additionalValue(values, "service").value).toBe(items[2]);
});

test("what was entered stays when definitions arrive anew, the rest follows them", () => {
  const values = {};
  const stored = (remark?: string, place?: string) => [
    { key: "remark", value: remark },
    { key: "place", value: place },
  ];
  initAdditionalDataValues(stored("a", "A1"), values);
  additionalValue(values, "remark").value = "mine";
  // "mine" differs from the preset "a", so the new "b" does not replace it. The place still equals
  // its preset "A1" and follows the definition, which now has none, so it drops out.
  initAdditionalDataValues(stored("b"), values);
  expect(collectFields(values, stored())).toEqual([{ key: "remark", value: "mine" }]);
});

test("a form asks for the mandatory fields, and can be emptied", async () => {
  await app.open((values: object) =>
    dialogView({
      id: "form",
      header: { title: "" },
      content: additionalDataControls(values, definitions),
      footer: button({ id: "reset", action: resetFormAction(values, definitions) }),
    }),
  );
  await app.choose("service", "C");
  expect(app.control("service").isValid).toBe(true);
  await app.tap("reset");
  // Resetting does not bring "old" back: a preset is filled in again only when the definition's
  // text changes. The emptied "service" is mandatory and so turns invalid.
  expect([app.control("service").isValid, app.control("remark").data.value]).toEqual([
    false,
    undefined,
  ]);
});
