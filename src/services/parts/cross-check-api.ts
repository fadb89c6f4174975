/*
 * Describes a check of part labels that goes scan by scan. The client sends a scan with
 * `crossCheckScan`, and `nextAction` in the answer steers what it does next, such as scanning
 * again or finishing. A request has room for the first scan beside the current one, in the fields
 * that begin with `first`. `getOpenChecks` lists the checks open at a position.
 */
import { operation, service } from "#platform/backend/request.ts";
import { members, type Value } from "../enumeration.ts";
import type { Position } from "../master-data/positions.ts";

export const LabelType = members("MOVRA", "VDA", "GTL");
export type LabelType = Value<typeof LabelType>;

export const CrossCheckOverrideReason = members("RECEIPTMISSING", "BARCODENOTREADABLE");
export type CrossCheckOverrideReason = Value<typeof CrossCheckOverrideReason>;

export interface CrossCheckResult {
  nextAction: CrossCheckNextAction;
  message?: string;
  labelType?: LabelType;
  /**
   * Plain text, unlike `labelType`, so it may hold a name that `LabelType` doesn't have.
   */
  nextLabelType?: string;
  partNumber?: string;
  partDescription?: string;
  position?: Position;
  currentCount?: number;
  totalCount?: number;
}

export const CrossCheckNextAction = members(
  "NEXTSCAN",
  "SUCCESS",
  "MISMATCH",
  "FINISH",
  "INVALIDBARCODE",
  "WRONGPIN",
);
export type CrossCheckNextAction = Value<typeof CrossCheckNextAction>;

export interface OpenCheck {
  barcode: string;
  partNumber: string;
  partDescription?: string;
}

export interface CrossCheckScanRequest {
  barcode?: string;
  manualInput: boolean;
  firstScanType?: LabelType;
  firstBarcode?: string;
  firstManualInput?: boolean;
  pin?: string;
  overrideReason?: CrossCheckOverrideReason;
}

export const CrossCheckApi = service("CrossCheckApi", {
  /**
   * An override has `pin` and `overrideReason` and no barcode. The pin is kept and logged nowhere.
   */
  crossCheckScan: operation<{ crossCheckRequest: CrossCheckScanRequest }, CrossCheckResult>(),
  getOpenChecks: operation<{ position: string }, { checks: OpenCheck[] }>(),
});
