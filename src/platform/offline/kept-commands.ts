// Commands that the device has kept: there was no connection, or others waited already. What becomes of one:
//
//     the first ─► sent ─┬─► accepted: it goes
//         ▲              ├─► refused: it goes, and its refusal stays until somebody has read it
//         │              ├─► another user gave it, and this one may not: left out until the next sign-in
//         └─── later ◄───┴─► no answer: it stays the first, and goes out again under the same id; from the second time on
//                            after a pause, for it may be this one that breaks the line
//                                │
//                                ▼ and again, though the backend is there
//                            passed over: it goes out again after growing pauses, and after a sign-in. Nobody waits for it
//                            but what was done later to the same unit, or to what it creates
//
// Those for another backend wait for a sign-in there. Whatever stays on the device is named (what-is-left.ts). One that
// can't be read is left out and named like a refusal.
import { signal } from "@preact/signals-core";
import { app } from "../app.ts";
import { caughtUp } from "../backend/door.ts";
import type { BackendRequest, Outcome } from "../backend/request.ts";
import { isSignedOut, isUnanswered } from "../backend/wire.ts";
import type { CommandStore, KeptCommand, KeptRefusal, NewCommand, Owner } from "./command-store.ts";
import { MadeKeys } from "./made-keys.ts";
import { isSameBackend, Refusals } from "./refusals.ts";
import { WhatStays } from "./what-is-left.ts";

export interface KeptCommandsOptions {
  openStore(): Promise<CommandStore>;
  send(request: BackendRequest<unknown>): Promise<Outcome<unknown>>;
  isConnected(): boolean;
}

/** Milliseconds before a command without an answer goes out again. */
const pause = 30_000;
/** From this loss on one is doubted, and tried again at once: chance does not lose it until the last. */
const doubtfulLoss = 3;
const lastLoss = 5;
/** Milliseconds at most from one try to the next of what was passed over. */
const longestPause = 300_000;
/** Milliseconds that questions wait for the queue. */
const patience = 5_000;

export class KeptCommands {
  readonly #options: KeptCommandsOptions;
  #opened?: Promise<CommandStore>;
  /** As this page knows them. What others on the device have kept or sent shows when it begins to send. */
  #commands: readonly KeptCommand[] = [];
  readonly keys = new MadeKeys();
  readonly #refusals = new Refusals((ids) => this.#forget(ids));
  /** Who is signed in, and where. */
  #user?: Owner;
  readonly #leftOut = new Set<KeptCommand["number"]>();
  /** By the id of the refusal that names them. */
  readonly #unreadable = new Map<string, KeptCommand>();
  readonly #whatStays = new WhatStays();

  /** They go out before anything else does, oldest first. */
  #inTurn: readonly KeptCommand[] = [];
  /** So many are that. */
  readonly left = signal(0);
  /** So many the backend does not know yet: with those that were passed over, and what waits behind them. */
  readonly unsent = signal(0);
  /** The units and made keys of these. */
  #held: ReadonlySet<string> = new Set();
  /** The device is being read, or writes. */
  #busy: Promise<unknown> = Promise.resolve();
  #sending?: Promise<void>;
  /** While commands are being sent: ends when all are out, or when that takes long. */
  soon?: Promise<unknown>;
  #isCalled = false;
  /** The command that has been lost last, and how often. */
  #lost?: string;
  #losses = 0;
  /** It was lost before, too, and goes out again after a pause. */
  #isPausing = false;
  #callOff = () => {};
  #isTryingAgain = false;
  /** Until what was passed over is tried again: soon at first, for it may only have had bad luck. */
  #nextTry = pause;
  #callOffTry = () => {};

  constructor(options: KeptCommandsOptions) {
    this.#options = options;
  }

  /** Tried again after a failure: another page may have been in the way. */
  #store() {
    this.#opened ??= this.#options.openStore().catch((reason) => {
      this.#opened = undefined;
      throw reason;
    });
    return this.#opened;
  }
  /** Whether the device can write down what the user does. */
  canKeep(): Promise<boolean> {
    return this.#store().then(
      () => true,
      (reason) => {
        app.log("warn", `The device can keep nothing: ${reason}`);
        return false;
      },
    );
  }

  beginSession(user: Owner) {
    this.#user = user;
    this.#leftOut.clear();
    this.#unreadable.clear();
    this.#refusals.tellAnew();
    this.#whatStays.tellAnew();
    this.#busy = this.#load()
      .then(() => void this.#tryAgain())
      .catch((reason) => app.log("warn", `Kept commands: ${reason}`));
  }
  endSession() {
    this.#user = undefined;
    this.#lineUp();
  }

  // ---- What the device holds

  async #load() {
    const { commands, keys, refusals } = await (await this.#store()).load();
    for (const command of commands) if (!isCommand(command)) this.#setAside(command);
    this.#commands = commands.filter((command) => !this.#unreadable.has(unreadableId(command)));
    this.keys.load(keys);
    this.#refusals.load([...refusals, ...[...this.#unreadable].map(nameUnreadable)]);
    this.#lineUp();
    this.#tellRefusals();
  }
  #setAside(command: KeptCommand) {
    this.#unreadable.set(unreadableId(command), command);
  }

  /** Ends when the device has written it, and fails when it can't. */
  async keep(command: Omit<NewCommand, "owner" | "givenAt">, madeKey?: string) {
    const given = { ...command, owner: this.#user, givenAt: app.clock.now() };
    const written = this.#store().then((store) => store.add(given, madeKey));
    // Nothing overtakes it meanwhile.
    this.#busy = written.catch(() => {});
    const kept = await written;
    if (madeKey !== undefined) this.keys.add(madeKey);
    this.#commands = [...this.#commands, kept];
    this.#lineUp();
  }

  /** Nobody can mean the device's own keys any more once a new session has read everything again. */
  async forgetKeys() {
    await this.#busy;
    if (this.#commands.length || this.keys.areNone) return;
    this.keys.load([]);
    await (await this.#store()).forgetKeys();
  }

  // ---- The queue

  /** Whether something has to go out before anything else does, or before what is about one of these units or keys. */
  async areWaiting(about: readonly unknown[] = []) {
    await this.#busy;
    return this.left.value > 0 || about.some((one) => this.#held.has(one as string));
  }
  #lineUp() {
    const unsent = this.#commands.filter((command) => this.#isForHere(command));
    const { inTurn, held } = lineUp(unsent);
    this.#inTurn = [...inTurn];
    this.#held = held;
    this.unsent.value = unsent.length;
    this.left.value = inTurn.size;
    const stay = this.#commands.filter((command) => !inTurn.has(command));
    this.#whatStays.tell(stay, this.#user);
  }
  #isForHere({ number, owner }: KeptCommand) {
    const user = this.#user;
    return !!user && !this.#leftOut.has(number) && (!owner || isSameBackend(owner, user));
  }
  /** Somebody else has given it. */
  #isForeign({ owner }: KeptCommand) {
    return !!owner && owner.user !== this.#user?.user;
  }
  #remove(command: KeptCommand) {
    this.#commands = this.#commands.filter(({ number }) => number !== command.number);
    this.#lineUp();
  }

  /** When nobody waits for it. */
  sendBeside() {
    if (this.#options.isConnected() && !this.#isPausing) void this.sendAll();
  }
  /** Ends when all are out, or can't go out. */
  async sendAll() {
    this.#isCalled = true;
    if (!this.#sending) {
      this.#sending = this.#answerCalls();
      const isLong = new Promise<void>((go) => app.clock.after(patience, go));
      this.soon = Promise.race([this.#sending, isLong]);
    }
    await this.#sending;
    if (!(await this.areWaiting()) && this.#options.isConnected()) caughtUp();
  }
  async #answerCalls() {
    try {
      while (this.#isCalled) {
        this.#isCalled = false;
        await this.#busy;
        await (await this.#store()).alone(() => this.#sendInOrder());
      }
    } catch (reason) {
      app.log("warn", `Kept commands could not be sent: ${reason}`);
      this.#tryLater();
    } finally {
      this.soon = undefined;
      this.#sending = undefined; // right after the last look at the calls, or one could get lost between
    }
  }

  async #sendInOrder() {
    await this.#load();
    const next = () => this.#inTurn[0];
    for (let command = next(); command && this.#options.isConnected(); command = next()) {
      const { session } = app;
      const lost = await this.#send(command);
      if (lost && isSignedOut(lost)) {
        if (session === app.session) return;
        continue; // the next user may be there already
      }
      if (!lost) this.#isPausing = false;
      else if (!(await this.#isDoubtful(command))) return this.#tryLater(this.#losses);
      else if (this.#losses >= lastLoss) await this.#passOver(command);
    }
  }
  /** Gives the outcome when that is no answer. */
  async #send(command: KeptCommand) {
    const request = await this.#read(command);
    if (!request) return;
    const outcome = await this.#options.send(this.#signed(request, command));
    if (isUnanswered(outcome)) return outcome;
    if ("failure" in outcome && outcome.failure.forbidden && this.#isForeign(command)) {
      this.#leftOut.add(command.number);
      this.#lineUp();
    } else await this.#settle(command, outcome);
  }

  /** One answer that was lost says nothing of the connection: nobody else would try again. */
  #tryLater(losses = 0) {
    this.#isPausing = losses > 1;
    this.#callOff();
    if (losses === 1) void app.around.lookForBackend?.().then(() => this.sendBeside());
    this.#callOff = app.clock.after(pause, () => {
      this.#isPausing = false;
      void this.sendAll();
    });
  }

  // ---- Passed over

  /** It is lost again, while the backend answers others. */
  async #isDoubtful({ request: { commandId } }: KeptCommand) {
    this.#losses = commandId === this.#lost ? this.#losses + 1 : 1;
    this.#lost = commandId;
    if (this.#losses < doubtfulLoss) return false;
    await app.around.lookForBackend?.();
    return this.#options.isConnected();
  }
  async #passOver(command: KeptCommand) {
    const { service, operation, commandId } = command.request;
    app.log("warn", `${service}.${operation} ${commandId} gets no answer: others go past it`);
    const store = await this.#store();
    await store
      .passOver(command)
      .catch((reason) => app.log("warn", `Not noted on the device: ${reason}`));
    command.isPassedOver = true;
    this.#lineUp();
    this.#isPausing = false;
    this.#callOff();
    this.#nextTry = pause;
    this.#tryAgainLater();
  }
  #tryAgainLater() {
    this.#callOffTry();
    this.#callOffTry = app.clock.after(this.#nextTry, () => void this.#tryAgain());
    this.#nextTry = Math.min(this.#nextTry * 2, longestPause);
  }
  /** Beside all else: each may take as long as the backend is given to answer. */
  async #tryAgain() {
    if (this.#isTryingAgain) return;
    this.#isTryingAgain = true;
    try {
      for (const command of this.#commands.filter((one) => one.isPassedOver))
        if (this.#isForHere(command) && this.#options.isConnected()) {
          const lost = await this.#send(command);
          if (!lost) this.sendBeside(); // what has waited behind it
        }
    } catch (reason) {
      app.log("warn", `What was passed over could not be sent: ${reason}`);
    }
    this.#isTryingAgain = false;
    if (this.#commands.some((one) => one.isPassedOver)) this.#tryAgainLater();
  }

  /** Nothing when another page has sent it, or when it can't be read. */
  async #read(command: KeptCommand) {
    const store = await this.#store();
    try {
      const request = await store.read(command);
      if (!request) this.#remove(command);
      return request;
    } catch (reason) {
      app.log("warn", `A kept command can't be read: ${reason}`);
      this.#setAside(command);
      await this.#load(); // fails, too, when it is the device that can't be read
    }
  }
  #signed(request: BackendRequest<unknown>, command: KeptCommand): BackendRequest<unknown> {
    const user = this.#isForeign(command) ? command.owner?.user : undefined;
    const { givenAt = app.clock.now(), createdKey } = command;
    const age = Math.max(0, app.clock.now() - givenAt) / 1000;
    return { ...this.keys.inPlace(request, createdKey), user, age };
  }

  // ---- Outcomes

  async #settle(command: KeptCommand, outcome: Outcome<unknown>) {
    const { request, owner, unit, createdKey } = command;
    const key = "answer" in outcome && this.keys.learn(command.key, createdKey, outcome.answer);
    const said = refusalOf(outcome);
    const deed = deedOf(command);
    const refusal: KeptRefusal | undefined =
      said === undefined || said === command.refusal
        ? undefined
        : {
            commandId: request.commandId,
            deed,
            owner,
            unit,
            message: said || `${request.service}.${request.operation}`,
          };
    await (await this.#store()).settle(command, { refusal, key: key || undefined });
    this.#remove(command);
    if (refusal) this.#refusals.add(refusal);
    else if (said === undefined) this.#refusals.makeGood(deed);
    this.#tellRefusals();
  }

  #tellRefusals() {
    const isAwaited = (deed: string) => this.#inTurn.some((one) => deedOf(one) === deed);
    if (this.#user) this.#refusals.tell(this.#user, isAwaited);
  }
  async #forget(refusalIds: readonly string[]) {
    const store = await this.#store();
    for (const id of refusalIds) {
      const unreadable = this.#unreadable.get(id);
      if (unreadable) await store.settle(unreadable);
    }
    await store.forgetRefusals(refusalIds);
  }
}

/** Another version of the app may have written something else. */
const isCommand = ({ request }: Partial<KeptCommand>) =>
  !!request?.service && !!request.operation && !!request.commandId;

const unreadableId = ({ number }: KeptCommand) => `unreadable ${number}`;
const nameUnreadable = ([commandId, { unit }]: [string, KeptCommand]): KeptRefusal => ({
  commandId,
  deed: commandId,
  unit,
  message: "bxl.keptCommandUnreadable",
});

/** What goes out, and the units and made keys of what was passed over or waits behind that. */
function lineUp(commands: readonly KeptCommand[]) {
  const inTurn = new Set<KeptCommand>();
  const held = new Set<string>();
  for (const command of commands) {
    // There may be a thousand, and as a rule none is held.
    const isHeld = held.size > 0 && subjectsOf(command).some((one) => held.has(one));
    if (command.isPassedOver || isHeld) for (const one of subjectsOf(command)) held.add(one);
    else inTurn.add(command);
  }
  return { inTurn, held };
}
const subjectsOf = ({ unit, key }: KeptCommand) => [unit, key].flatMap((one) => one || []);

/** An accepted report of a unit makes good an earlier one, but no damage that was refused. */
const deedOf = ({ unit, request, key }: KeptCommand) =>
  unit ? `${request.operation} ${unit} ${key ?? ""}` : request.commandId;

/**
 * The message of a refusal, in whatever form the backend gives it; nothing for an accepted command. An answer that asks
 * for something has booked nothing.
 */
export function refusalOf(outcome: Outcome<unknown>): string | undefined {
  if ("failure" in outcome) return outcome.failure.message ?? "";
  const answer = (outcome.answer ?? {}) as Record<string, string | null | undefined>;
  const { displayAction, displayIcon, displayMessage, message } = answer;
  const said = displayMessage || message;
  if (displayAction) return said || "bxl.keptCommandAsks";
  return displayIcon === "ERROR" || displayIcon === "WARNING" ? (said ?? "") : undefined;
}
