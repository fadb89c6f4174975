import { expect, test } from "vitest";
import type { DamageCodeMapping } from "#services/units/damages.ts";
import { cutDamageCode, findByCode, joinDamageCode } from "./damage-code.ts";

const mappings: DamageCodeMapping[] = [
  { catalogue: "area", length: 2 },
  { catalogue: "type", length: 2 },
  { catalogue: "severity", length: 1 },
];

test.each([
  ["02101", { area: "02", type: "10", severity: "1" }],
  ["021", { area: "02" }],
  ["", {}],
])("%j is cut into %j", (code, parts) => {
  expect(cutDamageCode(code, mappings)).toEqual(parts);
});

test("a code is written as far as its parts are known", () => {
  expect(joinDamageCode((part) => ({ area: "2", type: "10", severity: "1" })[part], mappings)).toBe(
    "02101",
  );
  expect(joinDamageCode((part) => (part === "type" ? undefined : "2"), mappings)).toBe("02");
});

test("a short key is found by its padded part", () => {
  const entries = [
    { key: "12", name: "Roof" },
    { key: "2", name: "Door" },
  ];
  expect(findByCode(entries, "02")?.name).toBe("Door");
  expect(findByCode(entries, "22")).toBeUndefined();
});
