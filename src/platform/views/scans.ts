import type { Steps } from "../actions/runs.ts";
import { type Action, type Branch, type Nothing, perform } from "../actions/step.ts";
import { tell } from "../feedback.ts";
import { type TextSource, textOf } from "../models/bound.ts";
import type { DataModel } from "../models/model.ts";
import type { Source } from "../models/readable.ts";
import { control, type InputOptions, type ScanInputType } from "./control.ts";
import type { ResolvedControl } from "./resolve.ts";

export interface ScanOptions extends InputOptions<string | null | undefined> {
  instruction?: TextSource;
  /** Written before the value: whether it was scanned or typed. */
  scanInputType?: DataModel<ScanInputType | undefined>;
  /** Takes the focus when it is shown; a model takes it whenever it turns true. */
  focus?: Source<unknown>;
  /** Has the focus again after each scan, popover and return. */
  keepFocus?: boolean;
  /** Else the field looks empty after a scan, while the value stays until the next one. */
  keepScannedValue?: boolean;
  /** Stands in the field while it is off or read-only. */
  disabledDescription?: TextSource;
  /** Runs at every scan, also for the same code and for none. Without it the scan only fills the value. */
  action?: Action | Nothing;
}

export interface ScanType {
  id: string;
  label?: TextSource;
  /** Set by the field when a code of this type was accepted; the dialog resets it. */
  valid: DataModel<boolean | undefined>;
}
export interface TypedScanOptions extends ScanOptions {
  types: Source<readonly ScanType[]>;
  /** Takes the types in their order only. */
  validateSequence?: Source<unknown>;
  typeValidation: {
    /** Gives the id of the type, or nothing to refuse the code. Runs exactly once for each scan. */
    validate: (code: string, by: ScanInputType) => string | Nothing;
    /** Follows each validation with its result. */
    validationAction?: Branch<[string | undefined]>;
  };
}

export interface ScanElement {
  id: string;
  label?: TextSource;
  /** Takes the accepted code. */
  data: DataModel<string | undefined>;
  validate?: (code: string, by: ScanInputType) => unknown;
}
export interface SequenceScanOptions extends ScanOptions {
  elements: Source<readonly (ScanElement | Nothing)[]>;
}

function* submit(field: ResolvedControl, code: string, _by: ScanInputType): Steps {
  field.data.value = code;
  return yield* perform(field.option<Action>("action"));
}
function* submitTyped(field: ResolvedControl, code: string, by: ScanInputType): Steps {
  const types = field.get<readonly ScanType[]>("types");
  field.data.value = code;
  const id = field.option<TypedScanOptions["typeValidation"]>("typeValidation").validate(code, by);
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
/** For vehicles and whatever else is read the same way; it checks nothing by itself. */
export const vinInput = control<ScanOptions>("vinInput", { submit });
export const typedScanInput = control<TypedScanOptions>("typedScanInput", { submit: submitTyped });
/** Fills one value after the other. */
export const sequenceScanInput = control<SequenceScanOptions>("sequenceScanInput", { submit });
