/*
 * Runs `straighten` on small replies and compares the results with what `enumerations` declares.
 * The function changes a reply in place, so expected values are written out separately and not
 * taken from the reply afterwards.
 */
import { expect, test } from "vitest";
import { enumerations, straighten } from "./spelling.ts";

test("under one name no two values differ in their letter case alone", () => {
  const declared = Object.entries(enumerations).flatMap(([name, held]) =>
    held.flatMap((one) => Object.values<string>(one).map((value) => ({ name, value }))),
  );
  const lowered = declared.map(({ name, value }) => ({ [name]: value.toLowerCase() }));
  // Values are looked up by their capitals. If two under one name shared them, the later would win
  // and the earlier would come back misspelt here.
  expect(straighten({ lowered })).toEqual({
    lowered: declared.map(({ name, value }) => ({ [name]: value })),
  });
});

test("null is a value that is missing; an answer may be nothing, and a list keeps its places", () => {
  expect(straighten({ answer: { actions: null, rows: [null, { name: null }] } })).toEqual({
    answer: { rows: [null, {}] },
  });
  expect(straighten({ answer: null })).toEqual({ answer: null });
});

test("enumerations arrive as they are declared, in whatever letter case they are sent", () => {
  const order = {
    status: "ASSIGNED",
    orderDisplayOptions: ["showInList", "later"],
    endPosition: { type: "LANE", name: "lane" },
    handlingUnit: null,
    quantity: 3,
  };
  const { handlingUnit: _, ...said } = order;
  // "later" is in no list and `name` has none, so both stay as sent, while "LANE" under `type`
  // becomes "Lane".
  const straight = {
    ...said,
    status: "assigned",
    orderDisplayOptions: ["SHOWINLIST", "later"],
    endPosition: { type: "Lane", name: "lane" },
  };
  expect(straighten({ answer: { resourceStatus: "Paused", assignedOrders: [order] } })).toEqual({
    answer: { resourceStatus: "PAUSED", assignedOrders: [straight] },
  });
  // Strings in a list are looked up under the name of the list, here `answer`.
  expect(straighten({ answer: ["Truck"] })).toEqual({ answer: ["TRUCK"] });
  expect(straighten({ failure: { code: "driverRequired" } })).toEqual({
    failure: { code: "DRIVERREQUIRED" },
  });
});
