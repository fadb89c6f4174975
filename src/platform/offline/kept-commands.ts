// Commands that the device has kept: the line was gone or weak, or others were waiting. Some go in turn, before anything
// else that is sent; photos and what was passed over go aside, beside what the user does (lines.ts). What becomes of one:
//
//     sent ─┬─► accepted: it goes
//       ▲   ├─► refused: it goes, and its refusal stays until somebody has read it. Photos of what the backend knows
//       │   │   already stay, until the user has said whether they go again
//       │   ├─► another user gave it, and this one may not, or its photos are refused: left out until the next sign-in
//       └───┴─► no answer: it goes out again under the same id; from the second time on after a pause, for it may be this
//               one that breaks the line. Lost again and again, though the backend is there, it is passed over: then it
//               goes out after growing pauses, and after a sign-in
//
// Those for another backend wait for a sign-in there. Whatever stays on the device is named (what-is-left.ts). One that
// can't be read is left out and named like a refusal.
import { signal } from "@preact/signals-core";
import { app } from "../app.ts";
import { caughtUp } from "../backend/door.ts";
import type { BackendRequest, Outcome } from "../backend/request.ts";
import { isSignedOut, isUnanswered } from "../backend/wire.ts";
import { ageFromNow } from "../clock.ts";
import { newId } from "../new-id.ts";
import type { CommandStore, KeptCommand, KeptRefusal, NewCommand, Owner } from "./command-store.ts";
import { deedOf, lineUp, subjectsOf } from "./lines.ts";
import { keysIn, MadeKeys } from "./made-keys.ts";
import { holdsPhotos, isRefusalOfPhotos } from "./photos.ts";
import { isSameBackend, Refusals } from "./refusals.ts";
import { type Refused, RefusedPhotos } from "./refused-photos.ts";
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

  #lines = lineUp([], () => false);
  /** So many go in turn. */
  readonly left = signal(0);
  /** So many the backend does not know yet, in whatever line they stand. */
  readonly unsent = signal(0);
  /** Numbers of those that were found to carry photos when they were read. */
  readonly #heavy = new Set<KeptCommand["number"]>();
  /** The device is being read, or writes. */
  #busy: Promise<unknown> = Promise.resolve();
  #sending?: Promise<void>;
  /** While commands are being sent: ends when all are out, or when that takes long. */
  soon?: Promise<unknown>;
  #isCalled = false;
  /** On their way, by their numbers: who waits for one doesn't send it twice. */
  readonly #out = new Map<KeptCommand["number"], Promise<boolean>>();
  /** Sent before they were kept, by their ids: photos don't take a weak line twice. */
  readonly onTheirWay = new Map<string, Promise<Outcome<unknown>>>();
  /** Milliseconds since it was given, by its number, where this page has kept it: the device's clock may be put back. */
  readonly #ages = new Map<KeptCommand["number"], () => number>();
  /** How often each was lost, by its id. */
  readonly #losses = new Map<string, number>();
  /** It was lost before, too, and goes out again after a pause. */
  #isPausing = false;
  #callOff = () => {};
  #isSendingAside = false;
  /** What was passed over may be tried again. */
  #isDue = false;
  /** Until then: soon at first, for it may only have had bad luck. */
  #nextTry = pause;
  #callOffTry = () => {};
  readonly #refusedPhotos = new RefusedPhotos(() => this.sendBeside());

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
    this.#isDue = true;
    this.#busy = this.#load().catch((reason) => app.log("warn", `Kept commands: ${reason}`));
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
    const given = { ...command, owner: this.#user, givenAt: app.clock.now() };
    const age = ageFromNow(app.clock);
    const written = this.#store().then((store) => store.add(given, madeKey));
    // Nothing overtakes it meanwhile.
    this.#busy = written.catch(() => {});
    const kept = await written;
    this.#ages.set(kept.number, age);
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

  /** Whether something has to go out before anything else does, or before what waits for one of these. */
  async areWaiting(about: readonly unknown[] = []) {
    await this.#busy;
    return this.left.value > 0 || about.some((one) => this.#lines.held.has(one as string));
  }
  /** What the backend does not know yet, by its units. */
  async readUnsent() {
    await this.#busy;
    const read = async (command: KeptCommand) => {
      const request = await (await this.#store()).read(command).catch(() => undefined);
      return { unit: command.unit, request };
    };
    const isNews = (one: KeptCommand) => this.#isForHere(one) && !one.isSupplement;
    return Promise.all(this.#commands.filter(isNews).map(read));
  }
  /**
   * What a request has to wait for: the photos of what it is about. What was passed over may never get through, and stops
   * nothing but what is about its creation.
   */
  heldIn(request?: BackendRequest<unknown>) {
    // Numbers of the backend's own, such as "1", mean the same record only to the same service.
    const isKey = ({ key, request: { service } }: KeptCommand) =>
      service === request?.service || this.keys.has(key);
    const subjects = new Set(
      this.#lines.photos.flatMap((one) => subjectsOf(isKey(one) ? one : { ...one, key: "" })),
    );
    const withPhotos = subjects.size
      ? keysIn(request?.record).filter((one) => subjects.has(one))
      : [];
    return [...this.keys.openIn(request?.record), ...withPhotos];
  }
  /** What the user reads may be older than what he has done here. Photos that only follow change nothing of it. */
  get isBehind() {
    return this.left.peek() > 0 || this.#lines.photos.some((one) => !one.isSupplement);
  }
  #lineUp() {
    const unsent: KeptCommand[] = [];
    const staying: KeptCommand[] = [];
    for (const command of this.#commands) {
      const isForHere = this.#isForHere(command);
      if (isForHere) unsent.push(command);
      if ((command.isPassedOver || !isForHere) && !this.#refusedPhotos.has(command))
        staying.push(command);
    }
    const isPhotos = (one: KeptCommand) => one.isSupplement || this.#heavy.has(one.number);
    this.#lines = lineUp(unsent, isPhotos);
    this.unsent.value = unsent.length;
    this.left.value = this.#lines.inTurn.length;
    // Others may soon be among them: told together, all are read at once.
    if (staying.length) staying.push(...this.#lines.photos.filter((one) => this.#lossesOf(one)));
    this.#whatStays.tell(staying, this.#user);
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
    this.#ages.delete(command.number);
    this.#commands = this.#commands.filter(({ number }) => number !== command.number);
    this.#lineUp();
  }
  async #change(changed: KeptCommand) {
    const { number } = changed;
    this.#commands = this.#commands.map((one) => (one.number === number ? changed : one));
    this.#lineUp();
    await this.#store()
      .then((store) => store.change(changed))
      .catch((reason) => app.log("warn", `Not noted on the device: ${reason}`));
  }

  /** When nobody waits for it. */
  sendBeside() {
    if (this.#options.isConnected() && !this.#isPausing) void this.sendAll();
  }
  /** Ends when all are out that go in turn, or can't go out. */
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
    void this.#sendAside();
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
    const next = () => this.#lines.inTurn[0];
    for (let command = next(); command && this.#options.isConnected(); command = next()) {
      if (!(await this.#goesOnAfter(command))) return this.#tryLater(this.#lossesOf(command));
      this.#isPausing = false;
      this.#callOff();
    }
  }
  /** Tells whether the next one may go: this one had an answer, or it is doubted. */
  #goesOnAfter(command: KeptCommand) {
    const { number } = command;
    const out =
      this.#out.get(number) ?? this.#try(command).finally(() => void this.#out.delete(number));
    this.#out.set(number, out);
    return out;
  }
  async #try(command: KeptCommand) {
    const { session } = app;
    const lost = await this.#send(command);
    if (!lost || command.isPassedOver) return true;
    if (isSignedOut(lost)) return session !== app.session; // the next user may be there already
    const losses = this.#lossesOf(command) + 1;
    this.#losses.set(command.request.commandId, losses);
    if (losses < doubtfulLoss) return false;
    await app.around.lookForBackend?.();
    if (!this.#options.isConnected()) return false;
    if (losses >= lastLoss) await this.#passOver(command);
    return true;
  }
  #lossesOf({ request: { commandId } }: KeptCommand) {
    return this.#losses.get(commandId) ?? 0;
  }
  /** Gives the outcome when that is no answer. */
  async #send(command: KeptCommand) {
    const request = await this.#read(command);
    if (!request) return;
    const { number } = command;
    if (this.#lines.inTurn[0]?.number === number && holdsPhotos(request.record)) {
      this.#heavy.add(number);
      this.#lineUp();
      return; // its turn comes
    }
    const { commandId } = command.request;
    const sent = this.onTheirWay.get(commandId);
    const outcome = await (sent ?? this.#options.send(this.#signed(request, command)));
    this.onTheirWay.delete(commandId);
    if (isUnanswered(outcome)) return outcome;
    const isForbidden = "failure" in outcome && outcome.failure.forbidden;
    const areRefusedPhotos = command.isSupplement && isRefusalOfPhotos(outcome);
    if ((isForbidden || areRefusedPhotos) && this.#isForeign(command)) {
      this.#leftOut.add(number);
      this.#lineUp();
    } else if (areRefusedPhotos) {
      if (!this.#user) return; // at the next sign-in it goes out again, and somebody is there to be asked
      this.#refusedPhotos.add({
        about: command.unit,
        reason: refusalOf(outcome),
        command,
        decide: (isMeantAgain) => this.#endPhotos(command, isMeantAgain),
      });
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

  // ---- Aside

  /** One at a time: photos, then what was passed over, if that is due. */
  async #sendAside() {
    if (this.#isSendingAside) return;
    this.#isSendingAside = true;
    const isDue = this.#isDue;
    this.#isDue = false;
    const passedOver = isDue ? this.#commands.filter((one) => one.isPassedOver) : [];
    // It may be one that breaks the line.
    const isNew = (one: KeptCommand) => !this.#lossesOf(one);
    const next = () => {
      const { photos } = this.#lines;
      return photos.find(isNew) ?? photos[0] ?? passedOver.shift();
    };
    for (let command = next(); command && (await this.#goesOnAside(command)); command = next());
    this.#isSendingAside = false;
    if (this.#user) this.#refusedPhotos.ask();
    if (isDue || this.#lines.photos.length) this.#tryAsideLater();
  }
  /** For whoever waits for photos of these units or keys: at once, beside those that are on their way. */
  async sendPhotosOf(subjects: readonly string[]) {
    const isWanted = (one: KeptCommand) => subjectsOf(one).some((it) => subjects.includes(it));
    const next = () => this.#lines.photos.find(isWanted);
    for (let photos = next(); photos && (await this.#goesOnAside(photos)); photos = next());
  }
  /** The same for one that goes aside, with what has waited behind it. */
  async #goesOnAside(command: KeptCommand) {
    if (!this.#options.isConnected()) return false;
    try {
      if (this.#isForHere(command) && !(await this.#goesOnAfter(command))) return false;
    } catch (reason) {
      app.log("warn", `A kept command could not be sent: ${reason}`);
      return false;
    }
    if (this.left.peek()) await this.sendAll();
    else if (!this.isBehind) caughtUp();
    return true;
  }
  async #passOver(command: KeptCommand) {
    const { service, operation, commandId } = command.request;
    app.log("warn", `${service}.${operation} ${commandId} gets no answer: others go past it`);
    await this.#change({ ...command, isPassedOver: true });
    this.#isDue = false;
    this.#nextTry = pause;
    this.#tryAsideLater();
  }
  #tryAsideLater() {
    this.#callOffTry();
    if (!this.#lines.photos.length && !this.#commands.some((one) => one.isPassedOver)) return;
    this.#callOffTry = app.clock.after(this.#lines.photos.length ? pause : this.#nextTry, () => {
      this.#isDue = true;
      void this.#sendAside();
    });
    this.#nextTry = Math.min(this.#nextTry * 2, longestPause);
  }
  /** The user has decided. Under the old id the backend would only repeat itself. */
  async #endPhotos(refused: KeptCommand, isMeantAgain: boolean) {
    const { isPassedOver: _, ...command } = refused;
    if (isMeantAgain)
      await this.#change({ ...command, request: { ...command.request, commandId: newId() } });
    else {
      this.#remove(command);
      await (await this.#store()).settle(command);
    }
  }
  /** About those that the device could not keep. */
  askAboutPhotos(refused: Refused) {
    this.#refusedPhotos.add(refused);
    this.#refusedPhotos.ask();
  }

  // ---- What goes out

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
    const { givenAt, createdKey, number } = command;
    const byClock = givenAt && Math.max(0, app.clock.now() - givenAt);
    const waited = this.#ages.get(number)?.() ?? byClock;
    return { ...this.keys.inPlace(request, createdKey), user, age: waited && waited / 1000 };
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
    const isAwaited = (deed: string) => this.#lines.inTurn.some((one) => deedOf(one) === deed);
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
