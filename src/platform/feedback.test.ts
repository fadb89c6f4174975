import { expect, test } from "vitest";
import { callbackAction } from "./actions/actions.ts";
import { showToast, type ToastOptions } from "./actions/feedback.ts";
import { drive } from "./testing/drive.ts";
import { page } from "./testing/samples.ts";
import { ScriptedBackend } from "./testing/script.ts";

const good = { message: "done" };
const bad = { message: "closed", type: "ERROR" } as const;
const worse = { message: "unknown", type: "ERROR" } as const;
test.each<[stood: ToastOptions, seconds: number, next: ToastOptions, stand: string[]]>([
  [good, 2, bad, ["closed"]],
  [bad, 2, worse, ["unknown"]],
  [bad, 2, good, ["closed", "done"]],
  [{ ...bad, about: "1" }, 2, { ...good, about: "2" }, ["closed", "done"]],
  [{ ...bad, about: "1" }, 0, { ...good, about: "1" }, ["done"]],
  [{ ...bad, sticky: true }, 2, worse, ["closed", "unknown"]],
  [{ ...bad, sticky: true }, 2, { ...bad, sticky: true }, ["closed"]],
  [good, 0, bad, ["done", "closed"]],
])("after %j and %i s, %j", async (stood, seconds, next, stand) => {
  const app = drive({ send: new ScriptedBackend().send });
  await app.run(showToast(stood));
  await app.pass(seconds);
  await app.run(showToast(next));
  expect(app.toasts).toEqual(stand);
});

test("what the user has answered with a new try goes with the next verdict, not before", async () => {
  const app = drive({ send: new ScriptedBackend().send });
  const tries = [showToast(bad), showToast(good)];
  await app.open(page("one", { again: callbackAction(() => tries.shift()) }));
  await app.tap("again");
  await app.pass(2);
  await app.tap("again");
  expect(app.toasts).toEqual(["done"]);
});
