import { expect, test } from "vitest";
import type { VinValidator } from "#services/units/unit-requests.ts";
import { parseScannedPosition, validateVin } from "./scanned-codes.ts";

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
