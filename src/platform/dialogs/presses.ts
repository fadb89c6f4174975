import { currentStrand, Run, type Steps, start } from "../actions/runs.ts";
import { perform } from "../actions/step.ts";
import { app } from "../app.ts";
import type { ResolvedControl } from "../views/resolve.ts";
import { followGesture, isOvertaken, type ScannedCode } from "./gestures.ts";
import { readAgain } from "./reading.ts";
import type { Surface } from "./surface.ts";

// What follows from a press, a choice or a code is one run, and its control is busy until that has ended.

export const isFree = (control: ResolvedControl) =>
  !app.locks.peek() && control.isEnabled && !control.busy.peek();

export function runAt(control: ResolvedControl) {
  const run = new Run("user", control);
  followGesture(run);
  return run;
}
/** For a scan its dialog says whether the page is read behind it: the next one waits for that. */
export function runFor(
  control: ResolvedControl,
  steps: Steps,
  scanned?: ScannedCode,
  run = runAt(control),
) {
  const { busy } = control;
  scanned?.follow(run);
  busy.value = true;
  app.lastPress.value = run;
  run.onEnd(() => {
    busy.value = false;
  }); // before the start: most runs end in their first turn
  void start(scanned ? steps : thenRead(control.surface, steps), run, control.surface.place());
}
/**
 * Behind a command its page is read, unless what follows leads away, has failed, or reads or writes itself what has come of it.
 * A question has two runs, that of who asked and that of the answer: the last one reads.
 */
function* thenRead(surface: Surface, steps: Steps): Steps {
  const isDone = yield* steps;
  const { run } = currentStrand()!;
  const { dialog: page, askedBy, under, hasGone } = surface;
  const isLast = !app.runs.has((under ? askedBy : run.behind)!) && (!under || hasGone);
  const hasLedAway = page.hasGone || (!page.isInFront && !isOvertaken(run));
  return isDone && (yield* perform(isLast && !hasLedAway && run.hasUnreadOutcome && readAgain));
}
