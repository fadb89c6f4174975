import { expect, test } from "vitest";
import { showToast } from "#platform";
import { drive } from "#platform/testing/drive.ts";
import { Refusal, ScriptedBackend } from "#platform/testing/script.ts";
import { printLabelsAction } from "./printing.ts";

test("an empty list counts as printed; a failed print is told", async () => {
  const backend = new ScriptedBackend({ getPrintingTemplate: new Refusal("No template") });
  const app = drive({ send: backend.send });
  const print = (...values: { key: string; value: string }[]) =>
    printLabelsAction({
      useCase: "LABELPRINTING",
      values,
      onSuccess: showToast({ message: "printed" }),
    });
  await app.run(print());
  expect([app.toasts, backend.operations]).toEqual([["printed"], []]);
  await app.run(print({ key: "{VIN}", value: "W1" }));
  expect(app.toasts).toEqual(["bxl.printing.failed"]);
});
