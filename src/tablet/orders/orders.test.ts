import { expect, test } from "vitest";
import { openMenu, openStartDialog } from "#platform";
import type { AccessRight } from "#platform/backend/services/records/session.ts";
import { ResourceApi } from "#platform/backend/services/resource-api.ts";
import { drive } from "#platform/testing/drive.ts";
import { yard } from "#yard";
import { order } from "../../../yard/first/orders.ts";
import { appMenu } from "../app-menu.ts";

test("a driver scans one order, taps twice for the next one, and has his break", async () => {
  const rights: AccessRight[] = ["ZIB_TERMINAL_TAB_ORDER"];
  const backend = yard({
    rights,
    change(terminal) {
      terminal.positions.push({ code: "P20", gps: terminal.positions[0]!.gps });
      const unload = { subOrderType: "UNLOAD", resource: "TRK-1", end: "P20" } as const;
      terminal.orders = [
        order({
          ...unload,
          key: "1",
          nr: "4711",
          confirmationCodes: {
            codes: [
              { code: "M-88", group: "MATERIAL", type: "FIX" },
              { code: "P20", group: "ENDPOSITION", type: "FIX" },
            ],
          },
        }),
        order({ ...unload, key: "2", nr: "4712" }),
      ];
      terminal.resources[0]!.nextBreak = { reason: "LUNCH" };
    },
  });
  const app = drive({ send: backend.send, rights, definition: { appMenu } });
  backend.onUpdate((entity, id) => void app.push(entity, id));
  expect(backend.status()).toBe("BUSY");

  await app.run(openStartDialog());
  await app.run(openMenu());
  await app.tap("orders");
  expect([app.front, app.title]).toEqual(["detailorderdialog", "4711"]);
  expect(app.control("orderlist-button").option("icon")).toMatchObject({ count: { value: 2 } });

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
