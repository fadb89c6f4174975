import { expect, test } from "vitest";
import {
  bound,
  button,
  dialogView,
  modelOf,
  noAction,
  setDialogValue,
  type Tab,
  tabView,
  textInput,
} from "#platform";
import { drive } from "../testing/drive.ts";
import { header } from "../testing/samples.ts";
import { ScriptedBackend } from "../testing/script.ts";
import { openTab, openTabOf, tabsOf } from "./containers.ts";

const tab = (id: string, title = id): Tab => ({
  id,
  title,
  content: textInput({ id: "note" }),
  footer: button({ id: `save-${title}`, action: noAction }),
});

test("a tab is opened by a tap or by its id, keeps what was typed, and falls back when it is gone", async () => {
  const app = drive({ send: new ScriptedBackend().send });
  const selected = modelOf<string | undefined>(undefined);
  const ids = modelOf(["a", "b", "b"]);
  await app.open(() =>
    dialogView({
      id: "one",
      header,
      content: tabView({
        id: "tabs",
        selectedTab: selected,
        tabs: bound([ids], (all) => all.map((id, index) => tab(id, `${id}${index}`))),
      }),
    }),
  );
  const open = () => openTabOf(app.control("tabs"))?.title;
  const tap = async (place: number) => {
    const view = app.control("tabs");
    openTab(view, tabsOf(view)[place]!);
    await app.settle();
  };
  expect([selected.value, open()]).toEqual(["a", "a0"]);
  await app.type("note", "kept");
  await tap(2); // its id stands twice
  expect([selected.value, open(), app.control("note").data.value]).toEqual(["b", "b2", undefined]);
  expect(app.controls("save-b2")).toHaveLength(1);
  await app.run(setDialogValue(selected, "a"));
  expect([open(), app.control("note").data.value]).toEqual(["a0", "kept"]);
  await tap(1);
  await app.run(setDialogValue(ids, ["c", "a"]));
  expect([selected.value, open()]).toEqual(["c", "c0"]);
});
