import { does, type Step } from "../actions/step.ts";
import type { NewValue } from "../actions/writing.ts";
import { write } from "../actions/writing.ts";
import type { DataModel } from "../models/model.ts";
import { type DialogValues, dialogValues } from "../models/values.ts";

/** Values of the session. Each module declares the members that it owns. */
export interface GlobalValues {
  /** The user's offline switch: true means that he wants to work offline. */
  online?: boolean;
}

/** Exists once: actions written as constants name its members before anybody has signed in. Logout empties it. */
export const globalValues: DialogValues<GlobalValues> = dialogValues<GlobalValues>();

export const setGlobalValues = (
  values: {
    [Name in keyof GlobalValues]?: NewValue<GlobalValues[Name]>;
  },
): Step =>
  does(() => {
    for (const [name, value] of Object.entries(values))
      write(globalValues[name as keyof GlobalValues] as DataModel<unknown>, value);
  });
