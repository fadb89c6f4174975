import { expect, test } from "vitest";
import { type DialogValues, dialogView } from "#platform";
import { drive } from "#platform/testing/drive.ts";
import { ScriptedBackend } from "#platform/testing/script.ts";
import type { Position } from "#services/master-data/positions.ts";
import { positionSelect } from "./selects.ts";

test("positions are offered by name as soon as there are some", async () => {
  const backend = new ScriptedBackend({
    getAllPositions: [{ code: "B" }, { code: "Z", name: "A10" }, { code: "Y", name: "A2" }],
  });
  const app = drive({ send: backend.send });
  backend.hold("getAllPositions");
  let values!: DialogValues<{ position?: Position | null }>;
  await app.open((given: typeof values) => {
    values = given;
    return dialogView({
      id: "where",
      header: { title: "" },
      content: positionSelect({ id: "position", data: given.position }),
    });
  });
  expect(app.control("position").isEnabled).toBe(false);
  backend.release("getAllPositions");
  await app.settle();
  const select = app.control("position");
  expect(select.isEnabled).toBe(true);
  expect(select.kind.choices!(select).map(({ title }) => title)).toEqual(["A2", "A10", "B"]);
  await app.choose("position", "A2");
  expect(values.position.value?.code).toBe("Y");
});
