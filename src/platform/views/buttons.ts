import type { Action, Nothing } from "../actions/step.ts";
import type { TextSource } from "../models/bound.ts";
import type { Source } from "../models/readable.ts";
import { type Control, type ControlOptions, control } from "./control.ts";

export interface ButtonOptions extends ControlOptions {
  action?: Action | Nothing;
  /** The step that comes next. */
  primary?: boolean;
  destructive?: boolean;
  color?: Source<string | undefined>;
  description?: TextSource;
  /** Stands in the button while it is off. */
  disabledDescription?: TextSource;
  /** Runs only when every visible control is valid; else the others are marked. */
  useDialogValidation?: boolean;
  /** Enter in the form presses it. */
  triggerOnDialogSubmit?: boolean;
}
export const button = control<ButtonOptions>("button");

export interface ActionBarOptions extends ControlOptions {
  /** An empty bar takes no room. */
  actions?: Source<readonly (ButtonOptions | Nothing)[]>;
  scan?: Source<Control | Nothing>;
}
export const actionBar = control<ActionBarOptions>("actionBar", {
  inside: (bar) => ({
    scan: bar.get<Control>("scan"),
    actions: bar
      .get<ActionBarOptions["actions"] & readonly (ButtonOptions | Nothing)[]>("actions")
      ?.map((options) => options && button(options)),
  }),
});
