import { expect, test } from "vitest";
import { callbackAction, runRequest } from "./actions/actions.ts";
import { showToast, type ToastOptions } from "./actions/feedback.ts";
import { app as installed } from "./app.ts";
import { confirmation } from "./dialogs/popovers.ts";
import { dismissToast } from "./feedback.ts";
import { drive } from "./testing/drive.ts";
import { Api, page } from "./testing/samples.ts";
import { ScriptedBackend } from "./testing/script.ts";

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
