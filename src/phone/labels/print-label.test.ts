import { expect, test } from "vitest";
import { drive } from "#platform/testing/drive.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import { yard } from "#yard";
import { vin } from "../../../yard/first/units.ts";
import { PrintLabelDialog } from "./print-label-dialog.ts";

async function printer() {
  const backend = yard({ rights: ["ZIB.YMT.LABEL_PRINTING"] });
  const app = drive({ send: backend.send });
  await app.open(PrintLabelDialog);
  return { backend, app };
}
const label = (number: number) => `^XA^FO50,50^A0N,50,50^FD${vin(number)}^FS^XZ`;
const printed = "zib.print-label.print.success";

test("the label is that of the vehicle that was scanned last, and of none while its values are missing", async () => {
  const { backend, app } = await printer();
  await app.scan(vin(1));
  expect([app.show("print", "description"), app.show("Colour")]).toEqual([vin(1), "black"]);
  await app.tap("print");
  expect([app.printed, app.toasts]).toEqual([[label(1)], [printed]]);

  backend.next(HandlingUnitApi.getPrintingValuesByHandlingUnit).fails({ message: "No labels now" });
  await app.scan(vin(2));
  expect([app.toasts, app.controls("print"), app.controls("Colour")]).toEqual([
    ["No labels now"],
    [],
    [],
  ]);
  await app.scan(vin(2));
  await app.tap("print");
  expect(app.printed).toEqual([label(1), label(2)]);
});

test("while the next vehicle is looked up, the label of the one before is not printed for it", async () => {
  const { backend, app } = await printer();
  await app.scan(vin(1));
  const answer = backend.next(HandlingUnitApi.searchHandlingUnitsForLabelPrinting).holds();
  app.scanNow(vin(2));
  await app.settle();
  await app.tap("print");
  expect([app.printed, app.sounds]).toEqual([[], ["ERROR"]]);
  answer();
  await app.settle();
  await app.tap("print");
  expect(app.printed).toEqual([label(2)]);
});

test("of several vehicles the chosen one gets its label", async () => {
  const { backend, app } = await printer();
  await app.scan("00000000001");
  expect(backend.sent(HandlingUnitApi.getPrintingValuesByHandlingUnit)).toEqual([]);
  await app.tap("handling-unit", 1);
  expect([app.front, app.show("print", "description")]).toEqual(["print-label", vin(10)]);
});

test("a label that the backend prints itself is told with every scan; without values there is none to print", async () => {
  const { backend, app } = await printer();
  for (const values of [[], [], undefined]) {
    backend.next(HandlingUnitApi.getPrintingValuesByHandlingUnit).answers({
      printingValues: values,
      additionalData: [{ key: "Dealer", value: "North" }],
    });
    await app.scan(vin(1));
    expect([app.toasts, app.controls("print"), app.show("Dealer")]).toEqual([
      values ? [printed] : [],
      [],
      "North",
    ]);
  }
});
