import { stepBy, steppedValue } from "../dialogs/prompts.ts";
import { textOf } from "../models/bound.ts";
import type { AnyNumberOptions, NumberField } from "../views/inputs.ts";
import type { Drawing } from "./draw.tsx";
import { Field, inputStates } from "./field.tsx";
import { Sign } from "./icon.tsx";
import { typing } from "./inputs/typing.ts";

const StepButton = ({ control, by }: { control: NumberField; by: 1 | -1 }) => (
  <button
    type="button"
    class="btn"
    aria-label={by > 0 ? "+1" : "−1"}
    disabled={steppedValue(control, by) === undefined}
    onClick={() => stepBy(control, by)}
  >
    <Sign glyph={by > 0 ? "plus" : "minus"} />
  </button>
);

const QuantityField: Drawing<AnyNumberOptions> = ({ control }) => (
  <Field control={control} as="div">
    <div class="number">
      <StepButton control={control} by={-1} />
      <input
        inputMode={control.options.decimals === 0 ? "numeric" : "decimal"}
        autocomplete="off"
        aria-label={control.text("label") || textOf("bxl.numericInput")}
        {...typing(control)}
        {...inputStates(control)}
      />
      <StepButton control={control} by={1} />
    </div>
  </Field>
);
export const quantityDrawings = { quantityField: QuantityField };
