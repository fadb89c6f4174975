import { expect, test } from "vitest";
import { openDialog, openStartDialog } from "#platform";
import { drive } from "#platform/testing/drive.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import { yard } from "#yard";
import { AssignedOrdersDialog, EndBreakDialog } from "../openers.ts";
import { goToWorkHome } from "../routing.ts";

/** A driver with two orders at hand: the first asks for two codes and a signature. */
function driverWithTwoOrders() {
  const backend = yard({ rights: ["ZIB.ZJ.BEST_ORDER"] });
  backend.change(({ orders, positions }) => {
    positions.push({
      code: "A12",
      name: "Lane A12",
      type: "Lane",
      slots: 9,
      gps: positions[0]!.gps,
    });
    for (const order of orders) if (order.key > "503") order.status = "cancelled";
    const [first, second, third] = orders;
    Object.assign(first!, {
      subOrderType: "UNLOAD",
      resource: "TRK-1",
      status: "assigned",
      signatureFieldOption: "REQUIRED",
      end: "A12",
      confirmationCodes: {
        codes: [
          { code: "WVX123", group: "MATERIAL", type: "FIX" },
          { code: "A12", group: "ENDPOSITION", type: "FIX" },
        ],
      },
    });
    Object.assign(second!, {
      subOrderType: "UNLOAD",
      resource: "TRK-1",
      status: "assigned",
      confirmationCodes: undefined,
    });
    third!.signatureFieldOption = undefined;
  });
  return { backend, app: drive({ send: backend.send, rights: ["ZIB.ZJ.BEST_ORDER"] }) };
}

test("a driver scans, signs and finishes, is refused once, and gets the next order", async () => {
  const { backend, app } = driverWithTwoOrders();
  await app.run(goToWorkHome);
  expect([app.front, app.title]).toEqual(["detailorderdialog", "1001"]);

  await app.scan("wvx123");
  await app.scan("a12.7");
  expect(app.front).toBe("order-signature-dialog");
  await app.goBack();
  await app.scan("wvx123");
  await app.scan("a12.7");
  await app.type("order-signature-field", "data:image/png;base64,~");
  await app.type("order-signature-textfield", "Ann");
  await app.tap("order-signature-dialog-save");
  expect(backend.sent(ResourceApi.finishOrder)).toEqual([
    {
      key: "501",
      finishOrderRequest: [
        {
          key: "501",
          scannedCodes: [
            { code: "wvx123", group: "MATERIAL", manual: false },
            { code: "a12", group: "ENDPOSITION", manual: false },
          ],
          alternativeSlot: 7,
          signature: "data:image/png;base64,~",
          signatureName: "Ann",
        },
      ],
    },
  ]);
  expect([app.toasts, app.title]).toEqual([["zib.orderIsFinished"], "1002"]);

  backend.next(ResourceApi.finishOrder).answers({ result: [{ code: 1, message: "Lane closed" }] });
  await app.tap("complete");
  expect(app.toasts).toEqual(["zib.finishNotPossible|Lane closed"]);
  await app.tap("complete");
  const [, refused, accepted] = backend.sent(ResourceApi.finishOrder);
  expect([refused, accepted]).toEqual(
    [1, 2].map(() => ({ key: "502", finishOrderRequest: [{ key: "502", scannedCodes: [] }] })),
  );
  expect(backend.sent(ResourceApi.callOrder)).toHaveLength(1);
  expect([app.toasts, app.front, app.title]).toEqual([
    ["zib.orderIsFinished"],
    "detailorderdialog",
    "1003",
  ]);
  expect(app.errors).toEqual([]);
});

test.each([
  ["on his list", openDialog({ dialog: AssignedOrdersDialog })],
  ["in a break", openDialog({ dialog: EndBreakDialog })],
  ["in the menu", openStartDialog()],
])("the office withdraws an order while its driver is %s: he hears that once", async (_, leave) => {
  const { backend, app } = driverWithTwoOrders();
  await app.run(goToWorkHome);
  await app.run(leave);
  backend.change(({ orders }) => {
    orders[0]!.status = "cancelled";
  });
  await app.push("RESOURCEINFORMATION");
  await app.run(goToWorkHome);
  expect([app.title, app.toasts, app.sounds]).toEqual([
    "1002",
    ["zib.noLongerAvailable|1001"],
    ["ALERT"],
  ]);
  await app.tap("complete");
  await app.run(goToWorkHome);
  expect([app.title, app.toasts]).toEqual(["1003", ["zib.orderIsFinished"]]);
});

test("a list that reads itself says nothing of the order that its driver is finishing, and names all that others withdraw", async () => {
  const rights = ["ZIB.ZJ.EXTENDED_ASSIGNEDORDERS_DIALOG"] as const;
  const backend = yard({ rights: [...rights] });
  backend.change(({ orders }) => {
    for (const order of orders)
      Object.assign(order, {
        resource: backend.resource!.resourceCode,
        status: "assigned",
        subOrderType: "UNLOAD",
        confirmationCodes: { codes: [{ code: order.nr, group: "MATERIAL" }] },
      });
  });
  const app = drive({ send: backend.send, rights });
  await app.open(AssignedOrdersDialog, { reloadInfo: { PASSIGNEDORDERS: 2 } });
  backend.next(ResourceApi.finishOrder).waits(5);
  await app.scan("1001");
  await app.pass(6);
  expect(app.toasts).toEqual(["zib.orderIsFinished"]);
  for (const at of [1, 2]) {
    backend.change(({ orders }) => {
      orders[at]!.status = "cancelled";
    });
    await app.pass(3);
  }
  expect(app.toasts.at(-1)).toBe("zib.noLongerAvailable|1003, 1002");
});
