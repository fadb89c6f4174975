import { app } from "../app.ts";
import type { BackendRequest, Outcome } from "../backend/request.ts";
import { isSignedOut, isUnanswered } from "../backend/wire.ts";
import { tell } from "../feedback.ts";

/** Where a request holds the key of something that it creates, and where the answer holds the real one. */
export interface CreatedKey {
  at: string;
  answeredAs: string;
}
/** Plain data: it must still hold when the page has been loaded again and nothing is declared. */
export interface KeptCommand {
  /** Also its place in the queue. */
  number: number;
  request: BackendRequest<unknown>;
  /** What the user knows it by, should it be refused. */
  unit?: string;
  createdKey?: CreatedKey;
}
/** Keeps commands on the device. Each call ends when the device has written. */
export interface CommandStore {
  load(): Promise<{ commands: KeptCommand[]; keys: [made: string, real: string | undefined][] }>;
  add(command: KeptCommand): Promise<void>;
  remove(number: number): Promise<void>;
  setKey(made: string, real: string | undefined): Promise<void>;
  forgetKeys(): Promise<void>;
}

type Send = (request: BackendRequest<unknown>) => Promise<Outcome<unknown>>;

/** Commands that the backend has not answered yet, oldest first. */
export class KeptCommands {
  readonly #store: Promise<CommandStore>;
  readonly #send: Send;
  readonly #mayGoOut: () => boolean;
  readonly #loaded: Promise<void>;
  #commands: KeptCommand[] = [];
  /** Keys that the device has made, and the real ones once they are known. */
  #keys = new Map<string, string | undefined>();
  #next = 1;
  #sending?: Promise<void>;
  #callOff = () => {};
  /** By deed: the message of a refusal that a later command may still make good. */
  #refusals = new Map<string, { unit: string; message: string }>();

  constructor(store: Promise<CommandStore>, send: Send, mayGoOut: () => boolean) {
    this.#store = store;
    this.#send = send;
    this.#mayGoOut = mayGoOut;
    this.#loaded = this.#load();
  }
  async #load() {
    const { commands, keys } = await (await this.#store).load();
    this.#commands = commands.sort((a, b) => a.number - b.number);
    this.#keys = new Map(keys);
    this.#next = (this.#commands.at(-1)?.number ?? 0) + 1;
  }

  /** How many wait, once the device has been read. */
  async count() {
    await this.#loaded;
    return this.#commands.length;
  }

  /** Ends when the device has written it. */
  async keep(command: Omit<KeptCommand, "number">, madeKey?: string) {
    await this.#loaded;
    const kept = { ...command, number: this.#next++ };
    const store = await this.#store;
    if (madeKey !== undefined && !this.#keys.has(madeKey)) {
      this.#keys.set(madeKey, undefined);
      await store.setKey(madeKey, undefined);
    }
    await store.add(kept);
    this.#commands.push(kept);
  }

  /** In their order, each after the answer to the one before. What gets no answer goes out again later. */
  sendAll(): Promise<void> {
    this.#sending ??= this.#sendOneByOne().finally(() => {
      this.#sending = undefined;
    });
    return this.#sending;
  }
  async #sendOneByOne() {
    await this.#loaded;
    for (let [command] = this.#commands; command && this.#mayGoOut(); [command] = this.#commands) {
      const { session } = app;
      const outcome = await this.#send(this.withRealKeys(command.request, command.createdKey));
      if (isSignedOut(outcome) && session !== app.session) continue; // the next user may be there already
      if (isUnanswered(outcome)) {
        if (!isSignedOut(outcome)) this.#tryLater();
        return;
      }
      await this.#learnKey(command, outcome);
      await (await this.#store).remove(command.number);
      this.#commands.shift();
      this.#judge(command, outcome);
    }
  }

  /** One answer that was lost says nothing of the connection: nobody else would try again. */
  #tryLater() {
    this.#callOff();
    this.#callOff = app.clock.after(pause, () => void this.sendAll());
  }

  async #learnKey({ request, createdKey }: KeptCommand, outcome: Outcome<unknown>) {
    const made = createdKey && at(request.record, createdKey.at);
    if (made === undefined || !this.#keys.has(made) || !("answer" in outcome)) return;
    const real = (outcome.answer as Record<string, unknown> | null)?.[createdKey!.answeredAs];
    if (!real || this.#keys.get(made)) return;
    this.#keys.set(made, String(real));
    await (await this.#store).setKey(made, String(real));
  }

  /** A refusal is told unless the same is accepted for the same unit later. */
  #judge(command: KeptCommand, outcome: Outcome<unknown>) {
    const { unit = "", request } = command;
    const message = refusalOf(outcome);
    if (message === undefined) this.#refusals.delete(deedOf(command));
    else
      this.#refusals.set(deedOf(command), {
        unit,
        message: message || `${request.service}.${request.operation}`,
      });
    for (const [deed, refusal] of this.#refusals) {
      if (refusal.unit && this.#commands.some((later) => deedOf(later) === deed)) continue;
      this.#refusals.delete(deed);
      const { translate } = app.around.texts;
      const text = translate("bxl.keptCommandRefused", refusal.unit, translate(refusal.message));
      tell({ message: text, type: "ERROR", sticky: true });
    }
  }

  /** The real key in the place of the device's own. What has none yet is sent as new. */
  withRealKeys(request: BackendRequest<unknown>, createdKey?: CreatedKey): BackendRequest<unknown> {
    if (!this.#keys.size) return request;
    const made = createdKey && at(request.record, createdKey.at);
    const isNew = made !== undefined && this.#keys.has(made) && !this.#keys.get(made);
    const record = isNew ? withoutMember(request.record, createdKey!.at) : request.record;
    return { ...request, record: this.#translate(record) };
  }
  realKey(key: string): string {
    return this.#keys.get(key) ?? key;
  }
  #translate(part: unknown): unknown {
    if (typeof part === "string") return this.realKey(part);
    if (Array.isArray(part)) return part.map((one) => this.#translate(one));
    if (!part || typeof part !== "object") return part;
    return Object.fromEntries(
      Object.entries(part).map(([name, value]) => [name, this.#translate(value)]),
    );
  }

  /** Nobody can mean them any more once a new session has read everything again. */
  async forgetKeys() {
    await this.#loaded;
    if (this.#commands.length || !this.#keys.size) return;
    this.#keys.clear();
    await (await this.#store).forgetKeys();
  }
}

/** Waits before a command without an answer goes out again. */
const pause = 30_000;

/** An accepted report of a unit makes good an earlier one, but no damage that was refused. */
const deedOf = ({ unit, request, createdKey }: KeptCommand) =>
  `${request.operation} ${unit} ${(createdKey && at(request.record, createdKey.at)) ?? ""}`;

/** The message of a refusal, in whatever form the backend gives it; nothing for an accepted command. */
function refusalOf(outcome: Outcome<unknown>): string | undefined {
  if ("failure" in outcome) return outcome.failure.message ?? "";
  const { displayIcon, displayMessage, message } = (outcome.answer ?? {}) as Record<
    string,
    unknown
  >;
  const isRefused = ["ERROR", "WARNING"].includes(String(displayIcon).toUpperCase());
  return isRefused ? String(displayMessage ?? message ?? "") : undefined;
}

/** The text at a path such as "damage.damageKey". */
export function at(record: unknown, path: string): string | undefined {
  let part = record;
  for (const name of path.split(".")) part = (part as Record<string, unknown> | undefined)?.[name];
  return part ? String(part) : undefined;
}
export function withoutMember(record: unknown, path: string): unknown {
  const [name = "", ...rest] = path.split(".");
  const { [name]: member, ...others } = record as Record<string, unknown>;
  return rest.length ? { ...others, [name]: withoutMember(member, rest.join(".")) } : others;
}
