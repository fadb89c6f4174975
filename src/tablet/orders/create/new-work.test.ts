import { expect, test } from "vitest";
import { setLocalStorageValues } from "#platform";
import { drive } from "#platform/testing/drive.ts";
import { TransportOrderApi } from "#services/orders/transport-order-api.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import type { AccessRight } from "#services/session/session.ts";
import { yard } from "#yard";
import {
  ChooseCreateOrderTypeDialog,
  CollectiveOrderStartDialog,
  PrioritizeOrderDialog,
  SelectOrderListsDialog,
  StandingOrderGroupSelectDialog,
} from "../../openers.ts";

async function cab(right: AccessRight, needsResource = true, ...more: AccessRight[]) {
  const backend = yard({ rights: [right, ...more] });
  const app = drive({ send: backend.send, rights: [right, ...more] });
  backend.onUpdate((entity, id) => void app.push(entity, id));
  await app.run(setLocalStorageValues({ needsResource }));
  const count = backend.terminal.orders.length;
  return { backend, app, created: () => backend.terminal.orders.slice(count) };
}

test("an order is created from the cab; only who works as a resource can take it himself", async () => {
  for (const needsResource of [true, false]) {
    const { app, created } = await cab("ZIB_TERMINAL_TAB_CREATE_ORDER", needsResource);
    await app.open(ChooseCreateOrderTypeDialog);
    await app.tap("create-work-order");
    await app.choose("end-position", "Lane B1");
    await app.choose("transport-type", "Move");
    expect(app.control("assign-self").isEnabled).toBe(needsResource);
    await app.tap(needsResource ? "assign-self" : "create");
    expect([app.dialogs, app.toasts]).toEqual([
      ["assignedordersdialog"],
      ["zib.create-order.success"],
    ]);
    expect(created()).toMatchObject([
      { start: "A1", end: "B1", status: needsResource ? "assigned" : "new" },
    ]);
  }
});

test("a collective order begins at the position that was chosen, or says that it can't", async () => {
  const { app, backend, created } = await cab("ZIB.COLLECTIVE_ORDER");
  await app.open(CollectiveOrderStartDialog);
  expect(app.control("collective-order-start-button").isEnabled).toBe(false);
  await app.choose("select-end-position", "Lane B1");
  backend.next(TransportOrderApi.collectiveOrderStart).answers({ result: {} }).losesAnswer();
  await app.tap("collective-order-start-button");
  await app.tap("collective-order-start-button");
  expect([app.front, app.toasts]).toEqual([
    "collective-order-start-dialog",
    ["zib.collective-order-start.error.notPossible"],
  ]);
  await app.choose("select-end-position", "Lane B2");
  await app.tap("collective-order-start-button");
  const order = created()[0]!;
  expect([app.dialogs, app.title, order.end]).toEqual([["detailorderdialog"], order.nr, "B2"]);
});

test("standing orders are created once, and a refusal leaves the user where he can try again", async () => {
  const { app, backend, created } = await cab(
    "ZIB.CALL_STANDINGORDERGROUP",
    true,
    "ZIB.SELFASSIGN_STANDINGORDERGROUP",
    "ZIB.ZJ.BEST_ORDER",
  );
  await app.open(StandingOrderGroupSelectDialog);
  await app.scan("SG-9");
  expect(app.toasts).toEqual(["zib.standingordergroup.select.toast.notfound"]);
  await app.scan("SG-1");
  expect(app.rows("standingorderlist")).toHaveLength(1);
  backend
    .next(ResourceApi.callStandingOrderGroup)
    .answers({ responsetype: "ERROR", message: "The buffer is empty" });
  await app.tap("standingordergroup-call");
  expect([app.front, app.toasts]).toEqual([
    "standingordergroup-call-dialog",
    ["The buffer is empty"],
  ]);
  backend.next(ResourceApi.callStandingOrderGroup).losesAnswer();
  await app.tap("standingordergroup-selfassign");
  expect([app.toasts.length, app.control("standingordergroup-call").isEnabled]).toEqual([1, false]);
  app.tapNow("standingordergroup-selfassign");
  app.tapNow("standingordergroup-call");
  await app.settle();
  expect(created()).toMatchObject([{ resource: "TRK-1" }]);
  expect(app.toasts).toEqual(["zib.standingordergroup.call.toast.createdAndAssigned"]);
  expect(app.front).toBe("detailorderdialog");
});

test("standing orders are created once: nobody could read what comes next, and their page was pulled", async () => {
  const { app, backend } = await cab("ZIB.CALL_STANDINGORDERGROUP");
  const before = backend.terminal.orders.length;
  await app.open(StandingOrderGroupSelectDialog);
  await app.scan("SG-1");
  backend.next(ResourceApi.getResourceInformation).losesAnswer();
  await app.tap("standingordergroup-call");
  await app.refresh();
  await app.tap("standingordergroup-call");
  expect(backend.terminal.orders).toHaveLength(before + 1);
});

test("standing orders that are called again an hour later are created again, though nobody could read the first", async () => {
  const { app, backend } = await cab("ZIB.CALL_STANDINGORDERGROUP");
  const before = backend.terminal.orders.length;
  for (const _ of [1, 2]) {
    await app.open(StandingOrderGroupSelectDialog);
    await app.scan("SG-1");
    backend.next(ResourceApi.getResourceInformation).losesAnswer();
    await app.tap("standingordergroup-call");
    await app.pass(3600);
  }
  expect(backend.terminal.orders).toHaveLength(before + 2);
});

test("an order that is scanned goes before the others", async () => {
  const { app, backend } = await cab("ZIB.PRIORITIZE_ORDER");
  await app.open(PrioritizeOrderDialog);
  await app.scan("1008");
  await app.scan("nothing");
  expect(app.toasts).toEqual(["No order fits nothing"]);
  expect(app.sounds).toEqual(["SUCCESS", "ERROR"]);
  expect(backend.terminal.orders.find(({ nr }) => nr === "1008")!.priority).toBe("HIGH");
});

test("an order is cancelled from the list, with its reason and with the backend's last word", async () => {
  const { app, backend } = await cab("ZIB.ORDER_LISTS");
  backend.change(({ orders }) => {
    for (const one of orders) if (one.resource) one.status = "completed";
    Object.assign(orders[3]!, { resource: "TRK-1", status: "assigned" });
  });
  await app.open(SelectOrderListsDialog);
  await app.tap("order-list-OWN");
  for (const refusal of ["The inspector is on his way", undefined]) {
    await app.tap("cancel");
    await app.choose("cancelreason", "Cannot be reached");
    if (refusal)
      backend.next(ResourceApi.cancelOrder).answers({ result: [{ code: 1, message: refusal }] });
    await app.tap("cancel-order-button");
    expect([app.popover, app.toasts]).toEqual([
      undefined,
      [refusal ? `zib.cancelNotPossible|${refusal}` : "zib.orderCancelSuccess|1004"],
    ]);
  }
});
