import { ResourceApi } from "#services/resources/resource-api.ts";
import { EntityUpdate } from "#services/resources/resources.ts";
import { LoginApi } from "#services/session/login-api.ts";
import type { UserSession } from "#services/session/session.ts";
import type { Clock } from "../app.ts";
import { longer } from "../clock.ts";
import type { CommandSocket } from "./command-socket.ts";
import { patiently } from "./patience.ts";
import type { BackendRequest, Failure, Operation, Outcome } from "./request.ts";
import type { SocketClass, StandingSocket } from "./standing-socket.ts";
import {
  failures,
  isSignedOut,
  judge,
  type Message,
  messageOf,
  parse,
  type Reply,
  readReply,
} from "./wire.ts";

/** A `fetch` that may tell whenever some of the request, or of its answer, has moved. */
export type Post = (
  address: string,
  request: {
    method: "POST";
    headers: Record<string, string>;
    body: string;
    signal: AbortSignal;
    onMove(): void;
  },
) => Promise<{ status: number; text(): Promise<string> }>;

type Rest = typeof import("./after-sign-in.ts");

export interface ChannelOptions {
  /** Address of the host that the user has chosen: "https://yard.example". */
  host(): string;
  /** With "websocket", commands go by POST only while there is no socket. */
  transport?: "post" | "websocket";
  commandPath?: string;
  pushPath?: string;
  clock: Clock;
  /** Milliseconds of silence that end a request: 30 seconds. Whether the backend is there shows in a sixth of that. */
  timeLimit?: number;
  post: Post;
  /** What it needs from the first answer on, which brings the answers into the letter case that the services declare. */
  fetchRest(): Promise<Rest>;
  /** That file may have gone. */
  hasNewRelease?(): Promise<boolean>;
  /** Without one there are no updates, and every command goes by POST. */
  Socket?: SocketClass;
  /** For whoever looks for the reason why nothing gets through. */
  log?(line: string): void;
  /** The backend can be reached, or no longer. */
  onConnection?(isConnected: boolean): void;
  /** The backend has ended the session; nothing gets through before the next sign-in. */
  onSessionEnd?(): void;
  /** Something has changed that this user did not do. */
  onUpdate?(entity: string, id?: string): void;
}

interface Session {
  id: string;
  /** The id is for this host alone, whatever the user chooses later. */
  host: string;
}

/**
 * The way to the backend. Each request goes out once, and its outcome tells what is known of it:
 * whether a command without an answer may be sent again is for its caller to say.
 */
export class Channel {
  isConnected = true;
  readonly #options: ChannelOptions;
  /** Lives in memory alone. */
  #session?: Session;
  #rest?: Rest;
  #commands?: CommandSocket;
  #updates?: StandingSocket;
  /** Whether it is there, while that is being asked. */
  #check?: Promise<boolean>;
  /** When something has last moved on the line. */
  #movedAt = 0;
  /** In this session. */
  readonly #logged = new Set<string>();
  #isClosed = false;
  #pause = 0;
  #callOff = () => {};

  constructor(options: ChannelOptions) {
    this.#options = options;
  }

  send = async (request: BackendRequest<unknown>): Promise<Outcome<unknown>> => {
    if (asks(request, LoginApi.login)) return this.#signIn(messageOf(request));
    const reply = await this.#deliver(messageOf(request));
    if (asks(request, LoginApi.logout)) this.#forgetSession();
    return judge(request, reply);
  };

  /** Ends when it is known whether the backend is there. A tap need not wait for the next look. */
  async look() {
    if (!this.isConnected || this.#check) await this.#isThere();
  }

  /** The device has noticed that its network came or went. */
  networkChanged() {
    this.#isThere();
    this.#commands?.renew();
    this.#updates?.renew();
  }

  close() {
    this.#isClosed = true;
    this.#callOff();
    this.#forgetSession();
  }

  // ---- Sessions

  async #signIn(message: Message): Promise<Outcome<unknown>> {
    this.#forgetSession();
    const host = this.#options.host();
    const reply = await this.#straighten(this.#post(JSON.stringify(message), { host }));
    this.#notice(message, reply);
    if ("failure" in reply) {
      const { unreachable, message } = reply.failure;
      const isExplained = unreachable || (message && !isSignedOut(reply));
      return isExplained ? reply : { failure: failures.signInRefused };
    }
    const { sessionId, ...user } = reply.answer as UserSession;
    this.#startSession({ id: sessionId, host });
    // The id stays here: what is never handed out can't be logged or stored.
    return { answer: { ...user, sessionId: "" } };
  }

  #startSession(session: Session) {
    this.#session = session;
    this.#logged.clear();
    const {
      Socket,
      clock,
      transport,
      commandPath = "/cmd",
      pushPath = "/push",
      onUpdate,
    } = this.#options;
    if (!Socket || !this.#rest) return;
    const { CommandSocket, StandingSocket } = this.#rest;
    const common = {
      Socket,
      clock,
      session: session.id,
      onClose: ({ signedOut }: { signedOut: boolean }) =>
        signedOut ? this.#endSession(session) : void this.#isThere(),
    };
    this.#updates = new StandingSocket({
      ...common,
      address: session.host + pushPath,
      // What was pushed meanwhile is lost.
      onOpen: (isReturn) => isReturn && onUpdate?.(EntityUpdate.RESOURCEINFORMATION),
      onMessage(text) {
        const { entity, id } = parse(text) ?? {};
        if (typeof entity === "string") onUpdate?.(entity, id === undefined ? id : String(id));
      },
    });
    if (transport === "websocket")
      this.#commands = new CommandSocket({ ...common, address: session.host + commandPath });
  }

  #forgetSession() {
    this.#session = undefined;
    this.#commands?.close();
    this.#updates?.close();
    this.#commands = undefined;
    this.#updates = undefined;
  }

  #endSession(session: Session) {
    // A late answer of an older session says nothing about this one.
    if (this.#session !== session) return;
    this.#forgetSession();
    this.#options.onSessionEnd?.();
  }

  // ---- Sending

  async #deliver(message: Message): Promise<Reply> {
    const session = this.#session;
    const commands = this.#commands;
    const text = JSON.stringify(message);
    // Over a socket a long one would hold up whatever comes after it.
    const reply = await this.#straighten(
      commands?.isOpen && text.length < longText
        ? this.#patiently(text, (signal) => commands.ask(text, signal))
        : this.#post(text, session),
    );
    this.#notice(message, reply);
    if (isSignedOut(reply) && session) this.#endSession(session);
    return reply;
  }
  /** An answer that can't be read is as good as lost. */
  async #straighten(asked: Promise<Reply>): Promise<Reply> {
    this.#rest ??= await this.#options.fetchRest().catch(() => undefined);
    const reply = await asked;
    if (this.#rest) return this.#rest.straighten(reply);
    return { failure: (await this.#options.hasNewRelease?.()) ? failures.outdated : failures.lost };
  }

  get #timeLimit() {
    return this.#options.timeLimit ?? 30_000;
  }

  #post(text: string, session?: Partial<Session>): Promise<Reply> {
    return this.#patiently(text, (signal, onMove) => this.#ask(text, session, signal, onMove));
  }
  #patiently(text: string, ask: Parameters<typeof patiently>[1]) {
    const { clock } = this.#options;
    const isThere = () => this.#isThere();
    const patience = { clock, limit: this.#timeLimit, size: text.length, isThere };
    return patiently(patience, (signal, onMove) =>
      ask(signal, () => {
        this.#movedAt = clock.steady();
        onMove();
      }),
    );
  }

  async #ask(
    body: string,
    { id, host }: Partial<Session> = {},
    signal: AbortSignal,
    onMove = () => {},
  ): Promise<Reply> {
    const { post, commandPath = "/cmd" } = this.#options;
    const headers: Record<string, string> = { "Content-Type": "application/json" };
    if (id) headers["Authorization"] = `Bearer ${id}`;
    const address = (host ?? this.#options.host()) + commandPath;
    const response = await post(address, { method: "POST", headers, body, signal, onMove });
    return readReply(await response.text(), response.status);
  }

  // ---- Is the backend there?

  #notice(message: Message, reply: Reply) {
    const failure = "failure" in reply ? reply.failure : undefined;
    if (failure?.unreachable || failure === failures.tooLong) this.#logOnce(message, failure);
    if (!failure?.unreachable) this.#setConnected(true);
    // One lost, slow or garbled answer proves nothing: this question may be the only one that can't get through.
    else this.#isThere();
    if (failure?.message === failures.lost.message) this.#doubtSockets();
  }

  /** What fails a thousand times must not push everything else out of the log. */
  #logOnce({ service, operation }: Message, { code, message }: Failure) {
    const line = `${service}.${operation} had no answer from the backend: ${code ?? message}`;
    if (this.#logged.has(line)) return;
    this.#logged.add(line);
    this.#options.log?.(line);
  }

  /** Asked once for all who want to know. While it is not, it is asked again, with growing pauses. */
  #isThere(): Promise<boolean> {
    this.#check ??= this.#askWhetherItIsThere().finally(() => {
      this.#check = undefined;
    });
    return this.#check;
  }
  async #askWhetherItIsThere() {
    if (this.#isClosed) return false;
    this.#callOff();
    const { clock } = this.#options;
    const session = this.#session;
    const began = clock.steady();
    const stop = new AbortController();
    const callOff = clock.after(this.#timeLimit / 6, () => stop.abort());
    const question = JSON.stringify(messageOf(ResourceApi.connectionCheck({})));
    const reply = await this.#ask(question, session, stop.signal).catch(() => undefined);
    callOff();
    if (this.#isClosed) return false;
    if (reply && isSignedOut(reply) && session) this.#endSession(session);
    const hasAnswered = !!reply && !("failure" in reply && reply.failure.unreachable);
    // A weak line that carries photos may have no room for an answer. What is cut off, or answered by others, had room.
    const isConnected = hasAnswered || (stop.signal.aborted && this.#movedAt > began);
    this.#setConnected(isConnected);
    if (!isConnected) {
      // A user at the edge of reception waits for it.
      this.#pause = Math.min(longer(this.#pause), longestPause);
      this.#callOff = clock.after(this.#pause, () => this.#isThere());
    }
    return isConnected;
  }

  #doubtSockets() {
    this.#commands?.renew();
    this.#updates?.doubt();
  }

  #setConnected(isConnected: boolean) {
    if (this.isConnected === isConnected) return;
    this.isConnected = isConnected;
    this.#pause = 0;
    if (isConnected) {
      this.#callOff();
      this.#commands?.hurry();
      this.#updates?.hurry();
    } else this.#doubtSockets();
    this.#options.onConnection?.(isConnected);
  }
}

/** Milliseconds from one question whether the backend is there to the next. */
const longestPause = 10_000;

/** Characters. */
const longText = 100_000;

const asks = (request: BackendRequest<unknown>, operation: Operation<never, unknown>) =>
  request.service === operation.service && request.operation === operation.operation;
