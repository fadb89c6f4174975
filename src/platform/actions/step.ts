import type { Steps } from "./runs.ts";

/** Made by the functions of this folder; it does nothing until it runs. */
export interface Step {
  steps(): Steps;
}
/** One step, or a list that runs in order. Empty entries are skipped: `condition && showToast(…)`. */
export type Action = Step | readonly (Action | Nothing)[];
// biome-ignore lint/suspicious/noConfusingVoidType: a reaction that returns nothing is one, too
export type Nothing = false | 0 | "" | null | undefined | void;
/** An action, or a function of what has come of the step before. */
export type Branch<Results extends unknown[]> =
  Action | ((...results: Results) => Action | Nothing);

export const step = (steps: () => Steps): Step => ({ steps });
/** A step that ends at once. */
export const does = (work: () => void): Step =>
  step(function* () {
    work();
    return true;
  });
export const noAction: Step = does(() => {});
/** Ends the sequence as a failure does: for an `onError` behind which nothing is to follow. */
export const goNoFurther: Step = {
  *steps() {
    return false;
  },
};

const isList = (action: Action): action is readonly (Action | Nothing)[] => Array.isArray(action);

export function* perform(action: Action | Nothing): Steps {
  if (!action) return true;
  if (!isList(action)) return yield* action.steps();
  for (const one of action) if (!(yield* perform(one))) return false;
  return true;
}
export const follow = <Results extends unknown[]>(
  branch: Branch<Results> | undefined,
  ...results: Results
) => perform(typeof branch === "function" ? branch(...results) : branch);
/** Calls a function of a view within the run that it begins: what it throws is the run's own failure. */
export const calling = <Results extends unknown[]>(
  branch: ((...results: Results) => Action | Nothing) | undefined,
  ...results: Results
): Step => step(() => follow(branch, ...results));
