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
// What carries photos takes minutes on a weak line: it goes behind all others, and is overtaken in the same way. Photos of
// something that the backend knows already stay when they are refused, until the user has said whether they go again.
//
// Those for another backend wait for a sign-in there. Whatever stays on the device is named (what-is-left.ts). One that
// can't be read is left out and named like a refusal.
import { signal } from "@preact/signals-core";
import { app } from "../app.ts";
import { caughtUp } from "../backend/door.ts";
import type { BackendRequest, Outcome } from "../backend/request.ts";
import { isSignedOut, isUnanswered } from "../backend/wire.ts";
import { newId } from "../new-id.ts";
import type { CommandStore, KeptCommand, KeptRefusal, NewCommand, Owner } from "./command-store.ts";
import { keysIn, MadeKeys } from "./made-keys.ts";
import { holdsPhotos, isRefusalOfPhotos } from "./photos.ts";
import { isSameBackend, Refusals } from "./refusals.ts";
import { RefusedPhotos } from "./refused-photos.ts";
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
  /** The units and keys of what was passed over, and of what waits behind that. */
  #held: ReadonlySet<string> = new Set();
  /** What carries photos, and what waits behind that; then the units and keys of these. */
  #slow: readonly KeptCommand[] = [];
  #heldByPhotos: ReadonlySet<string> = new Set();
  /** The device is being read, or writes. */
  #busy: Promise<unknown> = Promise.resolve();
  #sending?: Promise<void>;
  /** While commands are being sent: ends when all are out, or when that takes long. */
  soon?: Promise<unknown>;
  #isCalled = false;
  /** How often each was lost, by its id. */
  readonly #losses = new Map<string, number>();
  /** It was lost before, too, and goes out again after a pause. */
  #isPausing = false;
  #callOff = () => {};
  #isTryingAgain = false;
  /** Until what was passed over is tried again: soon at first, for it may only have had bad luck. */
  #nextTry = pause;
  #callOffTry = () => {};
  #isSendingPhotos = false;
  /** The one that is just going out. */
  #photo?: Promise<boolean>;
  /** What somebody waits for goes first. */
  #wanted: readonly string[] = [];
  #callOffPhotos = () => {};
  readonly #refusedPhotos = new RefusedPhotos((photos, isMeantAgain) =>
    this.#endPhotos(photos, isMeantAgain),
  );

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
    this.#refusedPhotos.forget();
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
    const isSlow = command.isSupplement || holdsPhotos(command.request.record);
    const given = { ...command, owner: this.#user, givenAt: app.clock.now(), isSlow };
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
    const isHeld = (one: unknown) =>
      this.#held.has(one as string) || this.#heldByPhotos.has(one as string);
    return this.left.value > 0 || about.some(isHeld);
  }
  /** What the backend does not know yet, by its units. */
  async readUnsent() {
    await this.#busy;
    const read = async (command: KeptCommand) => {
      const request = await (await this.#store()).read(command).catch(() => undefined);
      return { unit: command.unit, request };
    };
    return Promise.all(this.#commands.filter((one) => !one.isSupplement).map(read));
  }
  /** What a request has to wait for. What was passed over stops nothing but what is about its creation. */
  heldIn(request?: BackendRequest<unknown>) {
    const held = this.#heldByPhotos;
    const behindPhotos = held.size ? keysIn(request?.record).filter((one) => held.has(one)) : [];
    return [...this.keys.openIn(request?.record), ...behindPhotos];
  }
  /** What the user reads may be older than what he has done here. Photos that only follow change nothing of it. */
  get isBehind() {
    return this.left.peek() > 0 || this.#slow.some((one) => !one.isSupplement);
  }
  #lineUp() {
    const unsent = this.#commands.filter((command) => this.#isForHere(command));
    const { inTurn, slow, held, heldByPhotos } = lineUp(unsent);
    this.#inTurn = inTurn;
    this.#slow = slow;
    this.#held = held;
    this.#heldByPhotos = heldByPhotos;
    this.unsent.value = unsent.length;
    this.left.value = inTurn.length;
    const go = new Set([...inTurn, ...slow]);
    const stay = this.#commands.filter((one) => !go.has(one) && !this.#refusedPhotos.has(one));
    this.#whatStays.tell(stay, this.#user);
  }
  #isForHere(command: KeptCommand) {
    const user = this.#user;
    const { number, owner } = command;
    const isLeftOut = this.#leftOut.has(number) || this.#refusedPhotos.has(command);
    return !!user && !isLeftOut && (!owner || isSameBackend(owner, user));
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
  /** Ends when all are out but photos, or can't go out. */
  async sendAll() {
    this.#isCalled = true;
    if (!this.#sending) {
      this.#sending = this.#answerCalls();
      const isLong = new Promise<void>((go) => app.clock.after(patience, go));
      this.soon = Promise.race([this.#sending, isLong]);
    }
    await this.#sending;
    if ((await this.areWaiting()) || !this.#options.isConnected()) return;
    caughtUp();
    void this.#sendPhotos();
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
      else if (!(await this.#isDoubtful(command))) return this.#tryLater(this.#lossesOf(command));
      else if (this.#lossesOf(command) >= lastLoss) {
        await this.#passOver(command);
        this.#isPausing = false;
        this.#callOff();
      }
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
    } else if (command.isSupplement && isRefusalOfPhotos(outcome)) {
      if (!this.#user) return; // at the next sign-in it goes out again, and somebody is there to be asked
      this.#refusedPhotos.add(command, refusalOf(outcome));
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

  // ---- Photos

  /** Behind everything else, and beside what the user does. */
  async #sendPhotos() {
    if (this.#isSendingPhotos) return;
    this.#isSendingPhotos = true;
    const hadSome = this.#slow.length > 0;
    while (await this.#sendPhoto()) if (this.left.peek()) await this.sendAll();
    this.#isSendingPhotos = false;
    if (this.#user) this.#refusedPhotos.ask(this.#user);
    this.#callOffPhotos();
    if (this.#slow.length)
      this.#callOffPhotos = app.clock.after(pause, () => void this.#sendPhotos());
    else if (hadSome) caughtUp();
  }
  /** Ends when those of these units and keys are out, with what waits behind them, or when they can't go out. */
  async sendPhotosOf(subjects: readonly string[]) {
    this.#wanted = subjects;
    const isHeld = () => subjects.some((one) => this.#heldByPhotos.has(one));
    while (isHeld() && (await this.#sendPhoto())) if (this.left.peek()) await this.sendAll();
  }
  /** One at a time. Tells whether the next one may follow. */
  #sendPhoto() {
    this.#photo ??= this.#sendNextPhoto()
      .catch((reason) => {
        app.log("warn", `Kept photos could not be sent: ${reason}`);
        return false;
      })
      .finally(() => {
        this.#photo = undefined;
      });
    return this.#photo;
  }
  async #sendNextPhoto() {
    const isWanted = (one: KeptCommand) => subjectsOf(one).some((it) => this.#wanted.includes(it));
    const command = this.#slow.find(isWanted) ?? this.#slow[0];
    if (!command || this.left.peek() || !this.#options.isConnected()) return false;
    const { session } = app;
    const lost = await this.#send(command);
    if (!lost) return true;
    if (isSignedOut(lost)) return session !== app.session; // the next user may be there already
    const isDoubtful = await this.#isDoubtful(command);
    if (isDoubtful && this.#lossesOf(command) >= lastLoss) await this.#passOver(command);
    return isDoubtful;
  }
  /** The user has decided. */
  async #endPhotos(refused: readonly KeptCommand[], isMeantAgain: boolean) {
    const store = await this.#store();
    for (const command of refused) {
      const { isPassedOver: _, ...photos } = command;
      const request = isMeantAgain && (await store.read(command));
      // Under a new id: to the old one the backend would only repeat itself.
      const again = request && { ...photos, request: { ...request, commandId: newId() } };
      if (again) this.#commands = [...this.#commands, await store.add(again)];
      await store.settle(command);
      this.#remove(command);
    }
    this.sendBeside();
  }

  // ---- Passed over

  #lossesOf({ request: { commandId } }: KeptCommand) {
    return this.#losses.get(commandId) ?? 0;
  }
  /** It is lost again, while the backend answers others. */
  async #isDoubtful(command: KeptCommand) {
    const losses = this.#lossesOf(command) + 1;
    this.#losses.set(command.request.commandId, losses);
    if (losses < doubtfulLoss) return false;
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
    if (this.#user) this.#refusedPhotos.ask(this.#user);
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

/** What goes out in turn, what more slowly, and the units and keys of what was passed over and of what is slow. */
function lineUp(commands: readonly KeptCommand[]) {
  const inTurn: KeptCommand[] = [];
  const slow: KeptCommand[] = [];
  const held = new Set<string>();
  const heldByPhotos = new Set<string>();
  for (const command of commands) {
    const subjects = subjectsOf(command);
    // There may be a thousand, and as a rule none is held.
    const isBehind = (all: Set<string>) => all.size > 0 && subjects.some((one) => all.has(one));
    const isStuck = command.isPassedOver || isBehind(held);
    const waits = !command.goesPastPhotos && isBehind(heldByPhotos);
    const isSlow = !isStuck && (command.isSlow || waits);
    if (isSlow) slow.push(command);
    else if (!isStuck) inTurn.push(command);
    if (isSlow || isStuck) for (const one of subjects) (isSlow ? heldByPhotos : held).add(one);
  }
  return { inTurn, slow, held, heldByPhotos };
}
/** Nothing depends on photos that only follow. */
const subjectsOf = ({ unit, key, isSupplement }: KeptCommand) =>
  isSupplement ? [] : [unit, key].flatMap((one) => one || []);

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
