import { app } from "../app.ts";
import { report, send } from "../backend/door.ts";
import { isSearch, onlyReads, turnOf } from "../backend/order.ts";
import { type BackendRequest, type Failure, isRequest, type Outcome } from "../backend/request.ts";
import { type Confirmation, confirmed } from "../dialogs/popovers.ts";
import { readAgain, readBeside } from "../dialogs/reading.ts";
import { holdsForUnsent } from "../dialogs/unsent.ts";
import type { CurrentOf } from "../models/bound.ts";
import { isModel, type Model } from "../models/model.ts";
import { read } from "../models/readable.ts";
import { RequestModel } from "../models/request-model.ts";
import { isSameItem } from "../views/matching.ts";
import {
  currentStrand,
  type Run,
  type Steps,
  start,
  type Wait,
  wait,
  whileLocked,
} from "./runs.ts";
import {
  type Action,
  type Branch,
  follow,
  type Nothing,
  perform,
  type Step,
  step,
} from "./step.ts";
import { answeredBefore, ask, catchUp, give, isOneMore, type Repeatable } from "./unanswered.ts";
import { noteAsked, noteRead } from "./unseen.ts";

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
    const work = parallel ? performTogether(actions) : perform(actions);
    const isDone = yield* blocking ? whileLocked(work) : work;
    return isDone && (yield* perform(onSuccess));
  });
function* performTogether(actions: readonly (Action | Nothing)[]): Steps {
  const { run, place } = currentStrand()!;
  const results = yield* wait(
    Promise.all(actions.map((action) => start(perform(action), run, place))),
    "strands",
  );
  return results.every(Boolean);
}

/** Values as they are now. Requests among them are sent, unanswered models waited for. Nothing when one has failed. */
function* currentValues(
  dependsOn: readonly unknown[],
): Generator<Wait, unknown[] | undefined, unknown> {
  const loads = dependsOn.map((entry) => {
    if (isRequest(entry)) {
      noteAsked(entry);
      return send(entry);
    }
    const load = isModel(entry) ? entry.ready() : true;
    const { origin } = entry as Partial<Model<unknown>>;
    if (load !== true && origin instanceof RequestModel) noteAsked(origin.request);
    return load;
  });
  const answers = new Map<number, unknown>();
  for (const [index, load] of loads.entries()) {
    const outcome = load === true || (yield* wait<Outcome<unknown> | boolean>(load));
    if (outcome === false) return;
    if (outcome === true) continue;
    noteRead("load", dependsOn[index] as BackendRequest<unknown>, outcome);
    if ("failure" in outcome) {
      report(outcome.failure);
      return;
    }
    answers.set(index, outcome.answer);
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

/** The row that it stands in, or the record that its menu or page is about. */
const recordOf = ({ control, subject }: Run) => control?.entry ?? subject?.record;
/** Two buttons that send the same operation for one record count as one: while the first is at work, the second does nothing. */
export function isAlreadyGiven({ operation }: BackendRequest<unknown>) {
  const { run } = currentStrand()!;
  const isSame = (other: Run) =>
    other !== run &&
    other.isWorking &&
    other.requested.has(operation) &&
    other.control?.surface === run.control?.surface &&
    isSameItem(recordOf(other), recordOf(run));
  return !!run.control && [...app.runs].some(isSame);
}
/**
 * A command that must not go out: another button is giving it, or the user has typed what it is about and not sent it.
 * What belongs to the session has nothing to do with that.
 */
export const isHeldBack = (request: BackendRequest<unknown>) =>
  isAlreadyGiven(request) ||
  (turnOf(request) === "then" && holdsForUnsent({ isBeside: isOneMore(request) }));

interface HowSent<Answer> extends Repeatable {
  /** Sends the same once more, after a lost answer. */
  again: (command: BackendRequest<Answer>) => Action;
  /** Something follows a refusal, too. After any other failure all is as it was, and can be tried again. */
  leadsOn?: boolean;
}
export function* outcomeOf<Answer>(
  request: BackendRequest<Answer>,
  { again, leadsOn, ...how }: HowSent<Answer>,
): Generator<Wait, Outcome<Answer>, unknown> {
  const { command, settle } = onlyReads(request) ? ask(request) : give(request, again, how);
  const answered = currentStrand()!.run.request(request.operation);
  const outcome = answeredBefore(request) ?? (yield* wait(send(command)));
  answered("answer" in outcome || (!!leadsOn && !outcome.failure.unreachable));
  settle(outcome);
  catchUp();
  // What is refused has changed in the meantime: its page must not go on offering it.
  if ("failure" in outcome && !outcome.failure.unreachable && !isSearch(request))
    yield* perform(readBeside);
  return outcome;
}

export interface RunRequestOptions<Answer> extends Repeatable {
  request: BackendRequest<Answer>;
  onSuccess?: Branch<[Answer]>;
  /** With it the failure counts as handled, and the sequence goes on. */
  onError?: Branch<[Failure]>;
  confirmation?: Confirmation;
  /** Locks the screen until the branch that follows has ended. */
  blocking?: boolean;
}
/** Sends a command. When it fails and nobody handles that, the sequences around it end. */
export const runRequest = <Answer>({ confirmation, ...command }: RunRequestOptions<Answer>): Step =>
  step(function* () {
    if (isHeldBack(command.request)) return false;
    if (confirmation && !(yield* confirmed(confirmation))) return true;
    return yield* command.blocking ? whileLocked(answered(command)) : answered(command);
  });
function* answered<Answer>(command: RunRequestOptions<Answer>): Steps {
  const { request, onSuccess, onError, ...how } = command;
  const again = (same: BackendRequest<Answer>) => runRequest({ ...command, request: same });
  const outcome = yield* outcomeOf(request, { ...how, again, leadsOn: !!onError });
  if ("answer" in outcome) return yield* follow(onSuccess, outcome.answer);
  if (onError) return yield* follow(onError, outcome.failure);
  yield* told(outcome.failure);
  return false;
}

/**
 * Nobody is told to try again what he has not done: of a command that follows a push the page says what has come, or
 * that it can't be read.
 */
function* told(failure: Failure): Steps {
  const { by, lost } = currentStrand()!.run;
  if (by !== "user" && lost === "command") return yield* perform(readAgain);
  report(failure);
  return true;
}
/** The layer's own report as an error branch, where the rest must follow. */
export const reportFailure = (failure: Failure): Step => step(() => told(failure));
/** The user has asked for it: it says nothing when the office has. */
export const ifAsked = (action: Action | Nothing): Step =>
  step(function* () {
    return currentStrand()!.run.by !== "user" || (yield* perform(action));
  });
