import { expect, test } from "vitest";
import { type DialogValues, dialogView, modelOf, textInput } from "#platform";
import { drive } from "#platform/testing/drive.ts";
import { ScriptedBackend } from "#platform/testing/script.ts";
import type { Position } from "#services/master-data/positions.ts";
import { positionSelect } from "../selects.ts";
import { letSlotFollow, slotInput } from "./slot-input.ts";

test("a slot may be told before its place, and does not go along to another one", async () => {
  const app = drive({ send: new ScriptedBackend({}).send });
  await app.open(({ place, slot }: DialogValues<{ place?: Position; slot?: number | null }>) =>
    dialogView({
      id: "place",
      header: {},
      content: [
        positionSelect({ id: "position", items: [{ code: "A1" }, { code: "A2" }], data: place }),
        slotInput({ id: "slot", place: place.member("code"), data: slot }),
      ],
    }),
  );
  await app.type("slot", 7);
  await app.choose("position", "A1");
  expect(app.textIn("slot")).toBe("7");
  await app.choose("position", "A2");
  expect(app.textIn("slot")).toBe("");
});

test("a place that is typed is the same until it is another one", async () => {
  const app = drive({ send: new ScriptedBackend({}).send });
  const slot = modelOf<number | null | undefined>(7);
  await app.open(({ deck }: DialogValues<{ deck?: string }>) => {
    letSlotFollow(deck, slot, { isTyped: true });
    return dialogView({ id: "place", header: {}, content: textInput({ id: "deck", data: deck }) });
  });
  const typed = [];
  for (const text of ["1", "12", "3"]) {
    await app.type("deck", text);
    typed.push(slot.value);
  }
  expect(typed).toEqual([7, 7, undefined]);
});
