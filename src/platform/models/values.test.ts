import { signal } from "@preact/signals-core";
import { expect, test } from "vitest";
import {
  bound,
  button,
  callbackAction,
  closeDialog,
  conditionalAction,
  connectionTypeModel,
  type DataModel,
  type DialogValues,
  dialogView,
  does,
  featureFlagModel,
  localStorageValue,
  observe,
  openDialog,
  outputField,
  reloadDialogValue,
  requestModel,
  roleAccessItemsModel,
  setDialogValue,
  textInput,
} from "#platform";
import { app as installed } from "../app.ts";
import { drive } from "../testing/drive.ts";
import { Api, note, page, type Thing } from "../testing/samples.ts";
import { Refusal, ScriptedBackend } from "../testing/script.ts";

test("what counts as a change", async () => {
  const seen: unknown[] = [];
  const record = { key: "A" };
  const items = [record];
  let given!: DialogValues<{
    text?: string;
    unit?: Thing;
    items?: Thing[];
    answer?: Thing[] | null;
  }>;
  const backend = new ScriptedBackend({ get: null });
  const app = drive({ send: backend.send });
  await app.open((values: typeof given) => {
    given = values;
    values.text.value = "a";
    values.unit.value = record;
    values.items.value = items;
    values.answer = requestModel(Api.get({}));
    for (const name of ["text", "unit", "items", "answer"] as const)
      observe([values[name]], () => note(seen, name));
    return page("one")();
  });
  expect(seen.splice(0)).toEqual(["answer"]);
  const write = async (work: () => void) => {
    await app.run(does(work));
    return seen.splice(0);
  };
  expect(
    await write(() => {
      given.text.value = "a";
    }),
  ).toEqual([]);
  expect(
    await write(() => {
      given.unit.value = record;
    }),
  ).toEqual([]);
  expect(
    await write(() => {
      given.unit.value = { ...record };
    }),
  ).toEqual(["unit"]);
  expect(
    await write(() => {
      items.push(record);
      given.items.value = items;
    }),
  ).toEqual([]);
  await app.run(reloadDialogValue(given.answer));
  expect(seen).toEqual(["answer"]);
});

test("known flags, rights, type and an answered parameter arrive once, after the dialog stands", async () => {
  const seen: unknown[] = [];
  const backend = new ScriptedBackend({ get: [{ key: "A" }] });
  const app = drive({ send: backend.send, rights: ["R"], flags: ["F"] });
  function Inner(
    values: DialogValues<{ things?: Thing[] | null; plain: string; other?: string }>,
    { things }: { things: DataModel<Thing[] | null | undefined> },
  ) {
    observe([values.things], (found) => note(seen, found?.length));
    values.things = things;
    values.plain.value = "x";
    observe([values.things], () => setDialogValue(values.other, "y"));
    observe([values.other], (now) => note(seen, now), { atStart: true });
    observe([values.plain], () => note(seen, "plain"));
    observe([values.plain], (now) => note(seen, now), { atStart: true });
    observe([roleAccessItemsModel()], () => note(seen, "rights"));
    observe([connectionTypeModel()], (type) => note(seen, type));
    observe([featureFlagModel("F")], (on) => note(seen, on));
    seen.push("built");
    return page("inner")();
  }
  await app.open((values: DialogValues<{ things?: Thing[] | null }>) => {
    values.things = requestModel(Api.get({}));
    return page("outer", {
      go: openDialog({ dialog: Inner, parameter: { things: values.things } }),
    })();
  });
  await app.tap("go");
  expect(seen).toEqual(["built", 1, "y", "x", "rights", "YMT", true]);
});

test("a name follows two later models, and a late answer of the first is dropped", async () => {
  const backend = new ScriptedBackend({ get: ({ key }: Thing) => [{ key }] });
  const app = drive({ send: backend.send });
  const load = (values: DialogValues<{ things?: Thing[] | null }>, key: string) =>
    setDialogValue(values.things, Api.get({ key }));
  let given!: DialogValues<{ things?: Thing[] | null }>;
  await app.open((values: typeof given) => {
    given = values;
    return dialogView({
      id: "one",
      header: { title: "" },
      content: [
        outputField({ id: "shown", value: bound([values.things], (found) => found?.[0]?.key) }),
      ],
    });
  });
  backend.hold("get");
  await app.run(load(given, "A"));
  await app.run(load(given, "B"));
  backend.release("get");
  await app.settle();
  expect(app.show("shown")).toBe("B");
  await app.run(setDialogValue(given.things, undefined));
  await app.run(reloadDialogValue(given.things));
  expect([app.show("shown"), backend.sent("get")]).toEqual(["", [{ key: "A" }, { key: "B" }]]);
});

test("the old answer stays for the same question, also after a failure, and goes for another", async () => {
  const backend = new ScriptedBackend({ get: ({ key }: Thing) => [{ key }] });
  const app = drive({ send: backend.send });
  let given!: DialogValues<{ key: string; things?: Thing[] | null }>;
  const seen: unknown[] = [];
  await app.open((values: typeof given) => {
    given = values;
    values.key.value = "A";
    values.things = requestModel(Api.get({ key: values.key }), { dependsOn: [values.key] });
    observe([values.things], (found) => note(seen, found?.[0]?.key));
    return page("one")();
  });
  const shown = () => given.things.value?.[0]?.key;
  backend.hold("get");
  const reload = app.run(reloadDialogValue(given.things));
  await reload;
  expect(shown()).toBe("A");
  backend.answers.get = new Refusal("down");
  backend.release("get");
  await app.settle();
  expect([shown(), app.toasts]).toEqual(["A", ["down"]]);
  backend.answers.get = ({ key }: Thing) => [{ key }];
  backend.hold("get");
  await app.run(setDialogValue(given.key, "B"));
  expect(shown()).toBe(undefined);
  backend.release("get");
  await app.settle();
  expect([shown(), seen]).toEqual(["B", ["A", "B"]]);
});

test("unanswered, answered with nothing and failed are three things", async () => {
  const backend = new ScriptedBackend({ get: null });
  const app = drive({ send: backend.send });
  const seen: unknown[] = [];
  const route = conditionalAction([Api.get({})], (found) =>
    note(seen, found === null ? "logout" : "stay"),
  );
  await app.open(page("one", { go: route }));
  backend.hold("get");
  await app.tap("go");
  expect(seen).toEqual([]);
  backend.release("get");
  await app.settle();
  expect(seen.splice(0)).toEqual(["logout"]);
  backend.answers.get = new Refusal("down");
  await app.tap("go");
  expect([seen, app.toasts]).toEqual([[], ["down"]]);
});

test("a view takes what was answered with nothing for what is missing", async () => {
  const app = drive({ send: new ScriptedBackend({ get: null }).send });
  const known: Thing[] = [{ key: "from the list" }];
  await app.open((values: DialogValues<{ things?: Thing[] | null }>) => {
    values.things = requestModel(Api.get({}));
    const value = bound([values.things], (things = known) => things?.[0]?.key);
    return page("one", {}, { content: outputField({ id: "shown", value }) })();
  });
  expect(app.show("shown")).toBe("from the list");
});

test("a fallback serves views and actions, observers wait for the answer or the failure", async () => {
  const backend = new ScriptedBackend({ get: new Refusal(), command: {} });
  const app = drive({ send: backend.send });
  const seen: unknown[] = [];
  backend.hold("get");
  await app.open((values: DialogValues<{ things: Thing[] | null }>) => {
    values.things = requestModel(Api.get({}), { fallbackValue: [{ key: "F" }] });
    observe([values.things], () => note(seen, "observer"));
    return page("one", {
      go: conditionalAction([values.things], (found) => note(seen, found?.[0]?.key)),
    })();
  });
  await app.tap("go");
  expect(seen.splice(0)).toEqual(["F"]);
  backend.release("get");
  await app.settle();
  expect(seen).toEqual(["observer"]);
});

test("an action does not wait for a load that is held back", async () => {
  const backend = new ScriptedBackend({ get: [] });
  const app = drive({ send: backend.send });
  const seen: unknown[] = [];
  await app.open((values: DialogValues<{ key?: string; things?: Thing[] | null }>) => {
    values.things = requestModel(Api.get({ key: values.key }), {
      dependsOn: [values.key],
      loadDataCondition: (key) => !!key,
    });
    return page("one", {
      go: [
        conditionalAction([values.things], () => note(seen, "ran")),
        reloadDialogValue(values.things),
        note(seen, "next"),
      ],
      key: setDialogValue(values.key, "K"),
    })();
  });
  await app.tap("go");
  expect([seen, backend.operations]).toEqual([["ran", "next"], []]);
  await app.tap("key");
  expect(backend.sent("get")).toEqual([{ key: "K" }]);
});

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

test("after its dialog has gone a run may write, but starts no load and leaves no observer", async () => {
  const log: unknown[] = [];
  const backend = new ScriptedBackend({ get: [], command: {} });
  const app = drive({ send: backend.send });
  await app.open(page("a"));
  await app.run(
    openDialog({
      dialog: (
        values: DialogValues<{
          things?: Thing[] | null;
          loaded?: Thing[] | null;
          late?: Thing[] | null;
          text?: string;
        }>,
      ) => {
        values.loaded = requestModel(Api.get({}));
        return page("b", {
          go: [
            closeDialog(),
            setDialogValue(values.things, Api.get({}, 10)),
            reloadDialogValue(values.loaded),
            callbackAction(() => setDialogValue(values.late, Api.get({}))),
            setDialogValue(values.text, "x"),
            does(() => {
              observe([values.text], () => note(log, "heard"));
              log.push(values.text.value);
            }),
            setDialogValue(values.text, "y"),
          ],
        })();
      },
    }),
  );
  await app.tap("go");
  await app.pass(60);
  expect([log, backend.operations]).toEqual([["x"], ["get"]]);
});

test("a member is written into a copy of its record or list; the request behind it goes on", async () => {
  const backend = new ScriptedBackend({ get: ({ key }: Thing) => [{ key }, { key: "last" }] });
  const app = drive({ send: backend.send });
  let given!: DialogValues<{ things?: Thing[] | null }>;
  await app.open((values: typeof given) => {
    given = values;
    return page("one")();
  });
  const keys = () => given.things.value?.map(({ key }) => key);
  await app.run(setDialogValue(given.things, Api.get({ key: "A" })));
  await app.set(given.things.member(0), { key: "mine" });
  expect(keys()).toEqual(["mine", "last"]);
  await app.run(reloadDialogValue(given.things));
  expect(keys()).toEqual(["A", "last"]);
  await app.set(given.things.member(0), { key: "mine" });
  backend.hold("get");
  await app.run(setDialogValue(given.things, Api.get({ key: "B" })));
  expect(keys()).toBe(undefined); // what was asked for A does not stand under B
});

test("a request that takes the place of another one ends with the next write", async () => {
  const backend = new ScriptedBackend({ get: [] });
  const app = drive({ send: backend.send });
  let given!: DialogValues<{ things?: Thing[] | null }>;
  await app.open((values: typeof given) => {
    given = values;
    values.things = requestModel(Api.get({ key: "A" }));
    return page("one")();
  });
  await app.run(setDialogValue(given.things, Api.get({ key: "B" }, 10)));
  await app.run(setDialogValue(given.things, undefined));
  await app.pass(30);
  expect([given.things.value, backend.sent("get")]).toEqual([
    undefined,
    [{ key: "A" }, { key: "B" }],
  ]);
});

test("a load that is held back again leaves no answer behind, and none goes out", async () => {
  const backend = new ScriptedBackend({ get: ({ key }: Thing) => [{ key }] });
  const app = drive({ send: backend.send });
  let given!: DialogValues<{ key?: string; things?: Thing[] | null }>;
  await app.open((values: typeof given) => {
    given = values;
    values.things = requestModel(Api.get({ key: values.key }), {
      dependsOn: [values.key],
      loadDataCondition: (key) => !!key,
    });
    return page("one")();
  });
  backend.hold("get");
  await app.run(setDialogValue(given.key, "A"));
  await app.run(setDialogValue(given.key, undefined));
  backend.release("get");
  await app.settle();
  await app.run([setDialogValue(given.key, "B"), setDialogValue(given.key, undefined)]);
  expect([given.things.value, backend.sent("get")]).toEqual([undefined, [{ key: "A" }]]);
});

test.each([
  ["answered", [{ key: "A" }], [{ ok: true }]],
  ["failed", new Refusal("down"), [undefined]],
])(
  "an early tap waits for a load whose condition waits for another, until that has %s",
  async (_, first, expected) => {
    const log: unknown[] = [];
    const backend = new ScriptedBackend({ get: first, command: { ok: true } });
    const app = drive({ send: backend.send });
    backend.hold("get");
    await app.open(
      (values: DialogValues<{ things?: Thing[] | null; details?: { ok?: boolean } }>) => {
        values.things = requestModel(Api.get({}));
        values.details = requestModel(Api.command({}), {
          dependsOn: [values.things],
          loadDataCondition: (things) => things?.length,
        });
        return page("one", { go: conditionalAction([values.details], (one) => note(log, one)) })();
      },
    );
    await app.tap("go");
    expect(log).toEqual([]);
    backend.release("get");
    await app.settle();
    expect(log).toEqual(expected);
  },
);

test("what was handed on lives with whoever holds it, also in its caller's place", async () => {
  interface Handed {
    unit?: Thing | null;
    things?: Thing[] | null;
  }
  const seen: unknown[] = [];
  const backend = new ScriptedBackend({ get: [{ key: "A" }], second: null });
  const app = drive({ send: backend.send });
  const next = (
    values: DialogValues<Handed & { holds?: unknown }>,
    given: { [Name in keyof Handed]-?: DataModel<Handed[Name]> },
  ) => {
    // Written down before the value that it waits for is there.
    values.holds = requestModel(Api.second({}), {
      dependsOn: [values.unit],
      loadDataCondition: (unit) => unit,
    });
    Object.assign(values, given);
    observe([values.unit], (unit) => note(seen, unit?.key));
    observe([values.things], () => note(seen, "things"));
    return dialogView({
      id: "next",
      header: { title: "" },
      content: [
        textInput({ id: "key", data: values.unit.member("key") }),
        outputField({ value: values.holds as never }),
        button({ id: "reload", action: reloadDialogValue(values.things) }),
      ],
    });
  };
  await app.open((values: DialogValues<Handed>) => {
    values.unit.value = { key: "A" };
    values.things = requestModel(Api.get({}));
    const parameter = { unit: values.unit, things: values.things };
    return page("first", { go: openDialog({ dialog: next, transition: "replace", parameter }) })();
  });
  await app.tap("go");
  expect([app.dialogs, seen.splice(0), backend.operations]).toEqual([
    ["next"],
    ["things"],
    ["get", "second"],
  ]);
  await app.type("key", "B");
  await app.tap("reload");
  expect([seen, backend.operations]).toEqual([
    ["B", "things"],
    ["second", "get"],
  ]);
});

test("an observer whose dialog another one has just closed does nothing more", async () => {
  const seen: unknown[] = [];
  const app = drive({ send: new ScriptedBackend().send });
  await app.open(page("below"));
  await app.run(
    openDialog({
      dialog: (values: DialogValues<{ code?: string }>) => {
        observe([values.code], () => closeDialog());
        observe([values.code], () => note(seen, "too late"));
        return page("above", { go: setDialogValue(values.code, "A") })();
      },
    }),
  );
  await app.tap("go");
  expect([app.dialogs, seen]).toEqual([["below"], []]);
});

test("fields that report to one model are valid together; a hidden one does not count", async () => {
  const app = drive({ send: new ScriptedBackend().send });
  await app.open((values: DialogValues<{ name?: string; all?: boolean }>) =>
    dialogView({
      id: "form",
      header: { title: "" },
      content: [
        textInput({ id: "name", data: values.name, required: true, isValid: values.all }),
        textInput({ id: "other", required: true, hidden: true, isValid: values.all }),
        button({ id: "send", isEnabled: values.all }),
      ],
    }),
  );
  expect(app.control("send").isEnabled).toBe(false);
  await app.type("name", "Ada");
  expect(app.control("send").isEnabled).toBe(true);
});

test("what was written in one language is written anew in the next", async () => {
  const app = drive({ send: new ScriptedBackend().send });
  const language = signal("EN");
  Object.defineProperty(installed.around.texts, "language", { get: () => language.value });
  await app.open(() =>
    dialogView({
      id: "one",
      header: { title: "" },
      content: outputField({ id: "day", value: bound([], () => `Friday in ${language.peek()}`) }),
    }),
  );
  expect(app.show("day")).toBe("Friday in EN");
  language.value = "DE";
  expect(app.show("day")).toBe("Friday in DE");
});
