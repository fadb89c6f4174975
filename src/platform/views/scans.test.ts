import { expect, test } from "vitest";
import {
  actionBar,
  button,
  closePopover,
  conditionalAction,
  type DialogValues,
  dialogView,
  instructionOf,
  observe,
  openPopover,
  popoverView,
  runRequest,
  type ScanInputType,
  scanInput,
  sequenceScanInput,
  setDialogValue,
  typedScanInput,
} from "#platform";
import { noteOf } from "#platform/views/why-off.ts";
import { drive } from "../testing/drive.ts";
import { Api, header, note, type Thing } from "../testing/samples.ts";
import { Refusal, ScriptedBackend } from "../testing/script.ts";
import { refusedIn } from "./scans.ts";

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
  for (const code of ["O1", "X"]) await app.scan(code);
  expect(app.toasts).toEqual(["bxl.actionScan.unknownValue"]);
  for (const code of ["P1", "P2", "P3"]) await app.scan(code);
  expect(log).toEqual([
    "test O1",
    "test X",
    "test P1",
    "run P1",
    "test P2",
    "run P2",
    "test P3",
    "run P3",
  ]);
});

test("the kind of input comes before the code, then the action; the field looks empty, the value stays", async () => {
  const log: unknown[] = [];
  const app = drive({ send: new ScriptedBackend({}).send });
  let given!: DialogValues<{ code?: string; by?: ScanInputType; kept?: string }>;
  await app.open((values: typeof given) => {
    given = values;
    observe([values.by], (by) => note(log, by));
    observe([values.code, values.by], (code, by) => note(log, `${code} ${by}`));
    const run = conditionalAction([values.code], (code) => note(log, `run ${code}`));
    return dialogView({
      id: "scan",
      header,
      content: [
        scanInput({
          id: "code",
          data: values.code,
          scanInputType: values.by,
          keepFocus: true,
          action: run,
        }),
        scanInput({ id: "kept", data: values.kept, keepScannedValue: true }),
      ],
    });
  });
  await app.scan("A1");
  await app.scan("A1");
  expect(log.splice(0)).toEqual(["SCANNED", "A1 SCANNED", "run A1", "run A1"]);
  expect([given.code.value, app.textIn("code")]).toEqual(["A1", ""]);
  await app.typeCode("code", "A1");
  expect(log.splice(0)).toEqual(["TYPED", "run A1"]);
  await app.set(given.code, "B2");
  expect([app.textIn("code"), log.splice(0)]).toEqual(["B2", ["B2 TYPED"]]); // no scan
  await app.typeCode("code", "");
  expect(log.splice(0)).toEqual([" TYPED", "run "]);
  await app.typeCode("kept", "K");
  expect(app.textIn("kept")).toBe("K");
});

test("the next code can be typed while the one before is being refused", async () => {
  const backend = new ScriptedBackend({ command: new Refusal("No") });
  backend.hold("command");
  const app = drive({ send: backend.send });
  await app.open((values: DialogValues<{ code?: string }>) => {
    const action = runRequest({ request: Api.command({}) });
    return dialogView({
      id: "scan",
      header,
      content: scanInput({ id: "code", data: values.code, action }),
    });
  });
  await app.typeCode("code", "A1");
  await app.type("code", "B");
  backend.release("command");
  await app.settle();
  expect([app.toasts, app.textIn("code")]).toEqual([["No"], "B"]);
});

test("types in a sequence are taken in their order; what is refused changes nothing and stays in sight", async () => {
  const results: unknown[] = [];
  const app = drive({ send: new ScriptedBackend({}).send });
  let given!: DialogValues<{ code?: string; place?: boolean; order?: boolean }>;
  await app.open((values: typeof given) => {
    given = values;
    return dialogView({
      id: "scan",
      header,
      content: typedScanInput({
        id: "field",
        data: values.code,
        types: [
          { id: "place", label: "Place", valid: values.place },
          { id: "order", label: "Order", valid: values.order },
        ],
        validateSequence: true,
        typeValidation: {
          validate: (code) => ({ O: "order", P: "place" })[code[0] ?? ""],
          validationAction: (type) => note(results, type),
        },
        action: note(results, "run"),
      }),
    });
  });
  const look = () => [
    given.code.value,
    given.place.value,
    given.order.value,
    refusedIn(app.control("field")),
    instructionOf(app.control("field")),
  ];
  await app.scan("O1");
  expect(look()).toEqual([undefined, undefined, undefined, "O1", "scan.type|Place"]);
  await app.scan("P1");
  expect(look()).toEqual(["P1", true, undefined, undefined, "scan.type|Order"]);
  await app.scan("P2");
  await app.scan("O2");
  expect(look()).toEqual(["O2", true, true, undefined, "scan.ready"]);
  await app.scan("O3");
  expect(results).toEqual([undefined, "place", undefined, "order", "run", "order", "run"]);
  // The complaints went with the codes that were right.
  expect([app.toasts, app.sounds]).toEqual([[], ["ERROR", "ERROR"]]);
});

test("a sequence fills one value after the other, and begins anew by hand or after its end", async () => {
  const log: unknown[] = [];
  const app = drive({ send: new ScriptedBackend({}).send });
  let given!: DialogValues<{ place?: string; unit?: string }>;
  await app.open((values: typeof given) => {
    given = values;
    return dialogView({
      id: "scan",
      header,
      content: sequenceScanInput({
        id: "field",
        elements: [
          { id: "place", data: values.place, validate: (code) => code.startsWith("P") },
          false,
          { id: "unit", data: values.unit },
        ],
        action: conditionalAction([values.place, values.unit], (...all) => note(log, all.join())),
      }),
    });
  });
  const filled = () => [given.place.value, given.unit.value];
  await app.scan("U1");
  expect(app.toasts).toEqual(["bxl.actionScan.unknownValue"]);
  for (const code of ["P1", "U1"]) await app.scan(code);
  expect([filled(), log.splice(0)]).toEqual([["P1", "U1"], ["P1,U1"]]);
  await app.scan("P2");
  expect(filled()).toEqual(["P2", undefined]);
  await app.tap("field-restart");
  expect([filled(), app.controls("field-restart")]).toEqual([[undefined, undefined], []]);
});

// ---- What a field says is what counts

/** A field that looks for a unit, and what can be done with the one that it has found. */
async function desk(field: object = {}) {
  const backend = new ScriptedBackend({ get: ({ key }: Thing) => [{ key }], command: {} });
  const app = drive({ send: backend.send });
  let given!: DialogValues<{ code?: string | null; unit?: string }>;
  await app.open((values: typeof given) => {
    given = values;
    const find = conditionalAction([values.code], (code) =>
      runRequest({
        request: Api.get({ key: code ?? "" }),
        onSuccess: (found) => setDialogValue(values.unit, found?.[0]?.key),
      }),
    );
    const take = runRequest({ request: Api.command({ n: values.unit }) });
    const question = () =>
      popoverView({
        id: "question",
        header,
        footer: button({ id: "yes", action: [take, closePopover()] }),
      });
    return dialogView({
      id: "desk",
      header,
      content: scanInput({
        id: "code",
        data: values.code,
        keepScannedValue: true,
        found: [values.unit],
        action: find,
        ...field,
      }),
      footer: actionBar({
        actions: [
          { id: "search", action: find },
          { id: "ask", action: openPopover({ popover: question }) },
          { id: "take", primary: true, isEnabled: values.unit, action: take },
          { id: "any", action: take },
        ],
      }),
    });
  });
  const taken = () => backend.sent("command").map((record) => (record as { n?: string }).n);
  return { app, backend, given, taken };
}

test("a text that was typed and not sent holds back what its page and its questions would do", async () => {
  const { app, given, taken } = await desk();
  await app.scan("V1");
  await app.type("code", "V2");
  expect([given.unit.value, noteOf(app.control("take"))]).toEqual([undefined, "scan.notSent|V2"]);
  await app.tap("any");
  await app.tap("ask");
  await app.tap("yes");
  expect([app.popover, taken(), app.toasts, app.sounds]).toEqual([
    undefined,
    [],
    ["scan.notSent|V2"],
    ["ERROR", "ERROR"],
  ]);
  await app.tap("code-send");
  await app.tap("take");
  await app.type("code", "V3");
  await app.type("code", "");
  expect([taken(), app.control("take").isEnabled]).toEqual([["V2"], false]);
  await app.tap("any");
  expect(taken()).toHaveLength(2);
});

test.each([
  ["that counts as it stands", { countsAsTyped: true }],
  ["without an action", { action: undefined }],
])("a text in a field %s holds nothing back", async (_, field) => {
  const { app, taken } = await desk(field);
  await app.type("code", "V2");
  await app.tap("any");
  expect([taken().length, app.controls("code-send")]).toEqual([1, []]);
});

test("where the code of the one before is not kept, that one stands until another is found", async () => {
  const { app, backend, given } = await desk({ keepScannedValue: false });
  await app.scan("V1");
  backend.answers["get"] = new Refusal("Unknown");
  await app.scan("V2");
  expect([given.code.value, refusedIn(app.control("code")), given.unit.value]).toEqual([
    undefined,
    "V2",
    "V1",
  ]);
});

test.each([
  ["refused", new Refusal("Unknown"), undefined, "V2"],
  ["not answered", new Refusal("No connection", true), "V2", undefined],
])("a code that was %s: field and value agree", async (_, answer, left, refused) => {
  const { app, backend, given, taken } = await desk();
  await app.scan("V1");
  backend.answers.get = answer;
  await app.scan("V2");
  expect([given.code.value, app.textIn("code"), refusedIn(app.control("code"))]).toEqual([
    left,
    left ?? "",
    refused,
  ]);
  expect(given.unit.value).toBeUndefined();
  await app.tap("any");
  // Nobody has heard of it yet.
  expect(taken()).toHaveLength(left ? 0 : 1);
});

test("where one thing comes after the other, a code that got no answer goes again by itself, and the next ones behind it; who clears it is free", async () => {
  const backend = new ScriptedBackend({ get: new Refusal("lost", true) });
  const app = drive({ send: backend.send });
  await app.open((values: DialogValues<{ code?: string }>) => {
    const action = conditionalAction([values.code], (code) =>
      runRequest({ request: Api.get({ key: code }), onSuccess: setDialogValue(values.code, "") }),
    );
    const field = scanInput({ id: "field", data: values.code, inTurn: true, action });
    return dialogView({ id: "scan", header, content: field });
  });
  const asked = () => backend.log.splice(0).map(({ record }) => (record as { key: string }).key);
  await app.scan("A");
  await app.scan("B");
  // There is still no line: B waits behind it.
  expect([new Set(asked()), app.textIn("field")]).toEqual([new Set(["A"]), "A"]);
  backend.answers["get"] = [];
  await app.pass(5);
  expect(asked()).toEqual(["A", "B"]);
  backend.answers["get"] = new Refusal("lost", true);
  await app.scan("C");
  await app.type("field", "");
  backend.answers["get"] = [];
  await app.scan("D");
  expect(asked()).toEqual(["C", "D"]);
});
