import { expect, test } from "vitest";
import { drive } from "#platform/testing/drive.ts";
import type { FreeLoadingOption } from "#services/orders/orders.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import type { AccessRight } from "#services/session/session.ts";
import { yard } from "#yard";
import { vin } from "../../../../yard/first/units.ts";
import type { Terminal } from "../../../../yard/terminal.ts";
import { AssignedOrdersDialog } from "../../openers.ts";

interface Choice {
  options?: FreeLoadingOption[];
  max?: number;
  rights?: AccessRight[];
  change?: (terminal: Terminal) => void;
}
const several: FreeLoadingOption[] = ["WITHSELECT", "WITHSCAN", "ALLOWMANUALSELECT"];

/** A driver without work has called orders, and may choose himself. */
async function choosing({
  options = several,
  max,
  rights = ["ZIB.AVAILABLE_ORDER.CANCEL_SELECTION", "ZIB.AVAILABLE_ORDER.CONFIRM_SELECTION"],
  change,
}: Choice = {}) {
  const backend = yard({
    rights,
    change(terminal) {
      terminal.orders[0]!.status = "cancelled";
      terminal.resources[0]!.freeLoading = { options, max };
      change?.(terminal);
    },
  });
  const app = drive({ send: backend.send, rights });
  backend.onUpdate((entity, id) => void app.push(entity, id));
  await app.open(AssignedOrdersDialog);
  await app.tap("assigned-orders-call-orders");
  expect(app.front).toBe("availableorders-dialog");
  const listed = () =>
    app.rows("availableorderslist").map(({ entry }) => (entry as { nr: string }).nr);
  const mark = (nr: string) => app.tick("available-order", listed().indexOf(nr));
  const badge = () => [app.show("count_selected"), app.control("count_selected").get("color")];
  const taken = () =>
    backend.sent(ResourceApi.assignSelf).map(({ assignSelfRequest }) => assignSelfRequest);
  return { backend, app, listed, mark, badge, taken };
}
const context = "FREE_LOADING";

test("a driver chooses two orders, by scan and by tap; somebody else is quicker with one of them", async () => {
  const { backend, app, mark, badge, taken } = await choosing({ max: 2 });
  await app.scan(vin(2));
  expect(badge()).toEqual(["+1/2", "light-green"]);
  await mark("1003");
  expect(badge()).toEqual(["+2/2", "dark-orange"]);
  await mark("1004");
  await app.scan(vin(4));
  expect(badge()).toEqual(["+2/2", "dark-orange"]);

  const lost = backend.terminal.orders.find(({ nr }) => nr === "1003")!;
  Object.assign(lost, { resource: "TRK-2", status: "assigned" });
  await app.tap("availableorders-select-load");
  expect(taken()).toEqual([
    { orderkey: "502", scanValue: vin(2), orderScanned: true, context },
    { orderkey: "503", scanValue: "", orderScanned: false, context },
  ]);
  expect(app.toasts).toEqual([
    "zib.subsetSelectedOrdersSuccess|1|2",
    "Order 1003 is assigned already",
  ]);
  expect([app.front, app.title]).toEqual(["detailorderdialog", "1002"]);
});

test("when an answer gets lost, the next press takes what is left, and nothing twice", async () => {
  const { backend, app, mark } = await choosing();
  for (const nr of ["1002", "1003", "1004"]) await mark(nr);
  backend.next(ResourceApi.assignSelf).waits(1);
  backend.next(ResourceApi.assignSelf).losesAnswer();
  await app.tap("availableorders-select-load");
  await app.pass(1);
  expect([app.toasts, app.front]).toEqual([["bxl.connection.lost"], "availableorders-dialog"]);
  await app.tap("availableorders-select-load");
  expect([app.toasts, app.front]).toEqual([
    ["zib.numberSelectedOrdersSuccess.plural|3"],
    "assignedordersdialog",
  ]);
});

test("marks go with what was confirmed, and with what the office has taken away", async () => {
  const { backend, app, listed, mark, badge } = await choosing();
  await mark("1002");
  await mark("1003");
  backend.terminal.orders[1]!.status = "cancelled";
  await app.refresh();
  expect(badge()).toEqual(["+1", "light-green"]);
  backend.terminal.orders[2]!.status = "cancelled";
  await app.tap("availableorders-select-load");
  expect([app.toasts.slice(-2), badge()[0]]).toEqual([
    ["zib.selectedOrdersFailed", "Order 1003 is cancelled already"],
    "0",
  ]);
  expect(listed()).not.toContain("1003");
});

test.each<[FreeLoadingOption[], tapped: boolean, scanned: boolean]>([
  [[], true, false],
  [["WITHSCAN"], false, true],
  [["WITHSCAN", "ALLOWMANUALSELECT"], true, true],
])("with %j an order is taken at once", async (options, tapped, scanned) => {
  const { app, taken } = await choosing({ options });
  expect(app.controls("scan-control")).toHaveLength(scanned ? 1 : 0);
  await app.tap("available-order");
  expect(taken()).toHaveLength(tapped ? 1 : 0);
  if (!tapped) await app.typeCode("scan-control", vin(2));
  expect(taken()).toEqual([
    { orderkey: "502", scanValue: tapped ? "" : vin(2), orderScanned: false, context },
  ]);
});

test("an order that is scanned may want to know something first", async () => {
  const { app, taken } = await choosing({
    options: ["WITHSCAN"],
    change({ orders }) {
      const seal = { key: "S", label: "Seal", type: "TEXT", subOrderType: "LOAD" } as const;
      Object.assign(orders[1]!, { subOrderType: "LOADUNLOAD", orderDataFields: [seal] });
    },
  });
  await app.scan(vin(2));
  await app.type("order-data-field-S", "A-7");
  await app.tap("order-datafield-dialog-save");
  expect(taken()).toEqual([
    {
      orderkey: "502",
      scanValue: vin(2),
      orderScanned: true,
      context,
      orderDataFields: [{ key: "S", value: "A-7" }],
    },
  ]);
});

test("who may take several, one after the other, ends the choice himself", async () => {
  const { app, listed } = await choosing({
    options: [],
    rights: ["ZIB.AVAILABLE_ORDER.FINISH_SELECTION"],
  });
  await app.tap("available-order");
  expect([app.toasts, app.front]).toEqual([["zib.orderAssigned"], "availableorders-dialog"]);
  expect(listed()).not.toContain("1002");
  await app.tap("availableorders-finish-load");
  expect([app.front, app.title]).toEqual(["detailorderdialog", "1002"]);
});

test("with the last order that the driver may have, the choice is over", async () => {
  const { app } = await choosing({ options: [], max: 2 });
  await app.tap("available-order");
  expect([app.front, app.title]).toEqual([
    "availableorders-dialog",
    "zib.availableOrderSelect|1/2",
  ]);
  await app.tap("available-order");
  expect(app.front).toBe("assignedordersdialog");
});
