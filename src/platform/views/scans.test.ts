import { expect, test } from "vitest";
import {
  conditionalAction,
  type DialogValues,
  dialogView,
  setDialogValue,
  typedScanInput,
} from "#platform";
import { drive } from "#platform/testing/drive.ts";
import { header, note } from "#platform/testing/samples.ts";
import { ScriptedBackend } from "#platform/testing/script.ts";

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
