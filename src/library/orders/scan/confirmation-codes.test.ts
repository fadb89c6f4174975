import { expect, test } from "vitest";
import { drive } from "#platform/testing/drive.ts";
import { ScriptedBackend } from "#platform/testing/script.ts";
import type { ConfirmationCode, ScannedConfirmationCode } from "#services/orders/orders.ts";
import { order } from "../testing/samples.ts";
import {
  findOrderAtPosition,
  findOrderByScannedCode,
  isKnownPositionCode,
  matchConfirmationCode,
  matchingCodeGroup,
  recordScannedConfirmationCode,
  scannedCodeGroup,
} from "./confirmation-codes.ts";

drive(new ScriptedBackend()); // for its log

const codes: ConfirmationCode[] = [
  { code: "(", type: "REGEX", group: "TRAILER" },
  { code: "A12", type: "FIX", group: "ENDPOSITION" },
  { code: "^WV[A-Z]\\d+", type: "REGEX", group: "MATERIAL" },
  { code: "1001" },
];
test.each([
  // scanned, group of the code, group when only the order itself may be named
  ["a12", "ENDPOSITION", undefined],
  ["WVX123-7", "MATERIAL", "MATERIAL"],
  ["1001", "ORDERID", "ORDERID"],
  ["(", undefined, undefined],
  ["A1", undefined, undefined],
  ["", undefined, undefined],
])("%j confirms %s", (value, group, orderGroup) => {
  expect(matchConfirmationCode(value, { codes })).toBe(!!group);
  expect(matchingCodeGroup(value, codes)).toBe(group);
  expect(scannedCodeGroup(value, { codes })).toBe(orderGroup);
});

test("a position is known by itself, an order by position and code", () => {
  const at = (nr: string, code: string) =>
    order({ nr, confirmationCodes: { codes: [{ code, group: "STARTPOSITION" }, { code: nr }] } });
  const orders = [order(), at("1", "A1"), at("2", "A2")];
  expect([isKnownPositionCode("a2", orders), isKnownPositionCode("2", orders)]).toEqual([
    true,
    false,
  ]);
  expect(findOrderAtPosition("A2", "2", orders)).toBe(orders[2]);
  expect(findOrderAtPosition("A2", "1", orders)).toBeUndefined();
  expect(findOrderByScannedCode("1", orders)).toBe(orders[1]);
});

test("of each group the last code is sent", () => {
  const list: ScannedConfirmationCode[] = [];
  recordScannedConfirmationCode(list, "A11", "ENDPOSITION", "TYPED");
  recordScannedConfirmationCode(list, "WVX1", "MATERIAL", "SCANNED");
  recordScannedConfirmationCode(list, "A12", "ENDPOSITION", "SCANNED");
  expect(list).toEqual([
    { code: "A12", group: "ENDPOSITION", manual: false },
    { code: "WVX1", group: "MATERIAL", manual: false },
  ]);
});
