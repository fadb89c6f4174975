import { formatDateTime, hasAccessRight, type RoleAccessItem, type Time } from "#platform";
import { app } from "#platform/app.ts";
import type { DateTime } from "#services/basics.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";

/** What records are known by; the first that is set is the one that users read. */
export interface Named {
  name?: string;
  displayCode?: string;
  code?: string;
  nr?: string | number;
  key?: string;
}

/** What users call a record, and nothing for none: for searching and sorting. */
export const displayNameOf = (x: Named | string | null | undefined): string =>
  typeof x === "string" ? x : String(x?.name || x?.displayCode || x?.code || x?.nr || x?.key || "");

/** What users call a record, to be shown: "..." stands for one without a name. */
export const formatDisplayName = (x: Named | string | null | undefined): string =>
  displayNameOf(x) || "...";

/** What stands on a unit's label, else its key. */
export const displayCodeOf = ({
  displayCode,
  key,
}: Pick<HandlingUnit, "displayCode" | "key">): string => displayCode || key;

/** A vehicle's number, of the vehicle or as text. */
export const displayVin = (x: Pick<HandlingUnit, "key"> | string | null | undefined): string =>
  ((typeof x === "string" ? x : x?.key) ?? "").toUpperCase();

/** The make stands before the model only for roles that may see it. */
export function formatMakeAndModel(
  unit: Pick<HandlingUnit, "make" | "model"> | null | undefined,
  roleItems: readonly RoleAccessItem[] | undefined,
): string {
  const make = hasAccessRight(roleItems, "ZIB.YMT.USE_MAKE") && unit?.make;
  return [make, unit?.model].filter(Boolean).join(" ");
}

/** Where a unit stands: "A12-7". */
export function formatPosition(
  unit: Pick<HandlingUnit, "position" | "slot"> | null | undefined,
): string {
  const name = displayNameOf(unit?.position);
  const slot = unit?.slot ?? "";
  return name && slot !== "" ? `${name}-${slot}` : name;
}

/** "ABCU 123456 7", as it is painted on the container. Other texts stay as they are. */
export const formatContainerCode = (key: string | null | undefined): string =>
  (key ?? "").replace(/^([a-z]{4})(\d{6})(\d)$/i, "$1 $2 $3");

/** A rail car's digits in groups of four, to be compared with the car. Other texts stay as they are. */
export const formatRailcarCode = (code: string | null | undefined): string =>
  /^\d+$/.test(code ?? "") ? code!.replace(/\d{4}(?=\d)/g, "$& ") : (code ?? "");

export const formatDateTimeOrDash = (time: Time | null | undefined): string =>
  formatDateTime(time) || "-";

/** As the backend writes times. */
export const now = (): DateTime => new Date(app.clock.now()).toISOString();
