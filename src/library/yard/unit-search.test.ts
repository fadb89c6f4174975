import { expect, test } from "vitest";
import { dialogView, list, listItem, modelOf, setDialogValue } from "#platform";
import { drive } from "#platform/testing/drive.ts";
import { ScriptedBackend } from "#platform/testing/script.ts";
import { unitsAt } from "./unit-search.ts";

test("without a position nobody asks for the whole yard", async () => {
  const backend = new ScriptedBackend({ searchHandlingUnits: { handlingUnits: [{ key: "V1" }] } });
  const app = drive({ send: backend.send });
  const position = modelOf<string | undefined>(undefined);
  await app.open(() => {
    const units = unitsAt(position);
    const content = list({
      id: "units",
      data: units,
      listItem: ({ key }) => listItem({ title: key }),
    });
    return dialogView({ id: "position", header: {}, reads: [units], content });
  });
  await app.refresh();
  expect(backend.operations).toEqual([]);
  await app.run(setDialogValue(position, "A1"));
  expect([app.rows("units").length, backend.sent("searchHandlingUnits")]).toEqual([
    1,
    [{ position: "A1" }],
  ]);
  backend.answers["searchHandlingUnits"] = { code: 300, message: "Lane A1 is being counted" };
  await app.refresh();
  expect([app.rows("units").length, app.toasts]).toEqual([1, ["Lane A1 is being counted"]]);
});
