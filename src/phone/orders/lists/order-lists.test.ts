import { expect, test } from "vitest";
import { setLocalStorageValues } from "#platform";
import { drive } from "#platform/testing/drive.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import type { AccessRight } from "#services/session/session.ts";
import { yard } from "#yard";
import { ContentOrderSelectDialog, SelectOrderListsDialog } from "../../openers.ts";

async function lookingAfterOrders(...rights: AccessRight[]) {
  const backend = yard({ rights });
  const app = drive({ send: backend.send, rights });
  await app.run(setLocalStorageValues({ needsResource: true }));
  backend.onUpdate((entity, id) => void app.push(entity, id));
  const shown = (list = "available-orders-list") =>
    app.rows(list).map((row) => row.text("identifier" as never));
  return { backend, app, shown };
}

test("an order is found, changed and looked at; only what the user has changed is sent", async () => {
  const { app, backend, shown } = await lookingAfterOrders("ZIB.ORDER_LISTS");
  await app.open(SelectOrderListsDialog);
  await app.tap("order-list-ALL");
  expect(app.title).toBe("zib.select-orderlists-dialog.button-orders-all");
  await app.type("order-search", "1007");
  expect([shown(), app.controls("cancel")]).toEqual([["1007"], []]);
  await app.tap("edit");
  expect([app.textIn("end-position"), app.textIn("transport-type")]).toEqual(["Lane B2", "Move"]);
  await app.choose("priority", "zib.priority.HIGH");
  await app.tap("save");
  expect(backend.sent(ResourceApi.editOrder)).toEqual([
    { key: "507", orderEditRequest: { priority: "HIGH" } },
  ]);
  expect([app.front, app.toasts]).toEqual(["orderlist-dialog", ["zib.order.edit.success"]]);
  await app.tap("details");
  expect([app.title, app.show("remark")]).toEqual(["1007", "The key lies on the left front wheel"]);
});

test("an order keeps a type that is not offered for new ones, and is left alone once somebody works on it", async () => {
  const { app, backend } = await lookingAfterOrders("ZIB.ORDER_LISTS");
  await app.open(SelectOrderListsDialog);
  await app.tap("order-list-ALL");
  await app.type("order-search", "1005");
  await app.tap("edit");
  expect(app.textIn("transport-type")).toBe("Part picking");
  await app.type("remark", "Two boxes");
  await app.tap("save");
  const order = backend.terminal.orders.find(({ key }) => key === "505")!;
  expect(order).toMatchObject({ remark: "Two boxes", orderType: { name: "Part picking" } });

  await app.tap("edit");
  order.status = "started";
  await app.type("remark", "Three boxes");
  await app.tap("save");
  expect([app.toasts, order.remark]).toEqual([["Order 1005 is started"], "Two boxes"]);
  await app.goBack();
  expect(app.controls("edit")).toEqual([]);
});

test("whoever cancels one of his orders reads why that is refused, and sees it among the finished ones", async () => {
  const { app, backend, shown } = await lookingAfterOrders("ZIB.ORDER_LISTS");
  backend.change(({ orders }) => {
    Object.assign(orders[1]!, { resource: "TRK-1", status: "assigned" });
  });
  await app.open(SelectOrderListsDialog);
  await app.tap("order-list-OWN");
  expect(shown()).toEqual(["1001", "1002"]);
  backend
    .next(ResourceApi.cancelOrder)
    .answers({ result: [{ code: 1, message: "The truck waits for it" }] });
  await app.tap("cancel");
  expect(app.toasts).toEqual(["zib.cancelNotPossible|The truck waits for it"]);
  await app.tap("cancel");
  expect([app.front, shown()]).toEqual(["orderlist-dialog", ["1002"]]);
  backend.terminal.orders[1]!.status = "completed";
  await app.tap("cancel");
  expect([app.toasts, shown()]).toEqual([["zib.cancelNotPossible|Order 1002 is completed"], []]);
  await app.openTab("segment-finished");
  expect(shown("finished-orders-list")).toEqual(["1001", "1002"]);
});

test("contents go to the order that was scanned; what the backend refuses is said, and the list is its own", async () => {
  const { app, backend } = await lookingAfterOrders("ZIB.ORDER_CONTENT_MANAGEMENT");
  await app.open(ContentOrderSelectDialog);
  await app.scan("nothing");
  expect(app.toasts).toEqual(["zib.content-orderselect.dialog.toast.notfound"]);
  await app.scan("1002");
  expect(app.title).toBe("1002");
  await app.tap("content-orderdetail-item");
  const codes = () => app.rows("content-orderedit-list").map((row) => row.text("title" as never));
  await app.scan("P-1");
  await app.scan("P-2");
  await app.scan("P-1");
  expect([app.toasts, codes()]).toEqual([["P-1 is in this order already"], ["P-1", "P-2"]]);
  backend.next(ResourceApi.deleteContentFromOrder).losesAnswer();
  await app.tap("delete-content-P-1");
  await app.tap("delete-content-P-1");
  expect(codes()).toEqual(["P-2"]);
  await app.goBack();
  expect(app.show("content-orderdetail-item", "quantity")).toBe("1");
});
