import { readFileSync } from "node:fs";
import { expect, test } from "vitest";
import { signs } from "./signs.ts";

test("every sign of the style sheet has been used before a dialog needs it", () => {
  const sheet = readFileSync(new URL("./styles/ground.css", import.meta.url), "utf8");
  const known = [...sheet.matchAll(/--sign-(\w+):/g)].map(([, name]) => name);
  expect(signs.toSorted()).toEqual(known.toSorted());
});
