import { wait } from "../actions/runs.ts";
import { type Action, type Nothing, perform, type Step, step } from "../actions/step.ts";
import { app } from "../app.ts";
import { report, send, useAnswerer } from "../backend/door.ts";
import {
  type BackendRequest,
  isRequest,
  type Operation,
  type Outcome,
  resolveRecord,
} from "../backend/request.ts";
import { failures, isUnanswered } from "../backend/wire.ts";
import { connectionInfoModel, resetAtLogout, useSessionWork } from "../dialogs/session.ts";
import type { Model } from "../models/model.ts";
import { newId } from "../new-id.ts";
import { at, type CreatedKey, KeptCommands } from "./kept-commands.ts";

type Answers<Sources> = {
  -readonly [Index in keyof Sources]: Sources[Index] extends BackendRequest<infer Answer>
    ? Answer | undefined
    : never;
};
type Requests = readonly BackendRequest<unknown>[];

/** What is read beforehand and answers while there is no connection. */
export interface OfflineSource {
  readonly operation: Operation<never, unknown>;
  skipPreload?: boolean;
  dataSources?: Requests;
  transformation?(asked: never, ...contents: never[]): unknown;
  actionTransformer?: readonly [
    Operation<never, unknown>,
    (saved: never, asked: never, answer: never) => unknown,
  ];
}
/** A command that is simulated while there is no connection, and kept for later. */
export interface OfflineAction {
  readonly operation: Operation<never, unknown>;
  dataSources?: Requests;
  queue?: boolean;
  simulate(asked: never, ...contents: never[]): unknown;
  mapParameter?(asked: never, ...contents: never[]): unknown;
  createdKey?: CreatedKey;
  unit?(asked: never): string | undefined;
}

/** For any record of the operation; each keeps an answer of its own. */
export const offlineSource = <
  Asked,
  Answer,
  const Sources extends Requests,
  Saved = never,
  Result = unknown,
>(
  operation: Operation<Asked, Answer>,
  options: {
    /** Not read at the start: `transformation` gives the first answer. */
    skipPreload?: boolean;
    dataSources?: Sources;
    transformation?(asked: Asked, ...contents: Answers<Sources>): NoInfer<Answer>;
    /** The answer after that command has run: its record, this source's record, the present answer. */
    actionTransformer?: readonly [
      Operation<Saved, Result>,
      (saved: Saved, asked: Asked, answer: Answer) => Answer,
    ];
  },
): OfflineSource => ({ operation: operation as never, ...options }) as OfflineSource;

export const offlineAction = <Asked, Answer, const Sources extends Requests>(
  operation: Operation<Asked, Answer>,
  options: {
    dataSources?: Sources;
    /** False for what only reads. */
    queue?: boolean;
    simulate(asked: Asked, ...contents: Answers<Sources>): NoInfer<Answer>;
    /** Changes the copy that is kept. */
    mapParameter?(asked: Asked, ...contents: Answers<Sources>): Asked;
    createdKey?: { at: string; answeredAs: keyof NonNullable<Answer> & string };
    /** What a user knows the command by, should it be refused later. */
    unit?(asked: Asked): string | undefined;
  },
): OfflineAction => ({ operation: operation as never, ...options }) as OfflineAction;

type Source = BackendRequest<unknown> | OfflineSource;
const named = ({ service, operation }: { service: string; operation: string }) =>
  `${service}.${operation}`;
const nameOf = (source: Source) => named(isRequest(source) ? source : source.operation);
const exactly = (request: BackendRequest<unknown>) =>
  `${named(request)} ${JSON.stringify(resolveRecord(request.record))}`;

/** What is declared, and the answers that stand in for the backend: live objects that simulations may change. */
class Declaration {
  readonly answers = new Map<string, unknown>();
  constructor(
    readonly sources: readonly Source[],
    readonly actions: readonly OfflineAction[],
  ) {}

  get preloaded() {
    return this.sources.filter(isRequest);
  }
  actionOf(request: BackendRequest<unknown>) {
    return this.actions.find(({ operation }) => named(operation) === named(request));
  }
  sourceOf(request: BackendRequest<unknown>) {
    return this.sources.find((source) =>
      isRequest(source) ? exactly(source) === exactly(request) : nameOf(source) === named(request),
    );
  }
  contents(requests: Requests = []) {
    return requests.map((request) => this.answers.get(exactly(request))) as never[];
  }

  knows(request: BackendRequest<unknown>) {
    const source = this.sourceOf(request);
    const isMade = !!source && !isRequest(source) && !!source.transformation;
    return !!source && (isMade || this.answers.has(exactly(request)));
  }
  /** What was made of the others is made anew from them. */
  forgetMade() {
    for (const key of this.answers.keys())
      if (!this.preloaded.some((source) => exactly(source) === key)) this.answers.delete(key);
  }
  /** The kept answer, or the one that can be made from others. */
  read(request: BackendRequest<unknown>): Outcome<unknown> | undefined {
    const key = exactly(request);
    const source = this.sourceOf(request);
    if (source && !this.answers.has(key) && !isRequest(source) && source.transformation) {
      const contents = this.contents(source.dataSources);
      this.answers.set(key, source.transformation(request.record as never, ...contents));
    }
    return source && this.answers.has(key) ? { answer: this.answers.get(key) } : undefined;
  }
  /** What the command has changed in the answers of other sources. */
  transform(request: BackendRequest<unknown>) {
    for (const source of this.sources) {
      const [operation, change] = (!isRequest(source) && source.actionTransformer) || [];
      if (!operation || !change || named(operation) !== named(request)) continue;
      const prefix = `${nameOf(source)} `;
      for (const [key, answer] of this.answers) {
        if (!key.startsWith(prefix)) continue;
        const asked = JSON.parse(key.slice(prefix.length)) as never;
        this.answers.set(key, change(request.record as never, asked, answer as never));
      }
    }
  }
}

let declared: Declaration | undefined;
resetAtLogout(() => {
  declared = undefined;
});

const isOffline = () => !(connectionInfoModel() as Model<{ connected: boolean }>).peek().connected;

/** Every request comes by here, whoever asks. Nothing above knows whether there is a connection. */
async function answerRequest(request: BackendRequest<unknown>): Promise<Outcome<unknown>> {
  const declaration = declared;
  if (!declaration) return app.around.send(request);
  const action = declaration.actionOf(request);
  const source = declaration.sourceOf(request);
  const kept = keptCommands();
  if (!action && !source) {
    // A scan must not be finished before the backend knows what was found.
    const mayGoOut = !isOffline() && (!request.commandId || (await areAllSent()));
    return mayGoOut ? app.around.send(kept.withRealKeys(request)) : { failure: failures.lost };
  }

  const isKept = !!action && action.queue !== false;
  // One id for all attempts: a command whose answer was lost is not carried out twice.
  const command = isKept ? { ...request, commandId: request.commandId ?? newId() } : request;
  // While commands wait, later ones line up behind them, and what they may have changed is read from the device.
  const staysHere =
    isOffline() || ((!!action || declaration.knows(request)) && (await kept.count()) > 0);
  let outcome: Outcome<unknown> = { failure: failures.lost };
  if (!staysHere) {
    outcome = await app.around.send(kept.withRealKeys(command, action?.createdKey));
    if ("answer" in outcome && source) declaration.answers.set(exactly(request), outcome.answer);
    if ("answer" in outcome && isKept)
      declaration.transform(asAnswered(command, action, outcome.answer));
    if (!isUnanswered(outcome)) return outcome;
  }
  return action ? simulate(declaration, action, command) : (declaration.read(request) ?? outcome);
}

/** The command with the key that the backend has given to what it creates. */
function asAnswered(
  command: BackendRequest<unknown>,
  { createdKey }: OfflineAction,
  answer: unknown,
): BackendRequest<unknown> {
  const real = createdKey && (answer as Record<string, unknown> | null)?.[createdKey.answeredAs];
  if (!real || at(command.record, createdKey.at)) return command;
  const record = structuredClone(command.record) as Record<string, unknown>;
  const names = createdKey.at.split(".");
  const last = names.pop()!;
  const part = names.reduce((one, name) => one[name] as Record<string, unknown>, record);
  part[last] = real;
  return { ...command, record };
}

async function simulate(
  declaration: Declaration,
  action: OfflineAction,
  command: BackendRequest<unknown>,
): Promise<Outcome<unknown>> {
  const { createdKey, queue = true } = action;
  const contents = declaration.contents(action.dataSources);
  const hadKey = createdKey && at(command.record, createdKey.at);
  const answer = action.simulate(command.record as never, ...contents);
  declaration.transform(command);
  if (!queue) return { answer };
  const madeKey = createdKey && !hadKey ? at(command.record, createdKey.at) : undefined;
  const copy = structuredClone(command.record) as never;
  const record = action.mapParameter?.(copy, ...contents) ?? copy;
  const unit = action.unit?.(command.record as never);
  // The answer comes after the device has written: what the user sees done is never lost.
  await keptCommands().keep({ request: { ...command, record }, unit, createdKey }, madeKey);
  if (!isOffline()) void sendKeptCommands();
  return { answer };
}

// ---- Kept commands

let keptIn: { app: typeof app; commands: KeptCommands } | undefined;
function keptCommands() {
  if (keptIn?.app !== app) {
    const { openCommandStore, send } = app.around;
    const commands = new KeptCommands(openCommandStore(), send, () => !isOffline());
    keptIn = { app, commands };
  }
  return keptIn.commands;
}
/** The key by which the backend knows what this device has created meanwhile. Others stay as they are. */
export const realKeyOf = (key: string): string => keptCommands().realKey(key);
const sendKeptCommands = () => keptCommands().sendAll();
async function areAllSent() {
  await sendKeptCommands();
  return (await keptCommands().count()) === 0;
}

/** Lets the device answer in the place of the backend, and sends what it has kept as soon as it can. */
export function useOfflineWork() {
  useAnswerer(answerRequest);
  useSessionWork({ begin: () => void sendKeptCommands(), finish: sendKeptCommands });
  stopListening?.();
  stopListening = (connectionInfoModel() as Model<{ connected: boolean }>).listen({
    hear: () => void (isOffline() || sendKeptCommands()),
    reacts: () => false,
  });
}
let stopListening: (() => void) | undefined;

// ---- Beginning

export interface OfflineSessionOptions {
  /** `onSuccess` follows only when every source has been read. */
  waitForInitialSetup?: boolean;
  datasources: readonly Source[];
  actions: readonly OfflineAction[];
  onSuccess?: Action | Nothing;
}
/** Reads what the work needs, so that it can go on without a connection. It holds until the next one, or the logout. */
export const startOfflineSession = ({
  waitForInitialSetup = true,
  datasources,
  actions,
  onSuccess,
}: OfflineSessionOptions): Step =>
  step(function* () {
    const declaration = new Declaration(datasources, actions);
    // What waits changes what is read.
    const reading = areAllSent().then(() => readSources(declaration));
    // Half a set-up would simulate on missing data.
    if (waitForInitialSetup && !(yield* wait(reading))) return true;
    declared = declaration;
    void keptCommands().forgetKeys();
    return yield* perform(onSuccess);
  });

async function readSources(declaration: Declaration) {
  const sources = declaration.preloaded;
  const outcomes = await Promise.all(sources.map((source) => send(source)));
  for (const [index, outcome] of outcomes.entries()) {
    if ("failure" in outcome) {
      report(outcome.failure);
      return false;
    }
    declaration.answers.set(exactly(sources[index]!), outcome.answer);
  }
  return true;
}
/** Before the user goes offline of his own accord: the newest state comes along. */
export async function refreshOfflineSources() {
  if (!declared || isOffline()) return true;
  if (await areAllSent()) declared.forgetMade();
  return readSources(declared);
}
