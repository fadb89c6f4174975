import { expect, test } from "vitest";
import { drive } from "#platform/testing/drive.ts";
import {
  displayVin,
  formatContainerCode,
  formatDateTimeOrDash,
  formatDisplayName,
  formatMakeAndModel,
  formatPosition,
  formatRailcarCode,
} from "./formatters.ts";

test.each([
  [formatDisplayName("Dock 1"), "Dock 1"],
  [formatDisplayName({ key: "7", code: "A12", name: "" }), "A12"],
  [formatDisplayName({ key: "7", nr: 4711 }), "4711"],
  [formatDisplayName({}), "..."],
  [formatDisplayName(""), "..."],
  [formatDisplayName(null), "..."],
  [displayVin({ key: "wtarv1" }), "WTARV1"],
  [displayVin(undefined), ""],
  [formatPosition({ position: { code: "A12" }, slot: 7 }), "A12-7"],
  [formatPosition({ position: { code: "A12" } }), "A12"],
  [formatPosition({ slot: 7 }), ""],
  [formatContainerCode("abcu1234567"), "abcu 123456 7"],
  [formatContainerCode("CON-1"), "CON-1"],
  [formatRailcarCode("318027401234"), "3180 2740 1234"],
  [formatRailcarCode("31802"), "3180 2"],
  [formatRailcarCode("RC-1"), "RC-1"],
])("%s", (shown, expected) => {
  expect(shown).toBe(expected);
});

test("the make is shown only to roles that may see it", () => {
  const unit = { make: "Tern", model: "X2" };
  expect(formatMakeAndModel(unit, [{ key: "ZIB.YMT.USE_MAKE" }])).toBe("Tern X2");
  expect(formatMakeAndModel(unit, [])).toBe("X2");
});

test("the first moment of all is a time; a text that is none shows as missing", () => {
  drive({ send: async () => ({ answer: null }) });
  expect(formatDateTimeOrDash(0)).toMatch(/1970|1969/);
  expect(["soon", undefined].map(formatDateTimeOrDash)).toEqual(["-", "-"]);
});
