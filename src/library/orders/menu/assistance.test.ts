import { expect, test } from "vitest";
import { drive } from "#platform/testing/drive.ts";
import { page } from "#platform/testing/samples.ts";
import { ScriptedBackend } from "#platform/testing/script.ts";
import { order } from "../testing/samples.ts";
import { callAssistAction, canCallAssist } from "./assistance.ts";

test.each([
  [{ responsetype: "SUCCESS" }, "zib.callAssistRequested"],
  [null, "zib.callAssistRequested"],
  [{ responsetype: "WARNING", message: "2 of 2" }, "zib.maxCallAssistReached"],
  [{ responsetype: "ERROR", message: "Nobody is free" }, "Nobody is free"],
  [{ message: "Nobody is free" }, "Nobody is free"],
  [{ responsetype: "ERROR" }, "zib.callAssistNotPossible"],
])("called for help, answered %j: %s", async (answer, shown) => {
  const backend = new ScriptedBackend({ callAssist: answer });
  const app = drive({ send: backend.send });
  await app.open(page("order", { call: callAssistAction("501") }));
  await app.tap("call");
  expect(app.toasts).toEqual([shown]);
});

test("help is called once, for an order that is being worked", () => {
  const orders = [order(), order({ hasReinforcement: true }), order({ status: "new" })];
  expect(orders.map(canCallAssist)).toEqual([true, false, false]);
});
