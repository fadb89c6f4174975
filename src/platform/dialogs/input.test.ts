import { expect, test } from "vitest";
import {
  type Action,
  afterRun,
  afterWork,
  bound,
  button,
  closePopover,
  conditionalAction,
  type DialogValues,
  dialogView,
  does,
  dropWaitingScans,
  list,
  listItem,
  openDialog,
  openPopover,
  popoverView,
  reloadDialogValue,
  requestModel,
  runRequest,
  scanInput,
  setDialogValue,
  textInput,
} from "#platform";
import { drive } from "../testing/drive.ts";
import { Api, header, note, type Thing } from "../testing/samples.ts";
import { Refusal, ScriptedBackend } from "../testing/script.ts";
import { scan } from "./queue.ts";
import { topSurface } from "./surface.ts";

const slots =
  (_backend: ScriptedBackend, more: (scan: Action) => Action = (scan) => scan) =>
  (values: DialogValues<{ code?: string; slot: number }>) => {
    values.slot.value = 1;
    const report = runRequest({
      request: Api.command({
        n: bound([values.slot, values.code], (slot, code) => `${code}@${slot}`),
      }),
      onSuccess: () =>
        setDialogValue(
          values.slot,
          bound([values.slot], (slot) => slot + 1),
        ),
    });
    return dialogView({
      id: "scan",
      header,
      content: [
        scanInput({
          id: "field",
          data: values.code,
          inTurn: "slots",
          disabledDescription: "Choose a lane",
          action: more(report),
        }),
      ],
    });
  };

test("two quick scans report two slots", async () => {
  const backend = new ScriptedBackend({ command: {} });
  const app = drive({ send: backend.send });
  await app.open(slots(backend));
  app.scanNow("A");
  app.scanNow("B");
  await app.settle();
  expect(backend.sent("command")).toEqual([{ n: "A@1" }, { n: "B@2" }]);
});

test("where the place follows the scans, those behind a refused one are dropped; who has gone on meanwhile waits", async () => {
  const log: unknown[] = [];
  const backend = new ScriptedBackend({
    command: ({ n }: { n: string }) => (n.startsWith("B") ? new Refusal("No") : {}),
  });
  const app = drive({ send: backend.send });
  const build = slots(backend, (report) => [afterRun(dropWaitingScans), report]);
  await app.open((values: DialogValues<{ code?: string; slot: number }>) => {
    const view = build(values);
    const goOn = afterWork(() => note(log, values.slot.value));
    return { ...view, footer: button({ id: "go-on", label: "Go on", action: goOn }) };
  });
  app.scanNow("A");
  app.tapNow("go-on");
  await app.settle();
  await app.tap("go-on");
  for (const code of ["B", "C", "D"]) app.scanNow(code);
  await app.settle();
  app.scanNow("D"); // the scanner reads twice
  for (const code of ["E", "F"]) {
    await app.pass(0.9); // he walks on, and has heard nothing
    app.scanNow(code);
    await app.settle();
  }
  expect(app.toasts).toEqual(["No", "scan.leftOut|C, D, E, F"]);
  app.scanNow("B"); // he has heard
  await app.settle();
  scan("G", "TYPED"); // he looks at the field
  await app.settle();
  app.tapNow("go-on"); // he has gone on from there
  app.scanNow("H");
  await app.settle();
  expect([backend.sent("command"), app.sounds, log]).toEqual([
    [{ n: "A@1" }, { n: "B@2" }, { n: "B@2" }, { n: "G@2" }, { n: "H@3" }],
    ["ERROR", "ERROR", "ERROR"],
    [2, 2, 3],
  ]);
});

test("codes that wait are dropped when the scan before ends in a question; the question's own field is free", async () => {
  const backend = new ScriptedBackend({ command: {} });
  const app = drive({ send: backend.send });
  const driver = (values: DialogValues<{ name?: string }>) =>
    popoverView({
      id: "driver",
      header,
      content: [
        scanInput({
          id: "name",
          data: values.name,
          action: [runRequest({ request: Api.command({ n: values.name }) }), closePopover()],
        }),
      ],
    });
  await app.open(
    slots(backend, (report) => [report, openPopover({ popover: driver, onSuccess: () => report })]),
  );
  app.scanNow("A");
  app.scanNow("B");
  await app.settle();
  expect([app.popover, app.sounds, backend.sent("command")]).toEqual([
    "driver",
    ["ERROR"],
    [{ n: "A@1" }],
  ]);
  await app.scan("JOE");
  expect([app.popover, backend.sent("command")]).toEqual([
    undefined,
    [{ n: "A@1" }, { n: "JOE" }, { n: "A@2" }],
  ]);
});

test("a question that a scan has brought up takes no code before anybody can have read it", async () => {
  const answers: unknown[] = [];
  const app = drive({ send: new ScriptedBackend().send });
  const popover = ({ answer }: DialogValues<{ answer?: string }>) =>
    popoverView({
      id: "question",
      header,
      content: scanInput({ data: answer, action: does(() => answers.push(answer.value)) }),
    });
  await app.open(({ code }: DialogValues<{ code?: string }>) =>
    dialogView({
      id: "parcels",
      header,
      content: scanInput({ data: code, action: openPopover({ popover }) }),
    }),
  );
  await app.scan("P2");
  for (const code of ["P3", "P4"]) {
    app.scanNow(code);
    await app.settle();
  }
  await app.pass(0.4);
  app.scanNow("P5");
  await app.settle();
  expect([answers, app.sounds]).toEqual([[], ["ERROR", "ERROR", "ERROR"]]);
  await app.scan("K-2");
  expect(answers).toEqual(["K-2"]);
});

test("codes go to the field that was tapped, else to the first that keeps one and has none, and bring it into sight", async () => {
  const app = drive({ send: new ScriptedBackend().send });
  const ids = ["search", "unit", "number"];
  await app.open((values: DialogValues<Record<string, string>>) => {
    const field = (id: string) =>
      scanInput({
        id,
        data: values[id],
        keepScannedValue: id !== "search",
        action: does(() => {}),
      });
    return dialogView({ id: "form", header, content: ids.map(field) });
  });
  for (const code of ["T-9", "EXT-5"]) app.scanNow(code);
  await app.settle();
  await app.typeCode("unit", "T-1");
  await app.scan("T-2");
  expect(ids.map((id) => app.textIn(id))).toEqual(["", "T-2", "EXT-5"]);
  expect(topSurface()!.sight.value).toEqual({ path: app.control("unit").path });
  await app.type("number", "EXT-6");
  await app.tap("number-send");
  expect(ids.map((id) => app.textIn(id))).toEqual(["", "T-2", "EXT-6"]);
});

test("a code that no field takes is heard, with the reason", async () => {
  const app = drive({ send: new ScriptedBackend().send });
  const content = scanInput({ isEnabled: false, disabledDescription: "Choose a lane" });
  await app.open(() => dialogView({ id: "lane", header, content }));
  await app.scan("A");
  expect([app.toasts, app.sounds]).toEqual([["Choose a lane"], ["ERROR"]]);
});

test("one dialog gets it, also under another; it waits for a running command", async () => {
  const log: unknown[] = [];
  const backend = new ScriptedBackend({ command: {}, get: null });
  const app = drive({ send: backend.send });
  const hears =
    (id: string, more = {}) =>
    () =>
      dialogView({
        id,
        header,
        onEntityUpdate: (entity) => note(log, `${id} ${entity}`),
        ...more,
      });
  await app.open(hears("below"));
  await app.run(openDialog({ dialog: hears("above") }));
  await app.run(
    openDialog({
      dialog: () =>
        dialogView({
          id: "deaf",
          header,
          content: [
            button({
              id: "go",
              action: [
                runRequest({ request: Api.command({}) }),
                openDialog({ dialog: hears("new"), transition: "root" }),
              ],
            }),
          ],
        }),
    }),
  );
  await app.push("resourceInformation");
  expect(log.splice(0)).toEqual(["above RESOURCEINFORMATION"]);
  backend.hold("command");
  await app.tap("go");
  await app.push("X");
  await app.push("X");
  expect(log).toEqual([]);
  backend.release("command");
  await app.settle();
  expect(log).toEqual(["new X"]);
});

test("pushes whose question gets no answer are heard again as one; the user is told once, and not of each try", async () => {
  const lost = new Refusal("No connection", true);
  const backend = new ScriptedBackend({ get: lost, command: {} });
  const app = drive({ send: backend.send });
  const log: unknown[] = [];
  const ask = conditionalAction([Api.get({})], () => note(log, "heard"));
  await app.open(() =>
    dialogView({
      id: "page",
      header,
      onEntityUpdate: (entity) => [
        entity === "CALLORDER" && runRequest({ request: Api.command({}) }),
        ask,
      ],
    }),
  );
  for (const _ of [1, 2, 3]) await app.push("X");
  expect([backend.operations.length, app.toasts]).toEqual([3, ["bxl.notLoaded"]]);
  await app.pass(60);
  expect([backend.operations.length, app.toasts]).toEqual([5, []]);
  backend.answers["get"] = null;
  await app.pass(60);
  expect([backend.operations.length, log]).toEqual([1, ["heard"]]);

  backend.answers["get"] = lost;
  await app.push("CALLORDER"); // what it has done is done
  await app.pass(60);
  expect(backend.operations).toEqual(["command", "get"]);
});

test("an open question holds no push back", async () => {
  const log: unknown[] = [];
  const app = drive({ send: new ScriptedBackend({}).send });
  await app.open(() =>
    dialogView({
      id: "a",
      header,
      onEntityUpdate: (entity) => note(log, entity),
      content: [
        button({
          id: "go",
          action: openPopover({ popover: () => popoverView({ id: "p", header }) }),
        }),
      ],
    }),
  );
  await app.tap("go");
  await app.push("X");
  expect(log).toEqual(["X"]);
});

test("a row that moves up into the place of a busy one is not busy", async () => {
  const rows = [{ key: "A" }, { key: "B" }];
  const backend = new ScriptedBackend({
    get: () => [...rows],
    command: ({ n }: { n: string }) => {
      rows.splice(
        rows.findIndex(({ key }) => key === n),
        1,
      );
      return {};
    },
  });
  const app = drive({ send: backend.send });
  await app.open((values: DialogValues<{ things?: Thing[] | null }>) => {
    values.things = requestModel(Api.get({}));
    return dialogView({
      id: "one",
      header,
      content: [
        list({
          id: "rows",
          data: bound([values.things], (found) => found ?? []),
          listItem: ({ key }) =>
            listItem({
              id: "row",
              title: key,
              action: [
                runRequest({ request: Api.command({ n: key }) }),
                reloadDialogValue(values.things),
                openPopover({ popover: () => popoverView({ id: "p", header }) }),
              ],
            }),
        }),
      ],
    });
  });
  await app.tap("row"); // its run now waits for the popover
  await app.goBack();
  backend.hold("get");
  await app.tap("row");
  expect(backend.sent("command")).toEqual([{ n: "A" }, { n: "B" }]);
});

test("an incomplete form is not sent and says what is missing; once sent it begins without faults", async () => {
  const backend = new ScriptedBackend({ command: {} });
  const app = drive({ send: backend.send });
  await app.open((values: DialogValues<{ name?: string }>) =>
    dialogView({
      id: "form",
      header,
      content: [
        textInput({ id: "name", data: values.name, required: true }),
        textInput({ id: "hidden", required: true, hidden: true }),
        button({
          id: "send",
          useDialogValidation: true,
          action: [
            runRequest({ request: Api.command({ n: values.name }) }),
            setDialogValue(values.name, undefined),
          ],
        }),
      ],
    }),
  );
  const complaint = () => app.control("name").complaint;
  const seen = [complaint()];
  await app.tap("send");
  seen.push(complaint());
  await app.type("name", "Jo");
  await app.tap("send");
  seen.push(complaint());
  expect([seen, backend.sent("command")]).toEqual([["", "required", ""], [{ n: "Jo" }]]);
});
