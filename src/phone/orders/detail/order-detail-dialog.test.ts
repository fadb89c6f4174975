import { expect, test, vi } from "vitest";
import { order } from "#library/orders/testing/samples.ts";
import { app as layer } from "#platform/app.ts";
import { dismissToast } from "#platform/feedback.ts";
import { Refusal } from "#platform/testing/script.ts";
import type { Order } from "#services/orders/orders.ts";
import {
  codes,
  left,
  one,
  openDetail,
  records,
  three,
  two,
  type World,
} from "../testing/detail.ts";
import { OrderDetailDialog } from "./order-detail-dialog.ts";

vi.mock("../../openers.ts", async (original) =>
  (await import("#library/shell/testing/named-dialogs.ts")).namedDialogs(await original()),
);

// ---- Which order is shown

test("one order stays on the screen however the list changes", async () => {
  const { app, orders } = await openDetail({ parameters: { orderKey: "N2" } });
  expect([app.title, app.subTitle]).toEqual(["N2", "zib.orderDetailHeaderSubtitle|2|3"]);
  orders.unshift(order({ key: "4", nr: "N4" }));
  await app.refresh();
  expect([app.title, app.subTitle]).toEqual(["N2", "zib.orderDetailHeaderSubtitle|3|4"]);
  await app.tap("nextorderbutton");
  expect(app.title).toBe("N3");
  orders.pop();
  await app.push("RESOURCEINFORMATION");
  expect(app.title).toBe("N4");
});

test("what was known of an order shows at once; it is finished once it has been read again", async () => {
  const { app, backend } = await openDetail();
  backend.hold("getAssignedOrders");
  await app.open(OrderDetailDialog, { orderKey: "2" });
  expect([app.title, app.subTitle, app.control("complete").isEnabled]).toEqual([
    "N2",
    "zib.orderDetailHeaderSubtitle|2|3",
    false,
  ]);
  backend.release("getAssignedOrders");
  await app.settle();
  await app.tap("complete");
  expect(records(backend)).toMatchObject([{ key: "2" }]);
});

test("an order that waits for its first half is passed over", async () => {
  const waiting = order({ key: "2", nr: "N1", subOrderType: "UNLOAD" });
  const loading = order({ key: "1", nr: "N1", subOrderType: "LOAD" });
  const { app } = await openDetail({ orders: [loading, waiting, three] });
  await app.tap("nextorderbutton");
  expect([app.title, app.subTitle]).toEqual(["N3", "zib.orderDetailHeaderSubtitle|2|2"]);
  expect(app.control("nextorderbutton").isEnabled).toBe(false);
});

test.each<[what: string, world: World, front: string]>([
  ["without an order", { orders: [] }, "start-dialog"],
  [
    "sent to wait",
    { answers: { getResourceInformation: { resourceStatus: "WAITING" } } },
    "EndWaitDialog",
  ],
  [
    "without the resource that is needed",
    { answers: { getResourceInformation: null }, stored: { needsResource: true } },
    "logindialog",
  ],
  [
    "without a resource",
    { answers: { getResourceInformation: null }, stored: { needsResource: false } },
    "detailorderdialog",
  ],
  [
    "while the backend is out of reach",
    { answers: { getResourceInformation: new Refusal() }, stored: { needsResource: true } },
    "detailorderdialog",
  ],
])("opened %s", async (_, world, front) => {
  const { app } = await openDetail(world);
  expect(app.front).toBe(front);
});

test("pulling down the last, withdrawn order brings the next one", async () => {
  const { app, orders } = await openDetail({
    orders: [one],
    answers: {
      callOrder: () => {
        orders.push(two);
      },
    },
  });
  orders.length = 0;
  await app.refresh();
  expect([app.front, app.title]).toEqual(["detailorderdialog", "N2"]);
});

test("an order that the office takes away does not just turn into the next one", async () => {
  const { app, orders } = await openDetail({ orders: [one, two] });
  await app.push("RESOURCEINFORMATION");
  expect([app.title, app.toasts]).toEqual(["N1", []]);
  orders.shift();
  await app.push("RESOURCEINFORMATION");
  expect([app.title, app.toasts]).toEqual(["N2", ["zib.noLongerAvailable|N1"]]);
});

/** Looking takes nothing away. */
const told = () => layer.toasts.value.map(({ message }) => message);

test("a withdrawn order is told until the driver does something; one that he ends himself is not", async () => {
  const { app, orders } = await openDetail({ orders: [one, two, three] });
  await app.tap("complete");
  expect([app.title, app.toasts]).toEqual(["N2", ["zib.orderIsFinished"]]);
  orders.splice(0, 1);
  await app.pass(60);
  expect([app.title, told(), app.sounds]).toEqual(["N3", ["zib.noLongerAvailable|N2"], ["ALERT"]]);
  await app.pass(600);
  expect(told()).toHaveLength(1);
  await app.tap("complete");
  expect(told()).toEqual(["zib.orderIsFinished"]);
});

test("on another page the driver hears of his order, too, and each time once", async () => {
  const { app, orders } = await openDetail({
    rights: ["ZIB.START_WAITING"],
    answers: { getWaitingReasons: [{}] },
  });
  await app.tap("wait");
  const heard = async () => {
    await app.push("RESOURCEINFORMATION");
    await app.push("RESOURCEINFORMATION");
    return [told().at(-1), app.sounds.length];
  };
  const moved = { ...one, endName: "Lane B2" };
  orders[0] = moved;
  expect(await heard()).toEqual(["zib.newEndPosition\nN1: Lane B2", 1]);
  for (const _ of ["withdrawn", "withdrawn again"]) {
    orders.shift();
    expect(await heard()).toEqual(["zib.noLongerAvailable|N1", 1]);
    orders.unshift(moved);
    expect((await heard())[1]).toBe(0);
  }
  await app.goBack();
  expect([app.title, app.sounds]).toEqual(["N1", []]);
});

test("what the user does with an order is no reason for it to be gone, unless that ends it", async () => {
  const { app, orders } = await openDetail({
    orders: [{ ...one, quantity: 3 }, two],
    answers: { changeQuantity: null },
  });
  await app.tap("changequantity-button");
  await app.type("changequantity-input-quantity", 2);
  orders.shift();
  await app.tap("changequantity-input-confirm");
  expect([app.title, told().at(-1)]).toEqual(["N2", "zib.noLongerAvailable|N1"]);
});

test("a new end position is heard, and told with its order until the driver has seen it", async () => {
  const { app, orders } = await openDetail({
    orders: [one, two].map((each) => ({ ...each, endName: "Lane B1" })),
  });
  const lookAtOther = async () => {
    await app.tap("nextorderbutton");
    expect(told()).toEqual([]);
    await app.tap("prevorderbutton");
  };
  orders[0] = { ...orders[0]!, endName: "Lane B2" };
  await app.push("RESOURCEINFORMATION");
  const news = ["zib.newEndPosition"];
  expect([told(), app.sounds]).toEqual([news, ["ALERT"]]);
  orders[0] = { ...orders[0]!, endName: "Lane B3" };
  await app.pass(120);
  expect([told(), app.sounds]).toEqual([news, ["ALERT"]]);
  await lookAtOther();
  expect([told(), app.sounds]).toEqual([news, []]);
  dismissToast(layer.toasts.value[0]!);
  await lookAtOther();
  expect(told()).toEqual([]);

  orders[0] = { ...orders[0]!, handlingUnit: { key: "V2", type: "VEHICLE" } };
  await app.refresh();
  expect([told(), app.sounds]).toEqual([["zib.order.edit.success"], ["ALERT"]]);
});

// ---- Scans

test("half a scan outlives pushes and a look at another dialog, but no other order", async () => {
  const scanned = { confirmationCodes: codes(["M", "MATERIAL"], ["P", "ENDPOSITION"]) };
  const orders: Order[] = [
    { ...one, ...scanned },
    { ...two, ...scanned },
  ];
  const { app, backend } = await openDetail({
    orders,
    rights: ["ZIB.START_WAITING"],
    answers: { getWaitingReasons: [{}] },
  });
  await app.scan("m");
  await app.push("RESOURCEINFORMATION");
  await app.tap("wait");
  await app.goBack();
  await app.scan("p");
  expect(records(backend)).toMatchObject([
    { scannedCodes: [{ code: "m", group: "MATERIAL" }, { code: "p" }] },
  ]);

  orders.push(three);
  await app.refresh();
  await app.scan("M");
  await app.tap("nextorderbutton");
  await app.tap("prevorderbutton");
  await app.scan("P");
  expect(records(backend)).toHaveLength(1);
});

test("a call that brings no other order leaves the one on the screen alone", async () => {
  const confirmationCodes = codes(["M", "MATERIAL"], ["P", "ENDPOSITION"]);
  const { app, backend } = await openDetail({ orders: [{ ...one, confirmationCodes }] });
  await app.scan("M");
  await app.push("CALLORDER");
  await app.scan("P");
  expect(records(backend)).toHaveLength(1);
});

test("a code that the office has taken from an order does not count any more", async () => {
  const wanting = (unit: string) => ({
    ...one,
    confirmationCodes: codes([unit, "MATERIAL"], ["P", "ENDPOSITION"]),
  });
  const { app, backend, orders } = await openDetail({ orders: [wanting("M"), two] });
  await app.scan("M");
  orders[0] = wanting("X");
  await app.refresh();
  await app.scan("P");
  expect(records(backend)).toEqual([]);
  await app.scan("X");
  expect(records(backend)).toMatchObject([{ scannedCodes: [{ code: "P" }, { code: "X" }] }]);
});

// ---- What else can be done

test("the only way to end an order is the whole menu", async () => {
  const reason = { code: "R", displayText: "Give back", requiresRemark: false };
  const cancelReasons = [{ ...reason, onlyOptionForOrder: true }, reason];
  const { app, backend } = await openDetail({
    orders: [{ ...one, cancelReasons }, two],
    answers: { cancelOrder: left([two]) },
    rights: ["ZIB.CALL_ASSIST"],
  });
  expect(app.controls("call-assist")).toEqual([]);
  await app.tap("cancel-order-option");
  expect(backend.sent("cancelOrder")).toEqual([
    { key: "1", cancelOrderRequest: [{ key: "1", cancelReason: { code: "R" } }] },
  ]);
});

test("a question about one order is not answered for the next", async () => {
  const { app, backend, orders } = await openDetail({
    orders: [one, two].map((each) => ({ ...each, quantity: 9 })),
  });
  await app.tap("changequantity-button");
  await app.type("changequantity-input-quantity", 2);
  orders.shift();
  await app.push("RESOURCEINFORMATION");
  await app.pass(30);
  expect([app.popover, app.toasts, app.title]).toEqual([
    undefined,
    ["zib.noLongerAvailable|N1"],
    "N2",
  ]);
  expect(backend.sent("changeQuantity")).toEqual([]);
});

test("a quantity goes out once, when it is confirmed and another one", async () => {
  const { app, backend } = await openDetail({
    orders: [{ ...one, quantity: 3 }],
    answers: { changeQuantity: null },
  });
  for (const quantity of [3, 4, 2]) {
    await app.tap("changequantity-button");
    await app.type("changequantity-input-quantity", quantity);
    await app.tap("changequantity-input-confirm");
    await app.goBack();
  }
  expect(backend.sent("changeQuantity")).toEqual([
    { key: "1", changeQuantityRequest: { newQuantity: 2, reason: "FULL" } },
  ]);
});

test("the orders of a unit: taken if the backend agrees, and left when there is none any more", async () => {
  const orders = [{ ...one, status: "new" as const }];
  const { app, backend } = await openDetail({
    parameters: { vinInformationView: true, selectedHandlingUnit: { key: "U" } },
    rights: ["ZIB.ASSIGN_ORDER"],
    answers: {
      getOrdersForHandlingunit: () => [...orders],
      assignSelf: { assignResult: "FAILED", assignResultDisplay: "Taken" },
      callOrder: new Refusal("nobody asked for an order"),
    },
  });
  expect(backend.sent("getOrdersForHandlingunit")).toEqual([
    { key: "U", workOrderType: null, orderStatus: "new" },
  ]);
  await app.tap("assign-order");
  expect([app.toasts, app.controls("complete")]).toEqual([["Taken"], []]);
  orders.length = 0;
  await app.refresh();
  expect([app.toasts, app.title]).toEqual([[], "zib.noOrders"]);
});

test("a finish got no answer, and the office wants another end by now: the driver reads that, and finishes there", async () => {
  const { app, backend, orders } = await openDetail();
  const { finishOrder } = backend.answers;
  backend.answers.finishOrder = new Refusal("No connection", true);
  await app.tap("complete");
  orders[0] = { ...one, endName: "B2" };
  backend.answers.finishOrder = finishOrder;
  await app.tap("complete");
  expect([app.title, app.toasts]).toEqual(["N1", ["zib.newEndPosition"]]);
  await app.tap("complete");
  expect(app.title).toBe("N2");
});
