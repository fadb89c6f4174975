import { describe, expect, test } from "vitest";
import {
  type Action,
  actionBar,
  bound,
  button,
  closePopover,
  column,
  conditionalAction,
  type DialogValues,
  dialogView,
  does,
  globalValues,
  logoutAction,
  observe,
  openDialog,
  openPopover,
  outputField,
  popoverView,
  radioList,
  requestModel,
  runRequest,
  scanInput,
  setDialogValue,
  setGlobalValues,
  showToast,
  textInput,
  typedScanInput,
} from "#platform";
import { operation, service } from "#platform/backend/request.ts";
import { drive } from "#platform/testing/drive.ts";
import { ScriptedBackend } from "#platform/testing/script.ts";

interface Thing {
  key: string;
}
const Api = service("Api", {
  get: operation<{ key?: string }, Thing[] | null>(),
  command: operation<{ n?: number | string }, { ok?: boolean }>(),
});
declare module "#platform/dialogs/global-values.ts" {
  interface GlobalValues {
    resourceName?: string;
  }
}
const note = (log: unknown[], entry: unknown) =>
  does(() => {
    log.push(entry);
  });
const header = { title: "" };

describe("scans", () => {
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
      slots(backend, (report) => [
        report,
        openPopover({ popover: driver, onSuccess: () => report }),
      ]),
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
  test("typed scans: validated once, fires again after a reset and without one", async () => {
    const log: unknown[] = [];
    const app = drive({ send: new ScriptedBackend({}).send });
    await app.open((values: DialogValues<{ code?: string; order?: boolean; place?: boolean }>) => {
      return dialogView({
        id: "scan",
        header,
        content: [
          typedScanInput({
            id: "field",
            data: values.code,
            types: [
              { id: "order", label: "", valid: values.order },
              { id: "place", label: "", valid: values.place },
            ],
            typeValidation: {
              validate: (code) => {
                log.push(`test ${code}`);
                return { O: "order", P: "place" }[code[0]!];
              },
            },
            action: conditionalAction([values.code], (code) => [
              note(log, `run ${code}`),
              code === "P2" && setDialogValue(values.place, false),
            ]),
          }),
        ],
      });
    });
    for (const code of ["O1", "X", "P1", "P2", "P3"]) await app.scan(code);
    expect([log, app.toasts]).toEqual([
      ["test O1", "test X", "test P1", "run P1", "test P2", "run P2", "test P3", "run P3"],
      ["bxl.actionScan.unknownValue"],
    ]);
  });
});

describe("pushes", () => {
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
});

describe("rebuilds", () => {
  test("a rebuild replaces what the builder made and keeps what the user typed", async () => {
    const log: unknown[] = [];
    const backend = new ScriptedBackend({ get: ({ key }: Thing) => [{ key }] });
    const app = drive({ send: backend.send });
    let given!: DialogValues<{ job: Thing; things?: Thing[] | null; typed?: string }>;
    await app.open((values: typeof given) => {
      given = values;
      values.job.value = { key: "J" };
      return dialogView({
        id: "one",
        header,
        content: bound([values.job], (job) => {
          values.things = requestModel(Api.get({ key: job.key }));
          observe([values.things], (found) => note(log, found?.[0]?.key));
          return [
            textInput({ id: "own", data: values.typed }),
            textInput({ id: "none" }),
            outputField({ id: "count", value: bound([values.things], (found) => found?.length) }),
          ];
        }),
      });
    });
    await app.type("none", "kept");
    expect(log.splice(0)).toEqual(["J"]);
    backend.hold("get");
    await app.run(setDialogValue(given.job, { key: "J" }));
    expect([app.control("none").data.value, app.show("count"), log]).toEqual(["kept", "1", []]); // the old answer stays in view
    backend.release("get");
    await app.settle();
    expect([log.splice(0), backend.sent("get")]).toEqual([["J"], [{ key: "J" }, { key: "J" }]]);
    await app.run(setDialogValue(given.job, { key: "K" }));
    expect(log).toEqual(["K"]);
  });
  test("a rebuild that the builder's own answer sets off does not send again, nor does what it writes", async () => {
    const backend = new ScriptedBackend({ get: () => [{ key: "A" }] });
    const app = drive({ send: backend.send });
    let builds = 0;
    await app.open((values: DialogValues<{ job: Thing; things?: Thing[] | null }>) => {
      values.job.value = { key: "J" };
      return dialogView({
        id: "one",
        header,
        content: bound([values.job, values.things], (_, things) => {
          builds++;
          values.job.value = { key: `J${builds}` };
          values.things = requestModel(Api.get({}));
          return [outputField({ id: "count", value: things?.length })];
        }),
      });
    });
    expect([builds, app.show("count"), backend.sent("get")]).toEqual([2, "1", [{}]]);
  });
  test("controls report their validity: hidden, preset, emptied", async () => {
    const app = drive({ send: new ScriptedBackend({}).send });
    let given!: DialogValues<{ role?: Thing; valid?: boolean; hidden?: boolean }>;
    await app.open((values: typeof given) => {
      given = values;
      return dialogView({
        id: "one",
        header,
        content: [
          column({
            content: [
              radioList({
                id: "role",
                items: [{ key: "A" }],
                title: ({ key }) => key,
                data: values.role,
                required: true,
                isValid: values.valid,
                hidden: values.hidden,
              }),
            ],
          }),
        ],
        footer: actionBar({ actions: [{ id: "go", isEnabled: values.valid }] }),
      });
    });
    const states: unknown[] = [given.valid.value];
    for (const [name, value] of [
      ["role", { key: "B" }],
      ["role", undefined],
      ["hidden", true],
    ] as const) {
      await app.run(
        does(() => {
          given[name].value = value as never;
        }),
      );
      states.push(given.valid.value);
    }
    expect(states).toEqual([false, true, false, true]);
    expect(app.control("go").isEnabled).toBe(true);
  });
});

test("a logout during a running request: login dialog, nothing left, nothing late", async () => {
  const backend = new ScriptedBackend({ command: {}, logout: null });
  const app = drive({ send: backend.send });
  await app.run(setGlobalValues({ resourceName: "TRK-07" }));
  await app.open(() =>
    dialogView({
      id: "a",
      header,
      content: [
        button({
          id: "go",
          action: [
            runRequest({ request: Api.command({}) }),
            showToast({ message: "late" }),
            openDialog({ dialog: () => dialogView({ id: "late", header }) }),
          ],
        }),
        button({ id: "logout", action: logoutAction }),
      ],
    }),
  );
  backend.hold("command");
  await app.tap("go");
  await app.tap("logout");
  backend.release("command");
  await app.settle();
  expect([app.dialogs, app.toasts, globalValues.resourceName.value, Number(app.isLocked)]).toEqual([
    ["logindialog"],
    [],
    undefined,
    0,
  ]);
});
