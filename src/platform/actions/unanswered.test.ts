// A page holds what it has sent until it is known what became of it.
import { expect, test } from "vitest";
import {
  type Action,
  beside,
  button,
  callbackAction,
  closeDialog,
  closePopover,
  commandSeries,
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
  setDialogValue,
  textInput,
  toRepeat,
} from "#platform";
import { ResourceApi } from "#services/resources/resource-api.ts";
import { app as layer } from "../app.ts";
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
  const order = { key: "1", state: "LOAD" };
  const backend = new ScriptedBackend({
    get: () => [{ ...order }],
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
  order.state = "UNLOAD";
  /** How many commands went out, each counted once. */
  const deeds = () => {
    const ids = backend.log.filter(({ operation }) => operation === "command");
    return new Set(ids.map(({ commandId }) => commandId)).size;
  };
  const answers = () => {
    backend.answers["command"] = {};
  };
  return { app, order, log, deeds, answers };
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

test("the device's log names it once, however often it goes, and once more when it is answered", async () => {
  const { app, answers } = await work();
  await app.tap("done");
  answers();
  for (const button of ["done", "other"]) await app.tap(button);
  const [first, ...others] = layer.logLines.map((line) => line.split(" info ")[1]!);
  expect(first).toMatch(/^Api\.command \S+: no answer$/);
  expect(others).toEqual([first!.replace("no answer", "answered")]);
});

test("the page of another record tells nothing of it", async () => {
  const { app, order, log } = await work();
  await app.goBack();
  order.key = "2";
  await app.tap("open");
  expect([app.show("state"), log]).toEqual(["UNLOAD", []]);
});

test("who has left before the answer came sees what has come of it", async () => {
  let state = "LOAD";
  const backend = new ScriptedBackend({ get: () => [{ key: "1", state }], command: {} });
  const app = drive({ send: backend.send });
  const done = runRequest({ request: Api.command({}) });
  await app.open((values: DialogValues<Values>) => {
    values.things = requestModel(Api.get({}));
    return dialogView({
      id: "orders",
      header: { title: "" },
      reads: [values.things],
      content: [
        outputField({ id: "state", value: values.things.member(0).member("state") }),
        button({ id: "open", action: openDialog({ dialog: page("order", { done }) }) }),
      ],
    });
  });
  backend.hold("command");
  await app.tap("open");
  await app.tap("done");
  await app.goBack();
  state = "UNLOAD";
  backend.release("command");
  await app.settle();
  expect(app.show("state")).toBe("UNLOAD");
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

// ---- Each arrow of the diagrams at the head of `unanswered.ts` and `unseen.ts`

interface PlaceValues extends Values {
  text?: string;
  lock?: FormLock;
  isHalfDone?: boolean;
}
type AtPlace = (values: DialogValues<PlaceValues>) => Action;
const busy = new Refusal("Busy");
const other = runRequest({ request: Api.second({}) });
const send = (more: object = {}) => runRequest({ request: Api.command({}), ...more });
const help = runRequest({ request: ResourceApi.callAssist({ key: "1" }) });
const askPlace = runRequest({ request: Api.get({ key: "place" }), onError: noAction });
/** Sends what stands in the field. */
const form =
  (more: (values: DialogValues<PlaceValues>) => object, next?: Action): AtPlace =>
  (values) => {
    const { text, lock, isHalfDone } = values;
    const create = [send({ request: Api.command({ n: text as never }), ...more(values) }), next];
    return creates({ id: "send", lock, isHalfDone } as Form, create);
  };
const question = (yes: Action) => () =>
  popoverView({
    id: "question",
    header: { title: "" },
    content: button({ id: "yes", action: yes }),
  });
const above = (yes: Action) => openDialog({ dialog: page("above", { yes }) });

/** What "send" does there, or a scan. */
const places = {
  order: () => send(),
  "order with a place": () =>
    send({ onSuccess: runRequest({ request: Api.get({ key: "place" }) }) }),
  "order that is read behind a failure": () => send({ onError: readAgain }),
  "two alike": () => [send({ onSuccess: askPlace }), send()],
  series: () => commandSeries([Api.command({}), Api.command({ n: 2 })]),
  "blank page": () => send(),
  "page above": () => above(send({ onSuccess: closeDialog() })),
  question: () =>
    openPopover({ popover: question(send({ onSuccess: closePopover() })), onSuccess: readAgain }),
  "form in a popover": () =>
    openPopover({
      popover: (own: DialogValues<PlaceValues>) => question(form(() => ({}))(own))(),
    }),
  help: () => help,
  form: form(() => ({})),
  "form, part one lost": form(() => ({ onError: noAction }), other),
  "form that closes": form(() => ({ onSuccess: closeDialog() })),
  "form that empties": form(({ text }) => ({ onSuccess: setDialogValue(text, undefined) })),
  "form, last page": (values) =>
    openDialog({
      dialog: page("last", { yes: form(() => ({}))(values) }, { readonly: values.lock }),
    }),
  scan: () => send({ onSuccess: readAgain }),
  "scan that goes again": () => send(),
  "scan of one piece": () => send({ onSuccess: readAgain, once: "V1" }),
  "scan in turn": () => send({ deed: "V1", isBuiltOn: true }),
  "scan in turn, asked": () =>
    openPopover({ popover: question([closePopover(), send({ deed: "V1", isBuiltOn: true })]) }),
} satisfies Record<string, AtPlace>;

/** Tells how many deeds came of a story. Each "press" is the same again, with all that leads to it. */
async function deedsOf(place: keyof typeof places, story: string) {
  const backend = new ScriptedBackend({ second: {} });
  const app = drive({ send: backend.send });
  let text = "same";
  let state = 0;
  const answer = (answer: unknown) =>
    Object.assign(backend.answers, { command: answer, callAssist: answer });
  const read = (page?: Refusal, rest = page) => {
    backend.answers["get"] = ({ key }: { key?: string }) =>
      (key ? rest : page) ?? [{ key: "1", state: `${state++}` }];
  };
  const Place = (values: DialogValues<PlaceValues>) => {
    values.things = requestModel(Api.get({}));
    const { things, code } = values;
    const action = places[place](values);
    return dialogView({
      id: "place",
      header: { title: "" },
      about: { record: things.member(0), list: things },
      reads: place === "blank page" ? [] : [things],
      readonly: values.lock,
      onEntityUpdate: () => closeDialog(),
      refreshAction: place === "blank page" ? send() : undefined,
      content: [
        textInput({ id: "text", data: values.text }),
        place.startsWith("scan")
          ? scanInput({
              id: "scan",
              data: code,
              keepScannedValue: true,
              inTurn: place === "scan that goes again",
              action,
            })
          : button({ id: "send", action }),
        button({ id: "other", action: other }),
        button({ id: "beside", action: beside(other) }),
        button({ id: "away", action: openDialog({ dialog: page("away", { other }) }) }),
      ],
    });
  };
  const words: Record<string, () => unknown> = {
    answered: () => answer({}),
    declined: () => answer({ responsetype: "ERROR" }),
    warned: () => answer({ responsetype: "WARNING" }),
    refused: () => answer(busy),
    lost: () => answer(lost),
    unwanted: () => {
      backend.answers["second"] = busy;
    },
    late: () => backend.hold("command"),
    arrives: () => backend.release("command"),
    slow: () => backend.hold("get"),
    shows: () => backend.release("get"),
    readable: () => read(),
    unreadable: () => read(busy),
    "half-read": () => read(undefined, lost),
    async press() {
      if (place.startsWith("scan")) await app.scan("V1");
      else if (app.controls("send").length) {
        await app.type("text", text);
        await app.tap("send");
      }
      if (app.controls("yes").length) await app.tap("yes");
    },
    changed: () => {
      text = "changed";
    },
    look: () => app.refresh(),
    async other() {
      await app.tap("other");
      expect(backend.sent("second")).not.toEqual([]);
    },
    "5min": () => app.pass(301),
    back: () => app.goBack(),
    push: () => app.push("ORDER"),
  };
  await app.open(page("menu", { open: openDialog({ dialog: Place }), other }));
  for (const word of `answered readable open ${story}`.split(" "))
    await (words[word] ?? (() => app.tap(word)))();
  const sent = backend.log.filter(({ operation }) => /command|callAssist/.test(operation));
  return new Set(sent.map(({ commandId }) => commandId)).size;
}

test.each<[arrow: string, place: keyof typeof places, story: string, deeds: number]>([
  // unanswered.ts
  ["out", "order", "late press back open look press", 1],
  ["out", "order", "late press other back open press", 1],
  ["refused", "order", "refused press press", 2],
  ["no answer", "order", "lost press press answered press press", 2],
  ["no answer", "two alike", "lost press answered press", 2],
  ["no answer to what is meant anew", "help", "lost press press", 2],
  ["a look", "order", "lost press look press", 2],
  ["a look at the page, opened anew", "order", "lost press back open press", 2],
  ["a look that can't be read", "order", "lost press unreadable look press", 1],
  ["a look that can't be read", "series", "lost press unreadable look push answered press", 2],
  ["its own look", "order that is read behind a failure", "lost press press", 1],
  ["a look that began before", "order", "lost slow look press shows press", 1],
  ["a look that shows no such thing", "blank page", "lost press look press", 1],
  ["another command", "order", "lost press other press", 2],
  ["another command", "order", "lost press away other back press", 2],
  ["another command", "blank page", "lost press other press", 2],
  ["another command, then a pull that gives one", "blank page", "lost press other look", 2],
  ["a push that leads away", "order", "lost press push open press", 2],
  ["a push, half-way through a series", "series", "lost press push answered press", 2],
  ["what goes on beside", "order", "lost press beside press", 1],
  ["five minutes", "order", "lost press 5min press", 2],
  ["a form", "form", "lost press look other 5min press", 1],
  ["a form", "form", "lost press changed press", 1],
  ["a form", "form, part one lost", "lost press changed press", 1],
  ["a form", "form", "lost press back other open press", 1],
  ["a form", "form, last page", "lost press back 5min press", 1],
  ["a form", "form in a popover", "lost press 5min press", 1],
  ["a form, five minutes after it was left", "form", "lost press 5min back 5min open press", 2],
  ["others build on it", "scan in turn", "lost press look other 5min press", 1],
  ["others build on it", "scan in turn, asked", "lost press other press", 1],
  ["others have built on it", "scan in turn", "lost press back other open press", 2],
  [
    "its page was left, and it goes no more",
    "scan that goes again",
    "lost press back open press",
    2,
  ],
  // unseen.ts
  ["declined", "order", "unreadable declined press press", 2],
  ["declined", "order", "unreadable warned press press", 2],
  ["accepted, and nothing is asked", "blank page", "press press", 2],
  ["unseen", "order", "unreadable press press", 1],
  ["unseen", "page above", "unreadable press press", 1],
  ["unseen", "question", "unreadable press press", 1],
  ["unseen", "form", "unreadable press press", 1],
  ["unseen", "scan of one piece", "unreadable press press", 1],
  ["a code may stand for another piece", "scan", "unreadable press press", 2],
  ["two may be alike", "two alike", "half-read press", 2],
  ["a part is answered", "order with a place", "half-read press press", 1],
  ["all is answered", "order", "unreadable press readable look press", 2],
  ["all is answered", "page above", "unreadable press readable look press", 2],
  ["all is answered", "question", "unreadable press readable look press", 2],
  ["another command", "order", "unreadable press other press", 2],
  ["another command that is refused", "order", "unreadable press unwanted other press", 1],
  ["unseen", "form", "unreadable press back open press", 1],
  ["unseen, however long its form stands there", "form", "unreadable press 5min press", 1],
  ["its form was left long ago", "form", "unreadable press back 5min open press", 2],
  ["its form has closed", "form that closes", "unreadable press open press", 2],
  ["its form has emptied itself", "form that empties", "unreadable press press", 2],
  ["another record stands there", "order with a place", "half-read press look press", 2],
])("%s: %s, %s", async (_, place, story, deeds) => {
  expect(await deedsOf(place, story)).toBe(deeds);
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
      content: button({ id: "send", action: creates({ id: "send", lock, isHalfDone }, send()) }),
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

test("a form of which a part is recorded says so until the rest is there, too, also to who leaves it", async () => {
  const backend = new ScriptedBackend({ command: {}, second: busy });
  const app = drive({ send: backend.send });
  let isHalfDone!: Form["isHalfDone"];
  await app.open((values: DialogValues<PlaceValues>) => {
    isHalfDone = values.isHalfDone as never;
    const both = commandSeries([Api.command({}), Api.second({})]);
    return page("form", { save: creates({ id: "save", isHalfDone, lock: values.lock }, both) })();
  });
  const says = [];
  for (const answer of [busy, busy, {}]) {
    backend.answers["second"] = answer;
    await app.tap("save");
    await app.goBack();
    says.push([isHalfDone.value, app.popover]);
    if (app.popover) await app.answer(false);
  }
  expect(says).toEqual([
    [true, "confirmation"],
    [true, "confirmation"],
    [false, undefined],
  ]);
});

test("no page is read behind what the app asks for by itself, nor held for it", async () => {
  const backend = new ScriptedBackend({ get: [], command: {} });
  const app = drive({ send: backend.send });
  await app.open((values: DialogValues<Values>) => {
    values.things = requestModel(Api.get({}, 20));
    return page("orders", { call: send({ isByItself: true }) }, { reads: [values.things] })();
  });
  backend.operations;
  await app.tap("call");
  expect(backend.operations).toEqual(["command"]);
  backend.answers["command"] = lost;
  await app.tap("call");
  await app.pass(20);
  expect(backend.operations).toEqual(["command", "get"]);
});

test("the same code asks nothing anew on its way to the lost command; another one does, and so does the next deed", async () => {
  const backend = new ScriptedBackend({ get: [], command: lost, second: {} });
  const app = drive({ send: backend.send });
  const load = send({ onError: noAction });
  await app.open(({ code }: DialogValues<Values>) => {
    const action = runRequest({ request: Api.get({ key: "next place" }), onSuccess: load });
    return dialogView({
      id: "train",
      header: { title: "" },
      content: [
        scanInput({ id: "code", data: code, action }),
        button({ id: "other", action: other }),
      ],
    });
  });
  const asked = async (code: string) => {
    await app.scan(code);
    return backend.operations.includes("get");
  };
  expect([await asked("V1"), await asked("V1"), await asked("V2")]).toEqual([true, false, true]);
  await app.tap("other");
  expect(await asked("V1")).toBe(true);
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
    return page("visit", { next: send({ onSuccess: readAgain }) }, { reads: [things, details] })();
  });
  for (const step of [1, 2, 3]) {
    await app.tap("next");
    expect(ids.size).toBe(step);
  }
});
