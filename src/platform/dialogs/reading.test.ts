// A page says what it shows, and the layer keeps it true.
import { expect, test } from "vitest";
import {
  type Action,
  button,
  closeDialog,
  closePopover,
  confirmation,
  type DialogValues,
  dialogView,
  observe,
  openDialog,
  openPopover,
  outputField,
  popoverView,
  readAgain,
  requestModel,
  runRequest,
  scanInput,
  setDialogValue,
  showToast,
  textInput,
  whileMissing,
} from "#platform";
import { drive } from "../testing/drive.ts";
import { Api, page, type Thing } from "../testing/samples.ts";
import { Refusal, ScriptedBackend } from "../testing/script.ts";

interface Values {
  things?: Thing[] | null;
  proposal?: Thing[] | null;
  entered?: string;
  code?: string;
}

async function shop(onSuccess?: Action) {
  let state = "ARRIVED";
  const backend = new ScriptedBackend({
    get: ({ key }: { key?: string }) => [{ key: key ?? state }],
    command: {},
  });
  const app = drive({ send: backend.send });
  await app.open((values: DialogValues<Values>) => {
    values.things = requestModel(Api.get({}));
    values.proposal = requestModel(Api.get({ key: "proposed" }));
    observe([values.proposal], (found) => setDialogValue(values.entered, found?.[0]?.key));
    const command = runRequest({ request: Api.command({}), onSuccess });
    return dialogView({
      id: "visit",
      header: { title: "" },
      reads: [values.things, whileMissing(values.proposal)],
      content: [
        outputField({ id: "state", value: values.things.member(0).member("key") }),
        textInput({ id: "entered", data: values.entered }),
        scanInput({ id: "scan", data: values.code, action: command }),
        button({ id: "complete", action: command }),
        button({
          id: "away",
          action: openDialog({
            dialog: page("above", { back: closeDialog(), send: [closeDialog(), command] }),
          }),
        }),
      ],
    });
  });
  const office = (now: string) => {
    state = now;
  };
  return { app, backend, office };
}

test("what the office has changed shows after a return, a pull and a refusal; what was entered stays", async () => {
  const { app, backend, office } = await shop();
  await app.type("entered", "mine");
  const shown = () => [app.show("state"), app.textIn("entered")];
  expect(shown()).toEqual(["ARRIVED", "mine"]);

  office("CALLED");
  await app.tap("away");
  await app.tap("back");
  expect(shown()).toEqual(["CALLED", "mine"]);

  office("LOADED");
  await app.refresh();
  expect(shown()).toEqual(["LOADED", "mine"]);

  office("LEFT");
  backend.answers["command"] = new Refusal("It has left");
  await app.tap("complete");
  expect([shown(), app.toasts]).toEqual([["LEFT", "mine"], ["It has left"]]);

  // Without an answer nobody knows whether it was done: the page stays as it was, to do the same again.
  office("BACK");
  backend.answers["command"] = new Refusal("lost", true);
  await app.tap("complete");
  expect([shown(), app.toasts]).toEqual([["LEFT", "mine"], ["lost"]]);

  // The reason is to be read, whatever becomes of the page.
  backend.answers["command"] = new Refusal("Too late");
  backend.answers["get"] = new Refusal("down");
  await app.tap("complete");
  expect([shown(), app.toasts]).toEqual([["LEFT", "mine"], ["Too late"]]);
});

test("what could not be read at first fills its form later", async () => {
  const { app, backend } = await shop();
  const read = backend.answers["get"];
  backend.answers["get"] = new Refusal("down");
  await app.open((values: DialogValues<Values>) => {
    values.proposal = requestModel(Api.get({ key: "proposed" }));
    return dialogView({
      id: "form",
      header: { title: "" },
      reads: [whileMissing(values.proposal)],
      content: outputField({ id: "proposal", value: values.proposal.member(0).member("key") }),
    });
  });
  backend.answers["get"] = read;
  await app.refresh();
  expect(app.show("proposal")).toBe("proposed");
  await app.refresh();
  expect(backend.sent("get").filter((one) => (one as Thing).key)).toHaveLength(3);
});

test("a page whose form sends a command stays as it was until that has been answered", async () => {
  const { app, backend, office } = await shop();
  await app.tap("away");
  office("COMPLETED"); // carried out, and the answer is still on its way
  backend.hold("command");
  await app.tap("send");
  expect([app.front, app.show("state")]).toEqual(["visit", "ARRIVED"]);
  backend.answers["command"] = new Refusal("Too late");
  backend.release("command");
  await app.settle();
  expect(app.show("state")).toBe("COMPLETED");
});

test("what a command has changed is not undone by an answer that was asked for before it", async () => {
  const answers = ["ARRIVED", "ARRIVED", "LOADED"];
  const backend = new ScriptedBackend({ get: () => [{ key: answers.shift() }], command: {} });
  const app = drive({ send: backend.send });
  await app.open((values: DialogValues<Values>) => {
    const state = values.things.member(0).member("key");
    values.things = requestModel(Api.get({}));
    const load = runRequest({
      request: Api.command({}),
      onSuccess: setDialogValue(state, "LOADED"),
    });
    return page(
      "visit",
      { load },
      { reads: [values.things], footer: outputField({ id: "state", value: state }) },
    )();
  });
  backend.hold("get");
  const refresh = app.refresh();
  await app.tap("load");
  expect(app.show("state")).toBe("LOADED");
  backend.release("get");
  await refresh;
  await app.settle();
  expect(app.show("state")).toBe("LOADED");
});

const done = runRequest({ request: Api.command({}) });
const next = runRequest({ request: Api.command({ n: 2 }) });
const form = () =>
  popoverView({
    id: "form",
    header: { title: "" },
    content: button({ id: "confirmation-yes", action: [done, closePopover(), next] }),
  });
const lost = runRequest({ request: Api.second({}) });
test.each<[what: string, action: Action, sent: string[]]>([
  ["a command", done, ["command", "get"]],
  ["an answer of his", confirmation({ onSuccess: done }), ["command", "get"]],
  ["an answer that is gone on with", openPopover({ popover: form }), ["command", "command", "get"]],
  ["one whose dialog reads it itself", [done, readAgain], ["command", "get"]],
  ["one that leads away", [done, openDialog({ dialog: page("next") })], ["command"]],
  ["one that could not be gone on with", [done, lost], ["command", "second"]],
])("behind %s the page is read once, if it has to be", async (_, action, sent) => {
  const backend = new ScriptedBackend({ get: [], command: {}, second: new Refusal("lost", true) });
  const app = drive({ send: backend.send });
  await app.open((values: DialogValues<Values>) => {
    values.things = requestModel(Api.get({}));
    return page("visit", { tap: action }, { reads: [values.things] })();
  });
  backend.log.length = 0;
  await app.tap("tap");
  if (app.popover) await app.tap("confirmation-yes");
  expect(backend.operations).toEqual(sent);
});

test("what tells that it is done stands until the page shows it, too", async () => {
  const { app, backend } = await shop(showToast({ message: "Done" }));
  backend.hold("get");
  await app.tap("complete");
  await app.pass(10);
  expect(app.toasts).toEqual(["Done"]);
  backend.release("get");
  await app.pass(10);
  expect(app.toasts).toEqual([]);
});

test("whoever had left, and finds the page as it was, gives the same command again", async () => {
  const { app, backend } = await shop();
  backend.hold("command");
  await app.tap("complete");
  await app.tap("away");
  backend.answers["get"] = new Refusal("Busy");
  backend.release("command");
  await app.settle();
  await app.tap("back");
  await app.tap("complete");
  const ids = backend.log.flatMap(({ operation, commandId }) =>
    operation === "command" ? [commandId] : [],
  );
  expect(ids).toEqual([ids[0], ids[0]]);
});

test("no scan waits for what is read after a refusal", async () => {
  const { app, backend } = await shop();
  backend.answers["command"] = new Refusal("Unknown");
  backend.hold("get");
  await app.scan("V1");
  await app.scan("V2");
  await app.scan("V3");
  expect(backend.sent("command")).toHaveLength(3);
  // On a slow line answers for each would pile up: there is one, and one more for all that came behind it.
  const reads = () => backend.sent("get").filter((one) => !(one as Thing).key).length;
  expect(reads()).toBe(2);
  backend.release("get");
  await app.settle();
  expect(reads()).toBe(3);
});

test("what a push tells of is asked about until there is an answer, and then no more", async () => {
  const backend = new ScriptedBackend({ get: new Refusal("lost", true) });
  const app = drive({ send: backend.send });
  const onEntityUpdate = () => runRequest({ request: Api.get({}) });
  await app.open(() => dialogView({ id: "orders", header: { title: "" }, onEntityUpdate }));
  await app.push("ORDER");
  expect(backend.operations).toEqual(["get"]);
  backend.answers["get"] = [];
  await app.pass(30);
  for (const isThere of [false, true]) await app.connect(isThere);
  expect(backend.operations).toEqual(["get"]);
});
