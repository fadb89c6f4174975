import { expect, test } from "vitest";
import { buildDialogConfig } from "./dialog-config.ts";

test("parts are named or numbered; unknown ones are left out", () => {
  const controls = { ROUTEPOSITIONS: "ROUTEPOSITIONS", MAP: "MAP" };
  const record = { tabs: ["Jobs"], dynamicContols: ["ROUTEPOSITIONS", "constructor"] };
  expect(buildDialogConfig(record, undefined, undefined, controls)).toEqual({
    actions: {},
    tabs: {},
    dynamicControls: { ROUTEPOSITIONS: true },
  });
});
