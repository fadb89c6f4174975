import { expect, test, vi } from "vitest";
import { order } from "#library/orders/testing/samples.ts";
import { setLocalStorageValues } from "#platform";
import { drive } from "#platform/testing/drive.ts";
import { Refusal, ScriptedBackend } from "#platform/testing/script.ts";
import type { Order, OrderCommandAnswer } from "#services/orders/orders.ts";
import type { AccessRight } from "#services/session/session.ts";
import { OrderDetailDialog, type OrderDetailParameters } from "./order-detail-dialog.ts";

vi.mock("../../openers.ts", async (original) =>
  (await import("#library/shell/testing/named-dialogs.ts")).namedDialogs(await original()),
);

const [one, two, three] = ["1", "2", "3"].map((key) => order({ key, nr: `N${key}` })) as [
  Order,
  Order,
  Order,
];
const codes = (...all: [code: string, group: string][]) => ({
  codes: all.map(([code, group]) => ({ code, group }) as never),
});

interface World {
  orders?: Order[];
  answers?: Record<string, unknown>;
  rights?: AccessRight[];
  flags?: string[];
  stored?: Record<string, unknown>;
  parameters?: OrderDetailParameters;
}
/** The orders can be changed while the dialog is open; an accepted finish takes the order out. */
async function openDetail({
  orders = [one, two, three],
  answers = {},
  rights,
  flags,
  stored = {},
  parameters = {},
}: World = {}) {
  const information = () => ({ resourceStatus: "BUSY", assignedOrders: [...orders] });
  const backend = new ScriptedBackend({
    getResourceInformation: information,
    getAssignedOrders: () => [...orders],
    getOrderCompleteButtonDelay: { duration: 0 },
    getAllPositions: [{ code: "P" }, { code: "Q" }],
    finishOrder: ({ key }: { key: string }) => {
      orders.splice(
        orders.findIndex((each) => each.key === key),
        1,
      );
      return { result: [{ code: 0 }], resourceInformation: information() };
    },
    callOrder: {},
    logout: null,
    ...answers,
  });
  const app = drive({ send: backend.send, rights, flags });
  await app.run(setLocalStorageValues(stored));
  await app.open(OrderDetailDialog, parameters);
  return { app, backend, orders };
}
const records = (backend: ScriptedBackend) =>
  backend
    .sent("finishOrder")
    .flatMap((request) => (request as { finishOrderRequest: object[] }).finishOrderRequest);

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
  expect([app.title, app.subTitle, app.controls("complete")]).toEqual([
    "N2",
    "zib.orderDetailHeaderSubtitle|2|3",
    [],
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
  backend.log.length = 0;
  await app.push("RESOURCEINFORMATION");
  expect(backend.sent("getAssignedOrders")).toEqual([]);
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

// ---- Finishing

const left = (assignedOrders: Order[], more: object = {}): OrderCommandAnswer => ({
  result: [{ code: 0 }],
  resourceInformation: { resourceStatus: "BUSY", assignedOrders, ...more },
});
const none = left([], { resourceStatus: "FREE" });
const called = (type?: string) => ({
  finishOrder: none,
  callOrder: {
    resourceInformation: { resourceStatus: "SELECTION", selectionInformation: { type } },
  },
});
const done = "zib.orderIsFinished";
test.each<[what: string, world: World, toasts: string[], front: string]>([
  [
    "refused",
    { answers: { finishOrder: { result: [{ code: 1, message: "No" }] } } },
    ["zib.finishNotPossible|No"],
    "detailorderdialog",
  ],
  [
    "lost",
    { answers: { finishOrder: new Refusal("x") } },
    ["zib.serverError"],
    "detailorderdialog",
  ],
  ["answered with nothing", { answers: { finishOrder: null } }, [done], "detailorderdialog"],
  [
    "followed by a break",
    { answers: { finishOrder: left([two], { resourceStatus: "PAUSED" }) } },
    [done],
    "EndBreakDialog",
  ],
  [
    "followed by a wait",
    { answers: { finishOrder: left([two], { resourceStatus: "WAITING" }) } },
    [done],
    "EndWaitDialog",
  ],
  [
    "the last one of a driver who calls none",
    { answers: { finishOrder: none }, rights: ["ZIB.NO_AUTOMATIC_CALL"] },
    [done],
    "start-dialog",
  ],
  ["followed by a choice", { answers: called() }, [done], "FreeLoadOrdersDialog"],
  ["followed by storing", { answers: called("STORAGE") }, [], "StorageDialog"],
  ["followed by a scan of units", { answers: called("MOVE") }, [], "AssignOrderScanHuDialog"],
  [
    "the last one while nobody answers the call",
    { answers: { finishOrder: none, callOrder: new Refusal("down") } },
    ["down", done],
    "detailorderdialog",
  ],
  [
    "free of any delay",
    { answers: { getOrderCompleteButtonDelay: null } },
    [done],
    "detailorderdialog",
  ],
  [
    "answered with words",
    { answers: { finishOrder: { message: "Ask the office" } } },
    ["Ask the office"],
    "detailorderdialog",
  ],
  [
    "the last one before the logout",
    { answers: { finishOrder: {} }, stored: { "logout.request": true } },
    ["zib.noResourceAndLogoutRequest"],
    "logindialog",
  ],
])("a finish that is %s", async (_, world, toasts, front) => {
  const { app } = await openDetail(world);
  await app.tap("complete");
  expect([app.toasts, app.front, app.errors]).toEqual([toasts, front, []]);
  if (front === "detailorderdialog") expect(app.control("complete").isEnabled).toBe(true);
});

test("a unit is reported full after the finish that fills it, not after a refusal or a question", async () => {
  const filled = { ...one, endPosition: { code: "P", handlingUnit: "TRL" } };
  const answers = {
    finishOrder: { result: [{ code: 1 }] } as unknown,
    setHandlingUnitFull: null,
  };
  const { app, backend } = await openDetail({ orders: [filled, two], answers });
  await app.tap("complete-and-report-full");
  const confirmation = { confirmationKey: "K", message: "There?" };
  const asking = { result: [{ code: 0, confirmation }] };
  backend.answers["finishOrder"] = asking;
  await app.tap("complete-and-report-full");
  expect([app.popover, backend.sent("setHandlingUnitFull")]).toEqual([
    "confirm-position-popover",
    [],
  ]);
  await app.goBack();
  backend.answers["finishOrder"] = { message: "Ask the office" };
  await app.tap("complete-and-report-full");
  expect(backend.sent("setHandlingUnitFull")).toEqual([]);
  void app.toasts;

  backend.answers["finishOrder"] = asking;
  await app.tap("complete-and-report-full");
  backend.answers["finishOrder"] = left([two]);
  await app.choose("confirm-position-select", "Q");
  await app.tap("confirm-position-button");
  expect(records(backend).at(-1)).toMatchObject({ confirmationKey: "K", alternativeTarget: "Q" });
  expect(backend.sent("setHandlingUnitFull")).toEqual([{ key: "TRL" }]);
  expect(app.toasts).toEqual(["zib.orderIsFinishedReportedFull"]);
});

test("an open check list asks first; whoever declines can finish later", async () => {
  const checkLists = [{ nr: 1, code: "L", checkListState: "OPEN" as const, checkListItems: [] }];
  const { app, backend } = await openDetail({ orders: [{ ...one, checkLists }, two] });
  await app.tap("complete");
  await app.answer(false);
  expect(records(backend)).toEqual([]);
  await app.tap("complete");
  await app.answer(true);
  expect([records(backend).length, app.title]).toEqual([1, "N2"]);
});

test("an order ends elsewhere: for good, or only until somebody goes on", async () => {
  const endPosition = { code: "P" };
  const { app, backend } = await openDetail({
    orders: [one, two, three].map((each) => ({ ...each, endPosition })),
    rights: ["ZIB.ZJ.END_SLOT"],
  });
  for (const [button, ...told] of [
    ["interimpositionbutton", "zib.setInterimPositionMessage"],
    ["endpositionbutton", done, "zib.setEndPositionMessage"],
  ]) {
    await app.tap("changeendposition");
    await app.scan("Q-3");
    await app.tap(button!);
    expect(app.toasts).toEqual(told);
  }
  const elsewhere = { alternativeTarget: "Q", alternativeSlot: 3 };
  expect(records(backend)).toEqual([
    { key: "1", ...elsewhere, lastStep: false },
    { key: "2", ...elsewhere, lastStep: true },
  ]);
});

test("each page asks for what comes after it, and what was entered goes out once", async () => {
  const asking = {
    ...one,
    additionalFields: [{ code: "KM", label: "km", mandatory: true }],
    orderDataFields: [{ key: "D", label: "D", type: "TEXT" as const }],
    orderRetourOption: "YES",
    signatureFieldOption: "REQUIRED" as const,
    refuelingInstruction: { full: true },
  };
  const { app, backend } = await openDetail({ orders: [asking, two] });
  await app.tap("complete");
  expect([app.front, app.control("complete").isEnabled]).toEqual(["completeInfo", false]);
  await app.type("KM", "17");
  await app.tap("complete");
  await app.type("order-data-field-D", "x");
  await app.tap("order-datafield-dialog-save");
  await app.tap("order-retour-button-create-retour");
  expect(app.dialogs).toEqual([
    "detailorderdialog",
    "completeInfo",
    "order-datafield-dialog",
    "order-retour-input-dialog",
  ]);
  await app.scan("TRL-9");
  expect(records(backend)).toEqual([
    {
      key: "1",
      scannedCodes: [],
      additionalFields: [{ code: "KM", value: "17" }],
      orderDataFields: [{ key: "D", value: "x" }],
      orderRetour: "CREATE",
      orderRetourScan: "TRL-9",
    },
  ]);
  expect([app.dialogs, app.title]).toEqual([["detailorderdialog"], "N2"]);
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
