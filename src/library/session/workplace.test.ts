import { expect, test } from "vitest";
import type { Resource } from "#services/resources/resources.ts";
import { defaultProfile, getDefaultPosition } from "./workplace.ts";

const [truck, forklift] = [{ resourceCode: "TRUCK" }, { resourceCode: "FORKLIFT" }];
test.each<[more: Partial<Resource>, profiles: { resourceCode: string }[], preset: unknown]>([
  [{ defaultProfile: truck }, [], truck],
  [{ defaultProfile: truck, hideProfileSelection: true }, [truck], undefined],
  [{ forceProfileSelection: true }, [truck], truck],
  [{ forceProfileSelection: true }, [truck, forklift], undefined],
  [{}, [truck], undefined],
])("a resource with %j and the profiles %j", (more, profiles, preset) => {
  expect(defaultProfile({ resourceCode: "TRK-1", ...more }, profiles)).toBe(preset);
});

const [a, b] = [{ code: "A" }, { code: "B" }];
test.each([
  [[a, b], { code: "B", name: "as it was called last week" }, b],
  [[a, b], { code: "C" }, undefined],
  [[a], { code: "C" }, a],
  [[a, b], null, undefined],
])("work begins at one of %j, last time at %j", (positions, last, preset) => {
  expect(getDefaultPosition(positions, last)).toBe(preset);
});
