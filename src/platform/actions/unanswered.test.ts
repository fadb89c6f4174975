// A page holds what it has sent until it is known what became of it.
import { expect, test } from "vitest";
import {
  type Action,
  button,
  callbackAction,
  closeDialog,
  closePopover,
  creates,
  type DialogValues,
  dialogView,
  type Form,
  type FormLock,
  noAction,
  onceAnswered,
  openDialog,
  openPopover,
  outputField,
  popoverView,
  readAgain,
  reloadDialogValue,
  requestModel,
  runRequest,
  scanInput,
  toRepeat,
} from "#platform";
import { ResourceApi } from "#services/resources/resource-api.ts";
import { drive } from "../testing/drive.ts";
import { Api, note, page, type Thing } from "../testing/samples.ts";
import { Refusal, ScriptedBackend } from "../testing/script.ts";

interface Values {
  things?: Thing[] | null;
  code?: string;
}
const lost = new Refusal("lost", true);

/** A step on a record: done, the office has the next one ready. */
async function work() {
  const log: unknown[] = [];
  let state = "LOAD";
  const backend = new ScriptedBackend({
    get: () => [{ key: "1", state }],
    command: lost,
    second: {},
  });
  const app = drive({ send: backend.send });
  const Page = (values: DialogValues<Values>) => {
    const order = values.things.member(0);
    values.things = requestModel(Api.get({}, 20));
    return dialogView({
      id: "order",
      header: { title: "" },
      about: { record: order, list: values.things },
      reads: [values.things],
      onEntityUpdate: () => reloadDialogValue(values.things),
      content: [
        outputField({ id: "state", value: order.member("state") }),
        button({
          id: "done",
          action: runRequest({
            request: Api.command({ n: "done" }),
            onSuccess: [note(log, "led on"), readAgain],
            onLook: ({ state }: Thing) => state !== "LOAD" && note(log, "seen"),
          }),
        }),
        button({ id: "other", action: runRequest({ request: Api.second({}) }) }),
        button({
          id: "away",
          action: openDialog({ dialog: page("above", { back: closeDialog() }) }),
        }),
      ],
    });
  };
  await app.open(page("list", { open: openDialog({ dialog: Page }) }));
  await app.tap("open");
  await app.tap("done");
  state = "UNLOAD";
  /** How many commands went out, each counted once. */
  const deeds = () => {
    const ids = backend.log.filter(({ operation }) => operation === "command");
    return new Set(ids.map(({ commandId }) => commandId)).size;
  };
  const answers = () => {
    backend.answers["command"] = {};
  };
  return { app, backend, log, deeds, answers };
}

test("no push, poll or way back changes the page; the same press is the same command, and leads on", async () => {
  const { app, log, deeds, answers } = await work();
  await app.push("ORDER");
  await app.pass(30);
  await app.tap("away");
  await app.tap("back");
  expect(app.show("state")).toBe("LOAD");
  answers();
  await app.tap("done");
  expect([app.show("state"), deeds(), log]).toEqual(["UNLOAD", 1, ["led on"]]);
  await app.tap("done");
  expect(deeds()).toBe(2);
});

test.each<[string, (app: Awaited<ReturnType<typeof work>>["app"]) => Promise<void>]>([
  ["a look", (app) => app.refresh()],
  ["another command that comes through", (app) => app.tap("other")],
  ["five minutes", (app) => app.pass(301)],
  [
    "the way out and in again",
    async (app) => {
      await app.goBack();
      await app.tap("open");
    },
  ],
])("%s shows how things stand, and the same words ask for something new", async (_, goOn) => {
  const { app, log, deeds, answers } = await work();
  answers();
  await goOn(app);
  expect([app.show("state"), log]).toEqual(["UNLOAD", ["seen"]]);
  await app.tap("done");
  expect(deeds()).toBe(2);
});

test("a look that fails ends nothing", async () => {
  const { app, backend, deeds, answers } = await work();
  const read = backend.answers["get"];
  backend.answers["get"] = lost;
  await app.refresh();
  backend.answers["get"] = read;
  answers();
  await app.tap("done");
  expect(deeds()).toBe(1);
});

test("what was accepted is not done twice because its page could not be read behind it", async () => {
  const { app, backend, log, deeds, answers } = await work();
  answers();
  const read = backend.answers["get"];
  backend.answers["get"] = lost;
  await app.tap("done");
  await app.tap("done");
  expect([app.show("state"), deeds(), log]).toEqual(["LOAD", 1, ["led on", "led on"]]);
  backend.answers["get"] = read;
  await app.refresh();
  await app.tap("done");
  expect([app.show("state"), deeds()]).toEqual(["UNLOAD", 2]);
});

/** Vehicle after vehicle is scanned into a train. */
async function train() {
  const loaded: unknown[] = [];
  const backend = new ScriptedBackend({ command: lost });
  const app = drive({ send: backend.send });
  await app.open((values: DialogValues<Values>) => {
    const load = callbackAction(() =>
      runRequest({
        request: Api.command({ n: values.code.value }),
        deed: values.code.value,
        isBuiltOn: true,
        refusal: ({ no }: { no?: string }) => no,
        onSuccess: note(loaded, values.code.value),
        onError: noAction,
      }),
    );
    const next = callbackAction(() => toRepeat(values.code.value) ?? onceAnswered(load));
    return dialogView({
      id: "train",
      header: { title: "" },
      reads: [],
      content: scanInput({ id: "unit", data: values.code, keepScannedValue: true, action: next }),
    });
  });
  const sent = () => backend.log.splice(0).map(({ record }) => (record as { n: string }).n);
  return { app, backend, loaded, sent };
}

const command = runRequest({ request: Api.command({ n: "done" }), onSuccess: readAgain });
const leaving = runRequest({ request: Api.command({ n: "done" }), onSuccess: closeDialog() });
const closing = runRequest({ request: Api.command({ n: "done" }), onSuccess: closePopover() });
const question = () =>
  popoverView({
    id: "question",
    header: { title: "" },
    content: button({ id: "send", action: closing }),
  });

test.each<[string, Record<string, Action>, string[]]>([
  ["a button below a list", { send: command }, ["send"]],
  [
    "the page above a list",
    { open: openDialog({ dialog: page("form", { send: leaving }) }) },
    ["open", "send"],
  ],
  [
    "a popover",
    { open: openPopover({ popover: question, onSuccess: readAgain }) },
    ["open", "send"],
  ],
])(
  "%s gives the same command until its outcome could be read, or another one is given",
  async (_, buttons, taps) => {
    const backend = new ScriptedBackend({ get: [], command: {}, second: {} });
    const app = drive({ send: backend.send });
    await app.open((values: DialogValues<Values>) => {
      values.things = requestModel(Api.get({}));
      const undo = runRequest({ request: Api.second({}) });
      return page("list", { ...buttons, undo }, { reads: [values.things] })();
    });
    const given = async () => {
      for (const id of taps) await app.tap(id);
      return new Set(backend.log.map(({ commandId }) => commandId)).size - 1; // reads have none
    };
    backend.log.length = 0;
    const { get } = backend.answers;
    backend.answers["get"] = new Refusal("Busy");
    expect([await given(), app.toasts]).toEqual([1, ["Busy"]]);
    expect(await given()).toBe(1);
    await app.tap("undo");
    expect(await given()).toBe(3);
    backend.answers["get"] = get;
    await app.refresh();
    expect(await given()).toBe(4);
  },
);

test("who has ended his break begins the next one, though nobody could read how things stand", async () => {
  const unread = new Refusal("Busy");
  const backend = new ScriptedBackend({ startBreak: {}, endBreakAtPosition: {}, get: unread });
  const app = drive({ send: backend.send });
  const onSuccess = runRequest({ request: Api.get({}) });
  const start = runRequest({ request: ResourceApi.startBreak({} as never), onSuccess });
  const end = runRequest({ request: ResourceApi.endBreakAtPosition({} as never), onSuccess });
  await app.open(page("work", { start, end }));
  for (const id of ["start", "start", "end", "start"]) await app.tap(id);
  const ids = backend.log.flatMap(({ commandId }) => commandId ?? []);
  expect(new Set(ids).size).toBe(3);
});

test("what does no harm when it happens twice is meant anew with each press", async () => {
  const backend = new ScriptedBackend({ callAssist: lost });
  const app = drive({ send: backend.send });
  const call = runRequest({ request: ResourceApi.callAssist({ key: "1" }) });
  await app.open(page("order", { call }));
  await app.tap("call");
  await app.tap("call");
  expect(new Set(backend.log.map(({ commandId }) => commandId)).size).toBe(2);
});

test("a form in a popover that is left without an answer holds the page below no longer", async () => {
  let state = "OPEN";
  const backend = new ScriptedBackend({ get: () => [{ key: "1", state }], command: lost });
  const app = drive({ send: backend.send });
  const form = (values: DialogValues<{ lock?: FormLock; isHalfDone?: boolean }>) => {
    const { lock, isHalfDone } = values as never as Omit<Form, "id">;
    return popoverView({
      id: "form",
      header: { title: "" },
      content: button({ id: "send", action: creates({ id: "send", lock, isHalfDone }, closing) }),
    });
  };
  await app.open((values: DialogValues<Values>) => {
    values.things = requestModel(Api.get({}));
    return dialogView({
      id: "vehicle",
      header: { title: "" },
      reads: [values.things],
      content: [
        outputField({ id: "state", value: values.things.member(0).member("state") }),
        button({ id: "open", action: openPopover({ popover: form }) }),
      ],
    });
  });
  await app.tap("open");
  await app.tap("send");
  state = "DONE";
  await app.goBack();
  expect(app.show("state")).toBe("DONE");
});

test("what builds on a deed waits until it is known what became of that", async () => {
  const { app, backend, loaded, sent } = await train();
  await app.scan("V1");
  await app.scan("V2");
  expect([sent(), loaded]).toEqual([["V1", "V1"], []]);
  await app.refresh(); // which shows nothing of it
  backend.answers["command"] = {};
  await app.scan("V2");
  expect([sent(), loaded.splice(0)]).toEqual([
    ["V1", "V2"],
    ["V1", "V2"],
  ]);
  backend.answers["command"] = lost;
  await app.scan("V3");
  backend.answers["command"] = { no: "No room" };
  await app.scan("V4");
  expect(sent()).toEqual(["V3", "V3"]);
});

test("a code that is taken out of its field holds up no other one, and read again it is the same command", async () => {
  const { app, backend, loaded, sent } = await train();
  await app.scan("V1");
  await app.type("unit", "");
  await app.scan("V1");
  expect(new Set(backend.log.map(({ commandId }) => commandId)).size).toBe(1);
  await app.type("unit", "");
  backend.answers["command"] = {};
  await app.scan("V2");
  expect([sent(), loaded]).toEqual([["V1", "V1", "V2"], ["V2"]]);
});

test("a page that asks something else by then tells as much: the next press is the next step", async () => {
  const ids = new Set<unknown>();
  const backend = new ScriptedBackend({
    get: ({ key }: { key?: string }) => [{ key: "1", state: key ?? String(ids.size) }],
    command: {},
  });
  const app = drive({
    send(request) {
      if (request.operation === "command") ids.add(request.commandId);
      return backend.send(request);
    },
  });
  await app.open((values: DialogValues<Values & { details?: Thing[] | null }>) => {
    values.things = requestModel(Api.get({}));
    const state = values.things.member(0).member("state");
    values.details = requestModel(Api.get({ key: state }), { dependsOn: [state] });
    const { things, details } = values;
    return page("visit", { next: command }, { reads: [things, details] })();
  });
  for (const step of [1, 2, 3]) {
    await app.tap("next");
    expect(ids.size).toBe(step);
  }
});
