/*
 * Checks which base and scheme `hereTileUrl` picks for a tile type, that it escapes the key, and
 * that it throws without one.
 */
import { expect, test } from "vitest";
import { hereTileUrl } from "./tiles.ts";

// A missing type gets "normal" from the parameter's default, the unknown "terrain" from the `??`
// fallback.
test.each([
  [undefined, "base", "normal.day"],
  ["normal", "base", "normal.day"],
  ["satellite", "aerial", "satellite.day"],
  ["hybrid", "aerial", "hybrid.day"],
  ["terrain", "base", "normal.day"],
])("tiles of the type %s come from %s as %s", (tileType, base, scheme) => {
  const [host, path] = hereTileUrl({ apiKey: "a&b", tileType: tileType as "normal" }).split(
    "/maptile/2.1/maptile/newest/",
  );
  expect(host).toMatch(new RegExp(`^https://\\{1-4\\}\\.${base}\\.[\\w.]+$`));
  expect(path).toBe(`${scheme}/{z}/{x}/{y}/256/png?apiKey=a%26b`);
});

test("without a key the administrator is told what is missing", () => {
  expect(() => hereTileUrl({})).toThrow(
    "Here Maps require an apiKey to be configured in SystemParameters",
  );
});
