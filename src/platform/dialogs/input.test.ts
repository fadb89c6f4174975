import { expect, test } from "vitest";
import {
  type Action,
  afterRun,
  afterWork,
  bound,
  button,
  closePopover,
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
      content: [scanInput({ id: "field", data: values.code, action: more(report) })],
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
    const goOn = afterWork((hasWaited) => note(log, hasWaited));
    return { ...view, footer: button({ id: "go-on", label: "Go on", action: goOn }) };
  });
  app.scanNow("A");
  app.tapNow("go-on");
  await app.settle();
  await app.tap("go-on");
  for (const code of ["B", "C", "D"]) app.scanNow(code);
  await app.settle();
  await app.scan("E");
  expect([backend.sent("command"), app.sounds, log]).toEqual([
    [{ n: "A@1" }, { n: "B@2" }, { n: "E@2" }],
    ["ERROR"],
    [true, false],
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

test("codes go to the field that was tapped, else to the first that keeps one and has none", async () => {
  const app = drive({ send: new ScriptedBackend().send });
  const ids = ["search", "unit", "number"];
  await app.open(() =>
    dialogView({
      id: "form",
      header,
      content: ids.map((id) => scanInput({ id, keepScannedValue: id !== "search" })),
    }),
  );
  for (const code of ["T-9", "EXT-5"]) await app.scan(code);
  await app.typeCode("unit", "T-1");
  await app.scan("T-2");
  expect(ids.map((id) => app.textIn(id))).toEqual(["", "T-2", "EXT-5"]);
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
