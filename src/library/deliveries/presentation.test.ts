import { expect, test } from "vitest";
import { momentText } from "#platform";
import { app } from "#platform/app.ts";
import { drive } from "#platform/testing/drive.ts";
import type { Delivery } from "#services/deliveries/deliveries.ts";
import { asRelativeTime, compareDeliveries, dueTimeOf } from "./presentation.ts";

test("a time that is near is told in minutes", () => {
  drive({ send: async () => ({ answer: null }) });
  const shown = (minutes: number) => {
    const time = new Date(app.clock.now() + minutes * 60_000);
    const text = asRelativeTime(time).value;
    return text === momentText(time).value ? "moment" : text;
  };
  expect([-5, 0, 0.9, 1, 30.5, 89.9, 90].map(shown)).toEqual([
    "moment",
    "moment",
    "moment",
    "in 1 Min",
    "in 30 Min",
    "in 89 Min",
    "moment",
  ]);
  expect(asRelativeTime(undefined).value).toBe("");
});

const action = { actionState: "OPEN", plannedStart: "a1", plannedEnd: "a2" };
test.each([
  ["CALLED", [action], "a1"],
  ["ATPOSITION", [{ ...action, actionState: "COMPLETED" }], "d2"],
  ["ACTIONINPROGRESS", [action], "a2"],
  ["ACTIONINPROGRESS", [], "d1"],
  ["COMPLETED", [action], "d2"],
  ["ATPLANT", [action], "d1"],
])("the time that counts while it is %s", (deliveryState, actions, time) => {
  const delivery = { deliveryState, actions, plannedStart: "d1", plannedEnd: "d2" };
  expect(dueTimeOf(delivery as unknown as Delivery)).toBe(time);
});

test("what the office has put in order comes first, what is next follows, what is finished comes last", () => {
  const at = (hour: number, more = {}) => ({
    key: `${hour}`,
    deliveryState: "ATPLANT",
    plannedStart: `2027-01-01T${10 + hour}:00Z`,
    ...more,
  });
  const deliveries = [
    at(1, { deliveryState: "CANCELLED" }),
    at(3),
    at(2),
    at(6, { plannedStart: undefined }),
    at(5, { displayOrder: 2 }),
    at(4, { displayOrder: 1 }),
  ] as Delivery[];
  const order = compareDeliveries(({ plannedStart }) => plannedStart);
  for (const given of [deliveries, deliveries.toReversed()])
    expect(
      given
        .toSorted(order)
        .map(({ key }) => key)
        .join(""),
    ).toBe("452361");
});
