import type { HeadingOptions } from "../views/display.ts";
import type { Drawing } from "./draw.tsx";
import { Field } from "./field.tsx";
import { words } from "./words.tsx";

const OutputField: Drawing = ({ control }) => (
  <Field control={control}>
    <output>{words(control.text("value"))}</output>
  </Field>
);

const headings = {
  "form-header": (text: string, id?: string) => <h2 data-id={id}>{words(text)}</h2>,
  bold: (text: string, id?: string) => <h3 data-id={id}>{words(text)}</h3>,
  note: (text: string, id?: string) => (
    <p class="note" data-id={id}>
      {words(text)}
    </p>
  ),
  default: (text: string, id?: string) => <p data-id={id}>{words(text)}</p>,
};
const Heading: Drawing = ({ control }) =>
  headings[control.option<HeadingOptions["style"]>("style") ?? "default"](
    control.text("text"),
    control.id,
  );

export const displayDrawings = { outputField: OutputField, heading: Heading };
