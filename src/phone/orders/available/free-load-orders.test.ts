import { expect, test } from "vitest";
import { drive } from "#platform/testing/drive.ts";
import type { FreeLoadingOption } from "#services/orders/orders.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import type { SelectionType } from "#services/resources/resources.ts";
import type { AccessRight, FeatureFlag } from "#services/session/session.ts";
import { yard } from "#yard";
import { vin } from "../../../../yard/first/units.ts";
import type { Terminal } from "../../../../yard/terminal.ts";
import { openSelection } from "../../routing.ts";

interface Choice {
  options?: FreeLoadingOption[];
  type?: SelectionType;
  rights?: AccessRight[];
  flags?: FeatureFlag[];
  change?: (terminal: Terminal) => void;
}
/** A driver whose next order is up to him. */
async function choosing({ options = [], type, rights = [], flags = [], change }: Choice = {}) {
  const backend = yard({
    rights,
    flags,
    change(terminal) {
      terminal.orders[0]!.status = "cancelled";
      const [truck] = terminal.resources;
      Object.assign(truck!, { freeLoading: { options, type }, selection: { type } });
      change?.(terminal);
    },
  });
  const app = drive({ send: backend.send, rights, flags });
  backend.onUpdate((entity, id) => void app.push(entity, id));
  await app.run(openSelection({ selectionInformation: { type } }));
  const listed = () =>
    app.rows("available-orders-list").map(({ entry }) => (entry as { nr: string }).nr);
  const taken = () =>
    backend.sent(ResourceApi.assignSelf).map(({ assignSelfRequest }) => assignSelfRequest);
  const orderOf = (nr: string) => backend.terminal.orders.find((one) => one.nr === nr)!;
  return { backend, app, listed, taken, orderOf };
}
const context = "FREE_LOADING";

test("orders are taken by scan and from the list, one after the other, until the driver ends it", async () => {
  const { app, listed, taken } = await choosing();
  await app.typeCode("scan-order", vin(2));
  await app.scan("1003");
  await app.tap("right", listed().indexOf("1006"));
  expect(taken()).toEqual([
    { orderkey: "502", scanValue: vin(2), orderScanned: false, context },
    { orderkey: "503", scanValue: "1003", orderScanned: true, context },
    { orderkey: "506", scanValue: "", orderScanned: false, context },
  ]);
  expect(listed()).toEqual(["1004", "1005", "1007", "1008"]);
  app.toasts;
  await app.scan("1003");
  await app.scan("");
  expect([app.toasts, taken().length]).toEqual([["zib.orderNotFound", "zib.orderNotFound"], 3]);
  await app.tap("finish-loading");
  expect(app.front).toBe("assignedordersdialog");
});

test("of vehicles read in a row, the one that is refused can still be read when the next is taken", async () => {
  const { backend, app, taken } = await choosing();
  backend.next(ResourceApi.assignSelf).fails({ message: "Keys are missing" });
  app.scanNow("1002");
  app.scanNow("1003");
  await app.settle();
  expect([taken().length, app.toasts]).toEqual([2, ["Keys are missing", "zib.orderAssigned"]]);
});

test.each<[FreeLoadingOption[], toasts: string[], front: string]>([
  [[], ["bxl.connection.lost"], "free-load-orders-dialog"],
  [["WITHSELECT"], [], "detailorderdialog"],
])(
  "with %j, a tap too many takes nothing more, and a lost answer leaves nobody behind",
  async (options, toasts, front) => {
    const rights: AccessRight[] = ["ZIB.ZJ.BEST_ORDER"];
    const { backend, app, listed, taken } = await choosing({ options, rights });
    backend.next(ResourceApi.assignSelf).losesAnswer();
    await app.tap("right");
    expect([app.toasts, app.front]).toEqual([toasts, front]);
    if (front === "detailorderdialog") return;
    // The row stays until it is known whose the order is: the same tap asks that.
    expect(listed()[0]).toBe("1002");
    await app.tapAgain("right");
    expect([taken().length, listed()[0]]).toEqual([1, "1003"]);
  },
);

test("an order that somebody else takes stays on the screen, and nobody takes its neighbour for it", async () => {
  const { app, listed, taken, orderOf } = await choosing();
  await app.tap("available-order", listed().indexOf("1003"));
  orderOf("1003").status = "cancelled";
  await app.refresh();
  expect([app.title, app.subTitle, app.control("assign").isEnabled]).toEqual(["1003", "", false]);
  await app.tap("nextorderbutton");
  expect(app.title).toBe("1006");
  await app.tap("prevorderbutton");
  expect(app.title).toBe("1002");
  await app.tap("assign");
  expect(taken()).toEqual([{ orderkey: "502", scanValue: "", orderScanned: false, context }]);
  expect([app.front, listed()]).toEqual([
    "free-load-orders-dialog",
    ["1006", "1004", "1005", "1007", "1008"],
  ]);
});

test("an order that is not listed is loaded at once; after a lost answer the same scan repeats that", async () => {
  const { backend, app, taken, orderOf } = await choosing({ options: ["WITHSCAN"] });
  backend.next(ResourceApi.getAvailableOrders).answers({ orders: [], allowFreeScanning: true });
  await app.refresh();
  backend.next(ResourceApi.finishOrder).losesAnswer();
  await app.scan(vin(3));
  expect(taken()).toEqual([{ orderkey: "", scanValue: vin(3), orderScanned: true }]);
  expect(app.toasts).toEqual(["zib.orderAssigned", "bxl.connection.lost"]);
  await app.scan(vin(3));
  expect([app.toasts, app.front, taken().length]).toEqual([
    ["zib.orderIsLoaded"],
    "free-load-orders-dialog",
    1,
  ]);
  expect(orderOf("1003")).toMatchObject({ status: "started", subOrderType: "UNLOAD" });
  await app.scan(vin(1));
  expect(app.toasts).toEqual(["Order 1001 is cancelled already"]);
});

test.each([true, false])("what a load has to tell is asked first; listed: %s", async (isListed) => {
  const { backend, app, taken, orderOf } = await choosing({
    options: ["WITHSCAN"],
    change({ orders }) {
      orders[1]!.orderDataFields = [{ key: "S", label: "Seal", type: "TEXT" }];
    },
  });
  if (!isListed)
    backend.next(ResourceApi.getAvailableOrders).answers({ orders: [], allowFreeScanning: true });
  await app.refresh();
  await app.scan(vin(2));
  expect([app.front, taken().length]).toEqual(["order-datafield-dialog", isListed ? 0 : 1]);
  await app.goBack();
  await app.scan(vin(2));
  await app.type("order-data-field-S", "A-7");
  await app.tap("order-datafield-dialog-save");
  expect(taken()).toHaveLength(1);
  expect(app.dialogs).toEqual(["free-load-orders-dialog"]);
  expect(orderOf("1002").status).toBe("started");
});

test("the office gives orders while the driver is still choosing", async () => {
  const { backend, app } = await choosing();
  await app.tap("available-order");
  backend.next(ResourceApi.getAvailableOrders).answers({ orders: [], ordersAssigned: true });
  await app.refresh();
  expect([app.toasts, app.dialogs]).toEqual([
    ["zib.pushMessage.orderAssigned.title"],
    ["assignedordersdialog"],
  ]);
});

test.each<[AccessRight[], FeatureFlag[], shown: string[]]>([
  [[], [], ["scan-order", "free-load-search", "available-orders-list"]],
  [["ZIB.AVAILABLE_ORDER.NO_SCAN"], [], ["free-load-search", "available-orders-list"]],
  [[], ["FREELOADINGSEARCHVIASCAN"], ["free-load-search-scan", "available-orders-list"]],
  [[], ["FREELOADINGHIDESEARCH", "FREELOADINGHIDELIST"], ["scan-order"]],
])("with the rights %j and the flags %j", async (rights, flags, shown) => {
  const { app } = await choosing({ rights, flags });
  const all = ["scan-order", "free-load-search-scan", "free-load-search", "available-orders-list"];
  expect(all.filter((id) => app.controls(id).length)).toEqual(shown);
});

test("a filter shows the orders of one block, and all again", async () => {
  const { app, listed } = await choosing();
  const all = listed();
  await app.tap("filter-modes");
  await app.tap("filter-mode-A");
  expect([app.subTitle, listed()]).toEqual(["Block A", ["1002", "1003", "1004", "1007"]]);
  await app.tap("filter-modes");
  await app.tap("filter-mode-all");
  expect(listed()).toEqual(all);
});

test("where the unit decides, its scan gets the order", async () => {
  const { app, taken } = await choosing({ type: "SCANHU" });
  await app.scan("nothing");
  expect([app.toasts, app.front]).toEqual([["Order not found"], "assign-order-scan-hu-dialog"]);
  await app.scan(vin(2));
  expect(taken().at(-1)).toEqual({
    orderkey: "",
    scanValue: vin(2),
    orderScanned: false,
    context: "",
  });
  expect([app.front, app.title]).toEqual(["detailorderdialog", "1002"]);
});
