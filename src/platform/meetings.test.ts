// Where two rules meet.
import { describe, expect, test } from "vitest";
import {
  type Action,
  bound,
  button,
  closeDialog,
  conditionalAction,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  does,
  lazyDialog,
  list,
  listItem,
  localStorageValue,
  noAction,
  observe,
  observeActive,
  openDialog,
  openPopover,
  popoverView,
  reloadDialogValue,
  requestModel,
  returnToDialog,
  runRequest,
  setDialogValue,
  showToast,
  textInput,
} from "#platform";
import { operation, service } from "#platform/backend/request.ts";
import { drive } from "#platform/testing/drive.ts";
import { ScriptedBackend } from "#platform/testing/script.ts";

interface Thing {
  key: string;
}
const Api = service("Api", {
  get: operation<{ key?: string }, Thing[] | null>(),
  command: operation<{ n?: number | string }, { ok?: boolean }>(),
});
const note = (log: unknown[], entry: unknown) =>
  does(() => {
    log.push(entry);
  });
const header = { title: "" };
const page =
  (id: string, buttons: Record<string, Action> = {}, more: Partial<DialogView> = {}) =>
  (): DialogView =>
    dialogView({
      id,
      header,
      content: Object.entries(buttons).map(([name, action]) => button({ id: name, action })),
      ...more,
    });

describe("values and requests", () => {
  test("answers flow into what the name stands for: the device, the caller's value", async () => {
    const backend = new ScriptedBackend({ get: [{ key: "A" }] });
    const app = drive({ send: backend.send });
    let outer!: DialogValues<{ things?: Thing[] | null }>;
    const Inner = (
      values: DialogValues<{ stored?: Thing[] | null; given?: Thing[] | null }>,
      { things }: { things: DataModel<Thing[] | null | undefined> },
    ) => {
      values.stored = localStorageValue("stored");
      values.given = things;
      return page("inner", {
        go: [setDialogValue(values.stored, Api.get({})), setDialogValue(values.given, Api.get({}))],
      })();
    };
    await app.open((values: typeof outer) => {
      outer = values;
      return page("outer", {
        go: openDialog({ dialog: Inner, parameter: { things: values.things } }),
      })();
    });
    await app.tap("go");
    await app.tap("go");
    expect([JSON.parse(app.device.storage.get("stored")!), outer.things.value]).toEqual([
      [{ key: "A" }],
      [{ key: "A" }],
    ]);
    await app.goBack();
    await app.run(reloadDialogValue(outer.things));
    expect(backend.sent("get")).toHaveLength(3); // it is the caller's request now
  });

  test("a value written over an answer stands until the next one", async () => {
    const backend = new ScriptedBackend({ get: [{ key: "A" }] });
    const app = drive({ send: backend.send });
    let given!: DialogValues<{ things?: Thing[] | null }>;
    await app.open((values: typeof given) => {
      given = values;
      values.things = requestModel(Api.get({}));
      return page("one")();
    });
    await app.run(setDialogValue(given.things, []));
    expect(given.things.value).toEqual([]);
    await app.run(reloadDialogValue(given.things));
    expect(given.things.value).toEqual([{ key: "A" }]);
  });

  test("the old answer may stay in view, but an action waits for the new one", async () => {
    const log: unknown[] = [];
    let key = "old";
    const backend = new ScriptedBackend({ get: () => [{ key }] });
    const app = drive({ send: backend.send });
    await app.open((values: DialogValues<{ things?: Thing[] | null }>) =>
      page("one", {
        go: [
          setDialogValue(values.things, Api.get({})),
          conditionalAction([values.things], (found) => note(log, found?.[0]?.key)),
        ],
      })(),
    );
    await app.tap("go");
    key = "new";
    await app.tap("go");
    expect(log).toEqual(["old", "new"]);
  });

  test("under another dialog: answered, then another question; on return the observer waits for its answer and runs once", async () => {
    const log: unknown[] = [];
    const backend = new ScriptedBackend({ get: ({ key }: Thing) => [{ key }] });
    const app = drive({ send: backend.send });
    let given!: DialogValues<{ key: string; things?: Thing[] | null }>;
    await app.open((values: typeof given) => {
      given = values;
      values.key.value = "A";
      values.things = requestModel(Api.get({ key: values.key }), { dependsOn: [values.key] });
      observeActive([values.things], (found) => note(log, found?.[0]?.key));
      return page("one")();
    });
    await app.run(openDialog({ dialog: page("two") }));
    await app.run(reloadDialogValue(given.things));
    backend.hold("get");
    await app.run(setDialogValue(given.key, "B"));
    await app.goBack();
    expect(log).toEqual(["A"]);
    backend.release("get");
    await app.settle();
    expect(log).toEqual(["A", "B"]);
  });

  test("a step that waits for a load goes on when the load's dialog has gone", async () => {
    const backend = new ScriptedBackend({ get: [] });
    const app = drive({ send: backend.send });
    await app.open(page("one"));
    await app.run(
      openDialog({
        dialog: (values: DialogValues<{ things?: Thing[] | null }>) => {
          values.things = requestModel(Api.get({}));
          return page("two", {
            go: [reloadDialogValue(values.things), showToast({ message: "next" })],
          })();
        },
      }),
    );
    backend.hold("get");
    await app.tap("go");
    await app.goBack();
    expect(app.toasts).toEqual(["next"]);
  });
});

describe("runs", () => {
  test("a row that moves up into the place of a busy one is not busy", async () => {
    const rows = [{ key: "A" }, { key: "B" }];
    const backend = new ScriptedBackend({
      get: () => [...rows],
      command: ({ n }: { n: string }) => {
        rows.splice(
          rows.findIndex(({ key }) => key === n),
          1,
        );
        return {};
      },
    });
    const app = drive({ send: backend.send });
    await app.open((values: DialogValues<{ things?: Thing[] | null }>) => {
      values.things = requestModel(Api.get({}));
      return dialogView({
        id: "one",
        header,
        content: [
          list({
            id: "rows",
            data: bound([values.things], (found) => found ?? []),
            listItem: ({ key }) =>
              listItem({
                id: "row",
                title: key,
                action: [
                  runRequest({ request: Api.command({ n: key }) }),
                  reloadDialogValue(values.things),
                  openPopover({ popover: () => popoverView({ id: "p", header }) }),
                ],
              }),
          }),
        ],
      });
    });
    await app.tap("row"); // its run now waits for the popover
    await app.goBack();
    backend.hold("get");
    await app.tap("row");
    expect(backend.sent("command")).toEqual([{ n: "A" }, { n: "B" }]);
  });

  test("going back: the reaction starts first and may navigate; else the dialog closes at once and the rest goes on", async () => {
    const backend = new ScriptedBackend({ command: {} });
    const send = (after: Action) =>
      runRequest({ request: Api.command({}), onSuccess: () => after });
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

  test("who has left is not asked: the question counts as dismissed", async () => {
    const log: unknown[] = [];
    const backend = new ScriptedBackend({ command: {} });
    const app = drive({ send: backend.send });
    await app.open(page("a"));
    await app.run(
      openDialog({
        dialog: page("b", {
          go: runRequest({
            request: Api.command({}),
            onSuccess: () =>
              openPopover({
                popover: () => popoverView({ id: "p", header }),
                onError: note(log, "released"),
              }),
          }),
        }),
      }),
    );
    backend.hold("command");
    await app.tap("go");
    await app.goBack();
    backend.release("command");
    await app.settle();
    expect([app.popover, log]).toEqual([undefined, ["released"]]);
  });
});

test("a control that leaves the view no longer keeps the form from being sent", async () => {
  const app = drive({ send: new ScriptedBackend({}).send });
  let given!: DialogValues<{ kind: string; text?: string; valid?: boolean }>;
  await app.open((values: typeof given) => {
    given = values;
    values.kind.value = "long";
    return dialogView({
      id: "form",
      header,
      content: bound([values.kind], (kind) => [
        kind === "long" &&
          textInput({ id: "text", data: values.text, required: true, isValid: values.valid }),
        button({ id: "send", isEnabled: bound([values.valid], (valid) => valid !== false) }),
      ]),
    });
  });
  expect(app.control("send").isEnabled).toBe(false);
  await app.run(setDialogValue(given.kind, "short"));
  expect(app.control("send").isEnabled).toBe(true);
});

test("a dialog opened from a popover covers it; the popover is there again on return, and ends with its dialog", async () => {
  const log: unknown[] = [];
  const app = drive({ send: new ScriptedBackend({}).send });
  const popover = () =>
    popoverView({
      id: "p",
      header,
      footer: [
        button({
          id: "more",
          action: openDialog({ dialog: page("details", { go: closeDialog() }) }),
        }),
      ],
    });
  await app.open(page("a", { go: openPopover({ popover, onError: note(log, "dismissed") }) }));
  await app.tap("go");
  await app.tap("more");
  expect([app.front, app.popover, log]).toEqual(["details", undefined, []]);
  await app.tap("go");
  expect(app.popover).toBe("p");
  await app.run(openDialog({ dialog: page("b"), transition: "root" }));
  expect(log).toEqual(["dismissed"]);
});

test("after its dialog has gone a run may write, but starts no load and leaves no observer", async () => {
  const log: unknown[] = [];
  const backend = new ScriptedBackend({ get: [], command: {} });
  const app = drive({ send: backend.send });
  await app.open(page("a"));
  await app.run(
    openDialog({
      dialog: (values: DialogValues<{ things?: Thing[] | null; text?: string }>) =>
        page("b", {
          go: [
            closeDialog(),
            setDialogValue(values.things, Api.get({}, 10)),
            setDialogValue(values.text, "x"),
            does(() => {
              observe([values.text], () => note(log, "heard"));
              log.push(values.text.value);
            }),
            setDialogValue(values.text, "y"),
          ],
        })(),
    }),
  );
  await app.tap("go");
  await app.pass(60);
  expect([log, backend.operations]).toEqual([["x"], []]);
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
