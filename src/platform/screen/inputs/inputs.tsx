import { enter } from "../../dialogs/input.ts";
import type { Drawing } from "../draw.tsx";
import { Field, inputStates } from "../field.tsx";

const TextInput: Drawing = ({ control }) => (
  <Field control={control}>
    <input
      value={(control.data.value as string | undefined) ?? ""}
      onInput={({ currentTarget }) => enter(control, currentTarget.value)}
      {...inputStates(control)}
    />
  </Field>
);

export const inputDrawings = { textInput: TextInput };
