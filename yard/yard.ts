import type { Clock } from "#platform/app.ts";
import type { Failure, Operation } from "#platform/backend/request.ts";
import type { Message } from "#platform/backend/wire.ts";
import { systemClock } from "#platform/clock.ts";
import type { UserSession } from "#services/session/session.ts";
import { Refusal, type Session } from "./desk.ts";
import { firstTerminal } from "./first/terminal.ts";
import { leave } from "./moves.ts";
import { handlers } from "./play/index.ts";
import { ordersOf, statusOf } from "./records.ts";
import { checkRights } from "./rights.ts";
import type { Terminal, WorkResource } from "./terminal.ts";
import { Twist } from "./twist.ts";

export interface YardOptions {
  /** What is different in this yard. */
  change?(terminal: Terminal): void;
  clock?: Clock;
  /** When the first day begins; now. */
  opens?: number;
  /** Of every user; without one nobody can sign in. */
  password?: string;
}

/** A reply, and the status that it has when it answers a POST. `lost`: the connection breaks. */
export type Answered = { status: number } & (
  | { answer: unknown }
  | { failure: Failure }
  | { lost: true }
);
export interface LogEntry {
  /** Who gave it. */
  user?: string;
  /** Whose device sent it, when that was somebody else's. */
  sentBy?: string;
  service: string;
  operation: string;
  /** Without passwords and PINs. */
  request: unknown;
  commandId?: string;
}
/** What a signed-in device is told without asking. */
export interface Device {
  updated?(entity: string, id?: string): void;
  /** Its session is over. */
  signedOut?(): void;
}

const forbidden = 403;
const logLength = 2_000;
const keptReplies = 5_000;

/** The stand-in backend: a terminal in memory, and everybody who works there. */
export class Yard {
  readonly terminal: Terminal;
  readonly log: LogEntry[] = [];
  readonly clock: Clock;
  readonly password?: string;
  readonly #sessions = new Map<string, Session>();
  readonly #devices = new Map<string, Set<Device>>();
  readonly #twists = new Map<string, { next: Twist[]; every?: Twist }>();
  readonly #replies = new Map<string, Answered>();
  /** How each resource stood when its user was last told. */
  readonly #told = new Map<string, string>();

  constructor({ change, clock = systemClock, opens = clock.now(), password }: YardOptions = {}) {
    this.clock = clock;
    const wholeMinute = Math.floor(opens / 60_000);
    this.terminal = firstTerminal((minutes) =>
      new Date((wholeMinute + minutes) * 60_000).toISOString(),
    );
    this.password = password;
    change?.(this.terminal);
    this.#tell();
  }

  // ---- What somebody else does

  /** The office, or another driver, changes something; whoever it concerns is told. */
  change(work: (terminal: Terminal) => void) {
    work(this.terminal);
    this.#tell();
  }
  push(entity: string, id?: string) {
    for (const devices of this.#devices.values())
      for (const device of devices) device.updated?.(entity, id);
  }

  // ---- How operations behave

  /** The next time that this is asked. Several wait for their turn. */
  next<Asked, Answer>(operation: Operation<Asked, Answer>) {
    const twist = new Twist<Answer>();
    this.#twistsOf(nameOf(operation)).next.push(twist as Twist);
    return twist;
  }
  /** From now on, until `heal`. */
  every<Asked, Answer>(operation: Operation<Asked, Answer>) {
    const twist = new Twist<Answer>();
    this.#twistsOf(nameOf(operation)).every = twist as Twist;
    return twist;
  }
  heal(operation: Operation<never, unknown>) {
    this.#twists.delete(nameOf(operation));
  }
  #twistsOf(name: string) {
    const twists = this.#twists.get(name) ?? { next: [] };
    this.#twists.set(name, twists);
    return twists;
  }

  /** The requests for an operation, in their order. */
  sent<Asked>(operation: Operation<Asked, unknown>) {
    const name = nameOf(operation);
    return this.log
      .filter((entry) => nameOf(entry) === name)
      .map(({ request }) => request as Asked);
  }

  // ---- Sessions

  signIn(userName: string): Session {
    const person = this.terminal.people.find((one) => one.userName === userName);
    if (!person) throw new Refusal("User name or password is wrong", undefined, 403);
    const session: Session = { id: crypto.randomUUID(), person };
    this.#sessions.set(session.id, session);
    return session;
  }
  get sessions() {
    return [...this.#sessions.values()];
  }
  /** How many listen to the yard now. */
  get devices() {
    return [...this.#devices.values()].reduce((count, devices) => count + devices.size, 0);
  }
  sessionOf(id: unknown) {
    return this.#sessions.get(id as string);
  }
  /** Gives a function that takes the device away again. */
  attach({ id }: Session, device: Device) {
    const devices = this.#devices.get(id) ?? new Set();
    this.#devices.set(id, devices.add(device));
    return () => {
      devices.delete(device);
    };
  }
  /** Also what the office does to somebody who has gone home. */
  signOut(session: Session) {
    const { id } = session;
    const left = this.#resource(session.resource);
    if (left) leave({ session }, left);
    const devices = this.#devices.get(id);
    this.#devices.delete(id);
    this.#sessions.delete(id);
    for (const device of devices ?? []) device.signedOut?.();
  }

  /** By anybody, with anything in his request. */
  #login({ request }: { request?: { userName: string; password: string } }): UserSession {
    if (!this.password || request?.password !== this.password)
      throw new Refusal("User name or password is wrong", undefined, 403);
    const { id, person } = this.signIn(request.userName);
    return {
      sessionId: id,
      userName: person.userName,
      systemType: person.systemType,
      featureFlags: this.terminal.featureFlags[person.systemType],
    };
  }

  // ---- Answering

  async answer(message: Message, sessionId?: string): Promise<Answered> {
    const session = this.sessionOf(sessionId);
    if (!session && nameOf(message) !== signIn) return signedOut;
    const commandId = session && message.commandId;
    const known = commandId && this.#replies.get(commandId);
    if (known) return known;
    const twists = this.#twists.get(nameOf(message));
    const twist = twists?.next.shift() ?? twists?.every;
    if (twist?.isCut) return { status: 0, lost: true };
    if (session) this.#note(message, session);
    const reply = this.#reply(message, session, twist);
    // Of a stranger nothing is kept, unless he gets in.
    if (!session && "answer" in reply) this.#note(message);
    // Who lacks the right has not had it carried out: somebody else may send it again.
    if (commandId && reply.status !== forbidden) this.#keep(commandId, reply);
    if (twist) await twist.over(this.clock);
    return twist?.isLost ? { status: 0, lost: true } : reply;
  }

  #reply(message: Message, session: Session | undefined, twist: Twist | undefined): Answered {
    try {
      if (twist?.failure) return { status: 400, failure: twist.failure };
      if (twist?.given) return { status: 200, ...twist.given };
      // What is answered must not change with the terminal while it is on its way.
      const answer = structuredClone(this.#carryOut(message, session) ?? null);
      this.#tell(session);
      return { status: 200, answer };
    } catch (error) {
      if (error instanceof Refusal)
        return { status: error.status, failure: { message: error.message, code: error.code } };
      console.error(`${nameOf(message)} broke:`, error);
      return { status: 500, failure: { message: `${nameOf(message)} broke: ${error}` } };
    }
  }

  #carryOut(message: Message, session: Session | undefined): unknown {
    const name = nameOf(message);
    if (!session || name === signIn) return this.#login(message.request as never);
    if (name === "LoginApi.logout") return this.signOut(session);
    const handler = handlers.get(name);
    if (!handler) throw new Refusal(`This yard does not play ${name}`, undefined, 501);
    const giver = giverOf(message) ?? session.person.userName;
    const theirs = giver === session.person.userName ? session : this.#inTheNameOf(giver, session);
    const desk = {
      terminal: this.terminal,
      session: theirs,
      resource: this.#resource(theirs.resource, giver),
      now: new Date(this.clock.now()).toISOString(),
    };
    this.terminal.given = this.clock.now() - (message.age ?? 0) * 1000;
    checkRights(name, message.request, desk, session);
    return handler(message.request, desk);
  }

  /** For the one who gave a command before this user signed in, and with the resource that he has. */
  #inTheNameOf(giver: string, session: Session): Session {
    const person = this.terminal.people.find(({ userName }) => userName === giver);
    if (!person) throw new Refusal(`Nobody here is called ${giver}`);
    const resource = this.terminal.resources.find(({ user }) => user === giver)?.resourceCode;
    return { ...session, person, resource };
  }

  #resource(code: string | undefined, user?: string) {
    return this.terminal.resources.find(
      (one) => one.resourceCode === code && (!user || one.user === user),
    );
  }

  #note(message: Message, session?: Session) {
    const { service, operation, commandId } = message;
    const sender = session?.person.userName;
    const user = giverOf(message) ?? sender;
    const sentBy = user === sender ? undefined : sender;
    const request = withoutSecrets(message.request);
    this.log.push({ user, sentBy, service, operation, request, commandId });
    if (this.log.length > logLength) this.log.shift();
  }
  #keep(commandId: string, reply: Answered) {
    this.#replies.set(commandId, reply);
    const [oldest] = this.#replies.keys();
    if (this.#replies.size > keptReplies) this.#replies.delete(oldest!);
  }

  /** Tells the users whose resource is no longer as they know it, but not the one who changed it. */
  #tell(actor?: Session) {
    for (const resource of this.terminal.resources) {
      const { resourceCode } = resource;
      const state = this.#summary(resource);
      if (this.#told.get(resourceCode) === state) continue;
      this.#told.set(resourceCode, state);
      for (const [id, devices] of this.#devices)
        if (this.#sessions.get(id)?.resource === resourceCode && id !== actor?.id)
          for (const device of devices) device.updated?.("RESOURCEINFORMATION", resourceCode);
    }
  }
  #summary(resource: WorkResource) {
    const orders = ordersOf(this.terminal, resource).map(({ key, subOrderType }) => [
      key,
      subOrderType,
    ]);
    return JSON.stringify([resource.user, statusOf(this.terminal, resource), orders]);
  }
}

/** Nobody signs in, or takes a role, for somebody else. */
const giverOf = ({ service, commandId, user }: Message) =>
  commandId && service !== "LoginApi" && service !== "UserRoleApi" ? user : undefined;

const signIn = "LoginApi.login";
const signedOut: Answered = { status: 401, failure: { message: "Sign in first", code: 401 } };

const nameOf = ({ service, operation }: { service: string; operation: string }) =>
  `${service}.${operation}`;

/** A copy without what must not be read in a log. */
const withoutSecrets = (request: unknown) =>
  JSON.parse(
    JSON.stringify(request ?? null, (name, value) =>
      name === "password" || name === "pin" ? undefined : value,
    ),
  );
