import { expect, test } from "vitest";
import { drive } from "#platform/testing/drive.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import { ShuttleApi } from "#services/shuttle-api.ts";
import { yard } from "#yard";
import { PerformShuttleRouteDialog } from "./perform-shuttle-route-dialog.ts";
import { SelectShuttleRouteDialog } from "./select-shuttle-route-dialog.ts";
import { finishPosition, shuttleRouteText, shuttlesForPosition } from "./shuttle-route.ts";

const [a, b, c] = ["A", "B", "C"].map((code) => ({ code })) as [
  { code: string },
  { code: string },
  { code: string },
];
const route = { key: "R", name: "Ring", positions: [a, b, c], shuttles: [] };
const order = { startPosition: a, endPosition: c } as never;

test.each([
  ["the next stop", { route, position: a }, [], {}, "A → B"],
  ["after the last one the first", { route, position: c }, [], {}, "C → A"],
  ["nowhere from outside the route", { route, position: { code: "X" } }, [], {}, "X"],
  ["where its order ends", { route, position: a }, [order], {}, "A → C"],
  ["where the user says", { route, position: a }, [order], b, "A → B"],
  ["nothing without a position", { route }, [], b, ""],
])("a shuttle goes to %s", (_, current, orders, destination, line) => {
  expect(shuttleRouteText(current, orders, destination)).toBe(line);
  const end = finishPosition(current, orders, destination)?.code;
  if (line) expect(end).toBe(line.split(" → ")[1]);
});

test("offered are free shuttles at the position, and the user's own wherever it is", () => {
  const shuttles = [
    { key: "own", currentPosition: c },
    { key: "free", shuttleStatus: "FREE", currentPosition: a },
    { key: "elsewhere", shuttleStatus: "FREE", currentPosition: b },
    { key: "taken", shuttleStatus: "STARTED", currentPosition: a },
  ] as const;
  const all = { ...route, shuttles: [...shuttles] };
  const keys = (...[current, position]: [unknown, unknown]) =>
    shuttlesForPosition(all, current as never, position as never).map(({ key }) => key);
  expect(keys({ shuttle: shuttles[0] }, a)).toEqual(["own", "free"]);
  expect(keys(null, a)).toEqual(["free"]);
  expect(keys(null, undefined)).toEqual([]);
});

/** SH-1 stands at S1 of the ring S1, V1, D1, Y2, where an order to V1 waits. */
async function driver({ isOnRoute = true } = {}) {
  const rights = ["ZIB.SELECT-SHUTTLE-ROUTE"] as const;
  const backend = yard({
    resource: "TRK-2",
    rights: [...rights],
    change({ shuttles: [first] }) {
      if (isOnRoute) Object.assign(first!, { route: "RING", resource: "TRK-2" });
    },
  });
  const app = drive({ send: backend.send, rights });
  const places = () => backend.terminal.shuttles.map(({ position }) => position);
  const finished = () => backend.sent(ShuttleApi.finishShuttle).map((one) => one.shuttleRequest);
  if (isOnRoute) await app.open(PerformShuttleRouteDialog);
  return { backend, app, places, finished };
}

test("whoever drives no shuttle yet chooses route, position and shuttle first", async () => {
  const { app, backend } = await driver({ isOnRoute: false });
  await app.open(PerformShuttleRouteDialog);
  expect(app.dialogs).toEqual(["select-shuttle-route-dialog"]);
  await app.choose("select-route", "Parts ring");
  expect(app.offered("select-position")).toEqual(["S1", "V1", "D1", "Y2"]);
  expect(app.offered("select-shuttle")).toEqual([]);
  await app.choose("select-position", "S1");
  await app.choose("select-shuttle", "SH-1");
  await app.choose("select-position", "D1");
  expect(app.textIn("select-shuttle")).toBe("");
  expect(app.control("select-shuttle-route-save").isEnabled).toBe(false);
  await app.choose("select-shuttle", "SH-2");
  await app.tap("select-shuttle-route-save");
  expect(app.toasts).toEqual(["zib.select-shuttle-route.dialog.toast.succes"]);
  expect(backend.terminal.shuttles[1]).toMatchObject({ route: "RING", resource: "TRK-2" });

  await app.open(SelectShuttleRouteDialog);
  const chosen = () => ["route", "position", "shuttle"].map((one) => app.textIn(`select-${one}`));
  expect(chosen()).toEqual(["Parts ring", "D1", "SH-2"]);
  await app.choose("select-route", "Dock line");
  expect(chosen()).toEqual(["Dock line", "", ""]);
  await app.choose("select-route", "Parts ring");
  expect(chosen()).toEqual(["Parts ring", "D1", "SH-2"]);
});

test("the shuttle goes round: start, arrive, start again, also past the last position", async () => {
  const { app, places } = await driver();
  const passed: (string | undefined)[] = [];
  for (let stop = 0; stop < 5; stop++) {
    passed.push(app.ribbon?.description);
    await app.tap("start-shuttle");
    await app.tap("arrive-shuttle");
  }
  expect(passed).toEqual(["S1 → V1", "V1 → D1", "D1 → Y2", "Y2 → S1", "S1 → V1"]);
  expect(places()[0]).toBe("V1");
  expect([app.toasts, app.errors]).toEqual([[], []]);
});

test("no button can be tapped before route, resource and orders are known; it keeps its place while they are read again", async () => {
  const { app, backend, finished } = await driver();
  const buttons = () => ["start-shuttle", "arrive-shuttle"].flatMap((id) => app.controls(id));
  const free = () => buttons().flatMap(({ id, isEnabled }) => (isEnabled ? id! : []));
  for (const late of [
    () => backend.next(ShuttleApi.getCurrentShuttleRoute),
    () => backend.next(ResourceApi.getResourceInformation),
    () => backend.next(ResourceApi.getAssignedOrders),
  ]) {
    late().waits(5);
    await app.tap(free()[0]!);
    expect([buttons().length, free()]).toEqual([1, []]);
    await app.pass(5);
    expect(free()).toHaveLength(1);
  }
  await app.tapAgain(free()[0]!);
  expect(finished()).toEqual([{ position: "V1", shuttle: "SH-1" }]);
});

test("another destination counts for this run alone, also when the answer to the arrival is lost", async () => {
  const { app, backend, finished } = await driver();
  await app.tap("start-shuttle");
  app.openContextMenu();
  await app.chooseEntry("update-shuttle");
  expect([app.textIn("update-select-position"), app.control("button-update").isEnabled]).toEqual([
    "S1",
    false,
  ]);
  await app.choose("update-select-position", "D1");
  await app.push("RESOURCEINFORMATION");
  await app.tap("button-update");
  expect([app.front, app.ribbon?.description]).toEqual(["perform-shuttle-route-dialog", "S1 → D1"]);
  backend.next(ShuttleApi.finishShuttle).losesAnswer();
  await app.tap("arrive-shuttle");
  expect(app.ribbon?.description).toBe("S1 → D1");
  await app.tap("arrive-shuttle");
  expect(app.ribbon?.description).toBe("D1 → Y2");
  await app.tap("start-shuttle");
  await app.tap("arrive-shuttle");
  expect(finished().map(({ position }) => position)).toEqual(["D1", "Y2"]);
});

test("what the office has changed is refused once, and the button then fits what holds", async () => {
  const { app, backend } = await driver();
  await app.tap("start-shuttle");
  backend.change(({ shuttles: [shuttle], orders }) => {
    Object.assign(shuttle!, { started: undefined, position: "V1" });
    for (const one of orders) if (one.shuttle) one.status = "completed";
  });
  await app.tap("arrive-shuttle");
  expect(app.toasts).toEqual(["Shuttle SH-1 has not been started", "zib.noLongerAvailable|1005"]);
  await app.tap("start-shuttle");
  expect(app.ribbon?.description).toBe("V1 → D1");
});

test("under way the driver hears of another end, and of an order that was withdrawn while the device slept", async () => {
  const { app, backend } = await driver();
  await app.tap("start-shuttle");
  const order = backend.terminal.orders.find(({ shuttle }) => shuttle)!;
  order.end = "D1";
  await app.push("RESOURCEINFORMATION");
  expect([app.ribbon?.description, app.toasts]).toEqual([
    "S1 → D1",
    ["zib.newEndPosition\n1005: Shelf 1 → Dock 1"],
  ]);
  order.status = "cancelled";
  await app.sleep(600);
  expect([app.toasts, app.sounds]).toEqual([["zib.noLongerAvailable|1005"], ["ALERT", "ALERT"]]);
});

test("when the connection breaks behind the start, the button reads again what holds, and nothing else", async () => {
  const { app, backend } = await driver();
  // It is read again by itself, at once and a second later.
  for (const _ of [1, 2, 3]) backend.next(ShuttleApi.getCurrentShuttleRoute).losesAnswer();
  await app.tap("start-shuttle");
  expect(app.controls("start-shuttle")).toEqual([]);
  await app.tap("refresh-shuttle-route");
  await app.tap("arrive-shuttle");
  expect(app.ribbon?.description).toBe("V1 → D1");
});

test("without any place to go the shuttle can't arrive", async () => {
  const { app, backend } = await driver();
  await app.tap("start-shuttle");
  backend.next(ResourceApi.getAssignedOrders).answers([]);
  backend.next(ShuttleApi.getCurrentShuttleRoute).answers({
    route,
    shuttle: { key: "SH-1" },
    position: { code: "X" },
  });
  await app.refresh();
  expect([app.control("arrive-shuttle").isEnabled, app.ribbon?.description]).toEqual([false, "X"]);
});
