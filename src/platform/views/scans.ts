import type { Steps } from "../actions/runs.ts";
import { type Action, perform } from "../actions/step.ts";
import { tell } from "../feedback.ts";
import { type TextSource, textOf } from "../models/bound.ts";
import type { DataModel } from "../models/model.ts";
import { control, type InputOptions, type ScanInputType } from "./control.ts";
import type { ResolvedControl } from "./resolve.ts";

export interface ScanOptions extends InputOptions<string | undefined> {
  keepFocus?: boolean;
  keepScannedValue?: boolean;
  action?: Action;
}
export interface TypedScanOptions extends ScanOptions {
  types: readonly { id: string; label: TextSource; valid: DataModel<boolean | undefined> }[];
  typeValidation: { validate: (value: string) => string | undefined | null | false };
}

function* submit(field: ResolvedControl, code: string, _by: ScanInputType): Steps {
  field.data.value = code;
  return yield* perform(field.option<Action>("action"));
}
function* submitTyped(field: ResolvedControl, code: string, by: ScanInputType): Steps {
  const types = field.option<TypedScanOptions["types"]>("types");
  field.data.value = code;
  const id = field.option<TypedScanOptions["typeValidation"]>("typeValidation").validate(code);
  const type = types.find((one) => one.id === id);
  if (!type) {
    tell({ message: textOf("bxl.actionScan.unknownValue"), type: "ERROR" });
    return true;
  }
  type.valid.value = true;
  if (!types.every(({ valid }) => valid.value)) return true;
  return yield* submit(field, code, by);
}

export const scanInput = control<ScanOptions>("scanInput", { submit });
export const vinInput = control<ScanOptions>("vinInput", { submit });
export const typedScanInput = control<TypedScanOptions>("typedScanInput", { submit: submitTyped });
