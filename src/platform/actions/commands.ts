import { report } from "../backend/door.ts";
import type { BackendRequest, Failure } from "../backend/request.ts";
import { refuseTap } from "../dialogs/gestures.ts";
import { type Confirmation, confirmed } from "../dialogs/popovers.ts";
import { askingOn } from "../dialogs/queue.ts";
import { begin, type Surface } from "../dialogs/surface.ts";
import { holdsForUnsent } from "../dialogs/unsent.ts";
import { read, type Source } from "../models/readable.ts";
import { questionOf } from "../models/request-model.ts";
import { isHeldBack, outcomeOf } from "./actions.ts";
import {
  currentStrand,
  endOf,
  isAtWorkFor,
  type Steps,
  wait,
  whileLocked,
  workFor,
} from "./runs.ts";
import { type Action, type Branch, does, follow, perform, type Step, step } from "./step.ts";
import type { Repeatable } from "./unanswered.ts";

/** What the backend has answered in a series that is not done yet, for as long as its dialog or popover is open. */
const accepted = new WeakMap<Surface, Map<string, unknown[]>>();

/** One that needs the answers before it is built from them: `(saved) => upload(saved.number, photo)`. */
type CommandInSeries = BackendRequest<unknown> | ((...answers: never[]) => BackendRequest<unknown>);

interface SeriesOptions extends Repeatable {
  onSuccess?: Branch<[]>;
  /** In place of the report. The series ends all the same. */
  onError?: Branch<[Failure]>;
}

/**
 * Sends commands one after the other. After a failure the next press goes on with the one that failed; what
 * was accepted is not sent again.
 */
export const commandSeries = (
  commands: Source<readonly CommandInSeries[]>,
  how: SeriesOptions = {},
): Step => {
  const { refusal, onSuccess, onError = (failure) => does(() => report(failure)) } = how;
  const series = step(function* () {
    const { dialog, popover } = currentStrand()!.place;
    const form = popover ?? dialog;
    const done = (form && accepted.get(form)) ?? new Map<string, unknown[]>();
    if (form) accepted.set(form, done);
    /** Equal commands stand for as many deeds. */
    const times = new Map<string, number>();
    const answers: unknown[] = [];
    for (const command of read(commands)) {
      const request = typeof command === "function" ? command(...(answers as never[])) : command;
      const question = questionOf(request);
      const time = times.get(question) ?? 0;
      times.set(question, time + 1);
      const known = done.get(question) ?? [];
      if (time === known.length) {
        if (isHeldBack(request)) return false;
        const outcome = yield* outcomeOf(request, {
          ...how,
          isInSeries: read(commands).length > 1,
          again: () => series,
        });
        const message = "answer" in outcome ? refusal?.(outcome.answer as never) : undefined;
        if ("failure" in outcome || message) {
          yield* follow(onError, "failure" in outcome ? outcome.failure : { message });
          return false;
        }
        known.push(outcome.answer);
        done.set(question, known);
      }
      answers.push(known[time]);
    }
    for (const question of times.keys()) done.delete(question);
    return yield* follow(onSuccess);
  });
  return series;
};

/**
 * For a tap that speaks of what the screen shows. While a scan or another tap is still being worked on, that
 * is about to change: the action does not run, and that is felt.
 */
export const unlessAtWork = (action: Action): Step =>
  step(function* () {
    const { run, place } = currentStrand()!;
    if (!place.dialog || !isAtWorkFor(place.dialog, run)) return yield* perform(action);
    refuseTap();
    return true;
  });

/**
 * For what does more before its command goes out: gathers what was scanned, or leads through other pages. With a text in a
 * scan field that was typed and not sent it does not begin.
 */
export const unlessUnsent = (action: Action): Step =>
  step(function* () {
    return !holdsForUnsent() && (yield* perform(action));
  });

/** For a page that had to be waited for: whoever has gone elsewhere meanwhile would take it for something else. */
export const unlessElsewhere = (action: Action): Step =>
  step(function* () {
    const { dialog } = currentStrand()!.place;
    return !dialog?.isInFront || (yield* perform(action));
  });

/**
 * Waits for whatever the user has begun here before, scans and their questions included; `next` learns whether one of the
 * commands has got no answer.
 */
export const afterWork = (next: Branch<[isUnanswered: boolean]>): Step =>
  step(function* () {
    const { run, place } = currentStrand()!;
    const workHere = () => place.dialog && (workFor(place.dialog, run) ?? askingOn(place.dialog));
    let isUnanswered = false;
    for (let other = workHere(); other; other = workHere()) {
      yield* wait(endOf(other), "user");
      isUnanswered ||= other.lost === "command";
    }
    return yield* follow(next, isUnanswered);
  });

/** Follows once all that the present run sets off has ended, well or badly. */
export const afterRun = (action: Action): Step =>
  does(() => {
    const { run, place } = currentStrand()!;
    run.onEnd(() => begin(run.by, { ...place }, action));
  });

/** In a run of its own, so that nothing waits for it, neither the next scan nor news: printers that are off, photos. */
export const beside = (action: Action): Step =>
  does(() => {
    begin("view", { ...currentStrand()!.place }, action);
  });

/** By record: ends with the last command about it, and tells whether all that had to wait for each other went well. */
const lines = new WeakMap<object, Promise<boolean>>();
interface LineOptions {
  /** Asked at once. After a yes the screen is locked: what would come too late can't be given any more. */
  confirmation?: Confirmation;
  /** In the place of the action, when one that was given before has failed: the user has yet to see that. */
  whenFailed?: Action;
  /** Comes first when there is one to wait for: the user sees why nothing happens. */
  whenWaiting?: Action;
}
/**
 * For commands whose answer is the whole record that they change: each waits for those about the same `record` that
 * were given before, in whatever dialog. So it builds on what they have changed, and no older answer comes behind it.
 */
export const oneByOne = (
  record: object,
  action: Action,
  { confirmation, whenFailed, whenWaiting }: LineOptions = {},
): Step =>
  step(function* () {
    if (!confirmation) return yield* inLine([]);
    // What fails while he reads the question has been given before, too.
    const before = [lines.get(record)];
    return !(yield* confirmed(confirmation)) || (yield* whileLocked(inLine(before)));

    function* inLine(given: (Promise<boolean> | undefined)[]): Steps {
      const before = [...given, lines.get(record)];
      let end!: (isWell: boolean) => void;
      const mine = new Promise<boolean>((done) => {
        end = done;
      });
      lines.set(record, mine);
      let isWell = false;
      try {
        let wasWell = true;
        if (whenWaiting && before.some(Boolean)) yield* perform(whenWaiting);
        for (const one of before) if (one && !(yield* wait(one))) wasWell = false;
        const isLeftOut = !wasWell && whenFailed;
        const isDone = yield* perform(isLeftOut || action);
        isWell = wasWell && isDone;
        return isDone && !isLeftOut;
      } finally {
        if (lines.get(record) === mine) lines.delete(record);
        end(isWell);
      }
    }
  });
