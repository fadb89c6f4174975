import { currentStrand, Run, type Steps, start, wait } from "../actions/runs.ts";
import { does, perform, type Step, step } from "../actions/step.ts";
import { holds, lookAt } from "../actions/unanswered.ts";
import { app } from "../app.ts";
import type { Model } from "../models/model.ts";
import { WhileMissing } from "../views/reads.ts";
import type { Surface } from "./surface.ts";

// A page says what it shows (`reads`), and the layer keeps that from getting stale. It is read again
//
//     when                                              by                       held for a lost command?
//     the user pulls it down                            frame.ts                 it is read, and held no longer
//     a tap on it has given a command                   thenRead, presses.ts     the same
//     a command was refused, by a tap or a scan         outcomeOf, actions.ts    the same
//     a popover closes on a command that isn't over     noteTop, input.ts        the same
//     he comes back to it                               showFront, input.ts      that waits
//     he takes up the device                            setForeground, input.ts  that waits
//     he had left when his command was answered         lookOn, unanswered.ts    that waits
//
// A poll, a push and a read that is repeated by itself wait, too (`postpones`). Behind a scan, and behind what follows from
// something typed, the dialog says it.

/** All at once: on a slow line nobody waits for one answer after the other. Tells whether all have answered. */
async function read({ view, hasGone }: Surface) {
  const answers = (hasGone ? [] : (view.reads ?? [])).map((shown) => {
    if (!(shown instanceof WhileMissing)) return (shown as Model<unknown>).reload();
    return !shown.isMissing || shown.model.reload();
  });
  return (await Promise.all(answers)).every(Boolean);
}

/**
 * Reads what the page shows on which the run stands, and ends when that is on the screen. While the page is held for a
 * command without an answer, only what the user does brings news; and then he knows, and it is held no longer.
 */
export const readAgain: Step = step(function* () {
  const { run, place } = currentStrand()!;
  const { dialog } = place;
  if (!dialog) return true;
  const looked = run.by === "user" || !holds(dialog) ? lookAt(dialog) : undefined;
  const isRead = yield* wait(read(dialog));
  return yield* perform(looked?.(isRead));
});
/**
 * The same for a refusal. Nobody waits for it: whoever scans on isn't held up by a slow line. While an answer is on its
 * way, the next is asked for once and behind it: one for each scan would pile up, and none be seen before the last.
 */
export const readBeside: Step = does(() => {
  const { dialog } = currentStrand()!.place;
  if (dialog) lookBeside(dialog);
});
export function lookBeside(page: Surface, behind?: Run) {
  const { readsBeside } = page;
  if (readsBeside) {
    readsBeside.isOutdated = true;
    readsBeside.run.followFrom(behind ?? currentStrand()?.run);
    return;
  }
  const run = new Run("update", undefined, behind);
  run.isQuiet = true;
  page.readsBeside = { run };
  void start(readInTurn(page, page.readsBeside), run, page.place());
}
/** After each turn. One that was left in it is read when the user comes back. */
export function readOutdated() {
  const pages = [...app.outdated];
  app.outdated.clear();
  for (const [page, behind] of pages) if (page.isInFront) lookBeside(page, behind);
  return pages.length > 0;
}
function* readInTurn(dialog: Surface, reading: NonNullable<Surface["readsBeside"]>): Steps {
  let looked: ReturnType<typeof lookAt>;
  let isRead: boolean;
  do {
    reading.isOutdated = false;
    looked = lookAt(dialog);
    isRead = yield* wait(read(dialog));
  } while (reading.isOutdated);
  dialog.readsBeside = undefined;
  return yield* perform(looked(isRead));
}
