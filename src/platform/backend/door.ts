import { app } from "../app.ts";
import { tell } from "../feedback.ts";
import { newId } from "../new-id.ts";
import { type BackendRequest, type Failure, type Outcome, resolveRecord } from "./request.ts";

export interface CachedDataSource {
  request: BackendRequest<unknown>;
  /** Milliseconds for which an answer serves equal requests. */
  refreshAfter: number;
}
interface Kept {
  refreshAfter: number;
  since: number;
  outcome?: Promise<Outcome<unknown>>;
}
/** By the request as it goes out; ends with the session. */
const cache = new Map<string, Kept>();
const nameOf = ({ service, operation, record }: BackendRequest<unknown>) =>
  JSON.stringify([service, operation, record]);

export function keepAnswers(sources: readonly CachedDataSource[]) {
  for (const { request, refreshAfter } of sources)
    cache.set(nameOf({ ...request, record: resolveRecord(request.record) }), {
      refreshAfter,
      since: 0,
    });
}
export function forgetAnswers() {
  cache.clear();
  unanswered.clear();
}

/** The one way out: whoever asks for something asks here. */
export function send<Answer>(request: BackendRequest<Answer>): Promise<Outcome<Answer>> {
  const plain = { ...request, record: resolveRecord(request.record) };
  const kept = cache.get(nameOf(plain));
  if (!kept) return deliver(plain);
  const now = app.clock.now();
  if (!kept.outcome || now - kept.since >= kept.refreshAfter) {
    kept.since = now;
    kept.outcome = deliver(plain).then((outcome) => {
      if ("failure" in outcome) kept.outcome = undefined;
      return outcome;
    });
  }
  return kept.outcome as Promise<Outcome<Answer>>;
}

/** Commands whose answer got lost, by the request, with the id that they went out with. */
const unanswered = new Map<string, string>();
const onlyReads = /^(get|search|find|connectionCheck$)/;

/**
 * Sends a command. Nobody knows what became of one without an answer: when the user gives the very same one
 * again it goes out under its first id, and the backend does not carry it out twice. Once another command has
 * come through, the work has moved on, and the same words ask for something new: the next order, the next break.
 */
export async function sendCommand<Answer>(
  request: BackendRequest<Answer>,
): Promise<Outcome<Answer>> {
  if (onlyReads.test(request.operation)) return send(request);
  const plain = { ...request, record: resolveRecord(request.record) };
  const name = nameOf(plain);
  const commandId = request.commandId ?? unanswered.get(name) ?? newId();
  const outcome = await send({ ...plain, commandId });
  if ("failure" in outcome && outcome.failure.unreachable) unanswered.set(name, commandId);
  else unanswered.clear();
  return outcome;
}

type Answerer = (request: BackendRequest<unknown>) => Promise<Outcome<unknown>>;
let answerer: Answerer | undefined;
/** Puts somebody between the dialogs and the backend: offline work answers here. */
export function useAnswerer(answer: Answerer | undefined) {
  answerer = answer;
}

async function deliver<Answer>(request: BackendRequest<Answer>): Promise<Outcome<Answer>> {
  try {
    return (await (answerer ?? app.around.send)(request)) as Outcome<Answer>;
  } catch (error) {
    app.log("error", `${request.service}.${request.operation}: ${error}`);
    return { failure: {} };
  }
}

/** What a user reads of a failure that nobody handles. */
export function report({ message }: Failure) {
  tell({ message: app.around.texts.translate(message || "zib.serverError"), type: "ERROR" });
}
