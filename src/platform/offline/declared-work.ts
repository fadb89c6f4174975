// What answers in the place of the backend once work without a connection has been declared. Loaded with the first of it.
import { app } from "../app.ts";
import { report, send, sendOut } from "../backend/door.ts";
import type { BackendRequest, Outcome } from "../backend/request.ts";
import { failures, isUnanswered } from "../backend/wire.ts";
import { newId } from "../new-id.ts";
import type { Declaration, OfflineAction } from "./declaration.ts";
import { type KeptCommands, refusalOf } from "./kept-commands.ts";
import { waitsFor } from "./lines.ts";
import { isOffline, isOutOfReach, keptCommands } from "./offline-session.ts";
import { letKeptGoFirst } from "./offline-work.ts";
import { holdsPhotos } from "./photos.ts";

/** The device can't write down what the user does: it must not say that it was done. */
const cannotKeep = { message: "bxl.deviceKeepsNothing" };

type Command = BackendRequest<unknown> & { commandId: string };

/** Milliseconds that a user waits for photos. Most refusals come by then, and he can still mend what he has entered. */
const patience = 5_000;
const takesLong = (sent: Promise<unknown>) =>
  Promise.race([
    sent.then(() => false),
    new Promise<boolean>((tell) => app.clock.after(patience, () => tell(true))),
  ]);

export class DeclaredWork {
  readonly #kept = keptCommands();
  /** Of this the sources knew nothing when they were read: photos were still on their way. */
  #unsent: Awaited<ReturnType<KeptCommands["readUnsent"]>> = [];
  constructor(readonly declaration: Declaration) {}

  /** Answers what is declared, and nothing else. */
  answer(request: BackendRequest<unknown>): Promise<Outcome<unknown>> | undefined {
    const action = this.declaration.actionOf(request);
    if (action) return this.#answerCommand(action, request);
    if (this.declaration.sourceOf(request)) return this.#answerQuestion(request);
  }

  async #answerCommand(
    action: OfflineAction,
    request: BackendRequest<unknown>,
  ): Promise<Outcome<unknown>> {
    // One id for all attempts: a command whose answer was lost is not carried out twice.
    const commandId = request.commandId ?? newId();
    const command = action.queue === false ? request : { ...request, commandId };
    // It lines up behind those that wait, and what they may have changed is read from the device.
    const { isIndependent } = action;
    const unit = action.unit?.(request.record as never);
    const about = [
      ...waitsFor({ unit, isIndependent, request: { ...request, commandId } }),
      ...this.#kept.keys.openIn(request.record),
    ];
    const isLarge = holdsPhotos(request.record);
    // Photos go up one after the other: the next scan needs the line, too.
    const waits = async () =>
      (isLarge && this.#kept.isBehind) || (await this.#kept.areWaiting(about));
    if (!isOffline() && !(await waits())) {
      const sent = sendOut(this.#kept.keys.inPlace(command, action.createdKey));
      if (isLarge && (await takesLong(sent))) {
        this.#kept.onTheirWay.set(commandId, sent);
        const copy = structuredClone({ ...request, commandId });
        const kept = await this.#simulate(action, copy, { mayHaveArrived: true });
        if ("answer" in kept) return kept; // else there is no room on the device, and he waits
      }
      const outcome = await sent;
      if ("answer" in outcome && refusalOf(outcome) === undefined)
        this.declaration.learn(action, command, outcome.answer);
      if (!isUnanswered(outcome)) return outcome;
      return this.#simulate(action, { ...request, commandId }, { mayHaveArrived: true });
    }
    if (isOffline()) void isOutOfReach(); // the next one may find it
    return this.#simulate(action, { ...request, commandId });
  }

  async #simulate(
    action: OfflineAction,
    command: Command,
    { mayHaveArrived = false } = {},
  ): Promise<Outcome<unknown>> {
    const isQueued = action.queue !== false;
    if (isQueued && !(await this.#kept.canKeep())) return { failure: cannotKeep };
    const { answer, record, key, madeKey, unit } = this.declaration.simulate(action, command);
    // While there is a connection, or there was one a moment ago, the backend has the last word.
    const isGivenUp = !mayHaveArrived && isOffline() && action.isHopeless?.(answer as never);
    if (isQueued && !isGivenUp) {
      const { createdKey, isIndependent } = action;
      const refusal = refusalOf({ answer });
      try {
        // The answer comes after the device has written: what the user sees done is never lost.
        const request = { ...command, record };
        await this.#kept.keep({ request, unit, createdKey, key, refusal, isIndependent }, madeKey);
      } catch (reason) {
        app.log("error", `A command could not be kept: ${reason}`);
        return { failure: cannotKeep };
      }
      this.#kept.sendBeside();
    }
    this.declaration.transform(command);
    return { answer };
  }

  async #answerQuestion(request: BackendRequest<unknown>): Promise<Outcome<unknown>> {
    const asked = Object.values(request.record ?? {});
    const isBehind = isOffline() || (await this.#kept.areWaiting(asked));
    const known = isBehind ? this.#read(request, asked) : undefined;
    if (known) return known;
    if (isOffline() && (await isOutOfReach())) return { failure: failures.lost };
    if (isBehind) await this.#kept.soon;
    const outcome = await sendOut(this.#kept.keys.inPlace(request));
    if ("answer" in outcome) this.declaration.note(request, outcome.answer);
    const own = isUnanswered(outcome) && this.#read(request, asked);
    return own ? { ...own, unreachable: true } : outcome;
  }

  #read(question: BackendRequest<unknown>, asked: readonly unknown[]) {
    const isNew = !this.declaration.knows(question);
    const known = this.declaration.read(question);
    if (!isNew || !known) return known;
    for (const { unit, request } of this.#unsent)
      if (request && asked.includes(unit))
        this.declaration.transform(this.#kept.keys.inPlace(request));
    return this.declaration.read(question);
  }

  /** Tells whether every source has been read. */
  async setUp() {
    await letKeptGoFirst(); // it changes what is read
    const failure = await this.#readSources();
    if (failure) report(failure);
    else void this.#kept.forgetKeys();
    if (!(await this.#kept.canKeep())) report(cannotKeep);
    return !failure;
  }
  /** Gives the first failure. */
  async #readSources() {
    const unsent = this.#kept.readUnsent();
    const sources = this.declaration.preloaded;
    const outcomes = await Promise.all(sources.map((source) => send(source)));
    this.#unsent = await unsent;
    for (const [index, outcome] of outcomes.entries()) {
      if ("failure" in outcome) return outcome.failure;
      this.declaration.note(sources[index]!, outcome.answer);
    }
  }
  async refresh() {
    if (isOffline()) return;
    await this.#kept.soon;
    // While something waits, the device knows more than the backend.
    const isAhead = (await this.#kept.areWaiting()) || this.#kept.unsent.peek() > 0;
    if (!isAhead && !(await this.#readSources())) this.declaration.forgetMade();
  }
}
