import { expect, test } from "vitest";
import {
  type DialogValues,
  globalValues,
  observe,
  observeActive,
  observeForSession,
  openDialog,
  reloadDialogValue,
  requestModel,
  runRequest,
  setDialogValue,
  setGlobalValues,
  timer,
} from "#platform";
import { drive } from "../testing/drive.ts";
import { Api, note, page, type Thing } from "../testing/samples.ts";
import { ScriptedBackend } from "../testing/script.ts";

test("an answer under another dialog is made up once on return, before onShow", async () => {
  const log: unknown[] = [];
  const backend = new ScriptedBackend({ get: [] });
  const app = drive({ send: backend.send });
  let given!: DialogValues<{ things?: Thing[] | null; unit?: Thing }>;
  const unit = { key: "U" };
  await app.open((values: typeof given) => {
    given = values;
    values.things = requestModel(Api.get({}));
    values.unit.value = unit;
    observeActive([values.things], () => note(log, "answer"));
    observeActive([values.unit], () => note(log, "unit"));
    observe([values.unit], () => note(log, "always"));
    return page(
      "one",
      { go: openDialog({ dialog: page("two") }) },
      { onShow: (first) => note(log, `shown ${first}`) },
    )();
  });
  expect(log.splice(0)).toEqual(["shown true", "answer"]);
  await app.tap("go");
  await app.run([
    reloadDialogValue(given.things),
    reloadDialogValue(given.things),
    setDialogValue(given.unit, unit),
  ]);
  expect(log).toEqual([]);
  await app.goBack();
  expect(log.splice(0)).toEqual(["answer", "shown false"]);
  await app.tap("go");
  await app.run([setDialogValue(given.unit, { key: "V" }), setDialogValue(given.unit, unit)]);
  await app.goBack();
  expect(log).toEqual(["always", "always", "shown false"]);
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

test("an observer that writes what it observes ends the older round", async () => {
  const log: unknown[] = [];
  const app = drive({ send: new ScriptedBackend({}).send });
  let given!: DialogValues<{ text?: string }>;
  await app.open((values: typeof given) => {
    given = values;
    observe([values.text], (now) => note(log, `1 ${now}`));
    observe([values.text], (now) => now === "a" && setDialogValue(values.text, "b"));
    observe([values.text], (now) => note(log, `3 ${now}`));
    return page("one")();
  });
  await app.run(setDialogValue(given.text, "a"));
  expect(log).toEqual(["1 a", "1 b", "3 b"]);
});

test("a dialog opened three times leaves nothing on a global value; a session observer is replaced", async () => {
  const log: unknown[] = [];
  const backend = new ScriptedBackend({ command: {} });
  const app = drive({ send: backend.send });
  const Inner = () => {
    observe([globalValues.shared], () => note(log, "dialog"));
    observeForSession(
      "check",
      [globalValues.tick],
      (tick = 0) =>
        tick <= -60 && [
          runRequest({ request: Api.command({}) }),
          reloadDialogValue(globalValues.tick),
        ],
    );
    return page("inner")();
  };
  await app.open(page("one", { go: openDialog({ dialog: Inner }) }));
  for (let times = 0; times < 3; times++) {
    await app.tap("go");
    await app.goBack();
  }
  await app.run(setGlobalValues({ shared: "x", tick: timer({ start: 0 }) }));
  expect(log).toEqual([]);
  await app.pass(59);
  expect(backend.sent("command")).toHaveLength(0);
  await app.pass(1);
  expect(backend.sent("command")).toHaveLength(1);
  backend.hold("command"); // a slow check does not become many
  await app.pass(100);
  expect(backend.sent("command")).toHaveLength(2);
  backend.release("command");
  await app.settle();
  await app.pass(59);
  expect(backend.sent("command")).toHaveLength(2);
});
