import { expect, test } from "vitest";
import { compareNumericKeys, compareStrings, matchesSearch } from "./search.ts";

test("lists follow the language, numbers their value, and what is missing comes first", () => {
  const codes = ["b", "A10", "Ä1", undefined, "A2", "a"];
  // `sort` itself moves undefined to the end.
  const sorted = codes
    .map((code) => ({ code }))
    .sort((one, other) => compareStrings(one.code, other.code))
    .map(({ code }) => code);
  expect(sorted).toEqual([undefined, "a", "Ä1", "A2", "A10", "b"]);
});

test("keys that are no numbers follow the numbers", () => {
  expect(["b", "10", "a", "9"].sort(compareNumericKeys)).toEqual(["9", "10", "a", "b"]);
});

test.each<[search: string | undefined, texts: (string | number | undefined)[], found: boolean]>([
  ["tar", [undefined, "WTARV1"], true],
  ["1001", [1001], true],
  ["x", ["WTARV1", undefined], false],
  ["", [], true],
  [undefined, ["WTARV1"], true],
])("search %j in %j: %s", (search, texts, found) => {
  expect(matchesSearch(search, ...texts)).toBe(found);
});
