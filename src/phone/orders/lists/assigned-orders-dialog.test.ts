import { expect, test, vi } from "vitest";
import { order } from "#library/orders/testing/samples.ts";
import { drive } from "#platform/testing/drive.ts";
import { Refusal, ScriptedBackend } from "#platform/testing/script.ts";
import type { ConfirmationCodeGroup, Order } from "#services/orders/orders.ts";
import type { AccessRight } from "#services/session/session.ts";
import { AssignedOrdersDialog } from "./assigned-orders-dialog.ts";

vi.mock("../../openers.ts", async (original) =>
  (await import("#library/shell/testing/named-dialogs.ts")).namedDialogs(await original()),
);

/** An order of that number, to be confirmed by these codes. */
const listed = (key: string, codes: Partial<Record<ConfirmationCodeGroup, string>> = {}): Order =>
  order({
    key,
    nr: `N${key}`,
    confirmationCodes: {
      codes: Object.entries(codes).map(([group, code]) => ({ group, code }) as never),
    },
  });

async function openList(
  orders: Order[],
  answers: Record<string, unknown> = {},
  rights: AccessRight[] = [],
) {
  const information = () => ({ resourceStatus: "BUSY", assignedOrders: [...orders] });
  const backend = new ScriptedBackend({
    getResourceInformation: information,
    getAssignedOrders: () => [...orders],
    getAssignedOrdersDialogConfig: {},
    callOrder: {},
    finishOrder: ({ finishOrderRequest }: { finishOrderRequest: { key: string }[] }) => {
      for (const { key } of finishOrderRequest)
        orders.splice(
          orders.findIndex((each) => each.key === key),
          1,
        );
      return { result: [{ code: 0 }], resourceInformation: information() };
    },
    ...answers,
  });
  const app = drive({
    send: backend.send,
    rights: ["ZIB.ZJ.EXTENDED_ASSIGNEDORDERS_DIALOG", ...rights],
  });
  const open = () => app.open(AssignedOrdersDialog, {});
  await open();
  return { app, backend, open };
}
const rowsOf = (app: Awaited<ReturnType<typeof openList>>["app"]) =>
  app.rows("assignedorderslist").map((row) => row.text("identifier"));

test("a place, then one order after the other there; the next list begins without a place", async () => {
  const { app, backend, open } = await openList([
    listed("1", { ENDPOSITION: "P", MATERIAL: "A" }),
    listed("2", { ENDPOSITION: "P", MATERIAL: "B" }),
    listed("3", { ENDPOSITION: "Q", MATERIAL: "A" }),
    listed("4", { ENDPOSITION: "P", MATERIAL: "C" }),
  ]);
  await app.scan("A");
  expect(app.toasts).toEqual(["bxl.actionScan.unknownValue"]);
  await app.scan("p");
  expect(app.toasts).toEqual(["zib.assigned-orders-dialog.message.positionConfirmd"]);
  expect(rowsOf(app)).toEqual(["N1", "N2", "N4"]);
  for (const code of ["b", "A"]) await app.scan(code);
  const sent = (key: string, code: string) => ({
    key,
    finishOrderRequest: [{ key, scannedCodes: [{ code, group: "MATERIAL", manual: false }] }],
  });
  expect(backend.sent("finishOrder")).toEqual([sent("2", "b"), sent("1", "A")]);

  await app.type("assignedorders-search", "N3");
  await app.scan("C");
  expect(backend.sent("finishOrder")).toHaveLength(2);
  await app.scan("P");
  await open();
  await app.scan("C");
  expect([backend.sent("finishOrder").length, rowsOf(app)]).toEqual([2, ["N3", "N4"]]);
});

test("of loads read in a row, the one that is refused can still be read when the next is finished", async () => {
  const { app, backend } = await openList(["1", "2"].map((key) => listed(key, { MATERIAL: key })));
  const { finishOrder } = backend.answers;
  backend.answers["finishOrder"] = () => {
    backend.answers["finishOrder"] = finishOrder;
    return new Refusal("Lane is closed");
  };
  app.scanNow("1");
  app.scanNow("2");
  await app.settle();
  expect([app.toasts, rowsOf(app)]).toEqual([["Lane is closed", "zib.orderIsFinished"], ["N1"]]);
});

test("a code that several orders share means the one in sight", async () => {
  const { app, backend } = await openList(
    ["1", "2", "3"].map((key) => listed(key, { MATERIAL: "A" })),
  );
  await app.type("assignedorders-search", "N2");
  await app.scan("A");
  expect(backend.sent("finishOrder")).toMatchObject([{ key: "2" }]);
});

const inList = { orderDisplayOptions: ["SHOWINLIST" as const] };
test.each<[what: string, before: Order[], after: Order[], front: string]>([
  ["that is new", [], [listed("1")], "OrderDetailDialog"],
  [
    "that is the last of several",
    [listed("1"), listed("2")],
    [listed("1")],
    "assignedordersdialog",
  ],
  ["that belongs in the list", [], [{ ...listed("1"), ...inList }], "assignedordersdialog"],
])("after a push a single order %s", async (_, before, after, front) => {
  const orders = [...before];
  const { app } = await openList(orders);
  orders.splice(0, orders.length, ...after);
  await app.push("RESOURCEINFORMATION");
  expect(app.front).toBe(front);
});

test("a tour is finished whole, also what the search hides, at another place if need be", async () => {
  const routeInformations = { name: "T", options: ["ALTERNATIVETARGET" as const] };
  const orders = ["1", "2"].map((key) => ({ ...listed(key), routeInformations }));
  const { app, backend } = await openList(
    orders,
    { getAlternativeTarget: { positions: [{ code: "Q" }] } },
    ["ZIB.ZJ.END_SLOT"],
  );
  await app.type("assignedorders-search", "N2");
  expect(rowsOf(app)).toEqual(["N2"]);
  await app.tap("assignedorders-alternative-target");
  await app.choose("end-position", "Q");
  await app.type("end-slot", 4);
  await app.tap("end-button");
  const elsewhere = { alternativeTarget: "Q", alternativeSlot: 4, lastStep: false };
  expect(backend.sent("finishOrder")).toEqual([
    { key: "1", finishOrderRequest: ["1", "2"].map((key) => ({ key, ...elsewhere })) },
  ]);
});

test("another place for a tour got no answer: whoever tries again with the tour's own button means that place", async () => {
  const routeInformations = { options: ["ALTERNATIVETARGET" as const] };
  const orders = ["1", "2"].map((key) => ({ ...listed(key), routeInformations }));
  const { app, backend } = await openList(orders, {
    getAlternativeTarget: { positions: [{ code: "Q" }, { code: "R" }] },
  });
  const { finishOrder } = backend.answers;
  backend.answers["finishOrder"] = new Refusal("No connection", true);
  for (const place of ["Q", "R", "R"]) {
    await app.tap("assignedorders-alternative-target");
    await app.choose("end-position", place);
    await app.tap("end-button");
  }
  backend.answers["finishOrder"] = finishOrder;
  await app.tap("assignedorders-finish-all");
  const [, second, ...again] = backend.log.filter(({ operation }) => operation === "finishOrder");
  expect(again).toEqual([second, second]);
  expect(backend.sent("finishOrder").at(-1)).toMatchObject({
    finishOrderRequest: ["1", "2"].map((key) => ({ key, alternativeTarget: "R" })),
  });
});

test.each<[what: string, then: string[], finished: object[], withdrawn: string]>([
  ["what is left of the tour", ["2", "3"], [{ key: "2" }, { key: "3" }], "N1"],
  ["nothing of the next tour", ["4", "5"], [], "N1, N2, N3"],
])(
  "at the place that its driver chooses ends %s, and he hears why",
  async (_, then, finished, withdrawn) => {
    const routeInformations = { name: "T", options: ["ALTERNATIVETARGET" as const] };
    const tour = (keys: string[]) => keys.map((key) => ({ ...listed(key), routeInformations }));
    const orders = tour(["1", "2", "3"]);
    const { app, backend } = await openList(orders, {
      getAlternativeTarget: { positions: [{ code: "Q" }] },
    });
    await app.tap("assignedorders-alternative-target");
    await app.choose("end-position", "Q");
    orders.splice(0, 3, ...tour(then));
    await app.push("RESOURCEINFORMATION");
    expect(app.toasts).toEqual([`zib.noLongerAvailable|${withdrawn}`]);
    await app.tap("end-button");
    const sent = backend.sent("finishOrder") as { finishOrderRequest: object[] }[];
    expect(sent.flatMap(({ finishOrderRequest }) => finishOrderRequest)).toMatchObject(finished);
  },
);

test("whoever chooses another place for his tour hears where the office sends it by now", async () => {
  const routeInformations = { name: "T", options: ["ALTERNATIVETARGET" as const] };
  const orders = ["1", "2"].map((key) => ({ ...listed(key), routeInformations }));
  const { app, backend } = await openList(orders, {
    getAlternativeTarget: { positions: [{ code: "Q" }] },
  });
  await app.tap("assignedorders-alternative-target");
  await app.choose("end-position", "Q");
  orders[1] = { ...orders[1]!, endName: "B2" };
  backend.hold("getAssignedOrders");
  await app.sleep(600);
  await app.tapUnseen("end-button");
  backend.release("getAssignedOrders");
  await app.settle();
  expect([app.toasts, backend.sent("finishOrder")]).toEqual([
    [expect.stringMatching(/^zib.newEndPosition\nN2: .*B2$/)],
    [],
  ]);
});

test("an order that the office adds to a stop is heard, or it would end with the others unseen", async () => {
  const tour = (...keys: string[]) =>
    keys.map((key) => ({ ...listed(key), routeInformations: {} }));
  const orders = tour("1", "2");
  const { app, open } = await openList(orders);
  expect([app.toasts, app.sounds]).toEqual([[], []]);
  orders.push(...tour("3"));
  await app.push("RESOURCEINFORMATION");
  expect([app.toasts, app.sounds]).toEqual([
    [expect.stringMatching(/^zib.pushMessage.orderAssigned.title\nN3: /)],
    ["ALERT"],
  ]);
  orders.push(...tour("6"));
  await open(); // he looks at all of them
  expect(app.sounds).toEqual([]);

  await app.tap("assignedorders-finish-all");
  orders.push(...tour("4", "5"));
  await app.push("RESOURCEINFORMATION");
  expect(app.sounds).toEqual([]);
});

test("what was known of a tour is not finished before it has been read again", async () => {
  const orders = [{ ...listed("1"), routeInformations: {} }];
  const { app, backend, open } = await openList(orders);
  backend.hold("getAssignedOrders");
  await open();
  expect([rowsOf(app), app.control("assignedorders-finish-all").isEnabled]).toEqual([
    ["N1"],
    false,
  ]);
  backend.release("getAssignedOrders");
  await app.settle();
  expect(app.control("assignedorders-finish-all").isEnabled).toBe(true);
});

test("a tour whose finish got no answer is finished again, not the next one", async () => {
  const tour = (...keys: string[]) =>
    keys.map((key) => ({ ...listed(key), routeInformations: {} }));
  const orders = tour("1", "2");
  const { app, backend } = await openList(orders, {
    finishOrder: () => {
      orders.splice(0, 2, ...tour("3", "4"));
      return new Refusal("No connection", true);
    },
  });
  await app.tap("assignedorders-finish-all");
  await app.push("RESOURCEINFORMATION");
  expect([app.toasts, rowsOf(app)]).toEqual([["No connection"], ["N1", "N2"]]);
  await app.tap("assignedorders-finish-all");
  const [first, second] = backend.log.filter(({ operation }) => operation === "finishOrder");
  expect(second).toEqual(first);
});

test("a unit is not unloaded by a scan before it has been loaded", async () => {
  const half = (key: string, subOrderType: "LOAD" | "UNLOAD", place: string) => ({
    ...listed(key, {
      [subOrderType === "LOAD" ? "STARTPOSITION" : "ENDPOSITION"]: place,
      MATERIAL: "U",
    }),
    nr: "N1",
    subOrderType,
  });
  const { app, backend } = await openList([half("1", "LOAD", "P"), half("2", "UNLOAD", "Q")]);
  for (const code of ["Q", "U"]) await app.scan(code);
  expect(backend.sent("finishOrder")).toEqual([]);
});

test.each<[what: string, result: object[], toast: string, reads: number]>([
  [
    "all refused",
    [
      { code: 1, message: "A" },
      { code: 2, message: "B" },
    ],
    "zib.finishNotPossible|A\nB",
    1,
  ],
  ["one refused", [{ code: 0 }, { code: 2, message: "B" }], "zib.finishNotPossible|B", 1],
  ["all loaded", [{ code: 0 }, { code: 0 }], "zib.orderIsLoaded", 1],
  [
    "asked for the position",
    [{ code: 0, confirmation: { confirmationKey: "K", message: "There?" } }],
    "zib.finishNotPossible|There?",
    1,
  ],
])("two orders at once: %s", async (_, result, toast, reads) => {
  const orders = ["1", "2"].map((key) => ({
    ...listed(key),
    subOrderType: "LOAD" as const,
    routeInformations: {},
  }));
  const { app, backend } = await openList(orders, {
    finishOrder: { result, resourceInformation: { assignedOrders: orders } },
  });
  backend.log.length = 0;
  await app.tap("assignedorders-finish-all");
  expect([app.toasts, backend.sent("getAssignedOrders").length]).toEqual([[toast], reads]);
});

test("pulling an empty list calls an order and opens it", async () => {
  const orders: Order[] = [];
  const { app } = await openList(orders, { callOrder: () => void orders.push(listed("7")) }, [
    "ZIB.NO_AUTOMATIC_CALL",
  ]);
  await app.push("RESOURCEINFORMATION");
  expect(app.front).toBe("assignedordersdialog");
  await app.refresh();
  expect([app.front, app.title]).toEqual(["OrderDetailDialog", '{"orderKey":"7"}']);
});

test("many new ends are told in a few lines, or the list that shows them would be hidden", async () => {
  const orders = ["1", "2", "3", "4", "5"].map((key) => listed(key));
  const { app } = await openList(orders);
  for (const [index, one] of orders.entries()) orders[index] = { ...one, endName: "B2" };
  await app.refresh();
  const lines = ["1", "2", "3"].map((key) => expect.stringMatching(`^N${key}: .*B2$`));
  expect(app.toasts[0]!.split("\n")).toEqual(["zib.newEndPosition", ...lines, "+2"]);
});
