import { expect, test } from "vitest";
import { contentPolicy } from "./strict-pages.ts";

test.each([
  [undefined, ""],
  ["/map/{z}/{x}/{y}", ""],
  ["https://tiles.example/{z}/{x}/{y}.png", " https://tiles.example"],
  ["http://tiles.example:8080/{z}/{x}/{y}.png", " http://tiles.example:8080"],
  ["https://{a-c}.tiles.example/{z}/{x}/{y}.png", " https://*.tiles.example"],
  ["https://tile{1-4}.maps.example/{z}/{x}/{y}.png", " https://*.maps.example"],
])("with map tiles from %s a page shows pictures from elsewhere%s", (VITE_MAP_TILES, more) => {
  const own = "img-src 'self' blob: data: https://*.maps.ls.hereapi.com";
  expect(contentPolicy({ VITE_MAP_TILES })).toContain(`${own}${more};`);
});
