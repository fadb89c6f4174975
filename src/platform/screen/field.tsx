import type { ComponentChildren } from "preact";
import type { ResolvedControl } from "../views/resolve.ts";
import { classes } from "./icon.tsx";

interface FieldProps {
  control: ResolvedControl;
  class?: string;
  /** "div" for what is no single input: a label would press its first button. */
  as?: "label" | "div";
  children: ComponentChildren;
}

/** Label above, what is wrong beside it, the input below: nothing moves, and no keyboard covers it. */
export function Field({ control, class: kind, as: Frame = "label", children }: FieldProps) {
  const { complaint } = control;
  return (
    <Frame class={classes("field", kind)} data-id={control.id}>
      {control.text("label")}
      {complaint && (
        <>
          {" "}
          <em>{complaint}</em>
        </>
      )}
      {children}
    </Frame>
  );
}
/** What a field only shows. A voice reads it on its way, not at each change: times tick, and answers are read anew. */
export const Output = ({ children }: { children: ComponentChildren }) => (
  <output aria-live="off">{children}</output>
);
/** The states that every input shows alike. */
export const inputStates = (control: ResolvedControl) => ({
  disabled: !control.isEnabled,
  readOnly: control.isReadonly,
  "aria-invalid": control.complaint ? ("true" as const) : undefined,
});
