import { expect, test } from "vitest";
import { turnsIn } from "./photo-turns.ts";

const file = (parts: string) => new DataView(Uint8Array.from(Buffer.from(parts, "hex")).buffer);
const begin = "ffd8";
const otherPart = "ffe00004abcd";
const exif = "ffe10022457869660000";
const end = "ffda00000000";

test.each([
  ["held upright", `${begin}${exif}4d4d002a0000000800010112000300000001000600000000${end}`, 1],
  [
    "behind another part",
    `${begin}${otherPart}${exif}4d4d002a0000000800010112000300000001000800000000${end}`,
    3,
  ],
  [
    "as small ends first",
    `${begin}${exif}49492a000800000001001201030001000000030000000000${end}`,
    2,
  ],
  [
    "as the sensor lies",
    `${begin}${exif}4d4d002a0000000800010112000300000001000100000000${end}`,
    0,
  ],
  ["that tells nothing", `${begin}${otherPart}${end}`, 0],
  ["of another kind", "89504e470d0a1a0a0000000d", 0],
])("a photo %s", (_, parts, turns) => {
  expect(turnsIn(file(parts))).toBe(turns);
});
