import type { Nothing } from "../actions/step.ts";
import type { Source } from "../models/readable.ts";
import { type ButtonOptions, button } from "./buttons.ts";
import { type ControlOptions, control } from "./control.ts";

export type Entries = Source<readonly (ButtonOptions | Nothing)[] | Nothing>;

/** Actions one below the other, as sheets offer them. */
export const entryList = control<ControlOptions & { actions: Entries }>("entryList", {
  inside: (list) => ({
    actions: (list.get("actions") || []).map((options) => options && button(options)),
  }),
});
