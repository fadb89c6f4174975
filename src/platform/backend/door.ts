// The one way out: whoever asks for something asks here.
//
//     was it asked a moment ago? ─► the kept answer
//     declared for offline work? ─► the device sees to it
//     a matter of the session? ───► the backend, at once
//     a command? ─────────────────► the backend, after all that the device has kept
//     a question? ────────────────► the same, but it waits some seconds at most; what is shown is asked again later
import { currentStrand } from "../actions/runs.ts";
import { app } from "../app.ts";
import { ageFromNow, longer } from "../clock.ts";
import { aboutTheLine, tell } from "../feedback.ts";
import { isSetting, turnOf } from "./order.ts";
import { type BackendRequest, type Failure, type Outcome, resolveRecord } from "./request.ts";
import { failures, isUnanswered, withRefusalInWords } from "./wire.ts";

// ---- Answers that serve for a while

export interface CachedDataSource {
  request: BackendRequest<unknown>;
  /** Milliseconds for which an answer serves equal requests. */
  refreshAfter: number;
}
interface Kept {
  refreshAfter: number;
  age?: () => number;
  outcome?: Promise<Outcome<unknown>>;
}
/** By operation, then by the record as it goes out; ends with the session. */
const cache = new Map<string, Map<string, Kept>>();
const nameOf = ({ service, operation }: BackendRequest<unknown>) => `${service}.${operation}`;

export function keepAnswers(sources: readonly CachedDataSource[]) {
  for (const { request, refreshAfter } of sources) {
    const records = cache.get(nameOf(request)) ?? new Map<string, Kept>();
    cache.set(nameOf(request), records);
    records.set(JSON.stringify(resolveRecord(request.record)), { refreshAfter });
  }
}
export const forgetAnswers = () => cache.clear();

export function send<Answer>(request: BackendRequest<Answer>): Promise<Outcome<Answer>> {
  const plain = { ...request, record: resolveRecord(request.record) };
  const kept = cache.get(nameOf(plain))?.get(JSON.stringify(plain.record));
  if (!kept) return deliver(plain);
  if (!kept.outcome || kept.age!() >= kept.refreshAfter) {
    kept.age = ageFromNow(app.clock);
    kept.outcome = deliver(plain).then((outcome) => {
      if ("failure" in outcome) kept.outcome = undefined;
      return outcome;
    });
  }
  return kept.outcome as Promise<Outcome<Answer>>;
}

// ---- What the device does itself

export interface DeviceWork {
  /** Of what is declared for work without a connection; nothing for the rest. */
  answer(request: BackendRequest<unknown>): Promise<Outcome<unknown>> | undefined;
  /** Ends when all that the device has kept is out, or can't go out; tells whether this one may follow. */
  letKeptGoFirst(request?: BackendRequest<unknown>): Promise<boolean>;
  /** While that is being sent: ends after some seconds at most. */
  readonly keptGoes?: Promise<unknown>;
  /** With the backend's keys in the place of those that the device has made. */
  withRealKeys(request: BackendRequest<unknown>): BackendRequest<unknown>;
  /** Works without a connection: nobody else is there to be asked. */
  readonly isAlone: boolean;
  /** Looks for the backend now, and tells whether it is still away: whoever taps has tried. */
  isOutOfReach(): Promise<boolean>;
  /** The backend does not know yet what was done here. */
  readonly isBehind: boolean;
}
let device: DeviceWork | undefined;
export function useDeviceWork(work: DeviceWork) {
  device = work;
}

async function deliver<Answer>(request: BackendRequest<Answer>): Promise<Outcome<Answer>> {
  try {
    return (await (device?.answer(request) ?? sendInTurn(request))) as Outcome<Answer>;
  } catch (error) {
    app.log("error", `${request.service}.${request.operation}: ${error}`);
    return { failure: {} };
  }
}
/** To the backend itself, for whoever knows that it is this one's turn. */
export async function sendOut(request: BackendRequest<unknown>) {
  const outcome = withRefusalInWords(request, await app.around.send(request));
  if (request.commandId) noteLost(request, isUnanswered(outcome));
  return outcome;
}
/**
 * Days later a yard asks why something was booked twice, or not at all: the backend's own log knows the command by its id, too.
 * One whose answer got lost has a line, however often it goes, and another one once an answer has come.
 */
function noteLost({ service, operation, commandId }: BackendRequest<unknown>, isLost: boolean) {
  const name = `${service}.${operation} ${commandId}: `;
  const last = app.logLines.findLast((line) => line.includes(name));
  if (isLost !== !!last?.endsWith("no answer"))
    app.log("info", name + (isLost ? "no answer" : "answered"));
}

async function sendInTurn(request: BackendRequest<unknown>): Promise<Outcome<unknown>> {
  const turn = turnOf(request);
  if (!device || turn === "now") return sendOut(request);
  if (turn === "last") await device.letKeptGoFirst();
  else if (device.isAlone && (await device.isOutOfReach())) return { failure: failures.lost };
  else if (turn === "then" && !(await device.letKeptGoFirst(request)))
    return { failure: failures.lost };
  else if (turn === "soon" && device.keptGoes && !isSetting(request)) await device.keptGoes;
  return sendOut(device.withRealKeys(request));
}

// ---- Asked again

/** Looks for the backend now: whoever does something has tried. */
export const isOutOfReach = async () => !!(await device?.isOutOfReach());
const waiting = new Set<() => void>();
/** What was asked now may be answered otherwise once the backend knows all that was done here. */
export const isBehind = () => !!device?.isBehind;
/** Once the backend can be reached and knows everything. Gives a function that calls it off. */
export function whenCaughtUp(work: () => void) {
  waiting.add(work);
  return () => void waiting.delete(work);
}
/** The same for a question that was lost. It may have been lost alone, so that nothing comes back: then after a pause. */
export function afterLoss(pause: number, work: (isBack: boolean) => void) {
  const onReturn = () => work(true);
  const forget = whenCaughtUp(onReturn);
  let callOff = () => {};
  const wait = (time: number) => {
    callOff = app.clock.after(time, async () => {
      const isAway = await isOutOfReach();
      if (!waiting.has(onReturn)) return;
      if (isAway) return wait(longer(time));
      forget();
      work(false);
    });
  };
  wait(pause);
  return () => {
    forget();
    callOff();
  };
}
export function caughtUp() {
  const works = [...waiting];
  waiting.clear();
  for (const work of works) work();
}

/** What a user reads of a failure that nobody handles. */
export function report({ message, unreachable: isUnanswered }: Failure) {
  const { translate } = app.around.texts;
  const run = currentStrand()?.run;
  if (run?.isQuiet) return;
  // Nobody is to do again what is done, or what he hasn't done at all: only what it has led to can't be shown.
  if (run?.isDone || run?.by === "update")
    tell({
      message: translate((!isUnanswered && message) || "bxl.notLoaded"),
      type: "WARNING",
    });
  else {
    const about = run?.control?.options.inTurn && isUnanswered ? aboutTheLine : undefined;
    tell({ message: translate(message || "zib.serverError"), type: "ERROR", isUnanswered, about });
  }
}
/** Part of the app did not come, and may never come. Tells whether it has gone. */
export async function reportNewRelease() {
  const hasGone = await app.around.device.hasNewRelease();
  if (hasGone) report(failures.outdated);
  return hasGone;
}
/** The user has asked for it. */
export async function reportMissingFile() {
  if (!(await reportNewRelease())) report(failures.lost);
}
