import type { TextSource } from "../models/bound.ts";
import { type ControlOptions, control } from "./control.ts";

export const outputField = control<ControlOptions & { value: TextSource }>("outputField");
