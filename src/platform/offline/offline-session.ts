import { app } from "../app.ts";
import { report, send, sendOut, useDeviceWork } from "../backend/door.ts";
import type { BackendRequest, Outcome } from "../backend/request.ts";
import { failures, isUnanswered } from "../backend/wire.ts";
import { resetAtLogout } from "../dialogs/resets.ts";
import { connectionInfoModel, userNameModel, useSessionWork } from "../dialogs/session.ts";
import type { Model } from "../models/model.ts";
import { newId } from "../new-id.ts";
import { currentHost } from "../preferences/hosts.ts";
import type { Declaration, OfflineAction } from "./declaration.ts";
import { KeptCommands, refusalOf } from "./kept-commands.ts";
import { showWhatIsLeft } from "./what-is-left.ts";

let declared: Declaration | undefined;
let kept: KeptCommands;

const connection = () => connectionInfoModel() as Model<{ connected: boolean }>;
const isOffline = () => !connection().peek().connected;

/** A tap is a try: the next look by itself may be seconds away. */
async function isOutOfReach() {
  await app.around.lookForBackend?.();
  return isOffline();
}

/** The device can't write down what the user does: it must not say that it was done. */
const cannotKeep = { message: "bxl.deviceKeepsNothing" };

/** Answers what is declared, and nothing else. */
function answerDeclared(request: BackendRequest<unknown>): Promise<Outcome<unknown>> | undefined {
  const action = declared?.actionOf(request);
  if (action) return answerCommand(declared!, action, request);
  if (declared?.sourceOf(request)) return answerQuestion(declared, request);
}

async function answerCommand(
  declaration: Declaration,
  action: OfflineAction,
  request: BackendRequest<unknown>,
): Promise<Outcome<unknown>> {
  // One id for all attempts: a command whose answer was lost is not carried out twice.
  const commandId = request.commandId ?? newId();
  const command = action.queue === false ? request : { ...request, commandId };
  // It lines up behind those that wait, and what they may have changed is read from the device.
  if (!isOffline() && !(await kept.areWaiting([action.unit?.(request.record as never)]))) {
    const outcome = await sendOut(kept.keys.inPlace(command, action.createdKey));
    if ("answer" in outcome && refusalOf(outcome) === undefined)
      declaration.learn(action, command, outcome.answer);
    if (!isUnanswered(outcome)) return outcome;
    return simulate(declaration, action, { ...request, commandId }, { mayHaveArrived: true });
  }
  if (isOffline()) void isOutOfReach(); // the next one may find it
  return simulate(declaration, action, { ...request, commandId });
}

async function simulate(
  declaration: Declaration,
  action: OfflineAction,
  command: BackendRequest<unknown> & { commandId: string },
  { mayHaveArrived = false } = {},
): Promise<Outcome<unknown>> {
  const isQueued = action.queue !== false;
  if (isQueued && !(await kept.canKeep())) return { failure: cannotKeep };
  const { answer, record, key, madeKey, unit } = declaration.simulate(action, command);
  // While there is a connection, or there was one a moment ago, the backend has the last word.
  const isGivenUp = !mayHaveArrived && isOffline() && action.isHopeless?.(answer as never);
  if (isQueued && !isGivenUp) {
    const { createdKey } = action;
    const refusal = refusalOf({ answer });
    try {
      // The answer comes after the device has written: what the user sees done is never lost.
      const request = { ...command, record };
      await kept.keep({ request, unit, createdKey, key, refusal }, madeKey);
    } catch (reason) {
      app.log("error", `A command could not be kept: ${reason}`);
      return { failure: cannotKeep };
    }
    kept.sendBeside();
  }
  declaration.transform(command);
  return { answer };
}

async function answerQuestion(
  declaration: Declaration,
  request: BackendRequest<unknown>,
): Promise<Outcome<unknown>> {
  const asked = Object.values(request.record ?? {});
  const isBehind = isOffline() || (await kept.areWaiting(asked));
  const known = isBehind ? declaration.read(request) : undefined;
  if (known) return known;
  if (isOffline() && (await isOutOfReach())) return { failure: failures.lost };
  if (isBehind) await kept.soon;
  const outcome = await sendOut(kept.keys.inPlace(request));
  if ("answer" in outcome) declaration.note(request, outcome.answer);
  const own = isUnanswered(outcome) && declaration.read(request);
  return own ? { ...own, unreachable: true } : outcome;
}

/** Work goes on without the backend: so many commands are known to this device alone. */
export const waitingHere = (): number | undefined =>
  connection().value.connected || !declared ? undefined : kept.unsent.value;

// ---- Kept commands

/** The key by which the backend knows what this device has created meanwhile. Others stay as they are. */
export const realKeyOf = (key: string): string => kept.keys.realOf(key);

/**
 * Tells whether nothing is left, nor passed over that creates what this request is about. Whoever has to wait for it
 * reads how much there is still to send.
 */
async function letKeptGoFirst(request?: BackendRequest<unknown>) {
  const isFree = async () => !(await kept.areWaiting(kept.keys.openIn(request?.record)));
  if (await isFree()) return true;
  if (isOffline() && (await isOutOfReach())) return false;
  const hide = showWhatIsLeft(kept);
  await kept.sendAll().finally(hide);
  return isFree();
}

/** Lets the device answer in the place of the backend, and sends what it has kept as soon as it can. */
export function useOfflineWork() {
  const { openCommandStore: openStore } = app.around;
  kept = new KeptCommands({ openStore, send: sendOut, isConnected: () => !isOffline() });
  useDeviceWork({
    answer: answerDeclared,
    letKeptGoFirst,
    get keptGoes() {
      return kept.soon;
    },
    withRealKeys: (request) => kept.keys.inPlace(request),
    get isBehind() {
      return isOffline() || kept.left.peek() > 0;
    },
    get isAlone() {
      return !!declared && isOffline();
    },
    isOutOfReach,
  });
  useSessionWork({
    begin() {
      const { address: host, tenant } = currentHost();
      kept.beginSession({ host, tenant, user: userNameModel().value });
      void kept.sendAll();
    },
    finish: () => letKeptGoFirst(),
  });
  stopListening?.();
  stopListening = connection().listen({
    hear: () => kept.sendBeside(),
    reacts: () => false,
  });
}
let stopListening: (() => void) | undefined;
resetAtLogout(() => {
  declared = undefined;
  kept?.endSession();
});

// ---- Beginning

/** From now on the device answers what is declared, until the next declaration, or the logout. */
export function declare(declaration: Declaration) {
  declared = declaration;
}
/** Tells whether every source has been read. */
export async function setUp(declaration: Declaration) {
  await letKeptGoFirst(); // it changes what is read
  const failure = await readSources(declaration);
  if (failure) report(failure);
  else void kept.forgetKeys();
  if (!(await kept.canKeep())) report(cannotKeep);
  return !failure;
}

/** Gives the first failure. */
async function readSources(declaration: Declaration) {
  const sources = declaration.preloaded;
  const outcomes = await Promise.all(sources.map((source) => send(source)));
  for (const [index, outcome] of outcomes.entries()) {
    if ("failure" in outcome) return outcome.failure;
    declaration.note(sources[index]!, outcome.answer);
  }
}

/** Before the user goes offline of his own accord: the newest state comes along. */
export async function refreshOfflineSources() {
  if (!declared || isOffline()) return;
  await kept.soon;
  // While something waits, the device knows more than the backend.
  if ((await kept.areWaiting()) || kept.unsent.peek() || (await readSources(declared))) return;
  declared.forgetMade();
}
