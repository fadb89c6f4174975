import { expect, test } from "vitest";
import type { ConfirmationCode } from "#services/orders/orders.ts";
import { order } from "../testing/samples.ts";
import { matchEndPositionSlotScan } from "./confirmation-scan.ts";

const end: ConfirmationCode = { code: "A12", group: "ENDPOSITION", type: "FIX" };
test.each<[scan: string, code: ConfirmationCode, endSlot: number | undefined, found: unknown]>([
  ["a12.7", end, undefined, { position: "a12", alternativeSlot: 7 }],
  ["A12-7", end, undefined, { position: "A12", alternativeSlot: 7 }],
  ["A12.6", end, 6, { position: "A12" }],
  ["A12.7", end, 6, undefined],
  ["A12", end, 6, undefined],
  ["A12.x", end, undefined, undefined],
  ["A-1-7", { ...end, code: "A-1" }, undefined, { position: "A-1", alternativeSlot: 7 }],
  ["A12.7", { ...end, type: "REGEX" }, undefined, undefined],
  ["A12.7", { ...end, group: "MATERIAL" }, undefined, undefined],
])("%s for an order that ends at %j, slot %s", (scan, code, endSlot, found) => {
  const confirmationCodes = { codes: [code] };
  expect(matchEndPositionSlotScan(scan, order({ confirmationCodes, endSlot }))).toEqual(found);
});
