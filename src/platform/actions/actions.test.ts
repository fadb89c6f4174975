import { expect, test } from "vitest";
import {
  type Action,
  actionSequence,
  button,
  closePopover,
  conditionalAction,
  type DialogValues,
  noAction,
  observe,
  openDialog,
  openPopover,
  popoverView,
  reloadDialogValue,
  requestModel,
  runRequest,
  scanInput,
  setDialogValue,
  showToast,
} from "#platform";
import { drive } from "../testing/drive.ts";
import { Api, note, page, type Thing } from "../testing/samples.ts";
import { Refusal, ScriptedBackend } from "../testing/script.ts";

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
  ["command failed inside", () => [actionSequence([runRequest({ request: Api.command({}) })])], []],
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

test("a question among steps that run side by side stays usable, and takes scans", async () => {
  const log: unknown[] = [];
  const app = drive({ send: new ScriptedBackend().send });
  const ask = (values: DialogValues<{ code?: string }>) =>
    popoverView({
      id: "p",
      header: { title: "" },
      content: scanInput({
        id: "code",
        data: values.code,
        action: [conditionalAction([values.code], (code) => note(log, code)), closePopover()],
      }),
    });
  const together = { parallel: true, blocking: true };
  await app.open(page("one", { go: actionSequence([openPopover({ popover: ask })], together) }));
  await app.tap("go");
  await app.scan("A");
  expect([log, app.popover, Number(app.isLocked)]).toEqual([["A"], undefined, 0]);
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
