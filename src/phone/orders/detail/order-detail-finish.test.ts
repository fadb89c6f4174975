import { expect, test, vi } from "vitest";
import { setForeground } from "#platform/dialogs/input.ts";
import { Refusal } from "#platform/testing/script.ts";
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

vi.mock("../../openers.ts", async (original) =>
  (await import("#library/shell/testing/named-dialogs.ts")).namedDialogs(await original()),
);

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
    "refused in the server's words",
    { answers: { finishOrder: new Refusal("Lane B1 is closed") } },
    ["Lane B1 is closed"],
    "detailorderdialog",
  ],
  [
    "accepted from who works without a resource",
    { answers: { finishOrder: { result: [{ code: 0 }] } } },
    [done],
    "detailorderdialog",
  ],
  [
    "refused because a break has begun",
    {
      answers: {
        finishOrder: new Refusal("Too late"),
        getResourceInformation: { resourceStatus: "PAUSED" },
      },
    },
    ["Too late"],
    "EndBreakDialog",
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

test.each([
  ["in words", { result: [{ code: 1, message: "Gate 3" }] }],
  ["by the server", new Refusal("Gate 3")],
])("who is refused %s sees what the office has changed", async (_, finishOrder) => {
  const { app, orders } = await openDetail({ orders: [one, two], answers: { finishOrder } });
  orders[0] = { ...one, remark: "Now at gate 3" };
  await app.tap("complete");
  expect([app.show("remark"), app.control("complete").isEnabled]).toEqual(["Now at gate 3", true]);
});

test("a finish without an answer is repeated before the next order comes", async () => {
  const asking = { ...one, signatureFieldOption: "REQUIRED" as const };
  let isLost = true;
  const { app, backend, orders } = await openDetail({
    orders: [asking, two],
    answers: {
      finishOrder: () => {
        if (orders[0]?.key === "1") orders.shift(); // carried out, also without an answer
        return isLost ? new Refusal("No connection", true) : left([two]);
      },
    },
  });
  await app.tap("complete");
  await app.type("order-signature-field", "data:image/png;base64,~");
  await app.type("order-signature-textfield", "Ann");
  await app.tap("order-signature-dialog-save");
  expect([app.toasts, app.title]).toEqual([["No connection"], "N1"]);

  backend.log.length = 0;
  for (const entity of ["RESOURCEINFORMATION", "CALLORDER"]) await app.push(entity);
  await app.pass(130);
  setForeground(true);
  await app.settle();
  expect([app.title, backend.sent("getAssignedOrders"), backend.sent("callOrder")]).toEqual([
    "N1",
    [],
    [],
  ]);

  await app.tap("complete");
  isLost = false;
  await app.tap("complete");
  const ids = backend.log.flatMap((one) => (one.operation === "finishOrder" ? one.commandId : []));
  expect([new Set(ids).size, records(backend)[1]]).toEqual([1, records(backend)[0]]);
  expect(records(backend)[0]).toMatchObject({ key: "1", signature: "data:image/png;base64,~" });
  expect([app.toasts, app.title]).toEqual([[done], "N2"]);
});

test.each([
  ["getAssignedOrders", 1],
  ["getOperations", 2],
])(
  "loaded by a scan, then %s fails: the same scan again makes %i finishes",
  async (read, finishes) => {
    const load = {
      ...one,
      subOrderType: "LOAD" as const,
      confirmationCodes: codes(["M", "MATERIAL"]),
    };
    const { app, backend, orders } = await openDetail({
      orders: [load, two],
      flags: ["CALLORDEROPERATION"],
      answers: {
        getOperations: [],
        finishOrder: () => {
          orders[0] = { ...load, subOrderType: "UNLOAD" };
          return left([...orders]);
        },
      },
    });
    const answer = backend.answers[read];
    backend.answers[read] = new Refusal("Busy");
    await app.scan("M");
    expect(app.toasts).toEqual(["zib.orderIsLoaded", "Busy"]);
    backend.answers[read] = answer;
    await app.scan("M");
    const ids = backend.log.flatMap((one) =>
      one.operation === "finishOrder" ? one.commandId : [],
    );
    expect(new Set(ids).size).toBe(finishes);
  },
);

test("whoever signs on a device that has slept hears first where the order ends by now, and that once", async () => {
  const { app, backend, orders } = await openDetail({
    orders: [{ ...one, signatureFieldOption: "ENABLED" }, two],
  });
  await app.tap("complete");
  orders[0] = { ...orders[0]!, endName: "B2" };
  backend.hold("getAssignedOrders");
  await app.sleep(600);
  await app.tapUnseen("order-signature-dialog-save");
  backend.release("getAssignedOrders");
  await app.settle();
  expect([app.front, app.toasts, records(backend)]).toEqual([
    "order-signature-dialog",
    ["zib.newEndPosition\nN1: B2"],
    [],
  ]);
  backend.log.length = 0;
  await app.tap("order-signature-dialog-save");
  expect([backend.log[0]?.operation, app.toasts]).toEqual(["finishOrder", [done]]);
});

test("a device wakes before its line does: no order ends at an end that could not be read then", async () => {
  const { app, backend, orders } = await openDetail();
  const { getAssignedOrders } = backend.answers;
  orders[0] = { ...orders[0]!, endName: "B2" };
  backend.answers.getAssignedOrders = new Refusal("No connection", true);
  await app.sleep(600);
  backend.answers.getAssignedOrders = getAssignedOrders;
  await app.tapUnseen("complete");
  expect([app.toasts, records(backend)]).toEqual([["zib.newEndPosition"], []]);
  await app.tap("complete");
  expect(records(backend)).toHaveLength(1);
});

test("who asks for the orders himself after a lost answer sees how they stand", async () => {
  const { app, backend, orders } = await openDetail({
    answers: { finishOrder: new Refusal("No connection", true) },
  });
  await app.tap("complete");
  orders.shift();
  backend.answers["getAssignedOrders"] = new Refusal("No connection", true);
  await app.refresh();
  backend.answers["getAssignedOrders"] = () => [...orders];
  await app.push("RESOURCEINFORMATION");
  expect(app.title).toBe("N1");
  await app.refresh();
  expect(app.title).toBe("N2");
});

test.each([
  ["complete", "completeServiceOrder"],
  ["cancel", "cancelServiceOrder"],
])("a service order is ended once, although the answer got lost: %s", async (button, operation) => {
  const { app, backend, orders } = await openDetail({
    connectionType: "YZF",
    answers: { [operation]: new Refusal("No connection", true) },
  });
  await app.tap(button);
  orders.shift();
  await app.push("RESOURCEINFORMATION");
  expect([app.toasts, app.title]).toEqual([["No connection"], "N1"]);
  backend.answers[operation] = null;
  await app.tap(button);
  const [first, second] = backend.log.filter((one) => one.operation === operation);
  expect([second, app.title]).toEqual([first, "N2"]);
});

test("an empty place stays one, whatever is asked and read before the finish", async () => {
  const swap = {
    ...one,
    vehicleSwapOrder: { scanValues: ["X"] },
    checkLists: [{ nr: 1, code: "L", checkListState: "OPEN" as const, checkListItems: [] }],
  };
  const { app, backend, orders } = await openDetail({ orders: [swap, two] });
  await app.tap("vehicle-swap-disturbance");
  await app.tap("vehicle-swap-disturbance-empty-slot");
  orders[0] = { ...swap };
  await app.push("RESOURCEINFORMATION");
  await app.answer(true);
  expect(records(backend)).toMatchObject([
    { key: "1", vehicleSwapConfirmation: { type: "NOSWAPEMPTYSLOT" } },
  ]);
});

test("a refusal has no success beside it: the wrong vehicle stands there", async () => {
  const { app } = await openDetail({
    orders: [{ ...one, vehicleSwapOrder: { scanValues: ["X"] } }, two],
    answers: { cancelOrder: { result: [{ code: 1, message: "Too late" }] } },
  });
  await app.tap("vehicle-swap-disturbance");
  await app.tap("vehicle-swap-disturbance-wrong-vehicle");
  expect(app.toasts).toEqual(["zib.cancelNotPossible|Too late"]);
});

test("a load is checked before it is finished, also when it could not be read", async () => {
  const filled = {
    ...one,
    hasLoaditemInformation: true,
    endPosition: { code: "P", handlingUnit: "TRL" },
  };
  const { app, backend, orders } = await openDetail({
    orders: [filled, two],
    rights: ["ZIB.ORDER_LOADITEMS"],
    answers: { getLoadItem: new Refusal("Down") },
  });
  const mayFinish = () =>
    ["complete", "complete-and-report-full"].map((id) => app.control(id).isEnabled);
  expect(mayFinish()).toEqual([false, false]);
  for (const [status, isChecked] of [
    ["UNCHECKED", false],
    ["CHECK_OK", true],
  ]) {
    backend.answers["getLoadItem"] = { loaditems: [{ status }] };
    orders[0] = { ...filled };
    await app.refresh();
    expect(mayFinish()).toEqual([isChecked, isChecked]);
  }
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

test("an order whose end has no slot, told as 0, is finished where the backend asks about the place", async () => {
  const confirmation = { confirmationKey: "K", message: "There?" };
  const { app, backend } = await openDetail({
    orders: [{ ...one, endPosition: { code: "P" }, endSlot: 0 }, two],
    answers: { finishOrder: { result: [{ code: 0, confirmation }] } },
  });
  await app.tap("complete");
  backend.answers["finishOrder"] = left([two]);
  await app.tap("confirm-position-button");
  expect(records(backend).at(-1)).toEqual({
    key: "1",
    confirmationKey: "K",
    alternativeTarget: "P",
    scannedCodes: [],
  });
});

test("whoever ends an order elsewhere, behind a finish without an answer, hears of its new end, and then does", async () => {
  const { app, backend, orders } = await openDetail({
    orders: [one, two].map((each) => ({ ...each, endPosition: { code: "P" } })),
  });
  const { finishOrder } = backend.answers;
  backend.answers.finishOrder = new Refusal("No connection", true);
  await app.tap("complete");
  backend.answers.finishOrder = finishOrder;
  orders[0] = { ...orders[0]!, endName: "B2" };
  await app.tap("changeendposition");
  await app.scan("Q");
  await app.tap("endpositionbutton");
  expect(app.toasts).toEqual(["zib.newEndPosition\nN1: B2"]);
  await app.tap("endpositionbutton");
  expect(records(backend).at(-1)).toMatchObject({ key: "1", alternativeTarget: "Q" });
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

test("a question about check lists that the device has slept over is no answer for another end", async () => {
  const checkLists = [{ nr: 1, code: "L", checkListState: "OPEN" as const, checkListItems: [] }];
  const { app, backend, orders } = await openDetail({ orders: [{ ...one, checkLists }, two] });
  await app.tap("complete");
  orders[0] = { ...orders[0]!, endName: "B2" };
  backend.hold("getAssignedOrders");
  await app.sleep(600);
  await app.tapUnseen("confirmation-yes");
  backend.release("getAssignedOrders");
  await app.settle();
  expect([app.toasts, records(backend)]).toEqual([["zib.newEndPosition"], []]);
  await app.tap("complete");
  await app.answer(true);
  expect(records(backend)).toHaveLength(1);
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

test.each(["interimpositionbutton", "endpositionbutton"])(
  "another end got no answer (%s): whoever tries again with the order's own button means that end",
  async (button) => {
    const { app, backend } = await openDetail({
      orders: [{ ...one, endPosition: { code: "P" } }, two],
    });
    const { finishOrder } = backend.answers;
    backend.answers.finishOrder = new Refusal("No connection", true);
    await app.tap("changeendposition");
    await app.scan("Q");
    await app.tap(button);
    backend.answers.finishOrder = finishOrder;
    await app.tap("complete");
    const [lost, again] = records(backend);
    expect([again, app.title]).toEqual([lost, "N2"]);
    expect(again).toMatchObject({ key: "1", alternativeTarget: "Q" });
    await app.tap("complete");
    expect(records(backend).at(-1)).not.toHaveProperty("alternativeTarget");
  },
);

test("another end got no answer, and the office wants a new one: once that is heard, the order's own button means it", async () => {
  const { app, backend, orders } = await openDetail({
    orders: [{ ...one, endPosition: { code: "P" } }, two],
  });
  const { finishOrder } = backend.answers;
  backend.answers.finishOrder = new Refusal("No connection", true);
  await app.tap("changeendposition");
  await app.scan("Q");
  await app.tap("endpositionbutton");
  backend.answers.finishOrder = finishOrder;
  orders[0] = { ...orders[0]!, endName: "B2" };
  app.toasts;
  await app.tap("complete");
  expect([app.toasts, records(backend).length]).toEqual([["zib.newEndPosition"], 1]);
  await app.tap("complete");
  expect(records(backend).at(-1)).not.toHaveProperty("alternativeTarget");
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
