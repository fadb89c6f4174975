import { report, send, sendCommand } from "../backend/door.ts";
import { type BackendRequest, type Failure, isRequest, type Outcome } from "../backend/request.ts";
import { type Confirmation, confirmed } from "../dialogs/popovers.ts";
import type { CurrentOf } from "../models/bound.ts";
import { isModel } from "../models/model.ts";
import { read } from "../models/readable.ts";
import { currentStrand, lock, type Steps, start, type Wait, wait } from "./runs.ts";
import {
  type Action,
  type Branch,
  does,
  follow,
  type Nothing,
  perform,
  type Step,
  step,
} from "./step.ts";

export interface SequenceOptions {
  /** All start at once; the sequence ends with the last. */
  parallel?: boolean;
  /** Locks the screen until the end. */
  blocking?: boolean;
  confirmation?: Confirmation;
  onSuccess?: Action;
}
export const actionSequence = (
  actions: readonly (Action | Nothing)[],
  { parallel, blocking, confirmation, onSuccess }: SequenceOptions = {},
): Step =>
  step(function* () {
    if (confirmation && !(yield* confirmed(confirmation))) return true;
    const unlock = blocking ? lock() : undefined;
    const isDone = parallel ? yield* performTogether(actions) : yield* perform(actions);
    unlock?.();
    return isDone && (yield* perform(onSuccess));
  });
function* performTogether(actions: readonly (Action | Nothing)[]): Steps {
  const { run, place } = currentStrand()!;
  const results = yield* wait(
    Promise.all(actions.map((action) => start(perform(action), run, place))),
  );
  return results.every(Boolean);
}

/** Values as they are now. Requests among them are sent, unanswered models waited for. Nothing when one has failed. */
function* currentValues(
  dependsOn: readonly unknown[],
): Generator<Wait, unknown[] | undefined, unknown> {
  const loads = dependsOn.map((entry) => {
    if (isRequest(entry)) return send(entry);
    return isModel(entry) ? entry.ready() : true;
  });
  const answers = new Map<number, unknown>();
  for (const [index, load] of loads.entries()) {
    if (load === true) continue;
    const outcome = yield* wait<Outcome<unknown> | boolean>(load);
    if (typeof outcome === "boolean") {
      if (!outcome) return;
    } else if ("failure" in outcome) {
      report(outcome.failure);
      return;
    } else answers.set(index, outcome.answer);
  }
  return dependsOn.map((entry, index) => (answers.has(index) ? answers.get(index) : read(entry)));
}

/**
 * Reads its inputs when it runs, then does what `condition` gives. A load that fails is reported and ends it
 * without an action; the sequence goes on.
 */
export const conditionalAction = <const Inputs extends readonly unknown[] | []>(
  dependsOn: Inputs,
  condition: (...values: CurrentOf<Inputs>) => Action | Nothing,
): Step =>
  step(function* () {
    const values = yield* currentValues(dependsOn);
    if (!values) return true;
    return yield* follow(condition as (...values: unknown[]) => Action | Nothing, ...values);
  });
export const callbackAction = (callback: () => Action | Nothing): Step =>
  conditionalAction([], callback);

export interface RunRequestOptions<Answer> {
  request: BackendRequest<Answer>;
  onSuccess?: Branch<[Answer]>;
  /** With it the failure counts as handled, and the sequence goes on. */
  onError?: Branch<[Failure]>;
  confirmation?: Confirmation;
  /** Locks the screen until the branch that follows has ended. */
  blocking?: boolean;
}
/** Sends a command. When it fails and nobody handles that, the sequences around it end. */
export const runRequest = <Answer>({
  request,
  onSuccess,
  onError,
  confirmation,
  blocking,
}: RunRequestOptions<Answer>): Step =>
  step(function* () {
    if (confirmation && !(yield* confirmed(confirmation))) return true;
    const unlock = blocking ? lock() : undefined;
    const outcome = yield* wait(sendCommand(request));
    const isDone = yield* "answer" in outcome
      ? follow(onSuccess, outcome.answer)
      : follow(onError, outcome.failure);
    unlock?.(); // not before its branch has ended: what the answer has changed may still be loading
    if ("answer" in outcome || onError) return isDone;
    report(outcome.failure);
    return false;
  });

/** The layer's own report as an error branch, where the rest must follow. */
export const reportFailure = (failure: Failure): Step => does(() => report(failure));
