import type { TextSource } from "../models/bound.ts";
import { type ControlOptions, control } from "./control.ts";

export const outputField = control<ControlOptions & { value: TextSource }>("outputField");

export interface HeadingOptions extends ControlOptions {
  text: TextSource;
  style?: "form-header" | "bold" | "note" | "default";
}
export const heading = control<HeadingOptions>("heading");
