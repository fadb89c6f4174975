import { expect, test } from "vitest";
import {
  type Action,
  actionSheet,
  modelOf,
  observe,
  openDialog,
  quantityInput,
  setDialogValue,
} from "#platform";
import { drive } from "../testing/drive.ts";
import { note, page } from "../testing/samples.ts";
import { ScriptedBackend } from "../testing/script.ts";
import { steppedValue } from "./prompts.ts";

async function opened(action: Action, log: unknown[] = [], watched = modelOf<unknown>(0)) {
  const app = drive({ send: new ScriptedBackend().send });
  const dialog = page("one", { ask: [action, note(log, "after")] });
  await app.open(() => {
    observe([watched], (value) => note(log, value));
    return dialog();
  });
  await app.tap("ask");
  return app;
}

test("the chosen entry of an action sheet runs once the sheet has gone, in the dialog's place", async () => {
  const log: unknown[] = [];
  const allowed = modelOf(false);
  const entries = [
    { id: "open", label: "Open", action: openDialog({ dialog: page("two") }) },
    { id: "late", label: "Late", isEnabled: allowed, action: note(log, "late") },
  ];
  const app = await opened(actionSheet({ title: "Options", entries }), log);
  await expect(app.tap("late")).rejects.toThrow("off");
  await app.run(setDialogValue(allowed, true));
  await app.tap("late");
  expect([app.popover, log.splice(0)]).toEqual([undefined, ["late", "after"]]);
  await app.tap("ask");
  await app.goBack();
  expect([app.popover, log.splice(0)]).toEqual([undefined, ["after"]]);
  await app.tap("ask");
  await app.tap("open");
  expect(app.dialogs).toEqual(["one", "two"]);
});

test("a number is written once, when it is confirmed and within its bounds", async () => {
  const log: unknown[] = [];
  const quantity = modelOf<number | undefined>(4);
  const ask = quantityInput({ id: "loaded", label: "Loaded", data: quantity, min: 1, max: 5 });
  const app = await opened(ask, log, quantity as never);
  const field = () => app.control("loaded-quantity");
  expect([steppedValue(field(), 1), steppedValue(field(), -1)]).toEqual([5, 3]);
  await app.type("loaded-quantity", 6);
  await app.tap("loaded-confirm");
  expect([app.popover, steppedValue(field(), 1), log]).toEqual(["loaded", undefined, []]);
  await app.type("loaded-quantity", 5);
  await app.tap("loaded-confirm");
  expect([quantity.value, log.splice(0)]).toEqual([5, [5, "after"]]);
  await app.tap("ask");
  await app.type("loaded-quantity", 2);
  await app.tap("loaded-cancel");
  expect([quantity.value, log]).toEqual([5, ["after"]]);
});
