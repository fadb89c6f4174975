import type { TextSource } from "../models/bound.ts";
import type { Source } from "../models/readable.ts";
import { type ControlOptions, control, type InputOptions } from "./control.ts";

type Text = string | null | undefined;

export interface TextInputOptions extends InputOptions<Text> {
  /** "number" brings up the digits; the value stays a text. */
  type?: "text" | "search" | "number";
  rows?: number;
  placeholder?: TextSource;
  /** A regular expression for the whole text. */
  pattern?: Source<string | undefined>;
  /** Shows while there is no value, and is not written. With `readonly` it is a plain display. */
  preset?: TextSource;
  /** The next keystroke begins a new text: one search follows the other. */
  clearOnEdit?: boolean;
}
export const textInput = control<TextInputOptions>("textInput");
export const textArea = control<TextInputOptions>("textArea");

export interface NumberOptions<T> extends InputOptions<T> {
  instruction?: TextSource;
  min?: Source<number | undefined>;
  max?: Source<number | undefined>;
  /** How many places after the point; without it any. */
  decimals?: number;
}
export interface DigitsOptions extends NumberOptions<Text> {
  /** Keeps the digits as they were typed: wagon numbers may begin with 0. */
  digits: true;
}
const numberOf = control<NumberOptions<never>>("numberInput");
export const numberInput = (options: NumberOptions<number | null | undefined> | DigitsOptions) =>
  numberOf(options as never);

export const checkbox = control<InputOptions<boolean | undefined>>("checkbox");
export const toggleSwitch = control<InputOptions<boolean | undefined>>("toggleSwitch");

export interface DateTimeOptions extends InputOptions<Text> {
  /** A ready text, shown in place of the value. */
  preset?: TextSource;
  min?: Source<Text>;
  max?: Source<Text>;
}
/** Its value is a timestamp as the backend writes them. */
export const dateTimeInput = control<DateTimeOptions>("dateTimeInput");

export interface SearchFieldOptions extends InputOptions<Text> {
  placeholder?: TextSource;
  autoFocus?: boolean;
}
/** Only takes the text: what it finds is up to the dialog. */
export const searchField = control<SearchFieldOptions>("searchField");

/** Hides the digits. They are never logged or stored. */
export const pinInput = control<InputOptions<Text>>("pinInput");

export type TriState = "YES" | "NO" | "UNKNOWN";
export interface StateItemOptions extends ControlOptions {
  title?: TextSource;
  subTitle?: TextSource;
  data?: InputOptions<TriState | undefined>["data"];
}
export const stateItem = control<StateItemOptions>("stateItem");
