import { expect, test } from "vitest";
import { ResourceApi } from "../src/platform/backend/services/resource-api.ts";
import { yard } from "./scenario.ts";

test("a break begins at once without orders, else after the last one", async () => {
  const free = yard({ resource: "TRK-2" });
  const lunch = ResourceApi.startBreak({ startBreakRequest: { breakReason: "LUNCH" } });
  expect(await free.send(lunch)).toMatchObject({ answer: { startBreakResult: "now" } });
  expect(free.status()).toBe("PAUSED");

  const busy = yard({ resource: "TRK-1" });
  expect(await busy.send(lunch)).toMatchObject({ answer: { startBreakResult: "later" } });
  expect(busy.status()).toBe("BUSY");
});
