import { expect, test } from "vitest";
import { buildDialogConfig } from "./dialog-config.ts";

test("parts are named or numbered; unknown ones are left out", () => {
  const tabs = { OpenJobs: "OpenJobs", Parts: "Parts", Damages: "Damages" };
  const controls = { ROUTEPOSITIONS: "ROUTEPOSITIONS", MAP: "MAP" };
  const record = {
    actions: ["Jobs"],
    tabs: ["openjobs", 2] as string[],
    dynamicContols: ["ROUTEPOSITIONS", "constructor"],
  };
  expect(buildDialogConfig(record, undefined, tabs, controls)).toEqual({
    actions: {},
    tabs: { OpenJobs: true, Damages: true },
    dynamicControls: { ROUTEPOSITIONS: true },
  });
});
