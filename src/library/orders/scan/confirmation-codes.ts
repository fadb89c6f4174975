// What a user scans to prove that the right order is in the right place. Nothing else compares a code.
import type { ScanInputType } from "#platform";
import type {
  ConfirmationCode,
  ConfirmationCodeGroup,
  Order,
  ScannedConfirmationCode,
} from "#services/orders/orders.ts";
import { patternOf } from "../../scanned-codes.ts";

type Codes =
  | { codes?: readonly ConfirmationCode[] }
  | readonly ConfirmationCode[]
  | ConfirmationCode
  | null
  | undefined;
type Value = string | null | undefined;
type Orders = readonly Order[] | null | undefined;

export const orderScanCodeGroups: readonly ConfirmationCodeGroup[] = ["ORDERID", "MATERIAL"];
export const positionCodeGroups: readonly ConfirmationCodeGroup[] = [
  "STARTPOSITION",
  "ENDPOSITION",
  "LOCATION",
];

export function codesOf(codes: Codes): readonly ConfirmationCode[] {
  if (!codes) return [];
  if ("code" in codes) return [codes];
  return Array.isArray(codes) ? codes : ((codes as { codes?: ConfirmationCode[] }).codes ?? []);
}
/** A code without a group stands for the order itself, so that its scan counts. */
export const groupOf = ({ group }: ConfirmationCode): ConfirmationCodeGroup => group ?? "ORDERID";

const isMatch = (value: string, { code, type }: ConfirmationCode) =>
  type === "REGEX" ? !!patternOf(code)?.test(value) : code.toUpperCase() === value.toUpperCase();
const findMatch = (value: Value, codes: Codes, groups?: readonly ConfirmationCodeGroup[]) =>
  value
    ? codesOf(codes).find((code) => {
        return (!groups || groups.includes(groupOf(code))) && isMatch(value, code);
      })
    : undefined;

export const matchConfirmationCode = (value: Value, codes: Codes): boolean =>
  !!findMatch(value, codes);

/** The group of the first code that the value matches. */
export function matchingCodeGroup(value: Value, codes: Codes): ConfirmationCodeGroup | undefined {
  const match = findMatch(value, codes);
  return match && groupOf(match);
}
/** The same among some groups: those that name the order, unless others are given. */
export function scannedCodeGroup(
  value: Value,
  codes: Codes,
  groups: readonly ConfirmationCodeGroup[] = orderScanCodeGroups,
): ConfirmationCodeGroup | undefined {
  const match = findMatch(value, codes, groups);
  return match && groupOf(match);
}

export const isManualEntry = (scanInputType: ScanInputType | undefined): boolean =>
  scanInputType === "TYPED";

/** Notes a scan in the list itself. Another code of the same group takes the place of the first. */
export function recordScannedConfirmationCode(
  list: ScannedConfirmationCode[],
  code: string,
  group: ConfirmationCodeGroup,
  scanInputType: ScanInputType | undefined,
) {
  const known = list.findIndex((one) => one.group === group);
  const entry = { code, group, manual: isManualEntry(scanInputType) };
  list.splice(known < 0 ? list.length : known, 1, entry);
}

/** Whether one of the orders begins, ends or stands at the scanned place. */
export const isKnownPositionCode = (value: Value, orders: Orders): boolean =>
  !!orders?.some((order) => findMatch(value, order.confirmationCodes, positionCodeGroups));

export const findOrderAtPosition = (positionCode: Value, value: Value, orders: Orders) =>
  orders?.find(
    ({ confirmationCodes }) =>
      findMatch(positionCode, confirmationCodes, positionCodeGroups) &&
      findMatch(value, confirmationCodes, orderScanCodeGroups),
  );
/** A place names no order: another vehicle may stand there. */
export const findOrderByScannedCode = (value: Value, orders: Orders) =>
  orders?.find((order) => findMatch(value, order.confirmationCodes, orderScanCodeGroups));

/** What has to be scanned before the order may end elsewhere, when scans are forced: all but its end itself. */
export function groupsBeforeOtherEnd(
  { confirmationCodes }: Order,
  scanned: readonly ScannedConfirmationCode[],
): ConfirmationCodeGroup[] {
  const codes = codesOf(confirmationCodes);
  if (codes.length < 2) return [];
  return codes
    .map(groupOf)
    .filter((group) => group !== "ENDPOSITION" && group !== "TRAILER")
    .filter((group) => !scanned.some((one) => one.group === group));
}
