import { expect, test } from "vitest";
import {
  conditionalAction,
  type DialogValues,
  dialogView,
  instructionOf,
  observe,
  runRequest,
  type ScanInputType,
  scanInput,
  sequenceScanInput,
  setDialogValue,
  typedScanInput,
} from "#platform";
import { drive } from "../testing/drive.ts";
import { Api, header, note } from "../testing/samples.ts";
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
