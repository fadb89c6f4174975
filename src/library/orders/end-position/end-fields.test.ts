import { expect, test } from "vitest";
import { button, type DialogValues, dialogView } from "#platform";
import { drive } from "#platform/testing/drive.ts";
import { ScriptedBackend } from "#platform/testing/script.ts";
import type { Position } from "#services/master-data/positions.ts";
import { order } from "../testing/samples.ts";
import { type UpdateEndPositionValues, updateEndPositionForm } from "./exact-end.ts";
import { type ChangeEndPositionValues, changeEndPositionForm } from "./other-end.ts";

const [a1, a2, z9]: Position[] = [{ code: "A1" }, { code: "A2" }, { code: "Z9" }];

async function open(endPosition: Position, children: Position[], flags?: string[]) {
  const backend = new ScriptedBackend({
    getPositionChildren: { children },
    getAllPositions: [a1, a2, z9],
  });
  const app = drive({ send: backend.send, flags });
  await app.open((values: DialogValues<UpdateEndPositionValues>) => {
    const { content, endpositionValidation } = updateEndPositionForm(
      values,
      order({ endPosition }),
    );
    const footer = button({ id: "finish", isEnabled: endpositionValidation });
    return dialogView({ id: "end", header: { title: "" }, content, footer });
  });
  return {
    app,
    offers: () => {
      const select = app.control("end-position-select");
      return select.kind.choices!(select).map(({ title }) => title);
    },
    canFinish: () => app.control("finish").isEnabled,
  };
}

test("within a block the lane is chosen or scanned, and must be one of it", async () => {
  const { app, offers, canFinish } = await open({ code: "A", type: "Block" }, [a1!, a2!]);
  expect([offers(), canFinish()]).toEqual([["A1", "A2"], false]);
  await app.scan("z9");
  expect([app.toasts, app.sounds, canFinish()]).toEqual([
    ["bxl.actionScan.unknownValue"],
    ["ERROR"],
    false,
  ]);
  await app.scan("a2-7");
  expect([app.control("end-slot").data.value, canFinish()]).toEqual([7, true]);
});

test("a lane without a slot is preset and waits for the slot", async () => {
  const { app, offers, canFinish } = await open({ ...a1!, slotRequired: true }, [a2!]);
  expect([offers(), canFinish()]).toEqual([["A1"], false]);
  await app.type("end-slot", 3);
  expect(canFinish()).toBe(true);
  const hidden = await open({ ...a1!, slotRequired: true }, [], ["SETENDPOSITIONHIDESLOT"]);
  expect(hidden.canFinish()).toBe(true);
});

test("a virtual end may become any position", async () => {
  const { offers } = await open({ code: "V", virtual: true }, []);
  expect(offers()).toEqual(["A1", "A2", "Z9"]);
});

test.each([
  [false, false, true, true],
  [true, false, true, false],
  [false, true, false, true],
  [true, true, true, true],
])(
  "forced scan %s and selection %s: scan %s, list %s",
  async (forceScan, forceSelection, ...ways) => {
    const backend = new ScriptedBackend({
      getAllPositions: [a1],
      getAlternativeTarget: { positions: [a2] },
    });
    const app = drive({ send: backend.send, flags: ["USEALTERNATIVETARGETCALL"] });
    let given!: DialogValues<ChangeEndPositionValues>;
    await app.open((values: typeof given) => {
      given = values;
      values.selectedEndPosition.value = z9;
      const { content } = changeEndPositionForm(values, {
        order: order(),
        forceScan,
        forceSelection,
      });
      return dialogView({ id: "end", header: { title: "" }, content });
    });
    const shown = ["end-position-scan", "end-position-select"].map(
      (id) => !!app.controls(id).length,
    );
    expect(shown).toEqual(ways);
    expect(given.selectedEndPosition.value).toBeUndefined();
    if (ways[1]) expect(backend.operations).toEqual(["getAlternativeTarget"]);
  },
);
