// What the scan field of an order asks for.
import { type DialogValues, includedIn, playFeedback, type TypedScanOptions } from "#platform";
import type { ConfirmationCodeGroup, Order } from "#services/orders/orders.ts";
import { codesOf, groupOf } from "./confirmation-codes.ts";

export const needsScanning = (order: Order | null | undefined): boolean =>
  codesOf(order?.confirmationCodes).length > 0;
/** Without groups any code of the order confirms it. */
export const hasGroups = (order: Order | null | undefined): boolean =>
  codesOf(order?.confirmationCodes).some(({ group }) => group);

/** Keys as the catalogues have them. */
const groupLabels: Partial<Record<ConfirmationCodeGroup, string>> = {
  MATERIAL: "zib.scangroup.material",
  LOCATION: "zib.scanGroup.location",
  TRAILER: "zib.scanGroup.trailer",
};
export const scanGroupLabel = (group: ConfirmationCodeGroup): string =>
  groupLabels[group] ?? `zib.scanGroup.${group}`;

/** What the scan field asks for: one code of each group. Emptying `typeScanned` starts the scan anew. */
export function getScanTypes(
  order: Order | null | undefined,
  { typeScanned }: DialogValues<{ typeScanned: ConfirmationCodeGroup[] }>,
): TypedScanOptions["types"] {
  const groups = new Set(codesOf(order?.confirmationCodes).map(groupOf));
  return [...groups].map((group) => ({
    id: group,
    label: scanGroupLabel(group),
    valid: includedIn(typeScanned, group),
  }));
}

/** Lets the user hear that a code was taken. The field itself reports one that was not. */
export const scanValidationAction = (group: string | undefined) =>
  group && playFeedback({ sound: "SUCCESS" });
