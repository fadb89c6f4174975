import { expect, test } from "vitest";
import { button, dialogView, noAction, openDialog, openPopover, popoverView } from "#platform";
import { drive } from "../testing/drive.ts";
import { header, note, page } from "../testing/samples.ts";
import { ScriptedBackend } from "../testing/script.ts";
import { submitForm, wayBack } from "./frame.ts";
import type { Transition } from "./navigation.ts";
import { frontDialog, topSurface } from "./surface.ts";

test.each<[string, Transition, object, string | undefined]>([
  ["a pushed dialog", "forward", {}, "back"],
  ["a modal one", "modal", {}, "cancel"],
  ["one with a way to cancel", "forward", { onCancel: noAction }, "cancel"],
  ["a root", "root", {}, undefined],
  ["one that hides it", "forward", { hideBackButton: true }, undefined],
  ["one without menu", "forward", { disableMenu: true }, undefined],
])("%s offers its way back", async (_, transition, more, way) => {
  const app = drive({ send: new ScriptedBackend().send });
  await app.open(page("one"));
  await app.run(openDialog({ dialog: page("two", {}, more), transition }));
  expect(wayBack(frontDialog()!)).toBe(way);
});

test("Enter presses the button that is meant for it, where the user is, and only while it is on", async () => {
  const log: unknown[] = [];
  const form = (name: string, isEnabled = true) =>
    button({ id: name, triggerOnDialogSubmit: true, isEnabled, action: note(log, name) });
  const popover = () => popoverView({ id: "", header, content: form("inner") });
  const app = drive({ send: new ScriptedBackend().send });
  await app.open(() =>
    dialogView({ id: "one", header, content: [form("off", false), form("outer")] }),
  );
  submitForm(topSurface()!);
  await app.run(openPopover({ popover }));
  submitForm(topSurface()!);
  expect(log).toEqual(["outer", "inner"]);
});
