import { app, type Clock } from "#platform/app.ts";
import * as rest from "#platform/backend/after-sign-in.ts";
import { Channel, type ChannelOptions, type Post } from "#platform/backend/channel.ts";
import { systemClock } from "#platform/clock.ts";
import type { AccessRight, FeatureFlag, SystemType } from "#services/session/session.ts";
import { findByCode } from "./desk.ts";
import { statusOf } from "./records.ts";
import { Yard, type YardOptions } from "./yard.ts";

export interface ScenarioOptions extends YardOptions {
  /** Who is signed in from the start. */
  user?: string;
  /** False: the scenario signs in by itself, with the password "password". */
  isSignedIn?: boolean;
  role?: string;
  /** What the user works with; `null` for nothing. */
  resource?: string | null;
  systemType?: SystemType;
  /** The only rights that the role has. */
  rights?: AccessRight[];
  /** The only flags that are on. */
  flags?: FeatureFlag[];
}

const isEmptyList = (value: unknown) => Array.isArray(value) && !value.length;

const firstMorning = Date.parse("2027-01-01T08:00:00Z");

/** Goes as the app's does, which a driver moves by hand. */
const theirClock: Clock = {
  now: () => (app?.clock ?? systemClock).now(),
  steady: () => (app?.clock ?? systemClock).steady(),
  after: (milliseconds, work) => (app?.clock ?? systemClock).after(milliseconds, work),
};

/**
 * A yard of its own for one scenario, with somebody signed in:
 *
 *     const backend = yard({ resource: "TRK-2", rights: ["ZIB.BREAK"] });
 *     const app = drive({ send: backend.send });
 *     backend.next(ResourceApi.finishOrder).fails({ message: "Lane closed" });
 *     …
 *     expect(backend.sent(ResourceApi.startBreak)).toEqual([{ startBreakRequest: … }]);
 *     expect(backend.status()).toBe("PAUSED");
 *
 * `change` is what others do: it pushes an update to whom it concerns.
 */
export const yard = (options?: ScenarioOptions) => new ScenarioYard(options);

export class ScenarioYard extends Yard {
  /** False: nobody gets through. */
  isReachable = true;
  /** Records come without their empty lists, as some backends send them. */
  leavesOutEmptyLists = false;
  readonly #listeners = new Set<(entity: string, id?: string) => void>();

  constructor({
    user = "chief",
    isSignedIn = true,
    role,
    resource,
    systemType,
    rights,
    flags,
    ...options
  }: ScenarioOptions = {}) {
    super({ password: "password", clock: theirClock, opens: firstMorning, ...options });
    const { people, roles, featureFlags } = this.terminal;
    const person = people.find(({ userName }) => userName === user)!;
    const played = findByCode(roles, role ?? person.roles[0]!, "Role");
    if (systemType) person.systemType = systemType;
    if (flags) featureFlags[person.systemType] = flags;
    if (rights) played.roleAccessItems = rights.map((key) => ({ key }));
    if (!isSignedIn) return;
    this.signIn(user).role = played.code;
    const code = resource === undefined && played.needsResource ? "TRK-1" : resource;
    if (code) this.workWith(code);
  }

  /** The session that was opened last. */
  get session() {
    return this.sessions.at(-1);
  }
  override signIn(userName: string) {
    const session = super.signIn(userName);
    const updated = (entity: string, id?: string) => {
      for (const listener of this.#listeners) listener(entity, id);
    };
    this.attach(session, { updated });
    return session;
  }
  /** What the backend pushes: hand it to the driver's `push`. */
  onUpdate(listener: (entity: string, id?: string) => void) {
    this.#listeners.add(listener);
  }

  /** The request's way to the yard, and the outcome's way back. */
  get send() {
    return this.channel.send;
  }

  /** Another device of the same user, or the same one after the page was loaded again. */
  connect(events: Pick<ChannelOptions, "onConnection" | "onSessionEnd"> = {}) {
    return new Channel({
      ...events,
      host: () => "",
      post: this.#post,
      fetchRest: async () => rest,
      clock: this.clock,
    });
  }

  /** Before anybody signs in here, requests come from the one who is signed in already. */
  #post: Post = async (_, { headers, body, signal }) => {
    if (!this.isReachable) throw new Error("The yard is out of reach");
    const session = headers["Authorization"]?.replace("Bearer ", "") ?? this.session?.id;
    const stopped = new Promise<never>((_, stop) => {
      signal.addEventListener("abort", () => stop(signal.reason));
    });
    const { status, ...reply } = await Promise.race([
      this.answer(JSON.parse(body), session),
      stopped,
    ]);
    if ("lost" in reply) throw new Error("The connection broke");
    // A driver fails on it: else a page would only seem to be empty.
    if (status === 501 && "failure" in reply) app?.log("error", String(reply.failure.message));
    const filled = (_: string, value: unknown) => (isEmptyList(value) ? undefined : value);
    const kept = "answer" in reply && isEmptyList(reply.answer);
    const leaveOut = this.leavesOutEmptyLists && !kept ? filled : undefined;
    return { status, text: async () => JSON.stringify(reply, leaveOut) };
  };

  /** Speaks with the yard as the app does, but in memory. */
  readonly channel = this.connect();

  /** The user's resource, as it is stored. */
  get resource() {
    return this.terminal.resources.find(
      ({ resourceCode }) => resourceCode === this.session?.resource,
    );
  }
  status() {
    return this.resource && statusOf(this.terminal, this.resource);
  }
  workWith(code: string) {
    const { session } = this;
    if (!session) throw new Error("Nobody is signed in");
    this.change(({ resources }) => {
      const resource = resources.find(({ resourceCode }) => resourceCode === code);
      if (!resource) throw new Error(`No resource ${code}`);
      resource.user = session.person.userName;
      session.resource = code;
    });
  }
}
