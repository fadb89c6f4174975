import { expect, test } from "vitest";
import { words } from "./words.tsx";

test.each(["0817 4521 0934", "HB KN 4821", "A12-7"])(
  "%s keeps the order of its groups where people read from right to left",
  (code) => {
    expect(words(code)).toMatchObject({ type: "code", props: { dir: "ltr", children: code } });
  },
);

test("a Latin text keeps its full stop at its end where people read from right to left", () => {
  expect(words("Gate closed.")).toMatchObject({ type: "bdi" });
  expect([words("Gate closed"), words("البوابة مغلقة."), words("-")]).toEqual([
    "Gate closed",
    "البوابة مغلقة.",
    "–",
  ]);
});
