import { enter } from "../dialogs/input.ts";
import { hasScanField } from "../dialogs/scan-field.ts";
import { type TextSource, text } from "../models/bound.ts";
import type { Source } from "../models/readable.ts";
import { currentLocale, dateOf, formatDateTime } from "../texts/locale.ts";
import { type Behaviour, type Control, control, type InputOptions } from "./control.ts";
import type { ResolvedControl } from "./resolve.ts";

type Text = string | null | undefined;

// ---- Texts

export interface TextInputOptions extends InputOptions<Text> {
  /** "number" and "phone" bring up their keys; the value stays a text. */
  type?: "text" | "search" | "number" | "phone" | "username" | "password";
  rows?: number;
  placeholder?: TextSource;
  /** For the whole text. One of ours: what the backend sends may keep a browser busy for minutes. */
  pattern?: Source<RegExp | undefined>;
  /** What is wrong with a text that does not fit the pattern. */
  patternText?: TextSource;
  /** Shows while nothing has been entered, and is not written. With `readonly` it is a plain display. */
  preset?: TextSource;
  /** A tap on the field selects its text, so that the next keystroke begins a new one: one search follows the other. */
  clearOnEdit?: boolean;
}
const texts: Behaviour<TextInputOptions> = {
  shows: (control) => {
    const entered = control.data.value as Text;
    return entered ?? control.text("preset");
  },
  accepts: (control, value) => {
    const pattern = control.get("pattern");
    return !pattern || new RegExp(`^(?:${pattern.source})$`, pattern.flags).test(value as string);
  },
  complaint: (control) => control.options.patternText,
};
export const textInput = control<TextInputOptions>("textInput", {
  ...texts,
  takesNoCodes: ({ options, surface }) => options.type === "search" && hasScanField(surface),
});
/** Several rows; it grows with its text. */
export const textArea = control<TextInputOptions>("textArea", texts);

export interface SearchFieldOptions extends InputOptions<Text> {
  placeholder?: TextSource;
  autoFocus?: boolean;
}
/** Only takes the text: what it finds is up to the dialog. */
export const searchField = control<SearchFieldOptions>("searchField", {
  takesNoCodes: ({ surface }) => hasScanField(surface),
});

/** Hides the digits. They are never logged or stored. */
export const pinInput = control<InputOptions<Text>>("pinInput");

// ---- Numbers

export interface NumberOptions<T> extends InputOptions<T> {
  instruction?: TextSource;
  min?: Source<number | null | undefined>;
  max?: Source<number | null | undefined>;
  /** How many places after the point; without it any. */
  decimals?: number;
  /** Stands there in place of the value, which follows: the user has gone on, and his work is still on its way. */
  due?: Source<number | null | undefined>;
}
export interface DigitsOptions extends NumberOptions<Text> {
  /** Keeps the digits as they were typed: wagon numbers may begin with 0. */
  digits: true;
}

export type AnyNumberOptions = Omit<NumberOptions<unknown>, "validate"> & { digits?: boolean };
export type NumberField = ResolvedControl<AnyNumberOptions>;

/** What may stand in the field while a number is being typed; both signs serve as point. */
function isNumberBegun(control: NumberField, typed: string) {
  if (control.options.digits) return /^\d*$/.test(typed);
  const decimals = control.options.decimals;
  const places = decimals === undefined ? "" : `0,${decimals}`;
  const fraction = decimals === 0 ? "" : `([.,]\\d${places ? `{${places}}` : "*"})?`;
  const { min } = boundsOf(control);
  return new RegExp(`^${min !== undefined && min >= 0 ? "" : "-?"}\\d*${fraction}$`).test(typed);
}
const boundsOf = (control: NumberField) => ({
  min: control.get("min") ?? undefined,
  max: control.get("max") ?? undefined,
});
/** An Arabic keyboard has digits of its own. */
const withPlainDigits = (typed: string) =>
  typed.replace(/[٠-٩۰-۹]/g, (digit) => `${digit.charCodeAt(0) & 15}`).replace("٫", ".");
const numberIn = (typed: string) => {
  const number = typed && Number(typed.replace(",", "."));
  return typeof number === "number" && !Number.isNaN(number) ? number : undefined;
};

/** Empty is not 0, and 0 counts as entered. What is out of bounds stays in the value and is invalid. */
export const numberInput: (
  options: NumberOptions<number | null | undefined> | DigitsOptions,
) => Control = control("numberInput", {
  shows: (control) => {
    const value = control.get("due") ?? control.data.value;
    const typed = control.own<string>("typed").value;
    // "1," is on its way to 1.5 and must not turn into "1" meanwhile.
    if (typed !== undefined && numberIn(typed) === (value ?? undefined)) return typed;
    return typeof value === "number"
      ? value.toLocaleString(currentLocale(), { useGrouping: false, maximumFractionDigits: 20 })
      : String(value ?? "");
  },
  takeText: (control: NumberField, typed) => {
    const text = withPlainDigits(typed.trim());
    if (!isNumberBegun(control, text)) return;
    if (control.options.digits) return enter(control, text);
    control.own<string>("typed").value = text;
    // Over another number than the value.
    if (control.options.due && control.get("due") !== control.data.value) enter(control, undefined);
    enter(control, numberIn(text));
  },
  // Of "S12" it would take the 12.
  takesNoCodes: (control: NumberField) => !control.options.digits,
  accepts: (control, value) => {
    const { min = Number.NEGATIVE_INFINITY, max = Number.POSITIVE_INFINITY } = boundsOf(control);
    return Number(value) >= min && Number(value) <= max;
  },
  complaint: (control) => {
    const { min, max } = boundsOf(control);
    if (min === undefined) return max === undefined ? undefined : text("numeric.maxError", max);
    if (max === undefined) return text("numeric.minError", min);
    return text("numeric.minMaxError", min, max);
  },
});

// ---- Yes or no

export const checkbox = control<InputOptions<boolean | null | undefined>>("checkbox");
export const toggleSwitch = control<InputOptions<boolean | null | undefined>>("toggleSwitch");

export type TriState = "YES" | "NO" | "UNKNOWN";
export interface StateItemOptions extends InputOptions<TriState | undefined> {
  title?: TextSource;
  subTitle?: TextSource;
}
const nextState: Record<TriState, TriState> = { UNKNOWN: "YES", YES: "NO", NO: "UNKNOWN" };
/** A point of a check list. Taps lead from "unknown" over "yes" to "no" and round again. */
export const stateItem = control<StateItemOptions>("stateItem", {
  tap: (item) => enter(item, nextState[(item.data.value as TriState | undefined) ?? "UNKNOWN"]),
});

// ---- Time

export interface DateTimeOptions extends InputOptions<Text> {
  /** A ready text, shown in place of the value. */
  preset?: TextSource;
}
const twoDigits = (number: number) => String(number).padStart(2, "0");
/** As a native field takes it: the time of this place, to the minute. */
export function localTime(time: Text): string {
  const date = dateOf(time ?? "");
  if (Number.isNaN(date.getTime())) return "";
  const year = String(date.getFullYear()).padStart(4, "0"); // 0002, while 2027 is being typed
  const day = [year, ...[date.getMonth() + 1, date.getDate()].map(twoDigits)].join("-");
  return `${day}T${[date.getHours(), date.getMinutes()].map(twoDigits).join(":")}`;
}
/** Its value is a text with its zone, as the backend writes them. */
export const dateTimeInput = control<DateTimeOptions>("dateTimeInput", {
  shows: (control) => control.text("preset") || formatDateTime(control.data.value as Text),
  takeText: (control, local) => enter(control, local ? new Date(local).toISOString() : undefined),
});
