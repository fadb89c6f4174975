import { expect, test } from "vitest";
import { drive } from "#platform/testing/drive.ts";
import { ShuttleApi } from "#services/shuttle-api.ts";
import { yard } from "#yard";
import { order } from "../../../yard/first/orders.ts";
import { ShuttleMenuDialog } from "./shuttle-menu-dialog.ts";

/** Two ramps have one name. From S1 two orders wait for them, from S2 one, from D1 none. */
async function driver() {
  const rights = ["ZIB.SHUTTLE"] as const;
  const backend = yard({
    resource: "TRK-2",
    rights: [...rights],
    change(terminal) {
      const { gps } = terminal.positions[0]!;
      for (const code of ["N1", "N2"]) terminal.positions.push({ code, name: "Ramp", gps });
      terminal.orders = [
        order({ key: "1", start: "S1", end: "N1" }),
        order({ key: "2", start: "S1", end: "V1" }),
        order({ key: "3", start: "S2", end: "N2" }),
      ];
    },
  });
  const app = drive({ send: backend.send, rights });
  await app.open(ShuttleMenuDialog);
  const start = async (name: string, position: string) => {
    await app.tap("start-shuttle");
    await app.type("shuttle-name", name);
    await app.choose("start-position", position);
    await app.tap("start-shuttle");
  };
  const listed = () =>
    app
      .controls("started-shuttle")
      .map((row) => ["title", "identifier", "subTitle"].map((part) => row.text(part as never)));
  return { backend, app, start, listed };
}

test("shuttles are started under a name, found by it or by where they go, and finished there", async () => {
  const { backend, app, start, listed } = await driver();
  await start(" Big one ", "Shelf 1");
  expect([app.dialogs, app.toasts]).toEqual([["shuttle-menu-dialog"], ["zib.shuttle.created"]]);
  await start("Small one", "Shelf 2");
  await start("Empty one", "Dock 1");
  await app.tap("finish-shuttle");
  expect(listed()).toEqual([
    ["Big one", "zib.shuttle.orders|2", "Shelf 1 -> ..."],
    ["Small one", "zib.shuttle.order|1", "Shelf 2 -> Ramp"],
    ["Empty one", "zib.shuttle.orders|0", "Dock 1 -> "],
  ]);
  await app.type("shuttle-search", "small");
  expect(listed()).toEqual([]);
  await app.type("shuttle-search", "S");
  expect(listed().map(([name]) => name)).toEqual(["Small one"]);
  await app.type("shuttle-search", "");

  // Of two positions with one name each can be chosen.
  expect(app.offered("finish-position-filter")).toEqual(["Processing 1", "Ramp", "Ramp"]);
  const ramp = app.control("finish-position-filter");
  const second = ramp.kind.choices!(ramp).find(({ description }) => description === "N2")!;
  await app.type("finish-position-filter", second.item);
  expect(listed().map(([name]) => name)).toEqual(["Small one"]);
  await app.tap("started-shuttle");
  expect(app.textIn("finish-position")).toBe("N2");
  await app.tap("finish-shuttle");
  expect([app.dialogs, app.toasts]).toEqual([["shuttle-menu-dialog"], ["zib.shuttle.finished"]]);
  expect(backend.sent(ShuttleApi.finishShuttle)).toEqual([
    { shuttleRequest: { position: "N2", shuttle: "Small one" } },
  ]);
});

test("a position chosen for one shuttle is not proposed for the next; one without orders ends where it began", async () => {
  const { app, start, listed } = await driver();
  await start("Big one", "Shelf 1");
  await start("Empty one", "Dock 1");
  await app.tap("finish-shuttle");
  await app.tap("started-shuttle");
  await app.choose("finish-position", "N1");
  await app.goBack();
  await app.tap("started-shuttle", 1);
  expect([app.textIn("finish-position"), app.control("finish-shuttle").isEnabled]).toEqual([
    "",
    false,
  ]);
  await app.choose("finish-position", "D1");
  await app.tap("finish-shuttle");
  await app.tap("finish-shuttle");
  expect(listed().map(([name]) => name)).toEqual(["Big one"]);
});

test("a shuttle that somebody else has finished meanwhile is refused, and leaves the list with its filter", async () => {
  const { backend, app, start, listed } = await driver();
  await start("Big one", "Shelf 1");
  await start("Small one", "Shelf 2");
  await app.tap("finish-shuttle");
  await app.choose("finish-position-filter", "Processing 1");
  await app.tap("started-shuttle");
  backend.change(({ shuttles }) => {
    shuttles.find(({ key }) => key === "Big one")!.started = undefined;
  });
  await app.tap("finish-shuttle");
  expect([app.front, app.toasts]).toEqual([
    "detail-shuttle-dialog",
    ["Shuttle Big one has not been started"],
  ]);
  expect(app.show("finish-shuttle", "disabledDescription")).toBe("zib.noLongerAvailable|Big one");
  await app.goBack();
  expect(listed().map(([name]) => name)).toEqual(["Small one"]);
});

test("a shuttle whose start nobody has confirmed can only be started again as it was", async () => {
  const { backend, app, start } = await driver();
  backend.next(ShuttleApi.startShuttle).losesAnswer();
  await start("Big one", "Shelf 1");
  await app.type("shuttle-name", "Small one");
  await app.tap("start-shuttle");
  expect(app.toasts).toEqual(["zib.shuttle.created"]);
  const started = backend.terminal.shuttles.filter((shuttle) => shuttle.started);
  expect(started.map(({ key }) => key)).toEqual(["Big one"]);
});

test("a blank is no name", async () => {
  const { app } = await driver();
  await app.tap("start-shuttle");
  await app.choose("start-position", "Shelf 1");
  await app.type("shuttle-name", "  ");
  expect(app.control("start-shuttle").isEnabled).toBe(false);
});
