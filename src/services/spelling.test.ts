import { expect, test } from "vitest";
import { enumerations, straighten } from "./spelling.ts";

test("under one name no two values differ in their letter case alone", () => {
  const declared = Object.entries(enumerations).flatMap(([name, held]) =>
    held.flatMap((one) => Object.values<string>(one).map((value) => ({ name, value }))),
  );
  const lowered = declared.map(({ name, value }) => ({ [name]: value.toLowerCase() }));
  expect(straighten({ lowered })).toEqual({
    lowered: declared.map(({ name, value }) => ({ [name]: value })),
  });
});
