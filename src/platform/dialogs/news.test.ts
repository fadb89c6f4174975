// A finger is on its way while the office, a poll or a late answer changes what it is about to touch.
import { expect, test } from "vitest";
import {
  actionSheet,
  bound,
  button,
  card,
  closeDialog,
  confirmation,
  type DialogValues,
  dialogView,
  list,
  listItem,
  openDialog,
  reloadDialogValue,
  requestModel,
  runRequest,
  textInput,
} from "#platform";
import { type Driver, drive } from "../testing/drive.ts";
import { Api, header, note, page, type Thing } from "../testing/samples.ts";
import { ScriptedBackend } from "../testing/script.ts";

interface Unit extends Thing {
  weight?: number;
  isLoaded?: boolean;
}
/** The first unit with what can be done to it, and all of them: as rows, and as cards. */
function yard(...keys: string[]) {
  const log: string[] = [];
  const backend = new ScriptedBackend({
    get: () => [...play.units],
    command: ({ n }: { n: string }) => {
      play.units = play.units.filter(({ key }) => key !== n);
    },
  });
  const app = drive({ send: backend.send });
  const units = (values: DialogValues<{ units?: Unit[] | null; search?: string }>) => {
    values.units = requestModel(Api.get({}));
    const first = bound([values.units], (all) => all?.[0]);
    // Knows its records, as those of the orders do: what was read before is none of them.
    const isFound = bound(
      [values.units, values.search],
      (all, word) => (unit: Unit) => !!all?.includes(unit) && (!word || unit.key.includes(word)),
    );
    const finish = ({ key }: Unit) => [
      runRequest({ request: Api.command({ n: key }) }),
      reloadDialogValue(values.units),
    ];
    return dialogView({
      id: "yard",
      about: { record: first, list: values.units },
      onEntityUpdate: () => reloadDialogValue(values.units),
      header,
      content: [
        textInput({ id: "search", data: values.search }),
        list({
          id: "rows",
          data: values.units,
          filter: isFound,
          listItem: ({ key }) => listItem({ id: "row", title: key, action: note(log, key) }),
        }),
        button({ id: "below", action: note(log, "below") }),
      ],
      footer: bound([first, values.units], (unit, all) => [
        unit &&
          button({ id: "finish", label: `Finish ${unit.weight ?? 0} kg`, action: finish(unit) }),
        unit &&
          button({
            id: "load",
            label: unit.isLoaded ? "Unload" : "Load",
            action: note(log, unit.isLoaded ? "unload" : "load"),
          }),
        unit &&
          button({ id: "remove", action: confirmation({ message: "?", onSuccess: finish(unit) }) }),
        ...(all ?? []).map(({ key }) => card({ id: "card", title: key, action: note(log, key) })),
      ]),
    });
  };
  const play = {
    app,
    backend,
    log,
    units: keys.map((key): Unit => ({ key })),
    open: () => app.open(units),
    dialog: units,
    /** Changes what there is, and says so. */
    async office(...now: (string | Unit)[]) {
      play.change(...now);
      await app.push("X");
    },
    change(...now: (string | Unit)[]) {
      play.units = now.map((one) => (typeof one === "string" ? { key: one } : one));
    },
    taken: () => [...log, ...backend.sent("command").map((one) => (one as { n: string }).n)],
  };
  return play;
}
type Play = ReturnType<typeof yard>;

test.each<[string, (play: Play) => Promise<void>, [id: string, row?: number], string[]]>([
  ["another record", ({ office }) => office("X", "B"), ["finish"], []],
  ["another step", ({ office }) => office({ key: "A", isLoaded: true }, "B"), ["load"], []],
  ["a row above", ({ office }) => office("A", "X", "B"), ["row", 2], []],
  ["a row above that keeps its place", ({ office }) => office("A", "X", "B"), ["row", 0], ["A"]],
  ["a new row", ({ office }) => office("A", "B", "X"), ["row", 2], []],
  ["a row in the place of another", ({ office }) => office("A", "X"), ["row", 1], []],
  ["a card in the place of another", ({ office }) => office("A", "X"), ["card", 1], []],
  ["a row less above a button", ({ office }) => office("A"), ["below"], []],
  ["new values", ({ office }) => office({ key: "A", weight: 3 }, "B"), ["finish"], ["A"]],
  ["nothing", ({ office }) => office("A", "B"), ["row", 1], ["B"]],
  ["what the user filters", ({ app }) => app.type("search", "B"), ["row"], ["B"]],
])("%s under the finger", async (_, change, tap, taken) => {
  const play = yard("A", "B");
  await play.open();
  await play.app.pass(1);
  await change(play);
  await play.app.tapUnseen(...tap);
  expect(play.taken()).toEqual(taken);
  await play.app.tap(...tap);
  expect(play.taken().length).toBe(taken.length + 1);
});

test("after his own tap only its spot rests, also when the first rows come late", async () => {
  const { app, backend, taken, dialog } = yard("A", "B", "C");
  await app.open(page("menu", { go: openDialog({ dialog }) }));
  backend.hold("get");
  await app.tap("go");
  await app.pass(5);
  backend.release("get");
  await app.settle();
  await app.tapAgain("row");
  expect(taken()).toEqual([]);
  await app.tapUnseen("row");
  await app.tap("finish");
  await app.pass(0.2);
  await app.tapUnseen("load");
  expect(taken()).toEqual(["A", "load", "A"]);
});

test("what a question or the options have led to is the user's own: it rests only for a blink, or not at all", async () => {
  const { app, taken, office, dialog } = yard("A", "B", "C");
  const options = actionSheet({ entries: [{ id: "list", action: openDialog({ dialog }) }] });
  await app.open(page("one", { options }));
  await app.tap("options");
  await app.tap("list");
  await app.tapUnseen("row", 1);
  expect(taken()).toEqual(["B"]);

  // One that he has taken away: the finger may have been on its way to the one below.
  await app.tap("remove");
  await app.answer(true);
  await app.tapUnseen("row");
  expect(taken()).toEqual(["B", "A"]);
  await app.pass(0.2);
  await app.tapUnseen("row");
  expect(taken()).toEqual(["B", "B", "A"]);
  await office("C", "B");
  await app.pass(0.2);
  app.sounds;
  await app.tapUnseen("row");
  expect([taken().length, app.sounds]).toEqual([3, ["ERROR"]]);
});

test.each([
  [["A", "B", "C"], ["C"]],
  [["A", "B", "X", "C"], []],
])(
  "behind his own command rows that have moved up rest for a blink, new ones for a glance: %s",
  async (there, taken) => {
    const { app, log, open, change } = yard("A", "B", "C");
    await open();
    await app.pass(1);
    change(...there);
    await app.tap("finish");
    await app.pass(0.2);
    await app.tapUnseen("row", 1);
    expect(log).toEqual(taken);
  },
);

test("a question that comes late, while the user goes on, is answered by nobody who has not read it", async () => {
  const log: unknown[] = [];
  const backend = new ScriptedBackend({ command: {} });
  const app = drive({ send: backend.send });
  const onSuccess = confirmation({ message: "Sure?", onSuccess: note(log, "agreed") });
  const late = runRequest({ request: Api.command({}), onSuccess });
  await app.open(page("one", { late, other: note(log, "other") }));
  backend.hold("command");
  await app.tap("late");
  await app.tap("other");
  await app.pass(1);
  backend.release("command");
  await app.settle();
  await app.tapUnseen("confirmation-yes");
  expect([app.popover, log]).toEqual(["confirmation", ["other"]]);
  await app.answer(true);
  expect(log).toEqual(["other", "agreed"]);
});

test("what ends or deletes is the last entry of a menu", async () => {
  const app = drive({ send: new ScriptedBackend().send });
  const actions = [{ id: "delete", destructive: true }, undefined, { id: "edit" }, { id: "show" }];
  await app.open(() => dialogView({ id: "one", header: { title: "", contextMenu: { actions } } }));
  app.openContextMenu();
  expect(app.contextMenu?.entries).toEqual(["edit", "show", "delete"]);
});

test("an entry of the open menu that has moved is not chosen, and the menu stays", async () => {
  const log: unknown[] = [];
  const app = drive({ send: new ScriptedBackend().send });
  let given!: DialogValues<{ ids: string[] }>;
  await app.open((values: typeof given) => {
    given = values;
    values.ids.value = ["a", "b"];
    const entriesOf = (ids: string[]) => ids.map((id) => ({ id, action: note(log, id) }));
    const contextMenu = bound([values.ids], (ids) => ({ actions: entriesOf(ids) }));
    return dialogView({ id: "one", header: { title: "", contextMenu } });
  });
  app.openContextMenu();
  await app.settle();
  await app.pass(1);
  await app.set(given.ids, ["x", "a", "b"]);
  await app.chooseEntry("b");
  expect([log, app.contextMenu?.entries]).toEqual([[], ["x", "a", "b"]]);
  await app.pass(1);
  await app.chooseEntry("b");
  expect([log, app.contextMenu]).toEqual([["b"], undefined]);
});

test.each<[string, (app: Driver) => Promise<void>, string[]]>([
  ["the office", (app) => app.push("X"), []],
  ["the user", (app) => app.goBack(), ["one"]],
])("a page that %s has led to", async (_, leave, pressed) => {
  const log: unknown[] = [];
  const app = drive({ send: new ScriptedBackend().send });
  await app.open(page("a", { one: note(log, "one") }));
  await app.run(openDialog({ dialog: page("b", {}, { onEntityUpdate: () => closeDialog() }) }));
  await app.pass(1);
  await leave(app);
  await app.tapUnseen("one");
  expect([app.front, log]).toEqual(["a", pressed]);
});
