// A command that was accepted is done, whatever becomes of the reading behind it. Until the user can see that, the same press
// or form is the same command, and goes out under its first id.
//
//     accepted ─┬─► nothing is asked behind it ──────────────────────────────────────────────────► over
//               └─► "unseen" ─┬─► all that was asked is answered, or another one comes through ──► over
//                             ├─► its form has closed or emptied itself: the next one is new ────► over
//                             ├─► its form was left, and five minutes have gone by ──────────────► over
//                             └─► another record stands there: the same words are about that ────► over
import { isMeantAnew } from "../backend/order.ts";
import { askedFor, type BackendRequest, type Outcome } from "../backend/request.ts";
import { resetAtLogout } from "../dialogs/resets.ts";
import { hasSameContent } from "../views/matching.ts";
import { currentStrand, type Run } from "./runs.ts";
import type { Given, Repeatable } from "./unanswered.ts";

/** For so long whoever comes back may still mean the same. */
export const patience = 5 * 60_000;

/** By command: what was asked behind it and has no answer yet. */
const unseen = new Map<Given, Set<string>>();
resetAtLogout(() => unseen.clear());

/** Another command has come through: the user has seen enough. */
export const forgetUnseen = () => unseen.clear();
/** Those that the same words still mean. */
export const unseenFor = (how: Repeatable = {}) =>
  [...unseen.keys()].filter((one) => isMeantBy(one, how));
function isMeantBy({ run, how, surface, age }: Given, { once }: Repeatable) {
  if (how.once) return hasSameContent(how.once, once);
  if (run.form) return !run.hasLeftForm && (!surface?.hasGone || age() < patience);
  return hasSameContent(run.subject?.record, currentStrand()!.run.subject?.record);
}

/** In a run, and in those of the user that it follows from. */
const acceptedBehind = (run: Run | undefined): Given[] =>
  run ? [...acceptedBehind(run.behind), ...run.given.filter(({ isAccepted }) => isAccepted)] : [];

const nameOf = ({ service, operation, record }: BackendRequest<unknown>) =>
  JSON.stringify([service, operation, askedFor(record)]);

/**
 * A code that is read twice may stand for two pieces, unless `once` says that it doesn't. What is asked beside the work, as for
 * a label, shows nothing.
 */
export function noteAsked(question: BackendRequest<unknown>) {
  const { run } = currentStrand()!;
  if (run.by === "view") return;
  for (const one of acceptedBehind(run)) {
    const { how, request } = one;
    const { control } = one.run;
    const isKnown = !control || (control.kind.submit && !how.once);
    if (isKnown || how.isBuiltOn || isMeantAnew(request)) continue;
    unseen.set(one, (unseen.get(one) ?? new Set()).add(nameOf(question)));
  }
}
/** The record that it is about has changed before it was answered: what it asks now tells as much. */
export function noteAskedInstead(before: string, now: string) {
  for (const missing of unseen.values()) if (missing.delete(before)) missing.add(now);
}
/** The outcome of whatever was read. */
export function noteRead(
  what: "load" | "question",
  question: BackendRequest<unknown>,
  outcome: Outcome<unknown>,
) {
  currentStrand()!.run.noteOutcome(what, outcome);
  if ("failure" in outcome || !unseen.size) return;
  const name = nameOf(question);
  for (const [one, missing] of unseen) {
    missing.delete(name);
    if (!missing.size) unseen.delete(one);
  }
}
