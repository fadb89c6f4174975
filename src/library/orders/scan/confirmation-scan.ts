// Confirming an order by its codes. They are kept until a finish takes them over, whatever is read again meanwhile.

import {
  type Action,
  bound,
  type Control,
  type DialogValues,
  does,
  type ScanInputType,
  typedScanInput,
} from "#platform";
import type {
  ConfirmationCodeGroup,
  Order,
  ScannedConfirmationCode,
} from "#services/orders/orders.ts";
import { parseScannedPosition } from "../../scanned-codes.ts";
import {
  codesOf,
  groupOf,
  matchConfirmationCode,
  matchingCodeGroup,
  recordScannedConfirmationCode,
} from "./confirmation-codes.ts";
import { getScanTypes, needsScanning, scanValidationAction } from "./scan-types.ts";

export interface ConfirmationScanValues {
  scannedValue?: string | null;
  scanInputType?: ScanInputType;
  typeScanned: ConfirmationCodeGroup[];
  scannedConfirmationCodes: ScannedConfirmationCode[];
  /** Told by the scan of an end position, for an order that has no slot planned. */
  alternativeSlot?: number;
}
type Values = DialogValues<ConfirmationScanValues>;

export function forgetScans(values: Values) {
  values.scannedConfirmationCodes.value = [];
  values.typeScanned.value = [];
  values.alternativeSlot.value = undefined;
  values.scannedValue.value = "";
}
export const forgetScansAction = (values: Values) => does(() => forgetScans(values));

/** Hands the scans to a finish. The next order starts without them. */
export function takeScans(values: Values) {
  const { scannedConfirmationCodes, typeScanned, alternativeSlot } = values;
  const [codes, types, slot] = [
    scannedConfirmationCodes.value,
    typeScanned.value,
    alternativeSlot.value,
  ];
  forgetScans(values);
  return {
    scannedCodes: codes,
    alternativeSlot: slot,
    /** When the finish has to be repeated, one scan is enough. */
    giveBack: does(() => {
      scannedConfirmationCodes.value = codes;
      typeScanned.value = types;
      alternativeSlot.value = slot;
    }),
  };
}

/** For `showOneOrder`: what was done for one order does not reach the next. */
export const forOneOrder = (values: DialogValues<ConfirmationScanValues>) => ({
  onOther: () => forgetScans(values),
  onSame: (order: Order) => dropOutdatedScans(values, order),
});

/** The office may give an order other codes: what was scanned counts as long as it is one of them. */
function dropOutdatedScans(values: Values, { confirmationCodes, endSlot }: Order) {
  const { scannedConfirmationCodes, typeScanned, alternativeSlot } = values;
  const codes = codesOf(confirmationCodes);
  const isSlotSettled = !!endSlot && alternativeSlot.value !== undefined;
  const stands = ({ code, group }: ScannedConfirmationCode) =>
    codes.some((one) => (!group || groupOf(one) === group) && matchConfirmationCode(code, one)) &&
    !(isSlotSettled && group === "ENDPOSITION");
  const scanned = scannedConfirmationCodes.value;
  const left = scanned.filter(stands);
  if (left.length === scanned.length) return;
  scannedConfirmationCodes.value = left;
  typeScanned.value = typeScanned.value.filter((type) => left.some(({ group }) => group === type));
  if (!typeScanned.value.includes("ENDPOSITION")) alternativeSlot.value = undefined;
}

export function noteScan(values: Values, code: string, group: ConfirmationCodeGroup) {
  const codes = [...values.scannedConfirmationCodes.value];
  recordScannedConfirmationCode(codes, code, group, values.scanInputType.value);
  values.scannedConfirmationCodes.value = codes;
}

/**
 * "A12.7" for an order that ends at A12. Where a slot is planned it has to be that one; elsewhere the user
 * tells which one he has taken.
 */
export function matchEndPositionSlotScan(
  value: string,
  { confirmationCodes, endSlot }: Order,
): { position: string; alternativeSlot?: number } | undefined {
  const ends = codesOf(confirmationCodes)
    .filter((one) => groupOf(one) === "ENDPOSITION" && one.type !== "REGEX")
    .map(({ code }) => ({ code }));
  const { position, slot } = parseScannedPosition(value, ends);
  if (!position || slot === undefined || (endSlot && endSlot !== slot)) return undefined;
  return {
    position: value.slice(0, position.code.length),
    alternativeSlot: endSlot ? undefined : slot,
  };
}

/** One code may stand for two groups: it then confirms the one that is still open. */
function groupFor({ typeScanned }: Values, { confirmationCodes }: Order, value: string) {
  const codes = codesOf(confirmationCodes);
  const open = codes.filter((code) => !typeScanned.value.includes(groupOf(code)));
  return matchingCodeGroup(value, open) ?? matchingCodeGroup(value, codes);
}

/** The group that the code confirms, which is noted; nothing for a code that is none of the order's. */
function takeCode(values: Values, order: Order, value: string, takesSlots: boolean) {
  const group = groupFor(values, order, value);
  const end = !group && takesSlots ? matchEndPositionSlotScan(value, order) : undefined;
  if (!group && !end) return undefined;
  const confirmed = group || "ENDPOSITION";
  noteScan(values, end?.position ?? value, confirmed);
  // The slot of another scan of the end would not belong to this one.
  if (confirmed === "ENDPOSITION") values.alternativeSlot.value = end?.alternativeSlot;
  return confirmed;
}

/** Takes one code of each group, in any order, and then runs `action`. */
export const typedConfirmationScan = (
  values: Values,
  order: Order,
  {
    action,
    takesSlots = false,
  }: {
    action: Action;
    /** An end position may be scanned together with the slot: "A12.7". */
    takesSlots?: boolean;
  },
): Control =>
  typedScanInput({
    id: "scan-control",
    hidden: !needsScanning(order),
    data: values.scannedValue,
    scanInputType: values.scanInputType,
    keepFocus: true,
    types: bound([], () => getScanTypes(order, values)),
    typeValidation: {
      validate: (value) => takeCode(values, order, value, takesSlots),
      validationAction: scanValidationAction,
    },
    action,
  });
