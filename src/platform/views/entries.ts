import type { Nothing } from "../actions/step.ts";
import type { Source } from "../models/readable.ts";
import { type ButtonOptions, button } from "./buttons.ts";
import { type ControlOptions, control } from "./control.ts";

export type Entries = Source<readonly (ButtonOptions | Nothing)[] | Nothing>;

const ends = (action: ButtonOptions | Nothing) => (action || undefined)?.destructive;
/** What ends or deletes comes last: whoever reaches for the first entry wants to go on. */
export const endingLast = (actions: readonly (ButtonOptions | Nothing)[]) => [
  ...actions.filter((action) => !ends(action)),
  ...actions.filter(ends),
];

/** Actions one below the other, as sheets offer them. */
export const entryList = control<ControlOptions & { actions: Entries }>("entryList", {
  inside: (list) => ({
    actions: endingLast(list.get("actions") || []).map((options) => options && button(options)),
  }),
});
