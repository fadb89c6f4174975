// The layer's own behaviours, on dialogs of a few lines.
import { describe, expect, test } from "vitest";
import {
  type Action,
  actionSequence,
  bound,
  button,
  callbackAction,
  cancelPopover,
  closeDialog,
  closePopover,
  column,
  conditionalAction,
  connectionTypeModel,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  does,
  featureFlagModel,
  globalValues,
  list,
  listItem,
  logoutAction,
  type Nothing,
  noAction,
  observe,
  observeActive,
  observeForSession,
  openDialog,
  openPopover,
  outputField,
  popoverView,
  radioList,
  reloadDialogValue,
  requestModel,
  returnToDialog,
  roleAccessItemsModel,
  runRequest,
  scanInput,
  setDialogValue,
  setGlobalValues,
  showToast,
  textInput,
  timer,
  typedScanInput,
} from "#platform";
import { operation, service } from "#platform/backend/request.ts";
import { type Driver, drive } from "#platform/testing/drive.ts";
import { Refusal, ScriptedBackend } from "#platform/testing/script.ts";

interface Thing {
  key: string;
}
const Api = service("Api", {
  get: operation<{ key?: string }, Thing[] | null>(),
  other: operation<{ key?: string }, Thing[]>(),
  command: operation<{ n?: number | string }, { ok?: boolean }>(),
  second: operation<{ n?: number }, void>(),
});
declare module "#platform/dialogs/global-values.ts" {
  interface GlobalValues {
    tick?: number;
    shared?: string;
  }
}

/** A dialog with these buttons. */
const page =
  (id: string, buttons: Record<string, Action | Nothing> = {}, more: Partial<DialogView> = {}) =>
  (): DialogView =>
    dialogView({
      id,
      header: { title: id },
      content: Object.entries(buttons).map(([name, action]) => button({ id: name, action })),
      ...more,
    });
const note = (log: unknown[], entry: unknown) =>
  does(() => {
    log.push(entry);
  });

describe("values", () => {
  test("what counts as a change", async () => {
    const seen: unknown[] = [];
    const record = { key: "A" };
    const items = [record];
    let given!: DialogValues<{
      text?: string;
      unit?: Thing;
      items?: Thing[];
      answer?: Thing[] | null;
    }>;
    const backend = new ScriptedBackend({ get: null });
    const app = drive({ send: backend.send });
    await app.open((values: typeof given) => {
      given = values;
      values.text.value = "a";
      values.unit.value = record;
      values.items.value = items;
      values.answer = requestModel(Api.get({}));
      for (const name of ["text", "unit", "items", "answer"] as const)
        observe([values[name]], () => note(seen, name));
      return page("one")();
    });
    expect(seen.splice(0)).toEqual(["answer"]);
    const write = async (work: () => void) => {
      await app.run(does(work));
      return seen.splice(0);
    };
    expect(
      await write(() => {
        given.text.value = "a";
      }),
    ).toEqual([]);
    expect(
      await write(() => {
        given.unit.value = record;
      }),
    ).toEqual([]);
    expect(
      await write(() => {
        given.unit.value = { ...record };
      }),
    ).toEqual(["unit"]);
    expect(
      await write(() => {
        items.push(record);
        given.items.value = items;
      }),
    ).toEqual([]);
    await app.run(reloadDialogValue(given.answer));
    expect(seen).toEqual(["answer"]);
  });

  test("known flags, rights, type and an answered parameter arrive once, after the dialog stands", async () => {
    const seen: unknown[] = [];
    const backend = new ScriptedBackend({ get: [{ key: "A" }] });
    const app = drive({ send: backend.send, rights: ["R"], flags: ["F"] });
    function Inner(
      values: DialogValues<{ things?: Thing[] | null; plain: string }>,
      { things }: { things: DataModel<Thing[] | null | undefined> },
    ) {
      values.things = things;
      values.plain.value = "x";
      observe([values.things], (found) => note(seen, found?.length));
      observe([values.plain], () => note(seen, "plain"));
      observe([values.plain], (now) => note(seen, now), { atStart: true });
      observe([roleAccessItemsModel()], () => note(seen, "rights"));
      observe([connectionTypeModel()], (type) => note(seen, type));
      observe([featureFlagModel("F")], (on) => note(seen, on));
      seen.push("built");
      return page("inner")();
    }
    await app.open((values: DialogValues<{ things?: Thing[] | null }>) => {
      values.things = requestModel(Api.get({}));
      return page("outer", {
        go: openDialog({ dialog: Inner, parameter: { things: values.things } }),
      })();
    });
    await app.tap("go");
    expect(seen).toEqual(["built", 1, "x", "rights", "YMT", true]);
  });

  test("a name follows two later models, and a late answer of the first is dropped", async () => {
    const backend = new ScriptedBackend({ get: ({ key }: Thing) => [{ key }] });
    const app = drive({ send: backend.send });
    const load = (values: DialogValues<{ things?: Thing[] | null }>, key: string) =>
      setDialogValue(values.things, Api.get({ key }));
    let given!: DialogValues<{ things?: Thing[] | null }>;
    await app.open((values: typeof given) => {
      given = values;
      return dialogView({
        id: "one",
        header: { title: "" },
        content: [
          outputField({ id: "shown", value: bound([values.things], (found) => found?.[0]?.key) }),
        ],
      });
    });
    backend.hold("get");
    await app.run(load(given, "A"));
    await app.run(load(given, "B"));
    backend.release("get");
    await app.settle();
    expect(app.show("shown")).toBe("B");
    await app.run(setDialogValue(given.things, undefined));
    await app.run(reloadDialogValue(given.things));
    expect([app.show("shown"), backend.sent("get")]).toEqual(["", [{ key: "A" }, { key: "B" }]]);
  });

  test("the old answer stays for the same question, also after a failure, and goes for another", async () => {
    const backend = new ScriptedBackend({ get: ({ key }: Thing) => [{ key }] });
    const app = drive({ send: backend.send });
    let given!: DialogValues<{ key: string; things?: Thing[] | null }>;
    const seen: unknown[] = [];
    await app.open((values: typeof given) => {
      given = values;
      values.key.value = "A";
      values.things = requestModel(Api.get({ key: values.key }), { dependsOn: [values.key] });
      observe([values.things], (found) => note(seen, found?.[0]?.key));
      return page("one")();
    });
    const shown = () => given.things.value?.[0]?.key;
    backend.hold("get");
    const reload = app.run(reloadDialogValue(given.things));
    await reload;
    expect(shown()).toBe("A");
    backend.answers.get = new Refusal("down");
    backend.release("get");
    await app.settle();
    expect([shown(), app.toasts]).toEqual(["A", ["down"]]);
    backend.answers.get = ({ key }: Thing) => [{ key }];
    backend.hold("get");
    await app.run(setDialogValue(given.key, "B"));
    expect(shown()).toBe(undefined);
    backend.release("get");
    await app.settle();
    expect([shown(), seen]).toEqual(["B", ["A", "B"]]);
  });

  test("unanswered, answered with nothing and failed are three things", async () => {
    const backend = new ScriptedBackend({ get: null });
    const app = drive({ send: backend.send });
    const seen: unknown[] = [];
    const route = conditionalAction([Api.get({})], (found) =>
      note(seen, found === null ? "logout" : "stay"),
    );
    await app.open(page("one", { go: route }));
    backend.hold("get");
    await app.tap("go");
    expect(seen).toEqual([]);
    backend.release("get");
    await app.settle();
    expect(seen.splice(0)).toEqual(["logout"]);
    backend.answers.get = new Refusal("down");
    await app.tap("go");
    expect([seen, app.toasts]).toEqual([[], ["down"]]);
  });

  test("a fallback serves views and actions, observers wait for the answer or the failure", async () => {
    const backend = new ScriptedBackend({ get: new Refusal(), command: {} });
    const app = drive({ send: backend.send });
    const seen: unknown[] = [];
    backend.hold("get");
    await app.open((values: DialogValues<{ things: Thing[] | null }>) => {
      values.things = requestModel(Api.get({}), { fallbackValue: [{ key: "F" }] });
      observe([values.things], () => note(seen, "observer"));
      return page("one", {
        go: conditionalAction([values.things], (found) => note(seen, found?.[0]?.key)),
      })();
    });
    await app.tap("go");
    expect(seen.splice(0)).toEqual(["F"]);
    backend.release("get");
    await app.settle();
    expect(seen).toEqual(["observer"]);
  });

  test("an action does not wait for a load that is held back", async () => {
    const backend = new ScriptedBackend({ get: [] });
    const app = drive({ send: backend.send });
    const seen: unknown[] = [];
    await app.open((values: DialogValues<{ key?: string; things?: Thing[] | null }>) => {
      values.things = requestModel(Api.get({ key: values.key }), {
        dependsOn: [values.key],
        loadDataCondition: (key) => !!key,
      });
      return page("one", {
        go: [
          conditionalAction([values.things], () => note(seen, "ran")),
          reloadDialogValue(values.things),
          note(seen, "next"),
        ],
        key: setDialogValue(values.key, "K"),
      })();
    });
    await app.tap("go");
    expect([seen, backend.operations]).toEqual([["ran", "next"], []]);
    await app.tap("key");
    expect(backend.sent("get")).toEqual([{ key: "K" }]);
  });
});

describe("actions", () => {
  test("a write runs its observers before the next step", async () => {
    const app = drive({ send: new ScriptedBackend({}).send });
    let given!: DialogValues<{ level: number; wagon: string }>;
    await app.open((values: typeof given) => {
      given = values;
      observe([values.level], () => setDialogValue(values.wagon, "first"));
      return page("one", {
        previous: [setDialogValue(values.level, 2), setDialogValue(values.wagon, "last")],
      })();
    });
    app.tapNow("previous");
    expect(given.wagon.value).toBe("last"); // in the same turn
  });

  test.each<[string, (log: unknown[]) => Action, unknown[]]>([
    ["command failed", () => runRequest({ request: Api.command({}) }), []],
    [
      "command failed, handled",
      () => runRequest({ request: Api.command({}), onError: noAction }),
      ["next"],
    ],
    [
      "command failed inside",
      () => [actionSequence([runRequest({ request: Api.command({}) })])],
      [],
    ],
    ["load failed", () => conditionalAction([Api.get({})], () => noAction), ["next"]],
    [
      "question cancelled",
      (log) =>
        runRequest({
          request: Api.second({}),
          confirmation: { title: "?" },
          onSuccess: () => note(log, "success"),
          onError: () => note(log, "error"),
        }),
      ["next"],
    ],
    [
      "popover dismissed",
      (log) =>
        openPopover({
          popover: () => popoverView({ id: "p", header: { title: "" } }),
          onSuccess: note(log, "closed"),
          onError: note(log, "dismissed"),
        }),
      ["dismissed", "next"],
    ],
  ])("%s", async (_, make, expected) => {
    const backend = new ScriptedBackend({
      command: new Refusal("no"),
      get: new Refusal("no"),
      second: null,
    });
    const app = drive({ send: backend.send });
    const log: unknown[] = [];
    await app.open(page("one", { go: [make(log), note(log, "next")] }));
    await app.tap("go");
    if (app.popover === "confirmation") await app.answer(false);
    if (app.popover) await app.goBack();
    expect([log, backend.sent("second")]).toEqual([expected, []]);
  });

  test("a request that is handed over is sent when its step comes", async () => {
    const backend = new ScriptedBackend({ command: {}, get: null });
    const app = drive({ send: backend.send });
    const home = conditionalAction([Api.get({})], () => noAction);
    await app.open(
      page("one", { end: runRequest({ request: Api.command({}), onSuccess: () => home }) }),
    );
    expect(backend.operations).toEqual([]);
    await app.tap("end");
    expect(backend.operations).toEqual(["command", "get"]);
  });

  test("a button is busy until the reactions to its writes have ended", async () => {
    const backend = new ScriptedBackend({ command: {}, get: [] });
    const app = drive({ send: backend.send });
    await app.open((values: DialogValues<{ confirmed?: boolean; details?: Thing[] | null }>) => {
      observe(
        [values.confirmed],
        (now) =>
          now && [
            runRequest({ request: Api.command({}) }),
            setDialogValue(values.confirmed, undefined),
          ],
      );
      return page("one", {
        finish: setDialogValue(values.confirmed, true),
        page: setDialogValue(values.details, Api.get({})),
      })();
    });
    backend.hold("command");
    await app.tap("finish");
    await app.tap("finish");
    expect(backend.sent("command")).toHaveLength(1);
    backend.release("command");
    await app.settle();
    await app.tap("finish");
    expect(backend.sent("command")).toHaveLength(2);
    // What only feeds the view keeps no button busy.
    backend.hold("get");
    await app.tap("page");
    await app.tap("page");
    expect(backend.sent("get")).toHaveLength(2);
  });

  test("blocking ends with the answer, also a bad one, and a question of the run stays usable", async () => {
    const backend = new ScriptedBackend({ command: new Refusal("no") });
    const app = drive({ send: backend.send });
    await app.open(
      page("one", {
        go: actionSequence(
          [
            openPopover({
              popover: () =>
                popoverView({
                  id: "p",
                  header: { title: "" },
                  footer: [button({ id: "yes", action: closePopover() })],
                }),
            }),
            runRequest({ request: Api.command({}) }),
          ],
          { blocking: true },
        ),
      }),
    );
    await app.tap("go");
    expect(Number(app.isLocked)).toBe(0);
    backend.hold("command");
    await app.tap("yes");
    expect(Number(app.isLocked)).toBe(1);
    backend.release("command");
    await app.settle();
    expect([Number(app.isLocked), app.toasts]).toEqual([0, ["no"]]);
  });
});

describe("observers", () => {
  test("an answer under another dialog is made up once on return, before onShow", async () => {
    const log: unknown[] = [];
    const backend = new ScriptedBackend({ get: [] });
    const app = drive({ send: backend.send });
    let given!: DialogValues<{ things?: Thing[] | null; unit?: Thing }>;
    const unit = { key: "U" };
    await app.open((values: typeof given) => {
      given = values;
      values.things = requestModel(Api.get({}));
      values.unit.value = unit;
      observeActive([values.things], () => note(log, "answer"));
      observeActive([values.unit], () => note(log, "unit"));
      observe([values.unit], () => note(log, "always"));
      return page(
        "one",
        { go: openDialog({ dialog: page("two") }) },
        { onShow: (first) => note(log, `shown ${first}`) },
      )();
    });
    expect(log.splice(0)).toEqual(["shown true", "answer"]);
    await app.tap("go");
    await app.run([
      reloadDialogValue(given.things),
      reloadDialogValue(given.things),
      setDialogValue(given.unit, unit),
    ]);
    expect(log).toEqual([]);
    await app.goBack();
    expect(log.splice(0)).toEqual(["answer", "shown false"]);
    await app.tap("go");
    await app.run([setDialogValue(given.unit, { key: "V" }), setDialogValue(given.unit, unit)]);
    await app.goBack();
    expect(log).toEqual(["always", "always", "shown false"]);
  });

  test("an observer that writes what it observes ends the older round", async () => {
    const log: unknown[] = [];
    const app = drive({ send: new ScriptedBackend({}).send });
    let given!: DialogValues<{ text?: string }>;
    await app.open((values: typeof given) => {
      given = values;
      observe([values.text], (now) => note(log, `1 ${now}`));
      observe([values.text], (now) => now === "a" && setDialogValue(values.text, "b"));
      observe([values.text], (now) => note(log, `3 ${now}`));
      return page("one")();
    });
    await app.run(setDialogValue(given.text, "a"));
    expect(log).toEqual(["1 a", "1 b", "3 b"]);
  });

  test("a dialog opened three times leaves nothing on a global value; a session observer is replaced", async () => {
    const log: unknown[] = [];
    const backend = new ScriptedBackend({ command: {} });
    const app = drive({ send: backend.send });
    const Inner = () => {
      observe([globalValues.shared], () => note(log, "dialog"));
      observeForSession(
        "check",
        [globalValues.tick],
        (tick = 0) =>
          tick <= -60 && [
            runRequest({ request: Api.command({}) }),
            reloadDialogValue(globalValues.tick),
          ],
      );
      return page("inner")();
    };
    await app.open(page("one", { go: openDialog({ dialog: Inner }) }));
    for (let times = 0; times < 3; times++) {
      await app.tap("go");
      await app.goBack();
    }
    await app.run(setGlobalValues({ shared: "x", tick: timer({ start: 0 }) }));
    expect(log).toEqual([]);
    await app.pass(59);
    expect(backend.sent("command")).toHaveLength(0);
    await app.pass(1);
    expect(backend.sent("command")).toHaveLength(1);
    backend.hold("command"); // a slow check does not become many
    await app.pass(100);
    expect(backend.sent("command")).toHaveLength(2);
    backend.release("command");
    await app.settle();
    await app.pass(59);
    expect(backend.sent("command")).toHaveLength(2);
  });
});

const stackOf = async (
  app: Driver,
  ...dialogs: [
    id: string,
    transition: "forward" | "modal" | "root",
    more?: Partial<DialogView>,
    buttons?: Record<string, Action>,
  ][]
) => {
  for (const [id, transition, more, buttons] of dialogs)
    await app.run(openDialog({ dialog: page(id, buttons, more), transition }));
};

describe("navigation", () => {
  const close = closeDialog();
  const session = closeDialog({ closeModalSession: true });
  test.each<[string, Parameters<typeof stackOf>[1][], Action, string[]]>([
    [
      "closes twice",
      [
        ["a", "root"],
        ["b", "forward"],
        ["c", "forward"],
      ],
      [close, close],
      ["a"],
    ],
    ["the only one stays", [["a", "root"]], close, ["a"]],
    [
      "root first, then close",
      [
        ["a", "root"],
        ["b", "forward"],
      ],
      [openDialog({ dialog: page("new"), transition: "root" }), close],
      ["new"],
    ],
    [
      "one modal session",
      [
        ["a", "root"],
        ["m", "modal"],
        ["n", "forward"],
      ],
      session,
      ["a"],
    ],
    [
      "two pages",
      [
        ["a", "root"],
        ["m", "modal"],
        ["n", "modal"],
      ],
      [session, session],
      ["a"],
    ],
    [
      "modal close in a pushed dialog",
      [
        ["a", "root"],
        ["b", "forward"],
        ["c", "forward"],
      ],
      session,
      ["a", "b"],
    ],
    [
      "closes what lies above too",
      [
        ["a", "root"],
        ["b", "forward"],
      ],
      [openDialog({ dialog: page("c") }), close],
      ["a"],
    ],
  ])("%s", async (_, dialogs, action, expected) => {
    const app = drive({ send: new ScriptedBackend({}).send });
    const last = dialogs.at(-1)!;
    await stackOf(app, ...dialogs.slice(0, -1), [last[0], last[1], {}, { go: action }]);
    await app.tap("go");
    expect(app.dialogs).toEqual(expected);
  });

  const marked = { markForGoBackAction: true };
  test.each<[string, Parameters<typeof stackOf>[1][], Action, string[]]>([
    [
      "to the id in front",
      [
        ["a", "root"],
        ["b", "forward"],
      ],
      returnToDialog({ dialogId: "b" }),
      ["a", "b"],
    ],
    [
      "to an id that is not there",
      [
        ["a", "root"],
        ["b", "forward"],
      ],
      returnToDialog({ dialogId: "x" }),
      ["a", "b"],
    ],
    [
      "to the marked one below",
      [
        ["a", "root", marked],
        ["b", "forward"],
        ["c", "forward", marked],
      ],
      returnToDialog(),
      ["a"],
    ],
    [
      "none marked",
      [
        ["a", "root"],
        ["b", "forward"],
        ["c", "forward"],
      ],
      returnToDialog(),
      ["a", "b"],
    ],
    ["nothing below", [["a", "root"]], returnToDialog(), ["a"]],
    [
      "after closing itself",
      [
        ["a", "root", marked],
        ["b", "forward", marked],
        ["c", "forward"],
      ],
      [close, returnToDialog()],
      ["a", "b"],
    ],
  ])("returns %s", async (_, dialogs, action, expected) => {
    const app = drive({ send: new ScriptedBackend({}).send });
    const last = dialogs.at(-1)!;
    await stackOf(app, ...dialogs.slice(0, -1), [last[0], last[1], last[2], { go: action }]);
    await app.tap("go");
    expect(app.dialogs).toEqual(expected);
  });

  test("a run whose dialog the user has left no longer navigates, but still speaks", async () => {
    const backend = new ScriptedBackend({ command: {} });
    for (const [action, expected] of [
      [closeDialog(), ["a", "x"]],
      [returnToDialog(), ["a", "x"]],
      [openDialog({ dialog: page("new"), transition: "root" }), ["a", "x"]],
      [returnToDialog({ dialogId: "a" }), ["a"]],
    ] as [Action, string[]][]) {
      const app = drive({ send: backend.send });
      await stackOf(
        app,
        ["a", "root"],
        [
          "b",
          "forward",
          {},
          {
            go: runRequest({
              request: Api.command({}),
              onSuccess: () => [action, showToast({ message: "done" })],
            }),
          },
        ],
      );
      backend.hold("command");
      await app.tap("go");
      await app.goBack();
      await stackOf(app, ["x", "forward"]);
      backend.release("command");
      await app.settle();
      expect([app.dialogs, app.toasts]).toEqual([expected, ["done"]]);
    }
  });

  test("dialogs that a run only passes are not shown", async () => {
    const log: unknown[] = [];
    const app = drive({ send: new ScriptedBackend({}).send });
    const shown = (id: string): Partial<DialogView> => ({
      onShow: (first, hint) => note(log, [id, first, hint]),
    });
    await stackOf(
      app,
      ["a", "root", shown("a")],
      ["m", "modal", shown("m")],
      ["n", "modal", shown("n"), { go: [session, session, note(log, "sent")] }],
    );
    log.length = 0;
    await app.tap("go");
    expect(log).toEqual(["sent", ["a", false, undefined]]);
  });

  test.each<[string, (app: Driver) => Promise<void>, string]>([
    ["close", (app) => app.tap("yes"), "success"],
    ["cancel", (app) => app.tap("no"), "error"],
    ["back", (app) => app.goBack(), "error"],
    [
      "a root opening",
      (app) => app.run(openDialog({ dialog: page("new"), transition: "root" })),
      "error",
    ],
  ])("a popover ends by %s with one branch", async (_, leave, expected) => {
    const log: unknown[] = [];
    const app = drive({ send: new ScriptedBackend({}).send });
    const popover = () =>
      popoverView({
        id: "p",
        header: { title: "" },
        footer: [
          button({ id: "yes", action: [closePopover(), closePopover()] }),
          button({ id: "no", action: [cancelPopover(), closePopover()] }),
        ],
      });
    await app.open(
      page("one", {
        go: [
          openPopover({ popover, onSuccess: note(log, "success"), onError: note(log, "error") }),
          note(log, "next"),
        ],
      }),
    );
    await app.tap("go");
    await leave(app);
    expect(log).toEqual([expected, "next"]);
  });

  test("a run closes its own popover, never the next one", async () => {
    const backend = new ScriptedBackend({ command: {} });
    const app = drive({ send: backend.send });
    const slow = () =>
      popoverView({
        id: "slow",
        header: { title: "" },
        footer: [
          button({
            id: "send",
            action: runRequest({ request: Api.command({}), onSuccess: () => closePopover() }),
          }),
        ],
      });
    await app.open(
      page("one", {
        go: openPopover({ popover: slow }),
        other: openPopover({ popover: () => popoverView({ id: "other", header: { title: "" } }) }),
      }),
    );
    await app.tap("go");
    backend.hold("command");
    await app.tap("send");
    await app.goBack();
    await app.tap("other");
    backend.release("command");
    await app.settle();
    expect(app.popover).toBe("other");
  });
});
void column;
void list;
void listItem;
void textInput;
void scanInput;
void callbackAction;
void radioList;
void logoutAction;
void typedScanInput;
