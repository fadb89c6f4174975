import { expect, test } from "vitest";
import { openMenu, openStartDialog } from "#platform";
import { ResourceApi } from "#services/resources/resource-api.ts";
import { cab } from "./testing/cab.ts";

test("a driver scans one order, taps twice for the next one, and has his break", async () => {
  const { backend, app } = cab(
    [
      {
        nr: "4711",
        confirmationCodes: {
          codes: [
            { code: "M-88", group: "MATERIAL", type: "FIX" },
            { code: "P20", group: "ENDPOSITION", type: "FIX" },
          ],
        },
      },
      { nr: "4712" },
    ],
    {
      rights: ["ZIB_TERMINAL_TAB_ORDER"],
      change({ resources }) {
        resources[0]!.nextBreak = { reason: "LUNCH" };
      },
    },
  );
  expect(backend.status()).toBe("BUSY");

  await app.run(openStartDialog());
  await app.run(openMenu());
  await app.tap("orders");
  expect([app.front, app.title]).toEqual(["detailorderdialog", "4711"]);
  expect(app.control("orderlist-button").get("icon")).toMatchObject({ count: { value: 2 } });

  await app.scan("X-1");
  expect([app.toasts, app.sounds]).toEqual([["bxl.actionScan.unknownValue"], ["ERROR"]]);
  await app.scan("M-88");
  expect(backend.sent(ResourceApi.finishOrder)).toEqual([]);
  await app.scan("P20");
  expect(backend.sent(ResourceApi.finishOrder)).toEqual([
    {
      key: "1",
      finishOrderRequest: [
        {
          key: "1",
          scannedCodes: [
            { code: "M-88", group: "MATERIAL", manual: false },
            { code: "P20", group: "ENDPOSITION", manual: false },
          ],
        },
      ],
    },
  ]);
  expect([app.toasts, app.title]).toEqual([["zib.orderIsFinished"], "4712"]);

  app.tapNow("orderdetail-complete");
  app.tapNow("orderdetail-complete");
  await app.settle();
  expect(backend.sent(ResourceApi.finishOrder).slice(1)).toEqual([
    { key: "2", finishOrderRequest: [{ key: "2" }] },
  ]);
  expect(backend.status()).toBe("PAUSED");
  expect([app.dialogs, app.hasMenu]).toEqual([["end-break-dialog"], false]);
  expect(app.errors).toEqual([]);
});
