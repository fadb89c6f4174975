import { beforeEach, expect, test } from "vitest";
import {
  type Action,
  type DialogValues,
  dialogView,
  globalValues,
  observe,
  scanInput,
  setGlobalValues,
  startGpsTracking,
} from "#platform";
import { type Driver, drive } from "#platform/testing/drive.ts";
import { note } from "#platform/testing/samples.ts";
import { ScriptedBackend } from "#platform/testing/script.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";
import {
  createValidatedVehicleAction,
  ownUnitScan,
  scanHandlingUnitAction,
  searchHandlingUnitAction,
} from "./unit-scan.ts";

interface Values {
  scannedHandlingUnit?: string | null;
  selectedHandlingUnit?: HandlingUnit | null;
  addHu?: boolean;
  isVinScanned?: boolean;
}
const search = HandlingUnitApi.searchHandlingUnitsReceive;
const [one, other]: HandlingUnit[] = [
  { key: "W1", color: "red" },
  { key: "W1", color: "blue" },
];

let backend: ScriptedBackend;
let app: Driver;
let values: DialogValues<Values>;
/** What the caller's observer has heard of. */
let selections: unknown[];

/** A dialog whose scan field runs the action. */
async function open(action: (values: DialogValues<Values>) => Action) {
  await app.open((given: DialogValues<Values>) => {
    values = given;
    observe([values.selectedHandlingUnit], (unit) => note(selections, unit));
    const field = scanInput({
      id: "scan",
      data: values.scannedHandlingUnit,
      action: action(values),
    });
    return dialogView({ id: "scan-dialog", header: { title: "" }, content: field });
  });
}
beforeEach(() => {
  backend = new ScriptedBackend();
  app = drive({ send: backend.send, flags: ["RECEIVECARGOSCANNEDVINCOUNTER"] });
  selections = [];
});

test.each<[answer: unknown, createAllowed: boolean, selected: unknown[], toasts: string[]]>([
  [{ code: 299, handlingUnits: [one] }, false, [one], []],
  [{ code: 300, message: "Closed", handlingUnits: [one] }, false, [{ key: "w1" }], ["Closed"]],
  [null, false, [{ key: "w1" }], ["zib.serverError"]],
  [{ createHandlingUnit: true, handlingUnits: [] }, true, [{ key: "w1" }], []],
  [{ createHandlingUnit: true, handlingUnits: [one] }, true, [one], []],
  [{ createHandlingUnit: true, handlingUnits: [] }, false, [], ["zib.unknownVin"]],
  [{}, true, [], ["zib.unknownVin"]],
])("answered %j, creating allowed: %s", async (answer, createAllowed, selected, toasts) => {
  backend.answers["searchHandlingUnitsReceive"] = answer;
  await open((given) => searchHandlingUnitAction(search, given, createAllowed));
  await app.scan("w1");
  expect([selections, app.toasts]).toEqual([selected, toasts]);
  const isNew = createAllowed && !toasts.length;
  expect(!!values.addHu.value).toBe(isNew);
});

test("among several units the user chooses, and going back chooses none", async () => {
  backend.answers["searchHandlingUnitsReceive"] = { handlingUnits: [one, other] };
  await open((given) => scanHandlingUnitAction(search, given));
  await app.scan("W1");
  expect([app.front, app.control("handling-units-header").get("count")]).toEqual([
    "handling-unit-list-dialog",
    2,
  ]);
  await app.goBack();
  expect([app.front, selections]).toEqual(["scan-dialog", []]);
  await app.scan("W1");
  await app.tap("handling-unit", 1);
  expect([app.front, selections]).toEqual(["scan-dialog", [other]]);
});

test("a text that can be no VIN is told with the rule it breaks, and not searched", async () => {
  await app.run(setGlobalValues({ vinValidators: [{ type: "MINLENGTH", value: "17" }] }));
  await open((given) => scanHandlingUnitAction(search, given));
  await app.scan("ABC123");
  expect(app.toasts).toEqual(["zib.vinValidationFailed|zib.vinValidationType.MINLENGTH"]);
  expect([app.textIn("scan"), values.scannedHandlingUnit.value]).toEqual(["", ""]);
  expect([backend.operations, selections]).toEqual([[], []]);
});

test.each([
  ["W1", { code: 404, handlingUnits: [one] }, [one], []],
  ["W1", { code: 500, message: "Down" }, [], ["Down"]],
  ["W1", { handlingUnits: [] }, [], ["zib.unknownVin"]],
  ["", undefined, [], ["zib.unknownVin"]],
])("a search of the dialog's own for %j, answered %j", async (code, answer, selected, toasts) => {
  backend.answers["searchHandlingUnitsReceive"] = answer;
  await open(({ scannedHandlingUnit: scanned, selectedHandlingUnit: selected }) =>
    ownUnitScan({ scanned, selected, search: (text) => search({ search: text }) }),
  );
  await app.scan(code);
  expect([selections, app.toasts]).toEqual([selected, toasts]);
  expect(backend.operations).toHaveLength(code ? 1 : 0);
});

test("a new vehicle is created where the device is, unless its number can't be one", async () => {
  backend.answers["createHandlingUnit"] = {};
  await app.run(setGlobalValues({ vinValidators: [{ type: "MAXLENGTH", value: "2" }] }));
  await open((given) => {
    startGpsTracking(given as never);
    const { scannedHandlingUnit: vin, selectedHandlingUnit: selectedVin } = given;
    const { vinValidators } = globalValues;
    return ownUnitScan({
      scanned: vin,
      selected: selectedVin,
      search: (text) => search({ search: text }),
      onMissing: (key) =>
        createValidatedVehicleAction({ vin, selectedVin, vinValidators }, { key }, true),
    });
  });
  backend.answers["searchHandlingUnitsReceive"] = {};
  await app.set((values as never as DialogValues<{ isGpsEnabled: boolean }>).isGpsEnabled, true);
  await app.moveTo(53.5, 9.9);
  await app.scan("W12");
  await app.scan("W2");
  expect(selections).toEqual([{ key: "W2" }]);
  const request = { type: "VEHICLE", gps: { latitude: 53.5, longitude: 9.9 } };
  expect(backend.sent("createHandlingUnit")).toEqual([{ key: "W2", request }]);
});
