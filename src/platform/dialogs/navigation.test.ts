import { expect, test } from "vitest";
import {
  type Action,
  closeDialog,
  conditionalAction,
  type DialogValues,
  type DialogView,
  lazyDialog,
  noAction,
  observe,
  openDialog,
  requestModel,
  returnToDialog,
  runRequest,
  showToast,
} from "#platform";
import { type Driver, drive } from "../testing/drive.ts";
import { Api, note, page, type Thing } from "../testing/samples.ts";
import { ScriptedBackend } from "../testing/script.ts";
import { frontDialog } from "./surface.ts";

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

const close = closeDialog();
const session = closeDialog({ closeModalSession: true });
const marked = { markForGoBackAction: true };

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
    "from the dialog that took its place",
    [
      ["a", "root"],
      ["b", "forward"],
    ],
    [openDialog({ dialog: page("new"), transition: "replace" }), returnToDialog()],
    ["a"],
  ],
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

test("going back: the reaction starts first and may navigate; else the dialog closes at once and the rest goes on", async () => {
  const backend = new ScriptedBackend({ command: {} });
  const send = (after: Action) => runRequest({ request: Api.command({}), onSuccess: () => after });
  for (const [backAction, expected] of [
    [send([returnToDialog(), showToast({ message: "done" })]), ["a"]],
    [send(openDialog({ dialog: page("next") })), ["a", "b", "next"]],
    [openDialog({ dialog: page("ask") }), ["a", "b", "c", "ask"]],
    [closeDialog(), ["a", "b"]],
  ] as [Action, string[]][]) {
    const app = drive({ send: backend.send });
    await app.open(page("a", {}, { markForGoBackAction: true }));
    await app.run(openDialog({ dialog: page("b") }));
    await app.run(openDialog({ dialog: page("c", {}, { backAction }) }));
    await app.goBack();
    expect(app.dialogs).toEqual(expected);
  }
});

test("a run that has opened a root dialog may go on from there", async () => {
  const app = drive({ send: new ScriptedBackend({}).send });
  await app.open(
    page("a", {
      go: [
        openDialog({ dialog: page("b"), transition: "root" }),
        openDialog({ dialog: page("c") }),
        closeDialog(),
      ],
    }),
  );
  await app.tap("go");
  expect(app.dialogs).toEqual(["b", "c"]);
});

test("a push that was under way lets the user's command route", async () => {
  const backend = new ScriptedBackend({ get: [], command: {} });
  const app = drive({ send: backend.send });
  const home = (id: string) =>
    conditionalAction([Api.get({ key: id })], () =>
      openDialog({ dialog: page(id), transition: "root" }),
    );
  await app.open(
    page(
      "break",
      { end: runRequest({ request: Api.command({}), onSuccess: () => home("tap") }) },
      { onEntityUpdate: () => home("push") },
    ),
  );
  backend.hold("get");
  await app.push("X");
  await app.tap("end");
  backend.release("get");
  await app.settle();
  expect(app.dialogs).toEqual(["tap"]);
});

test("a dialog that is fetched late opens when it has come", async () => {
  const app = drive({ send: new ScriptedBackend({}).send });
  await app.open(page("a", { go: openDialog({ dialog: lazyDialog(async () => page("late")) }) }));
  await app.tap("go");
  expect(app.dialogs).toEqual(["a", "late"]);
});

test("the button that opened a dialog is free again while that dialog still loads", async () => {
  const backend = new ScriptedBackend({ get: [] });
  const app = drive({ send: backend.send });
  const slow = (values: DialogValues<{ things?: Thing[] | null }>) => {
    values.things = requestModel(Api.get({}));
    observe([values.things], () => noAction);
    return page("slow")();
  };
  await app.open(page("a", { go: openDialog({ dialog: slow }) }));
  backend.hold("get");
  await app.tap("go");
  await app.goBack();
  await app.tap("go");
  expect(app.dialogs).toEqual(["a", "slow"]);
});

test("a dialog that can't be fetched leaves the user where he is, and the button works again", async () => {
  const app = drive({ send: new ScriptedBackend().send });
  let isReachable = false;
  const dialog = lazyDialog(async () => {
    if (!isReachable) throw new Error("no connection");
    return page("late");
  });
  await app.open(page("a", { go: openDialog({ dialog }) }));
  await app.tap("go");
  expect([app.front, app.toasts]).toEqual(["a", ["bxl.connection.lost"]]);
  app.hasNewRelease = true;
  await app.tap("go");
  expect([app.front, app.toasts]).toEqual(["a", ["bxl.appRenewed"]]);
  isReachable = true;
  await app.tap("go");
  expect(app.front).toBe("late");
});

test("a step back that opens a late dialog leaves the same dialogs the first time and later", async () => {
  const app = drive({ send: new ScriptedBackend().send });
  const late = lazyDialog(async () => page("late"));
  const above = page("above", {}, { backAction: openDialog({ dialog: late }) });
  for (const _ of ["first", "later"]) {
    await app.open(page("below"));
    await app.run(openDialog({ dialog: above }));
    await app.goBack();
    expect(app.dialogs).toEqual(["below", "above", "late"]);
  }
});

test("a dialog keeps nothing of what has led to it", async () => {
  const app = drive({ send: new ScriptedBackend({}).send });
  const go = openDialog({ dialog: page("two"), transition: "root" });
  await app.open(page("one", { go }));
  await app.tap("go");
  expect([app.front, frontDialog()!.openedBy]).toEqual(["two", undefined]);
});
