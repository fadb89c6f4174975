import { expect, test } from "vitest";
import { readReply } from "./wire.ts";

test("enumerations arrive as they are declared, in whatever letter case they are sent", () => {
  const order = {
    status: "ASSIGNED",
    orderDisplayOptions: ["showInList", "later"],
    endPosition: { type: "LANE", name: "lane" },
    handlingUnit: null,
    quantity: 3,
  };
  const sent = { resourceStatus: "Paused", assignedOrders: [order] };
  const straight = {
    ...order,
    status: "assigned",
    orderDisplayOptions: ["SHOWINLIST", "later"],
    endPosition: { type: "Lane", name: "lane" },
  };
  expect(readReply(JSON.stringify({ answer: sent }))).toEqual({
    answer: { resourceStatus: "PAUSED", assignedOrders: [straight] },
  });
  expect(readReply('{"answer":["Truck"]}')).toEqual({ answer: ["TRUCK"] });
  expect(readReply('{"failure":{"code":"driverRequired"}}')).toEqual({
    failure: { code: "DRIVERREQUIRED" },
  });
});
