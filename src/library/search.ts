import { currentLocale } from "#platform";

export { matchesSearch } from "#platform";

let collator: Intl.Collator | undefined;
let collatorLocale = "";
/** The order of the user's language, "A2" before "A10". Missing texts come first. */
export function compareStrings(a: string | null | undefined, b: string | null | undefined): number {
  const locale = currentLocale();
  if (!collator || locale !== collatorLocale) {
    collator = new Intl.Collator(locale, { numeric: true });
    collatorLocale = locale;
  }
  return collator.compare(a ?? "", b ?? "");
}

/** Keys in the order of their numbers; those that are none follow as texts. */
export function compareNumericKeys(a: string | undefined, b: string | undefined): number {
  const [left, right] = [a, b].map((key) => (isBlankText(key) ? Number.NaN : Number(key)));
  const areNumbers = [left, right].map((number) => !Number.isNaN(number));
  if (areNumbers[0] && areNumbers[1]) return left! - right!;
  return Number(areNumbers[1]) - Number(areNumbers[0]) || compareStrings(a, b);
}

export const isBlankText = (text: string | null | undefined): boolean => !text?.trim();
/** 0 and false are values, too. */
export const hasValue = (x: unknown): boolean =>
  typeof x === "string" ? !isBlankText(x) : x !== undefined && x !== null;
