import { expect, test } from "vitest";
import { app } from "#platform/app.ts";
import { drive } from "#platform/testing/drive.ts";
import { ScriptedBackend } from "#platform/testing/script.ts";
import type { VinValidator } from "#services/units/unit-requests.ts";
import { parseScannedPosition, patternOf, validateVin } from "./scanned-codes.ts";

drive(new ScriptedBackend());

test("a pattern that can't be read is told once", () => {
  expect([patternOf("[A-Z"), patternOf("[A-Z")]).toEqual([undefined, undefined]);
  expect(app.logLines).toEqual([expect.stringContaining("warn The pattern [A-Z can't be read")]);
});

const rules: VinValidator[] = [
  { type: "REGEX", value: "(" },
  { type: "MAXLENGTH", value: "many" },
  { type: "MAXLENGTH", value: "6" },
  { type: "REGEX", value: "^W" },
  { type: "MINLENGTH", value: "4" },
];
test.each([
  // the first rule broken, in the order given; those that can't be read are skipped
  ["W12345", undefined],
  ["X123456", "MAXLENGTH"],
  ["X12", "REGEX"],
  ["W12", "MINLENGTH"],
])("%s breaks %s", (text, failedValidation) => {
  expect(validateVin(text, rules)).toEqual({ valid: !failedValidation, failedValidation });
});

const positions = ["A12", "B1.2", "C-3"].map((code) => ({ code }));
test.each([
  ["a12", "A12", undefined],
  ["a12.7", "A12", 7],
  ["A12-07", "A12", 7],
  ["B1.2", "B1.2", undefined],
  ["C-3-4", "C-3", 4],
  ["A12-x", undefined, undefined],
  ["D4-1", undefined, undefined],
  ["", undefined, undefined],
])("%s is position %s, slot %s", (text, code, slot) => {
  const found = parseScannedPosition(text, positions);
  expect([found.position?.code, found.slot]).toEqual([code, slot]);
});
