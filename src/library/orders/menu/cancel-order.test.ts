import { expect, test } from "vitest";
import { drive } from "#platform/testing/drive.ts";
import { ScriptedBackend } from "#platform/testing/script.ts";
import { whyNotDone } from "./cancel-order.ts";

const refused = { code: 1, message: "Loaded" };
const resourceInformation = { resourceStatus: "BUSY" } as const;
test.each<[answer: Parameters<typeof whyNotDone>[0], why: string | undefined]>([
  [null, undefined],
  [{}, undefined],
  [{ result: [{ code: 0 }], message: "Thank you" }, undefined],
  [{ resourceInformation, message: "Thank you" }, undefined],
  [{ responsetype: "SUCCESS", message: "Thank you" }, undefined],
  [{ message: "Ask the office" }, "Ask the office"],
  [{ result: [], message: "Ask the office" }, "Ask the office"],
  [{ result: [refused, { code: 0 }] }, "zib.cancelNotPossible|Loaded"],
  [{ result: [refused, refused], resourceInformation }, "zib.cancelNotPossible|Loaded\nLoaded"],
])("a cancel that is answered with %j was not done because of %j", (answer, why) => {
  drive({ send: new ScriptedBackend().send });
  expect(whyNotDone(answer, "zib.cancelNotPossible")).toBe(why);
});
