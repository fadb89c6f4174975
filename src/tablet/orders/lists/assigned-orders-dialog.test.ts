import { expect, test } from "vitest";
import { TransportOrderApi } from "#services/orders/transport-order-api.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import type { YardOrder } from "../../../../yard/terminal.ts";
import { AssignedOrdersDialog } from "../../openers.ts";
import { type CabOptions, cab, codes } from "../testing/cab.ts";

async function openList(orders: Partial<YardOrder>[], options: CabOptions = {}) {
  const rights = options.rights ?? ["ZIB.ZJ.EXTENDED_ASSIGNEDORDERS_DIALOG"];
  const { backend, app } = cab(orders, { ...options, rights });
  await app.open(AssignedOrdersDialog);
  const listed = () => app.rows("assignedorderslist").map(({ entry }) => (entry as YardOrder).nr);
  return { backend, app, listed };
}

/** The backend wants the orders to be worked place by place. */
async function openByPlace(orders: Partial<YardOrder>[]) {
  const list = await openList(orders);
  list.backend
    .every(TransportOrderApi.getAssignedOrdersDialogConfig)
    .answers({ dynamicContols: ["ROUTEPOSITIONS"] });
  await list.app.open(AssignedOrdersDialog);
  return list;
}

const at = (end: string): Partial<YardOrder> => ({
  end,
  confirmationCodes: {
    codes: [
      { code: "M", group: "MATERIAL" },
      { code: end, group: "ENDPOSITION" },
    ],
  },
});

test("first the place is scanned, then one order after the other that stands there", async () => {
  const { backend, app, listed } = await openList([at("B1"), at("B2"), at("B1")], {
    change({ positions }) {
      positions.find(({ code }) => code === "B1")!.name = "At the wall";
    },
  });
  await app.scan("M");
  expect(app.toasts).toEqual(["bxl.actionScan.unknownValue"]);
  await app.scan("B1");
  expect(app.toasts).toEqual(["zib.assigned-orders-dialog.message.positionConfirmd"]);
  expect(listed()).toEqual(["N1", "N3"]);
  await app.scan("M");
  await app.scan("M");
  expect(backend.sent(ResourceApi.finishOrder).map(({ key }) => key)).toEqual(["1", "3"]);
  // Nothing is left there: the others show again, and the next scan is a place.
  expect(listed()).toEqual(["N2"]);
  await app.scan("M");
  expect(app.toasts.at(-1)).toBe("bxl.actionScan.unknownValue");
});

test.each<[order: Partial<YardOrder>, rights: CabOptions["rights"], scans: boolean]>([
  [codes("MATERIAL"), undefined, true],
  [codes("MATERIAL"), [], false],
  [codes("TRAILER"), undefined, false],
  [{}, undefined, false],
])("the list with %j on top and the rights %j scans: %s", async (order, rights, scans) => {
  const { app } = await openList([order, {}], { rights });
  expect(app.controls("assignedorders-scan")).toHaveLength(scans ? 1 : 0);
});

test("an empty list calls orders: a single one opens, of several the driver chooses", async () => {
  const { backend, app, listed } = await openList([]);
  await app.push("CALLORDER");
  expect(app.toasts).toEqual([]);
  await app.tap("assigned-orders-call-orders");
  expect([app.toasts, app.front, listed()]).toEqual([
    ["There is no order for you now"],
    "assignedordersdialog",
    [],
  ]);
  backend.terminal.orders.push(
    ...["7", "8", "9"].map((key) => ({ key, nr: key, status: "new" as const })),
  );
  await app.tap("assigned-orders-call-orders");
  expect([app.front, app.title]).toEqual(["detailorderdialog", "7"]);

  await app.open(AssignedOrdersDialog);
  backend.change(({ orders }) => {
    Object.assign(orders[1]!, { resource: "TRK-1", status: "assigned" });
  });
  await app.settle();
  expect([app.front, listed()]).toEqual(["assignedordersdialog", ["7", "8"]]);
});

test("all orders of a place are finished together; where one is asked about, it waits for the answer", async () => {
  const { backend, app, listed } = await openByPlace([
    { positionQuestion: "Free?" },
    { end: "B2" },
    {},
  ]);
  expect(listed()).toEqual(["N1", "N3"]);
  await app.tap("route-position-UNLOAD");
  expect(app.popover).toBe("confirm-position-popover");
  await app.goBack();
  expect(listed()).toEqual(["N1"]);
  await app.tap("route-position-UNLOAD");
  await app.tap("confirm-position-button");
  expect([app.toasts, listed()]).toEqual([["zib.orderIsFinished"], ["N2"]]);
  expect(
    backend
      .sent(ResourceApi.finishOrder)
      .map((sent) => sent.finishOrderRequest.map(({ key }) => key)),
  ).toEqual([["1", "3"], ["1"], ["1"]]);
});

test.each<[added: Partial<YardOrder>, sounds: string[]]>([
  [{}, ["ALERT"]],
  [{ end: "B2" }, []],
])(
  "%j that the office adds is heard where it would end with the others: %j",
  async (added, sounds) => {
    const { backend, app } = await openByPlace([{}, {}]);
    backend.change(({ orders }) => {
      orders.push({ ...orders[0]!, key: "3", nr: "N3", ...added });
    });
    await app.settle();
    expect(app.sounds).toEqual(sounds);
  },
);

test("what is unloaded beside an order to load is not told to be loaded", async () => {
  const { backend, app } = await openByPlace([{ subOrderType: "LOAD", start: "B1" }, {}, {}]);
  await app.tap("route-position-UNLOAD");
  expect(backend.sent(ResourceApi.finishOrder)).toEqual([
    { key: "1", finishOrderRequest: [{ key: "2" }, { key: "3" }] },
  ]);
  expect(app.toasts).toEqual(["zib.orderIsFinished"]);
});

test("a finish from the list got no answer, and the office wants another end by now: that is read before it goes again", async () => {
  const { backend, app } = await openList([codes("MATERIAL"), {}]);
  backend.next(ResourceApi.finishOrder).neverArrives();
  await app.scan("MATERIAL");
  backend.change(({ orders }) => {
    orders[0]!.end = "B2";
  });
  app.toasts;
  await app.scan("MATERIAL");
  expect(app.toasts).toEqual(["zib.newEndPosition\nN1: Lane A1 → Lane B2"]);
  expect(backend.sent(ResourceApi.finishOrder)).toEqual([]);
  await app.scan("MATERIAL");
  expect(backend.sent(ResourceApi.finishOrder)).toHaveLength(1);
});

test("a push whose question gets lost in a hole of the reception is heard once that is over", async () => {
  const { backend, app } = await openList([{}, {}]);
  backend.next(ResourceApi.getResourceInformation).neverArrives();
  backend.change(({ orders }) => {
    orders[0]!.end = "B2";
  });
  await app.push("RESOURCEINFORMATION");
  expect(app.toasts).toEqual(["bxl.notLoaded"]);
  await app.pass(2);
  expect(app.toasts).toEqual(["zib.newEndPosition\nN1: Lane A1 → Lane B2"]);
});
