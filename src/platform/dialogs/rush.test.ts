// The office changes what is on the screen, the next button comes under the finger, the scanner reads twice.
import { describe, expect, test } from "vitest";
import {
  type Action,
  bound,
  button,
  cancelPopover,
  closeDialog,
  type DialogValues,
  dialogView,
  list,
  listItem,
  logoutAction,
  openDialog,
  openPopover,
  popoverView,
  reloadDialogValue,
  requestModel,
  runRequest,
  scanInput,
  setDialogValue,
} from "#platform";
import { type Driver, drive } from "../testing/drive.ts";
import { Api, header, note, page, type Thing } from "../testing/samples.ts";
import { Refusal, ScriptedBackend } from "../testing/script.ts";

/** One order after the other under the same buttons; `done` takes the one that the command names. */
async function orders(...keys: string[]) {
  const things = keys.map((key): Thing => ({ key }));
  const take = (key: string) => {
    const at = things.findIndex((one) => one.key === key);
    if (at >= 0) things.splice(at, 1);
  };
  const backend = new ScriptedBackend({
    get: () => [...things],
    command: ({ n }: { n: string }) => take(n),
    second: {},
  });
  const app = drive({ send: backend.send });
  await app.open((values: DialogValues<{ things?: Thing[] | null; index: number }>) => {
    values.things = requestModel(Api.get({}));
    values.index.value = 0;
    const things = bound([values.things], (found) => found ?? []);
    const shown = bound([things, values.index], (all, index) => all[index] ?? all[0]);
    const done = ({ key }: Thing): Action => [
      runRequest({ request: Api.command({ n: key }) }),
      reloadDialogValue(values.things),
    ];
    const question = (thing: Thing) =>
      runRequest({
        request: Api.command({ n: thing.key }),
        confirmation: { message: `Cancel ${thing.key}?` },
      });
    return dialogView({
      id: "orders",
      onEntityUpdate: () => reloadDialogValue(values.things),
      about: { record: shown, list: things },
      header: {
        title: bound([shown], (thing) => thing?.key),
        contextMenu: bound(
          [shown],
          (thing) =>
            thing && { title: thing.key, actions: [{ id: "cancel", action: question(thing) }] },
        ),
      },
      content: list({
        id: "rows",
        data: things,
        listItem: (thing) => listItem({ id: "row", title: thing.key, action: done(thing) }),
      }),
      footer: bound([shown], (thing) => [
        thing && button({ id: "done", action: done(thing) }),
        thing && button({ id: "ask", action: question(thing) }),
        button({ id: "next", action: setDialogValue(values.index, 1) }),
        button({
          id: "report",
          action: [runRequest({ request: Api.second({}) }), setDialogValue(values.index, 1)],
        }),
      ]),
    });
  });
  /** The office gives or takes orders, and the list is read again. */
  const office = async (...now: string[]) => {
    things.splice(0, things.length, ...now.map((key) => ({ key })));
    await app.push("X");
  };
  const sent = () => backend.sent("command").map((record) => (record as { n: string }).n);
  return { app, backend, office, sent };
}

describe("a second tap where the finger is", () => {
  test.each(["done", "row"])("leaves the next order alone: %s", async (button) => {
    const { app, sent } = await orders("A", "B", "C");
    await app.tap(button);
    await app.tapAgain(button);
    expect(sent()).toEqual(["A"]);
    await app.tap(button);
    expect(sent()).toEqual(["A", "B"]);
  });

  test("does not agree to a question that nobody has read", async () => {
    const { app, sent } = await orders("A");
    await app.tap("ask");
    await app.tapAgain("confirmation-yes");
    expect([app.popover, sent()]).toEqual(["confirmation", []]);
    await app.answer(true);
    expect(sent()).toEqual(["A"]);
  });

  test("presses nothing of the dialog that has just come, also while an answer is out", async () => {
    const log: unknown[] = [];
    const backend = new ScriptedBackend({ command: {} });
    const app = drive({ send: backend.send });
    backend.hold("command");
    const next = page("two", { go: note(log, "pressed") });
    await app.open(
      page("one", { go: [openDialog({ dialog: next }), runRequest({ request: Api.command({}) })] }),
    );
    await app.tap("go");
    await app.tapAgain("go");
    expect([app.front, log]).toEqual(["two", []]);
    await app.pass(1);
    await app.tapAgain("go");
    expect(log).toEqual(["pressed"]);
  });

  test.each([false, true])("tries again what has come to nothing: lost %s", async (isLost) => {
    const backend = new ScriptedBackend({ command: new Refusal("No", isLost) });
    const app = drive({ send: backend.send });
    await app.open(page("one", { go: runRequest({ request: Api.command({}) }) }));
    await app.tap("go");
    await app.tapAgain("go");
    expect(backend.operations).toEqual(["command", "command"]);
  });

  test("pages as fast as the user likes", async () => {
    const app = drive({ send: new ScriptedBackend().send });
    await app.open((values: DialogValues<{ page: number }>) => {
      values.page.value = 1;
      const turnOver = setDialogValue(
        values.page,
        bound([values.page], (number) => number + 1),
      );
      return dialogView({
        id: "book",
        header: { title: values.page },
        footer: button({ id: "next", action: turnOver }),
      });
    });
    await app.tap("next");
    await app.tapAgain("next");
    await app.tapAgain("next");
    expect(app.title).toBe("4");
  });
});

describe("quick hands", () => {
  /** What the next tap in the same spot comes down on, so many seconds after it has come there. */
  const rhythm = 0.2;

  /** Slot after slot under one button, for one step after the other. */
  async function lane(steps = ["Empty"]) {
    const backend = new ScriptedBackend({ command: {} });
    const app = drive({ send: backend.send });
    await app.open((values: DialogValues<{ slot: number }>) => {
      const { slot } = values;
      slot.value = 1;
      const next = setDialogValue(
        slot,
        bound([slot], (now) => now + 1),
      );
      const report = runRequest({ request: Api.command({ n: slot }), onSuccess: next });
      const label = bound([slot], (now) => steps[(now - 1) % steps.length]!);
      return dialogView({
        id: "lane",
        header: { title: slot },
        footer: button({ id: "report", label, action: report }),
      });
    });
    return { app, backend };
  }

  test("go on with the same button; a double tap is one, and silent", async () => {
    const { app } = await lane();
    await app.tap("report");
    for (const _ of ["at once", "after the answer has been seen"]) {
      await app.tapAgain("report");
      await app.pass(0.15);
    }
    for (const _ of [3, 4]) {
      await app.pass(rhythm);
      await app.tapAgain("report");
    }
    expect([app.title, app.sounds]).toEqual(["4", []]);
  });

  test("another step in its place has to be read, and the tap that comes too early is felt", async () => {
    const { app } = await lane(["Loaded", "Unloaded"]);
    await app.tap("report");
    await app.pass(rhythm);
    await app.tapAgain("report");
    expect([app.title, app.sounds]).toEqual(["2", ["ERROR"]]);
    await app.pass(0.5);
    await app.tapAgain("report");
    expect(app.title).toBe("3");
  });

  test("the next of a list is one of the series, but not what has taken the place of one that is done", async () => {
    const { app, backend, sent } = await orders("A", "B", "C");
    await app.tap("report");
    await app.pass(rhythm);
    await app.tapAgain("report");
    expect(backend.sent("second").length).toBe(2);
    await app.tap("done");
    await app.pass(rhythm);
    await app.tapAgain("done");
    expect([sent(), app.sounds]).toEqual([["B"], ["ERROR"]]);
  });

  test("who taps on while it is at work means nothing that comes of it", async () => {
    const { app, backend } = await lane();
    backend.hold("command");
    await app.tap("report");
    await app.tapAgain("report");
    backend.release("command");
    await app.settle();
    await app.tapAgain("report");
    expect(app.title).toBe("2");
  });

  test("a step that comes late, while more is still being read, has to be read, too", async () => {
    const log: unknown[] = [];
    const backend = new ScriptedBackend({ command: {}, get: () => [{ key: "A" }] });
    const app = drive({ send: backend.send });
    await app.open((values: DialogValues<{ state?: Thing[] | null; more?: Thing[] | null }>) => {
      values.state = requestModel(Api.get({}));
      values.more = requestModel(Api.get({ key: "more" }));
      const start = [
        runRequest({ request: Api.command({}) }),
        reloadDialogValue(values.state),
        reloadDialogValue(values.more),
      ];
      return dialogView({
        id: "truck",
        header: { title: values.more.member("length") },
        footer: bound([values.state], () =>
          backend.sent("command").length
            ? button({ id: "complete", label: "Complete", action: note(log, "completed") })
            : button({ id: "start", label: "Start", action: start }),
        ),
      });
    });
    backend.hold("get");
    await app.tap("start");
    await app.pass(1);
    backend.release("get");
    backend.hold("get");
    await app.settle();
    await app.pass(rhythm);
    await app.tapAgain("complete");
    expect(log).toEqual([]);
    await app.pass(0.5);
    await app.tapAgain("complete");
    expect(log).toEqual(["completed"]);
  });

  test("who comes back goes on with the button that has led away, and with no other", async () => {
    const log: unknown[] = [];
    const app = drive({ send: new ScriptedBackend().send });
    const form = page("form", { save: closeDialog() });
    await app.open(page("list", { add: openDialog({ dialog: form }), finish: note(log, "done") }));
    for (const [next, front] of [
      ["finish", "list"],
      ["add", "form"],
    ] as const) {
      await app.tap("add");
      await app.tap("save");
      await app.pass(rhythm);
      await app.tapAgain(next);
      expect([app.front, log]).toEqual([front, []]);
    }
  });
});

describe("a scanner that reads twice", () => {
  async function gate() {
    const log: string[] = [];
    const backend = new ScriptedBackend({ command: ({ n }: { n: string }) => void log.push(n) });
    const app = drive({ send: backend.send });
    const field = (id: string, then?: Action) => (values: DialogValues<{ code?: string }>) =>
      dialogView({
        id,
        header,
        content: scanInput({
          id: "code",
          data: values.code,
          action: [
            runRequest({ request: Api.command({ n: bound([values.code], (c) => `${id} ${c}`) }) }),
            then,
          ],
        }),
      });
    await app.open(field("start", openDialog({ dialog: field("end") })));
    return { app, backend, log };
  }

  test("counts once while the first is at work, and into the next field", async () => {
    const { app, backend, log } = await gate();
    backend.hold("command");
    app.scanNow("A1");
    app.scanNow("A1");
    await app.settle();
    backend.release("command");
    await app.settle();
    app.scanNow("A1");
    await app.settle();
    expect([log, app.front, app.sounds]).toEqual([["start A1"], "end", []]);
    await app.scan("A1");
    expect(log).toEqual(["start A1", "end A1"]);
  });

  test("another code is taken at once", async () => {
    const { app, log } = await gate();
    await app.scan("A1");
    app.scanNow("B2");
    await app.settle();
    expect(log).toEqual(["start A1", "end B2"]);
  });
});

test("two buttons that give the same command give it once; rows of a list count apart, also without keys", async () => {
  const backend = new ScriptedBackend({ command: {}, second: {} });
  const app = drive({ send: backend.send });
  const save = runRequest({ request: Api.command({}), confirmation: undefined });
  await app.open(({ order }: DialogValues<{ order?: unknown }>) => {
    order.value = { key: "1001" };
    return dialogView({
      id: "form",
      header,
      reads: [order],
      content: [
        button({ id: "save", action: save }),
        button({ id: "assign", action: [save, runRequest({ request: Api.second({}) })] }),
        list({
          data: [{ slot: 1 }, { slot: 2 }],
          listItem: ({ slot }) =>
            listItem({ id: "row", action: runRequest({ request: Api.command({ n: slot }) }) }),
        }),
      ],
    });
  });
  backend.hold("command");
  await app.tap("save");
  await app.tap("assign");
  await app.tap("row", 0);
  await app.tap("row", 1);
  backend.release("command");
  await app.settle();
  expect(backend.operations).toEqual(["command", "command", "command"]);
});

describe("what was opened for one order", () => {
  const cancelsOnly = async (app: Driver, sent: () => string[]) => {
    await app.chooseEntry("cancel");
    await app.answer(true);
    return sent();
  };

  test("stays with it when another one has taken its place", async () => {
    const { app, office, sent } = await orders("A");
    app.openContextMenu();
    await office("B", "A");
    expect([app.title, app.contextMenu]).toEqual(["B", { title: "A", entries: ["cancel"] }]);
    expect(await cancelsOnly(app, sent)).toEqual(["A"]);
  });

  test("closes with a word when the office has taken it away: a menu, a question", async () => {
    const { app, office, sent } = await orders("A", "B");
    app.openContextMenu();
    await office("B");
    expect([app.contextMenu, app.toasts]).toEqual([undefined, ["zib.noLongerAvailable|A"]]);
    await app.tap("ask");
    await office("C");
    expect([app.popover, app.toasts, sent()]).toEqual([undefined, ["zib.noLongerAvailable|B"], []]);
  });

  test("the side menu is about no order", async () => {
    const { app, office } = await orders("A");
    await app.tapMenu();
    await office("B");
    expect([app.popover, app.toasts]).toEqual(["menu", []]);
  });
});

describe("a popover whose command is under way", () => {
  async function reserved(log: unknown[]) {
    const backend = new ScriptedBackend({ command: {}, second: {}, logout: null });
    const app = drive({ send: backend.send });
    const popover = () =>
      popoverView({
        id: "reserve",
        header,
        footer: [
          button({ id: "take", action: runRequest({ request: Api.command({}) }) }),
          button({ id: "cancel", action: cancelPopover() }),
        ],
      });
    const giveBack = [runRequest({ request: Api.second({}) }), note(log, "given back")];
    await app.open(
      page("one", { go: openPopover({ popover, onError: giveBack, givesBack: true }) }),
    );
    await app.tap("go");
    return { app, backend };
  }

  test("can't be dismissed: nothing that is in use is given back", async () => {
    const log: unknown[] = [];
    const { app, backend } = await reserved(log);
    backend.hold("command");
    await app.tap("take");
    await app.goBack();
    await app.tap("cancel");
    expect([app.popover, log]).toEqual(["reserve", []]);
    backend.release("command");
    await app.settle();
    await app.goBack();
    expect([app.popover, log]).toEqual([undefined, ["given back"]]);
  });

  test("at a logout an idle one gives back first", async () => {
    const log: unknown[] = [];
    const { app, backend } = await reserved(log);
    await app.run(logoutAction);
    expect([log, backend.operations]).toEqual([["given back"], ["second", "logout"]]);
  });
});

test("an update that nobody takes waits for the next dialog that does, and comes once", async () => {
  const log: unknown[] = [];
  const app = drive({ send: new ScriptedBackend().send });
  const hears = page(
    "hears",
    {},
    { onShow: () => note(log, "shown"), onEntityUpdate: (entity) => note(log, entity) },
  );
  await app.open(page("deaf"));
  for (const entity of ["ResourceInformation", "RESOURCEINFORMATION", "CALLORDER"])
    await app.push(entity);
  await app.open(hears);
  await app.open(hears);
  expect(log).toEqual(["shown", "RESOURCEINFORMATION", "shown"]);
});

test("what one function of a dialog throws is written down, and the rest goes on", async () => {
  const fails = (): never => {
    throw new Error("broken");
  };
  const backend = new ScriptedBackend({ get: [{ key: "A" }, { key: "B" }], command: {} });
  const app = drive({ send: backend.send, mayFail: true });
  await app.open((values: DialogValues<{ things?: Thing[] | null; code?: string }>) => {
    values.things = requestModel(Api.get({}));
    return dialogView({
      id: "one",
      header,
      onShow: fails,
      onClosed: fails,
      onEntityUpdate: fails,
      content: [
        scanInput({
          id: "code",
          data: values.code,
          validate: fails,
          action: runRequest({ request: Api.command({}) }),
        }),
        list({
          id: "rows",
          data: values.things,
          listItem: ({ key }) => (key === "A" ? fails() : listItem({ id: "row", title: key })),
        }),
      ],
    });
  });
  await app.push("X");
  await app.scan("V1");
  expect([app.controls("row").length, backend.sent("command").length]).toEqual([1, 1]);
  await app.open(page("two"));
  expect([app.dialogs, app.errors.length > 0]).toEqual([["two"], true]);
});
