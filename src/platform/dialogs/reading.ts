import { currentStrand, Run, type Steps, start, wait } from "../actions/runs.ts";
import { does, type Step, step } from "../actions/step.ts";
import type { Model } from "../models/model.ts";
import { WhileMissing } from "../views/reads.ts";
import type { Surface } from "./surface.ts";

// A page says what it shows (`reads`), and the layer keeps it true: whatever the user comes back to, pulls down, or was
// refused on has changed meanwhile.

/** All at once: on a slow line nobody waits for one answer after the other. */
const read = ({ view, hasGone }: Surface) =>
  Promise.all(
    (hasGone ? [] : (view.reads ?? [])).map((shown) => {
      if (!(shown instanceof WhileMissing)) return (shown as Model<unknown>).reload();
      return shown.isMissing && shown.model.reload();
    }),
  );

/** Reads what the page shows on which the run stands, and ends when that is on the screen. */
export const readAgain: Step = step(function* () {
  const { dialog } = currentStrand()!.place;
  if (dialog) yield* wait(read(dialog));
  return true;
});
/**
 * The same for a refusal. Nobody waits for it: whoever scans on isn't held up by a slow line. While an answer is on its
 * way, the next is asked for once and behind it: one for each scan would pile up, and none be seen before the last.
 */
export const readBeside: Step = does(() => {
  const { dialog } = currentStrand()!.place;
  if (dialog?.readsBeside) dialog.readsBeside = "again";
  else if (dialog) {
    const run = new Run("update");
    run.isQuiet = true;
    void start(readInTurn(dialog), run, dialog.place());
  }
});
function* readInTurn(dialog: Surface): Steps {
  do {
    dialog.readsBeside = "once";
    yield* wait(read(dialog));
  } while (dialog.readsBeside !== "once");
  dialog.readsBeside = undefined;
  return true;
}
