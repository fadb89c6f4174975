import { expect, test } from "vitest";
import { setLocalStorageValues } from "#platform";
import { noteOf } from "#platform/views/why-off.ts";
import type { OrderCommandAnswer } from "#services/orders/orders.ts";
import { TransportOrderApi } from "#services/orders/transport-order-api.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import type { YardOrder } from "../../../../yard/terminal.ts";
import { OrderDetailDialog } from "../../openers.ts";
import { type CabOptions, cab, codes } from "../testing/cab.ts";

async function openDetail(orders: Partial<YardOrder>[], options?: CabOptions) {
  const { backend, app } = cab(orders, options);
  await app.run(setLocalStorageValues({ needsResource: true }));
  await app.open(OrderDetailDialog, {});
  /** Taps an entry of the order's options. */
  const option = async (id: string) => {
    await app.tap("oderdetail-options");
    await app.tap(id);
  };
  const finished = () =>
    backend.sent(ResourceApi.finishOrder).map(({ finishOrderRequest: [record] }) => record);
  return { backend, app, option, finished };
}

// ---- What is offered

const controls = [
  "cancel-order-option",
  "oderdetail-options",
  "finish-and-set-endposition",
  "orderdetail-complete",
  "collective-order-next",
  "scan-control",
];
const reason = (code: string) => ({ code, displayText: code, requiresRemark: false });
const only = (code: string) => ({ ...reason(code), onlyOptionForOrder: true });

test.each<[order: Partial<YardOrder>, shown: string[]]>([
  [{}, ["oderdetail-options", "orderdetail-complete"]],
  [codes("MATERIAL"), ["oderdetail-options", "scan-control"]],
  [{ confirmationCodes: { codes: [] } }, ["oderdetail-options", "orderdetail-complete"]],
  [{ end: "B", ...codes("MATERIAL") }, ["oderdetail-options", "finish-and-set-endposition"]],
  [{ end: "ANY" }, ["oderdetail-options", "finish-and-set-endposition"]],
  [
    { end: "SLOTS", ...codes("MATERIAL") },
    ["oderdetail-options", "finish-and-set-endposition", "scan-control"],
  ],
  [{ end: "SLOTS", endSlot: 2 }, ["oderdetail-options", "orderdetail-complete"]],
  [{ end: "B", subOrderType: "LOAD" }, ["oderdetail-options", "orderdetail-complete"]],
  [{ collective: true }, ["oderdetail-options", "orderdetail-complete", "collective-order-next"]],
  [{ routeInformations: { options: ["FINISHORDERDISABLED"] } }, ["oderdetail-options"]],
  [{ cancelReasons: [only("A"), reason("B")] }, ["cancel-order-option", "orderdetail-complete"]],
  [{ cancelReasons: [only("A"), only("B")] }, ["oderdetail-options", "orderdetail-complete"]],
])("the footer for %j", async (order, shown) => {
  const { app } = await openDetail([order], {
    change: ({ positions }) =>
      positions.push({ code: "SLOTS", slotRequired: true, gps: positions[0]!.gps }),
  });
  expect(controls.filter((id) => app.controls(id).some(({ isHidden }) => !isHidden))).toEqual(
    shown,
  );
});

test("the buttons step over an order that waits for another one, and the list does not count it", async () => {
  const { app } = await openDetail([
    { nr: "A", subOrderType: "LOAD" },
    { nr: "A", subOrderType: "UNLOAD" },
    { nr: "B" },
  ]);
  expect(app.control("orderlist-button").get("icon")).toMatchObject({ count: { value: 2 } });
  expect(app.control("previous-order-button").isEnabled).toBe(false);
  await app.tap("nextorderbutton");
  expect([app.title, app.control("nextorderbutton").isEnabled]).toEqual(["B", false]);
  await app.tap("previous-order-button");
  expect(app.title).toBe("A");
});

test("another end has to wait for the scan of the goods where scans are forced", async () => {
  const { app } = await openDetail([codes("MATERIAL", "ENDPOSITION")], {
    flags: ["FORCEPOSITIONSCANATCHANGEENDPOSITION"],
  });
  await app.tap("oderdetail-options");
  expect(app.control("changeendposition").isEnabled).toBe(false);
  expect(app.show("changeendposition", "disabledDescription")).toContain("zib.scangroup.material");
  await app.goBack();
  await app.scan("MATERIAL");
  await app.tap("oderdetail-options");
  expect(app.control("changeendposition").isEnabled).toBe(true);
});

test("only return order, problem or data to record do not open the options", async () => {
  const orderDataFields = [
    { key: "S", label: "Seal", type: "TEXT" as const, enterBeforeFinish: true },
  ];
  const possibleProblems = [{ code: "P" }];
  const { app } = await openDetail(
    [{ subOrderType: "LOAD", orderRetourOption: "YES", orderDataFields, possibleProblems }],
    { rights: ["ORDER.RETOUR_CREATE_OPTION"] },
  );
  expect(app.control("oderdetail-options").isEnabled).toBe(false);
});

// ---- Finishing

test.each<[what: string, answer: OrderCommandAnswer, leads: { toasts: string[]; front: string }]>([
  [
    "refused",
    { result: [{ code: 1, message: "Lane closed" }], resourceInformation: {} },
    { toasts: ["zib.finishNotPossible|Lane closed"], front: "detailorderdialog" },
  ],
  [
    "without a resource",
    { result: [{ code: 0 }] },
    { toasts: ["zib.resourceWithdrawn"], front: "logindialog" },
  ],
  [
    "with another order",
    { resourceInformation: { assignedOrders: [{ key: "9", nr: "9", status: "assigned" }] } },
    { toasts: ["zib.orderIsFinished"], front: "detailorderdialog" },
  ],
])("a finish that is answered %s", async (_, answer, { toasts, front }) => {
  const { backend, app } = await openDetail([{}]);
  backend.next(ResourceApi.finishOrder).answers(answer);
  await app.tap("orderdetail-complete");
  expect([app.toasts, app.front]).toEqual([toasts, front]);
  if (front === "detailorderdialog")
    expect(app.control("orderdetail-complete").isEnabled).toBe(true);
});

test("a resource that the office lets wait meanwhile waits after its finish", async () => {
  const { backend, app } = await openDetail([{}]);
  backend.resource!.wait = { reason: "GATE", position: "B1", remark: "", started: "" };
  await app.tap("orderdetail-complete");
  expect([app.toasts, app.front]).toEqual([[], "end-wait-dialog"]);
});

test.each<[rights: CabOptions["rights"], calls: number, front: string]>([
  [["ZIB.NO_AUTOMATIC_CALL"], 0, "assignedordersdialog"],
  [[], 1, "storage-dialog"],
])("after the last order, with %j", async (rights, calls, front) => {
  const { backend, app } = await openDetail([{ actionLabel: "DELIVER" }], {
    rights,
    change({ resources }) {
      resources[0]!.freeLoading = { options: [], type: "STORAGE" };
    },
  });
  await app.tap("orderdetail-complete");
  expect(app.toasts).toEqual(["zib.finishSuccessMessage.DELIVER"]);
  expect([backend.sent(ResourceApi.callOrder).length, app.front]).toEqual([calls, front]);
});

test("a finish that gets lost can be tried again, and so can one after a lost call", async () => {
  const { backend, app } = await openDetail([{}]);
  backend.next(ResourceApi.finishOrder).fails();
  await app.tap("orderdetail-complete");
  expect([app.toasts, app.front]).toEqual([["zib.serverError"], "detailorderdialog"]);
  backend.next(ResourceApi.callOrder).fails({ message: "Nobody there" });
  await app.tap("orderdetail-complete");
  expect([app.toasts, app.front]).toEqual([
    ["zib.orderIsFinished", "Nobody there"],
    "assignedordersdialog",
  ]);
});

test("who gets the next order though that answer was lost is not told to try again", async () => {
  const { backend, app } = await openDetail([{}]);
  backend.terminal.orders.push({ key: "7", nr: "7", status: "new" });
  backend.next(ResourceApi.callOrder).losesAnswer();
  await app.tap("orderdetail-complete");
  expect([app.toasts, app.title]).toEqual([["zib.orderIsFinished"], "7"]);
});

test("a finish that was carried out without an answer is repeated, and hits no other order", async () => {
  const { backend, app, finished } = await openDetail([{}, {}]);
  backend.next(ResourceApi.finishOrder).losesAnswer();
  await app.tap("orderdetail-complete");
  expect(app.toasts).toEqual(["bxl.connection.lost"]);
  await app.push("RESOURCEINFORMATION");
  await app.pass(70);
  expect(app.title).toBe("N1");
  await app.tap("orderdetail-complete");
  expect([app.toasts, app.title]).toEqual([["zib.orderIsFinished"], "N2"]);
  expect(finished()).toEqual([{ key: "1" }]); // the second time it was only answered
});

test("who works without a resource is not signed out", async () => {
  const { backend, app } = await openDetail([{}, {}]);
  await app.run(setLocalStorageValues({ needsResource: false }));
  backend.every(ResourceApi.getResourceInformation).answers(null);
  backend.next(ResourceApi.finishOrder).answers({ result: [{ code: 0 }] });
  await app.refresh();
  await app.tap("orderdetail-complete");
  expect([app.toasts, app.front]).toEqual([["zib.orderIsFinished"], "detailorderdialog"]);
});

test("the scans of a repeated finish do not count for the next step of the same order", async () => {
  const { backend, app, finished } = await openDetail([codes("MATERIAL", "ENDPOSITION")]);
  const accepted = { assignedOrders: [{ key: "1", nr: "N1", status: "assigned" as const }] };
  backend
    .next(ResourceApi.finishOrder)
    .answers({ result: [{ code: 0 }], resourceInformation: accepted })
    .losesAnswer();
  for (const code of ["MATERIAL", "ENDPOSITION", "ENDPOSITION"]) await app.scan(code);
  expect([app.toasts, app.title]).toEqual([["zib.orderIsFinished"], "N1"]);
  await app.scan("ENDPOSITION");
  expect(finished()).toHaveLength(1);
});

test("after a lost answer one scan repeats the finish; after a refusal all codes are scanned anew", async () => {
  const wanted = codes("MATERIAL", "ENDPOSITION");
  const { backend, app, finished } = await openDetail([wanted, wanted]);
  backend.next(ResourceApi.finishOrder).losesAnswer();
  for (const code of ["MATERIAL", "ENDPOSITION", "ENDPOSITION"]) await app.scan(code);
  expect([finished().length, app.title]).toEqual([1, "N2"]);
  backend.next(ResourceApi.finishOrder).answers({
    result: [{ code: 1, message: "Lane closed" }],
    resourceInformation: {},
  });
  for (const code of ["MATERIAL", "ENDPOSITION", "ENDPOSITION"]) await app.scan(code);
  expect([finished().length, app.title]).toEqual([2, "N2"]);
});

test("asked for the position, the same order is finished there", async () => {
  const { app, finished } = await openDetail([{ positionQuestion: "Is it free?", endSlot: 5 }, {}]);
  await app.tap("orderdetail-complete");
  expect([app.popover, app.toasts]).toEqual(["confirm-position-popover", []]);
  expect(app.controls("confirm-position-slot")).toEqual([]);
  await app.choose("confirm-position-select", "Lane B2");
  await app.tap("confirm-position-button");
  expect(finished()[1]).toEqual({ key: "1", confirmationKey: "1", alternativeTarget: "B2" });
  expect([app.toasts, app.title]).toEqual([["zib.orderIsFinished"], "N2"]);
});

const mileage = { key: "KM", label: "Mileage", type: "NUMBER", mandatory: true } as const;

test("another end counts for this finish alone, and for none when the user gives up", async () => {
  const { app, option, finished } = await openDetail([{ orderDataFields: [mileage] }, {}]);
  const endElsewhere = async (button: string) => {
    await option("changeendposition");
    await app.choose("end-position-select", "Lane A2");
    await app.tap(button);
  };
  await endElsewhere("interimpositionbutton");
  expect(app.popover).toBe("order-datafield-popover");
  await app.goBack();
  expect(finished()).toEqual([]);

  await endElsewhere("endpositionbutton");
  expect(app.control("order-datafield-dialog-save").isEnabled).toBe(false);
  await app.type("order-data-field-KM", 12);
  await app.tap("order-datafield-dialog-save");
  await app.tap("orderdetail-complete");
  expect(finished()).toEqual([
    {
      key: "1",
      alternativeTarget: "A2",
      lastStep: true,
      orderDataFields: [{ key: "KM", value: "12" }],
    },
    { key: "2" },
  ]);
});

test.each<[by: string, order: Partial<YardOrder>, scanned: string[], end: string | undefined]>([
  ["the order's own button", {}, [], "A2"],
  ["the code of the goods", codes("MATERIAL"), ["MATERIAL"], "A2"],
  [
    "those of the goods and of the planned end",
    codes("MATERIAL", "ENDPOSITION"),
    ["MATERIAL", "ENDPOSITION"],
    undefined,
  ],
])(
  "another end got no answer, and the user tries again with %s",
  async (_, order, scanned, end) => {
    const { backend, app, option, finished } = await openDetail([order, {}]);
    await option("changeendposition");
    await app.choose("end-position-select", "Lane A2");
    backend.next(ResourceApi.finishOrder).neverArrives();
    await app.tap("endpositionbutton");
    for (const code of scanned) await app.scan(code);
    if (!scanned.length) await app.tap("orderdetail-complete");
    expect([finished().at(-1)?.alternativeTarget, app.title]).toEqual([end, "N2"]);
  },
);

test("what was entered before the device slept does not finish the order at an end that nobody has read", async () => {
  const { backend, app, finished } = await openDetail([{ orderDataFields: [mileage] }, {}]);
  await app.tap("orderdetail-complete");
  await app.type("order-data-field-KM", 12);
  backend.change(({ orders }) => {
    orders[0]!.end = "B2";
  });
  const read = backend.next(ResourceApi.getAssignedOrders).holds();
  await app.sleep(600);
  await app.tapUnseen("order-datafield-dialog-save");
  read();
  await app.settle();
  expect([app.toasts, finished()]).toEqual([["zib.newEndPosition"], []]);
  await app.tap("orderdetail-complete");
  await app.type("order-data-field-KM", 12);
  await app.tap("order-datafield-dialog-save");
  expect([app.title, finished().length]).toEqual(["N2", 1]);
});

test.each<[where: string, planned: string, way: string[], end: string, button: string]>([
  [
    "another end",
    "B1",
    ["oderdetail-options", "changeendposition"],
    "Lane A2",
    "endpositionbutton",
  ],
  ["its exact end", "B", ["finish-and-set-endposition"], "Lane B1", "finish-order"],
])("whoever has chosen %s hears first what the office has changed meanwhile", async (...given) => {
  const [, planned, way, end, button] = given;
  const { backend, app, finished } = await openDetail([{ end: planned }, {}]);
  for (const id of way) await app.tap(id);
  await app.choose("end-position-select", end);
  backend.terminal.orders[0]!.end = "B2";
  backend.isReachable = false;
  await app.sleep(600);
  backend.isReachable = true;
  await app.tapUnseen(button);
  expect([app.toasts, finished()]).toEqual([[expect.stringMatching("zib.newEndPosition")], []]);
});

test("while the office's changes are read, the order's own button doesn't end it at its old place", async () => {
  const { backend, app, finished } = await openDetail([{}, {}]);
  await app.tap("oderdetail-options");
  await app.tap("changeendposition");
  await app.choose("end-position-select", "Lane A2");
  const answer = backend.every(ResourceApi.getAssignedOrders).holds();
  await app.push("RESOURCEINFORMATION");
  await app.tap("endpositionbutton");
  expect([app.popover, finished(), app.isLocked]).toEqual([undefined, [], true]);
  backend.heal(ResourceApi.getAssignedOrders);
  answer();
  await app.settle();
  expect([app.title, finished().length]).toEqual(["N2", 1]);
});

test("in the old style a scan finds the position, and a question follows", async () => {
  const { app, option, finished } = await openDetail([{}, {}], {
    flags: ["CHANGEENDPOSITIONTABLETOLDSTYLE", "FORCEPOSITIONSCANATCHANGEENDPOSITION"],
    // Its code begins with that of another one.
    change: ({ positions }) => positions.push({ code: "A21", gps: positions[0]!.gps }),
  });
  await option("changeendposition");
  const names = () => app.rows("available-positions").map((row) => row.inside("titleLeft"));
  expect(names()).not.toContain("Lane B1");
  await app.scan("lane");
  expect(app.popover).toBe("change-endposition-popover"); // several
  await app.scan("a2");
  expect([app.popover, app.front]).toEqual([undefined, "confirm-endposition-modal"]);
  await app.goBack();
  await app.tap("orderdetail-complete");
  await option("changeendposition");
  await app.scan("a2");
  await app.tap("confirm-interimposition-continue");
  expect(finished()).toEqual([
    { key: "1" },
    { key: "2", alternativeTarget: "A2", lastStep: false },
  ]);
});

test("where the end has to be scanned, the order ends at what the field says", async () => {
  const { app, option, finished } = await openDetail([codes("MATERIAL", "ENDPOSITION")], {
    flags: ["FORCEPOSITIONSCANATCHANGEENDPOSITION"],
  });
  await app.scan("MATERIAL");
  await option("changeendposition");
  const ends = () => [app.textIn("end-position-scan"), app.control("endpositionbutton").isEnabled];
  await app.scan("a2");
  await app.scan("nowhere");
  expect(ends()).toEqual(["", false]);
  await app.scan("a2");
  await app.type("end-position-scan", "b1");
  expect(ends()).toEqual(["b1", false]);
  expect(noteOf(app.control("endpositionbutton"))).toBe("scan.notSent|b1");
  await app.tap("end-position-scan-send");
  await app.tap("endpositionbutton");
  expect(finished()).toMatchObject([{ alternativeTarget: "B1" }]);
});

test("an order that ends in a block is finished at one of its lanes", async () => {
  const { app, finished } = await openDetail([{ end: "B", orderDataFields: [mileage] }, {}]);
  await app.tap("finish-and-set-endposition");
  await app.scan("b2.3");
  await app.tap("finish-order");
  await app.type("order-data-field-KM", 0);
  await app.tap("order-datafield-dialog-save");
  expect(finished()).toEqual([
    {
      key: "1",
      lastStep: true,
      alternativeTarget: "B2",
      alternativeSlot: 3,
      orderDataFields: [{ key: "KM", value: "0" }],
    },
  ]);
  expect([app.dialogs, app.title]).toEqual([["detailorderdialog"], "N2"]);
});

// ---- What happens beside

test("a push in the middle of a scan costs no code", async () => {
  const { backend, app, finished } = await openDetail([codes("MATERIAL", "ENDPOSITION"), {}]);
  await app.scan("MATERIAL");
  backend.change(({ orders }) => {
    orders[1]!.status = "cancelled";
  });
  await app.settle();
  await app.refresh();
  await app.scan("ENDPOSITION");
  expect(finished()[0]?.scannedCodes).toHaveLength(2);
});

test("the office sends the resource into a break", async () => {
  const { backend, app } = await openDetail([{}]);
  backend.change(({ resources }) => {
    resources[0]!.break = { reason: "LUNCH", started: "" };
  });
  await app.settle();
  expect(app.front).toBe("end-break-dialog");
});

test("a break that begins when the last order is taken away comes before the empty list", async () => {
  const { backend, app } = await openDetail([{}]);
  Object.assign(backend.terminal.orders[0]!, { status: "cancelled" });
  Object.assign(backend.resource!, { break: { reason: "LUNCH", started: "" } });
  await app.refresh(); // without a push: the connection was away
  expect(app.front).toBe("end-break-dialog");
});

test("a quantity goes out once, when it is confirmed", async () => {
  const { backend, app, option } = await openDetail([{ quantity: 12 }]);
  const sent = () => backend.sent(TransportOrderApi.changeQuantity).length;
  await option("changequantity-button");
  await app.tap("changequantity-input-confirm");
  expect(sent()).toBe(0); // still 12
  await option("changequantity-button");
  await app.type("changequantity-input-quantity", 1);
  await app.type("changequantity-input-quantity", 11);
  expect(sent()).toBe(0);
  await app.tap("changequantity-input-confirm");
  expect([sent(), app.toasts]).toEqual([1, ["zib.changeQuantity.successMessage"]]);
  expect(app.show("quantity")).toBe("11");
});

test("a trailer that somebody else was quicker to take is not taken, and another try may be", async () => {
  const { backend, app, option } = await openDetail([{ unit: "TRL-1" }], {
    rights: ["ZIB.TRAILER_CHANGE"],
  });
  const other = backend.terminal.units.find(({ key }) => key === "TRL-2")!;
  other.trailerStatus = "FREE";
  await option("orderdetail-change-trailer");
  expect(app.chosen("available-trailer")).toEqual(["TRL-1"]);
  other.trailerStatus = "COUPLED";
  await app.choose("available-trailer", "TRL-2");
  expect([app.toasts, app.chosen("available-trailer")]).toEqual([["TRL-2 is in use"], ["TRL-1"]]);
  other.trailerStatus = "FREE";
  await app.choose("available-trailer", "TRL-2");
  expect([app.popover, app.toasts]).toEqual([undefined, ["zib.changeTrailer.success"]]);
  expect(app.ribbon?.title).toBe("TRL-2");
});

test("a tour goes on at the next position, or stays where it is", async () => {
  const { backend, app } = await openDetail([{ collective: true }]);
  await app.tap("collective-order-next");
  await app.choose("select-end-position", "Lane A2");
  backend.next(TransportOrderApi.collectiveOrderNext).answers({ result: {} });
  await app.tap("collective-order-next-button");
  expect(app.toasts).toEqual(["zib.collective-order-next.error.notPossible"]);
  await app.tap("collective-order-next-button");
  expect(app.dialogs).toEqual(["detailorderdialog"]);
  expect(app.ribbon?.description).toContain("Lane A2");
});

test("an order that the office takes away does not just turn into its neighbour", async () => {
  const { backend, app } = await openDetail([{}, {}], { rights: ["ZIB.BREAK"] });
  await app.tapMenu();
  await app.tap("startbreak");
  await app.choose("selectbreakreason", "Lunch");
  await app.tap("start-break-button");
  expect(app.toasts).toEqual(["zib.breakLater"]);
  backend.change(({ orders }) => orders.shift());
  await app.push("RESOURCEINFORMATION");
  expect([app.toasts, app.title]).toEqual([["zib.noLongerAvailable|N1"], "N2"]);
});

test("a vehicle goes elsewhere while its driver loads it, or looks at the list: he is told", async () => {
  const { backend, app } = await openDetail([{ subOrderType: "LOAD" }, {}]);
  const move = (end: string) =>
    backend.change(({ orders }) => {
      orders[0]!.end = end;
    });
  move("B2");
  await app.tap("orderdetail-complete"); // he has read B1
  expect([app.toasts, app.title]).toEqual([["zib.orderIsLoaded", "zib.newEndPosition"], "N1"]);
  await app.tap("orderlist-button");
  move("A2");
  await app.push("RESOURCEINFORMATION");
  expect([app.front, app.toasts]).toEqual([
    "assignedordersdialog",
    ["zib.newEndPosition\nN1: Lane A1 → Lane A2"],
  ]);
  backend.change(({ orders }) => orders.shift());
  await app.push("RESOURCEINFORMATION");
  expect(app.toasts).toEqual(["zib.noLongerAvailable|N1"]);
  await app.goBack();
  expect([app.title, app.toasts]).toEqual(["N2", []]);
});

test.each<[what: string, change: (orders: YardOrder[]) => void, told: string]>([
  ["a new end", ([order]) => Object.assign(order!, { end: "B2" }), "zib.newEndPosition"],
  ["that the order is gone", (orders) => orders.shift(), "zib.noLongerAvailable|N1"],
])("whoever is quicker than his waking device reads of %s first", async (_, change, told) => {
  const { backend, app, finished } = await openDetail([{}, {}]);
  backend.change(({ orders }) => change(orders));
  const read = backend.next(ResourceApi.getAssignedOrders).holds();
  await app.sleep(3600);
  await app.tapUnseen("orderdetail-complete");
  const before = app.toasts;
  read();
  await app.settle();
  expect([[...before, ...app.toasts], finished()]).toEqual([[told], []]);
  // Once it has been read, nothing more is asked for that.
  await app.sleep(3600);
  backend.log.length = 0;
  await app.tap("orderdetail-complete");
  expect(backend.log[0]?.operation).toBe("finishOrder");
});

test("an order is finished though nobody could say first whether it has changed: no failure stands beside that", async () => {
  const { backend, app, finished } = await openDetail([{}, {}]);
  backend.next(ResourceApi.finishOrder).neverArrives();
  await app.tap("orderdetail-complete");
  backend.next(ResourceApi.getAssignedOrders).fails({ message: "Busy" });
  await app.tap("orderdetail-complete");
  expect([finished().length, app.toasts]).toEqual([1, ["zib.orderIsFinished"]]);
});

test("between two codes the driver hears of a new end, though no push has reached him", async () => {
  const { backend, app, finished } = await openDetail([codes("MATERIAL", "ENDPOSITION")]);
  await app.scan("MATERIAL");
  backend.change(({ orders }) => {
    orders[0]!.end = "B2";
  });
  await app.pass(61);
  expect(app.toasts).toEqual(["zib.newEndPosition"]);
  await app.scan("ENDPOSITION");
  expect(finished()).toHaveLength(1);
});

test("however often a code had to be read again, its order isn't done at an end that nobody has read", async () => {
  const { backend, app } = await openDetail([codes("MATERIAL"), {}]);
  for (const _ of ["once", "again"]) {
    backend.next(ResourceApi.finishOrder).neverArrives();
    await app.scan("MATERIAL");
  }
  backend.change(({ orders }) => {
    orders[0]!.end = "B2";
  });
  await app.scan("MATERIAL");
  expect([app.title, app.toasts.at(-1)]).toEqual(["N1", "zib.newEndPosition"]);
});

test("whoever pages on from an order without an answer hears what the office changes about the next one", async () => {
  const { backend, app } = await openDetail([{}, {}]);
  backend.next(ResourceApi.finishOrder).losesAnswer();
  await app.tap("orderdetail-complete");
  await app.tap("nextorderbutton");
  backend.change(({ orders }) => {
    orders[1]!.end = "B2";
  });
  await app.push("RESOURCEINFORMATION");
  expect([app.title, app.toasts.at(-1)]).toEqual(["N2", "zib.newEndPosition"]);
});
