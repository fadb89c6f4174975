import { expect, test } from "vitest";
import {
  button,
  cancelPopover,
  closeDialog,
  closePopover,
  confirmation,
  type DialogValues,
  dialogView,
  list,
  listItem,
  observeActive,
  openDialog,
  openPopover,
  popoverView,
  runRequest,
} from "#platform";
import { type Driver, drive } from "../testing/drive.ts";
import { Api, header, note, page } from "../testing/samples.ts";
import { Refusal, ScriptedBackend } from "../testing/script.ts";

test.each<[string, (app: Driver) => Promise<void>, string]>([
  ["close", (app) => app.tap("yes"), "success"],
  ["cancel", (app) => app.tap("no"), "error"],
  ["back", (app) => app.goBack(), "error"],
  [
    "a root opening",
    (app) => app.run(openDialog({ dialog: page("new"), transition: "root" })),
    "error",
  ],
])("a popover ends by %s with one branch", async (_, leave, expected) => {
  const log: unknown[] = [];
  const app = drive({ send: new ScriptedBackend({}).send });
  const popover = () =>
    popoverView({
      id: "p",
      header: { title: "" },
      footer: [
        button({ id: "yes", action: [closePopover(), closePopover()] }),
        button({ id: "no", action: [cancelPopover(), closePopover()] }),
      ],
    });
  await app.open(
    page("one", {
      go: [
        openPopover({ popover, onSuccess: note(log, "success"), onError: note(log, "error") }),
        note(log, "next"),
      ],
    }),
  );
  await app.tap("go");
  await leave(app);
  expect(log).toEqual([expected, "next"]);
});

test("a button waits for the backend, not for the user whom it asks", async () => {
  const backend = new ScriptedBackend({ command: {} });
  const app = drive({ send: backend.send });
  const popover = () =>
    popoverView({
      id: "p",
      header: { title: "" },
      footer: button({ id: "yes", action: closePopover() }),
    });
  const send = runRequest({ request: Api.command({}) });
  await app.open(page("one", { go: openPopover({ popover, onSuccess: send }) }));
  const go = app.control("go");
  backend.hold("command");
  await app.tap("go");
  expect(go.isWaiting).toBe(false);
  await app.tap("yes");
  expect(go.isWaiting).toBe(true);
});

test("a popover that can't be built counts as dismissed", async () => {
  const log: unknown[] = [];
  const app = drive({ send: new ScriptedBackend().send, mayFail: true });
  const popover = () => {
    throw new Error("incomplete record");
  };
  await app.open(page("a"));
  await app.run([openPopover({ popover, onError: note(log, "released") }), note(log, "next")]);
  expect(log).toEqual(["released", "next"]);
});

test("a run closes its own popover, never the next one", async () => {
  const backend = new ScriptedBackend({ command: {} });
  const app = drive({ send: backend.send });
  const slow = () =>
    popoverView({
      id: "slow",
      header: { title: "" },
      footer: [
        button({
          id: "send",
          action: [closePopover(), runRequest({ request: Api.command({}) }), closePopover()],
        }),
      ],
    });
  await app.open(
    page("one", {
      go: openPopover({ popover: slow }),
      other: openPopover({ popover: () => popoverView({ id: "other", header: { title: "" } }) }),
    }),
  );
  await app.tap("go");
  backend.hold("command");
  await app.tap("send");
  await app.tap("other");
  backend.release("command");
  await app.settle();
  expect(app.popover).toBe("other");
});

test("who has left is not asked: the question counts as dismissed", async () => {
  const log: unknown[] = [];
  const backend = new ScriptedBackend({ command: {} });
  const app = drive({ send: backend.send });
  await app.open(page("a"));
  await app.run(
    openDialog({
      dialog: page("b", {
        go: runRequest({
          request: Api.command({}),
          onSuccess: () =>
            openPopover({
              popover: () => popoverView({ id: "p", header }),
              onError: note(log, "released"),
            }),
        }),
      }),
    }),
  );
  backend.hold("command");
  await app.tap("go");
  await app.goBack();
  backend.release("command");
  await app.settle();
  expect([app.popover, log]).toEqual([undefined, ["released"]]);
});

test("a question waits until the page that asks is in front again, unless its own deed has opened the next", async () => {
  const backend = new ScriptedBackend({ command: {} });
  const app = drive({ send: backend.send });
  const ask = confirmation({ message: "Sure?" });
  const next = openDialog({ dialog: page("next") });
  const asksLate = runRequest({ request: Api.command({}), onSuccess: ask });
  await app.open(page("one", { late: asksLate, next, own: [next, ask] }));
  backend.hold("command");
  await app.tap("late");
  await app.tap("next");
  backend.release("command");
  await app.settle();
  expect([app.front, app.popover]).toEqual(["next", undefined]);
  await app.goBack();
  expect([app.front, app.popover]).toEqual(["one", "confirmation"]);
  await app.answer(false);
  await app.tap("own");
  expect([app.front, app.popover]).toEqual(["next", "confirmation"]);
});

test("a question names its record, unless its words do", async () => {
  const app = drive({ send: new ScriptedBackend().send });
  const rows = [{ nr: "4711" }, { nr: "4712" }, { nr: "4713" }];
  const questions: Record<string, string> = { 4711: "Cancel?", 4712: "Cancel 4712?" };
  await app.open(() =>
    dialogView({
      id: "orders",
      header,
      content: list({
        data: rows,
        listItem: ({ nr }) =>
          listItem({
            id: "row",
            action: confirmation({ message: questions[nr] ?? "Cancel 47 13?" }),
          }),
      }),
    }),
  );
  const named: string[] = [];
  for (const row of [0, 1, 2]) {
    await app.tap("row", row);
    named.push(app.askedAbout);
    await app.answer(false);
  }
  expect(named).toEqual(["4711", "", ""]);
});

test("a dialog opened from a popover covers it; the popover is there again on return, and ends with its dialog", async () => {
  const log: unknown[] = [];
  const app = drive({ send: new ScriptedBackend({}).send });
  let given!: DialogValues<{ code?: string }>;
  const popover = (values: typeof given) => {
    given = values;
    observeActive([values.code], (code) => note(log, code));
    return popoverView({
      id: "p",
      header,
      footer: [
        button({
          id: "more",
          action: openDialog({ dialog: page("details", { go: closeDialog() }) }),
        }),
      ],
    });
  };
  await app.open(page("a", { go: openPopover({ popover, onError: note(log, "dismissed") }) }));
  await app.tap("go");
  await app.tap("more");
  await app.set(given.code, "A");
  expect([app.front, app.popover, log]).toEqual(["details", undefined, []]);
  await app.tap("go");
  expect(app.popover).toBe("p");
  await app.run(openDialog({ dialog: page("b"), transition: "root" }));
  expect(log).toEqual(["A", "dismissed"]);
});

test("an answer that asks on, and whose question is closed by what the first one has led to, ends", async () => {
  const backend = new ScriptedBackend({ command: new Refusal("Too late") });
  const app = drive({ send: backend.send });
  const command = runRequest({ request: Api.command({}) });
  const popover = () =>
    popoverView({
      id: "p",
      header: { title: "" },
      footer: button({ id: "yes", action: [closePopover(), confirmation({ onError: command })] }),
    });
  const leave = openDialog({ dialog: page("next"), transition: "root" });
  await app.open(page("one", { go: openPopover({ popover, onSuccess: leave }) }));
  await app.tap("go");
  await app.tap("yes");
  expect([app.front, app.popover, app.toasts]).toEqual(["next", undefined, ["Too late"]]);
});
