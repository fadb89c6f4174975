import { expect, test } from "vitest";
import {
  type Action,
  bound,
  button,
  callbackAction,
  confirmation,
  dialogView,
  modelOf,
  openDialog,
  reportFailure,
  runRequest,
  scanInput,
  showToast,
  type ToastOptions,
} from "#platform";
import { app as installed } from "./app.ts";
import { dismissToast } from "./feedback.ts";
import { drive } from "./testing/drive.ts";
import { Api, page } from "./testing/samples.ts";
import { Refusal, ScriptedBackend } from "./testing/script.ts";

const good = { message: "done" };
const bad = { message: "closed", type: "ERROR" } as const;
const kept = { ...bad, sticky: true };
const worse = { message: "unknown", type: "ERROR" } as const;

test.each<[told: ToastOptions, byTheNext: ToastOptions | false, stand: string[]]>([
  [bad, good, ["done"]],
  [bad, false, []],
  [good, worse, ["unknown"]],
  [kept, good, ["closed", "done"]],
  [kept, kept, ["closed"]],
])("a deed has told %j, the next one tells %j", async (told, next, stand) => {
  const app = drive({ send: new ScriptedBackend().send });
  const tries = [showToast(told), next && showToast(next)];
  await app.open(page("one", { again: callbackAction(() => tries.shift()) }));
  await app.tap("again");
  await app.tap("again");
  expect(app.toasts).toEqual(stand);
});

test("what one deed tells stands together, but for two outcomes of the same", async () => {
  const app = drive({ send: new ScriptedBackend().send });
  const outcomes = [{ ...bad, about: "1" }, worse, { ...good, about: "1" }];
  await app.open(page("one", { finish: outcomes.map(showToast) }));
  await app.tap("finish");
  expect(app.toasts).toEqual(["unknown", "done"]);
});

test("a refusal stands while the next try is under way, and is answered by the question that it leads to", async () => {
  const backend = new ScriptedBackend({ command: {} });
  const app = drive({ send: backend.send });
  const retry = runRequest({
    request: Api.command({}),
    onSuccess: () => confirmation({ message: "sure?" }),
  });
  await app.open(page("one", { refused: showToast(bad), retry }));
  const shown = () => installed.toasts.value.map(({ message }) => message);
  await app.tap("refused");
  backend.hold("command");
  await app.tap("retry");
  expect(shown()).toEqual(["closed"]);
  backend.release("command");
  await app.settle();
  expect([app.popover, shown()]).toEqual(["confirmation", []]);
});

test("an answer that says no is an error; what can't be read behind a command that was accepted is none", async () => {
  const app = drive({
    send: new ScriptedBackend({ command: {}, get: new Refusal("no list") }).send,
  });
  const command = (onSuccess: Action) => runRequest({ request: Api.command({}), onSuccess });
  await app.open(
    page("one", {
      refused: command(reportFailure({ message: "closed" })),
      accepted: command(runRequest({ request: Api.get({}) })),
    }),
  );
  for (const [button, type] of [
    ["refused", "ERROR"],
    ["accepted", "WARNING"],
  ] as const) {
    await app.tap(button);
    expect(installed.toasts.value).toMatchObject([{ type }]);
  }
});

test("a refusal that comes late is not taken for read", async () => {
  const backend = new ScriptedBackend({ command: {} });
  const app = drive({ send: backend.send });
  const slow = runRequest({ request: Api.command({}), onSuccess: () => showToast(bad) });
  await app.open(page("one", { slow, quick: [] }));
  backend.hold("command");
  await app.tap("slow");
  await app.tap("quick");
  backend.release("command");
  await app.settle();
  expect(app.toasts).toEqual(["closed"]);
});

test("who waits for a message to be read hears of the tap, also when an equal one lies over it", async () => {
  const app = drive({ send: new ScriptedBackend().send });
  const read: string[] = [];
  for (const name of ["first", "second"])
    await app.run(showToast({ ...kept, onDismiss: () => read.push(name) }));
  await app.pass(60);
  expect(read).toEqual([]);
  dismissToast(installed.toasts.value[0]!);
  expect([read, app.toasts]).toEqual([["first", "second"], []]);
});

// ---- What goes with its page or its button

/** A page about one thing, whose button gives a command that is never answered. */
async function unanswered(step = "start") {
  const backend = new ScriptedBackend({ command: new Refusal("Try again", true), get: [] });
  const app = drive({ send: backend.send });
  const shown = modelOf({ key: "1", step });
  await app.open(() =>
    dialogView({
      id: "thing",
      header: { title: "Receive vehicle" },
      reads: [shown],
      content: [
        button({
          id: "send",
          label: shown.member("step"),
          action: runRequest({ request: Api.command({}) }),
        }),
        button({ id: "away", action: openDialog({ dialog: page("other") }) }),
      ],
    }),
  );
  const told = () => installed.toasts.value.map(({ message }) => message);
  return { app, backend, shown, told };
}

test.each<[what: string, change: (at: Awaited<ReturnType<typeof unanswered>>) => unknown, boolean]>(
  [
    ["the same is read again", ({ app, shown }) => app.set(shown, { ...shown.value }), true],
    [
      "another record comes",
      ({ app, shown }) => app.set(shown, { key: "2", step: "start" }),
      false,
    ],
    ["its next step comes", ({ app, shown }) => app.set(shown, { key: "1", step: "end" }), false],
    ["another page comes", ({ app }) => app.run(openDialog({ dialog: page("other") })), false],
  ],
)("who is to try again presses the button that he knows: %s", async (_, change, stands) => {
  const at = await unanswered();
  await at.app.tap("send");
  expect(at.told()).toEqual(["Try again"]);
  await change(at);
  expect(at.told()).toEqual(stands ? ["Try again"] : []);
});

test("who has gone on before the answer got lost learns what is doubtful, and is not told to try again", async () => {
  const { app, backend } = await unanswered();
  backend.hold("command");
  await app.tap("send");
  await app.tap("away");
  backend.release("command");
  await app.settle();
  expect(app.toasts).toEqual(["bxl.connection.unknown|Receive vehicle: start"]);
});

test("what stays belongs to the page on which its deed has ended", async () => {
  const app = drive({ send: new ScriptedBackend().send });
  const below = page("below", { go: [openDialog({ dialog: page("found") }), showToast(kept)] });
  await app.open(below);
  await app.tap("go");
  await app.pass(60);
  expect(installed.toasts.value).toHaveLength(1);
  await app.goBack();
  expect(app.toasts).toEqual([]);
});

test("what stays is no longer said than it is so", async () => {
  const app = drive({ send: new ScriptedBackend().send });
  const isClosed = modelOf(true);
  await app.open(page("ramp", { go: showToast({ ...bad, sticky: isClosed }) }));
  await app.tap("go");
  await app.pass(60);
  expect(installed.toasts.value).toHaveLength(1);
  await app.set(isClosed, false);
  expect(app.toasts).toEqual([]);
});

test("where scans fill a list, each refusal can be read with its code, whatever is accepted behind it", async () => {
  const backend = new ScriptedBackend({
    command: ({ n }: { n: string }) => (n.startsWith("bad") ? new Refusal("closed") : {}),
  });
  const app = drive({ send: backend.send });
  const n = modelOf<string | null | undefined>("");
  const action = runRequest({ request: Api.command({ n: bound([n], String) }) });
  await app.open(() =>
    dialogView({
      id: "list",
      header: { title: "" },
      content: scanInput({ id: "scan", data: n, fillsList: true, action }),
    }),
  );
  const refused = () => installed.toasts.value.map(({ code }) => code);
  for (const code of ["bad 1", "bad 2", "good"]) await app.scan(code);
  expect(refused()).toEqual(["bad 1", "bad 2"]);
  await app.pass(3);
  expect(refused()).toEqual([]);
});
