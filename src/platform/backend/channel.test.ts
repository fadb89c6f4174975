import { createServer } from "node:http";
import { type AddressInfo, connect as openSocket } from "node:net";
import { afterEach, expect, test, vi } from "vitest";
import { WebSocket } from "ws";
import { ResourceApi } from "#services/resources/resource-api.ts";
import { LoginApi } from "#services/session/login-api.ts";
import { DamageApi } from "#services/units/damage-api.ts";
import { serve } from "../../../yard/serve.ts";
import { Yard } from "../../../yard/yard.ts";
import type { Clock } from "../app.ts";
import { systemClock } from "../clock.ts";
import { Channel, type ChannelOptions } from "./channel.ts";
import { answeredAsIs, type BackendRequest } from "./request.ts";
import type { SocketClass } from "./standing-socket.ts";

/** A second passes in ten milliseconds, so that a lost connection is soon taken up again. */
const quickClock: Clock = {
  now: () => Date.now(),
  steady: () => performance.now(),
  after(milliseconds, work) {
    const timer = setTimeout(work, milliseconds / 100);
    return () => clearTimeout(timer);
  },
};

/** Nobody is late on this clock, however busy the machine is. */
const endless = 6_000_000;
const eventually = (check: () => void) => vi.waitFor(check, { timeout: 15_000 });

const opened: { close(): unknown }[] = [];
afterEach(async () => {
  for (const one of opened.splice(0).reverse()) await one.close();
});

async function open(port = 0, yard = new Yard({ password: "secret" })) {
  const served = await serve({ port, yard, isQuiet: true });
  opened.push(served);
  return served;
}
function connect(host: string, options: Partial<ChannelOptions> = {}) {
  const events = { log: vi.fn(), onConnection: vi.fn(), onSessionEnd: vi.fn(), onUpdate: vi.fn() };
  const given: ChannelOptions = {
    host: () => host,
    clock: quickClock,
    timeLimit: endless,
    post: fetch,
    fetchRest: () => import("./after-sign-in.ts"),
    Socket: WebSocket as unknown as SocketClass,
    ...events,
    ...options,
  };
  const channel = new Channel(given);
  opened.push(channel);
  return { channel, options: given, ...events };
}
const signIn = (userName = "driver", password = "secret") =>
  LoginApi.login({ request: { userName, password } });
const workWith = (key: string) =>
  LoginApi.loginResource({ key, request: { userRole: "DRIVER", position: "A1" } });
const lunch = ResourceApi.startBreak({ startBreakRequest: { breakReason: "LUNCH" } });

test.each(["post", "websocket"] as const)(
  "by %s the answers are those of curl",
  async (transport) => {
    const { url, yard } = await open();
    const { channel } = connect(url, { transport });
    const signedIn = await channel.send(signIn());
    expect(signedIn).toMatchObject({ answer: { userName: "driver", systemType: "YMT" } });
    await eventually(() => expect(yard.devices).toBe(transport === "post" ? 1 : 2));

    const typed = await fetch(`${url}/cmd`, {
      method: "POST",
      body: '{"service":"LoginApi","operation":"login","request":{"request":{"userName":"driver","password":"secret"}}}',
    });
    const { sessionId } = (await typed.json()).answer;
    const curl = async (operation: string, request: unknown) => {
      const response = await fetch(`${url}/cmd`, {
        method: "POST",
        headers: { Authorization: `Bearer ${sessionId}` },
        body: JSON.stringify({ service: "ResourceApi", operation, request }),
      });
      return response.json();
    };
    expect(await channel.send(ResourceApi.getBreakReasons({}))).toEqual(
      await curl("getBreakReasons", {}),
    );
    const unknown = { userrole: "DRIVER", resource: "TRK-9" };
    expect(await channel.send(ResourceApi.getResourceProfiles(unknown))).toEqual(
      await curl("getResourceProfiles", unknown),
    );
  },
);

test("enumerations in another letter case; what reads them comes with a later try", async () => {
  const { url } = await open();
  const fetchRest = vi
    .fn<ChannelOptions["fetchRest"]>(() => import("./after-sign-in.ts"))
    .mockRejectedValueOnce(new Error("no line"))
    .mockRejectedValueOnce(new Error("gone"));
  const { channel, options } = connect(url, {
    fetchRest,
    async post(address, request) {
      const response = await fetch(address, request);
      const text = (await response.text()).replace('"YMT"', '"ymt"');
      return { status: response.status, text: async () => text };
    },
  });
  const failure = (message: string) => ({ failure: { message, unreachable: true } });
  expect(await channel.send(signIn())).toEqual(failure("bxl.connection.lost"));
  options.hasNewRelease = async () => true;
  expect(await channel.send(signIn())).toEqual(failure("bxl.appRenewed"));
  expect(await channel.send(signIn())).toMatchObject({ answer: { systemType: "YMT" } });
  await channel.send(lunch);
  expect(fetchRest).toHaveBeenCalledTimes(3);
});

test("each way of not being answered has its own sentence", async () => {
  const { url, yard, close } = await open();
  const { channel, options, onSessionEnd } = connect(url);
  const failure = (message: string, more = {}) => ({ failure: { message, ...more } });
  const isUnknown = { unreachable: true };

  expect(await channel.send(signIn("driver", "guess"))).toEqual(
    failure("User name or password is wrong", { forbidden: true }),
  );
  yard.next(LoginApi.login).fails();
  expect(await channel.send(signIn())).toEqual(failure("bxl.connection.signInRefused"));
  await channel.send(signIn());
  await channel.send(workWith("TRK-2"));

  const release = yard.next(ResourceApi.getBreakReasons).holds();
  options.timeLimit = 1_000;
  expect(await channel.send(ResourceApi.getBreakReasons({}))).toEqual(
    failure("bxl.connection.late", isUnknown),
  );
  options.timeLimit = endless;
  release();

  yard.next(ResourceApi.startBreak).losesAnswer();
  expect(await channel.send(lunch)).toEqual(failure("bxl.connection.lost", isUnknown));
  // It was carried out, and not sent again.
  expect(yard.sent(ResourceApi.startBreak)).toHaveLength(1);

  yard.signOut(yard.sessions[0]!);
  expect(await channel.send(lunch)).toEqual(failure("bxl.connection.signedOut", { code: 401 }));
  expect(onSessionEnd).toHaveBeenCalledOnce();

  await close();
  expect(await channel.send(signIn())).toEqual(failure("bxl.connection.lost", isUnknown));
});

test.each([
  [200, "<html>Buy internet</html>", "unreadable"],
  [401, "<html>Proxy login</html>", "lost"],
  [429, "Too many requests", "lost"],
  [500, "<h1>Error</h1>", "lost"],
  [502, '{"message":"Bad gateway"}', "lost"],
])("a page in the place of the backend is no answer: %s %s", async (status, page, kind) => {
  const { channel } = await connectThrough(status, page);
  expect(await channel.send(lunch)).toMatchObject({
    failure: { message: `bxl.connection.${kind}`, unreachable: true },
  });
});
test("a backend that is down for maintenance has refused nothing, and the user reads its words", async () => {
  const { channel } = await connectThrough(503, '{"failure":{"message":"Back at 14:00"}}');
  const failure = { message: "Back at 14:00", unreachable: true, code: 503 };
  expect(await channel.send(lunch)).toEqual({ failure });
});
test.each(["<html>Request Entity Too Large</html>", '{"failure":{"message":"Too long"}}'])(
  "what is too long for a server is refused, whoever says so, and logged once: %s",
  async (page) => {
    const { channel, log } = await connectThrough(413, page);
    for (const _ of ["once", "again"])
      expect(await channel.send(lunch)).toEqual({
        failure: { message: "bxl.connection.tooLong", code: 413 },
      });
    expect(log.mock.calls).toEqual([[expect.stringMatching("ResourceApi.startBreak .*: 413")]]);
  },
);
/** Something in front of the backend answers everything itself. */
async function connectThrough(status: number, page: string) {
  const portal = createServer((_, response) => response.writeHead(status).end(page));
  await new Promise<void>((listening) => portal.listen(0, listening));
  opened.push(portal);
  return connect(`http://localhost:${(portal.address() as AddressInfo).port}`);
}

/** A line that carries nothing, and a clock that is moved by hand. */
function silentLine(carries: (text: string) => boolean) {
  vi.useFakeTimers();
  opened.push({ close: vi.useRealTimers });
  const onMoves: (() => void)[] = [];
  const { channel } = connect("", {
    clock: systemClock,
    timeLimit: undefined,
    post: (_, { body, signal, onMove }) => {
      onMoves.push(onMove);
      if (carries(body)) return Promise.resolve({ status: 200, text: async () => '{"answer":1}' });
      return new Promise((_, fail) => signal.addEventListener("abort", fail));
    },
  });
  let over: unknown;
  const ask = (request: BackendRequest<unknown>) =>
    void channel.send(request).then((outcome) => {
      over = outcome;
    });
  const pass = async (seconds: number) => {
    await vi.advanceTimersByTimeAsync(seconds * 1000);
    return !!over;
  };
  return { ask, pass, move: () => onMoves[0]!() };
}

test("a line that carries nothing is found out in ten seconds; while the backend answers others, it has thirty", async () => {
  const dead = silentLine(() => false);
  dead.ask(lunch);
  expect([await dead.pass(9), await dead.pass(1)]).toEqual([false, true]);
  const busy = silentLine((text) => text.includes("connectionCheck"));
  busy.ask(lunch);
  expect([await busy.pass(29), await busy.pass(1)]).toEqual([false, true]);
});

test("photos take their time while they move, and as long again in the buffers of a weak line", async () => {
  const { ask, pass, move } = silentLine((text) => text.includes("connectionCheck"));
  ask(
    DamageApi.saveDamage({
      key: "1",
      damage: { key: "", released: false, photos: [photo(2_000_000)] },
    }),
  );
  for (const _ of [1, 2, 3]) {
    expect(await pass(20)).toBe(false);
    move();
  }
  expect([await pass(129), await pass(1)]).toEqual([false, true]);
});
const photo = (size: number) => ({ imageCode: "A".repeat(size) }) as never;

test("a device that is gone in the middle of a request does no harm", async () => {
  const { url } = await open();
  const { channel } = connect(url);
  const device = openSocket(Number(new URL(url).port), "localhost");
  device.write("POST /cmd HTTP/1.1\r\nHost: yard\r\nContent-Length: 99\r\n\r\n{", () =>
    device.destroy(),
  );
  await new Promise((gone) => device.on("close", gone));
  expect(await channel.send(signIn())).toHaveProperty("answer");
});

test("a command with an id is carried out once, however often it is sent", async () => {
  const { url, yard } = await open();
  const { channel } = connect(url);
  const damage = { key: "", remark: "Dent", released: false };
  const save = DamageApi.saveDamage({ key: "WTARV000000000002", damage });
  const request = { ...save, commandId: "7" };
  // Not carried out before the sign-in, so it still may be.
  expect(await channel.send(request)).toMatchObject({ failure: { code: 401 } });
  await channel.send(signIn("checker"));
  yard.next(DamageApi.saveDamage).losesAnswer();
  expect(await channel.send(request)).toMatchObject({ failure: { unreachable: true } });
  expect(await channel.send(request)).toMatchObject({ answer: { damageKey: expect.any(String) } });
  expect(yard.terminal.units[1]!.damages).toHaveLength(1);
});

test("an answer with an error is a failure, unless its caller judges it", async () => {
  const { url } = await open();
  const { channel } = connect(url);
  await channel.send(signIn("chief"));
  const prioritize = ResourceApi.prioritizeOrder({ key: "nothing" });
  const message = "No order fits nothing";
  expect(await channel.send(prioritize)).toEqual({ failure: { message } });
  expect(await channel.send(answeredAsIs(prioritize))).toEqual({
    answer: { responsetype: "ERROR", message },
  });
});

test("updates come back by themselves, and what was missed counts as one", async () => {
  const { url, yard, close } = await open();
  const { channel, onConnection, onUpdate } = connect(url, { transport: "websocket" });
  await channel.send(signIn());
  await channel.send(workWith("TRK-1"));
  await eventually(() => expect(yard.devices).toBe(2));

  await channel.send(ResourceApi.setContext({ contextRequest: { position: "B1" } }));
  await channel.send(lunch);
  expect(onUpdate).not.toHaveBeenCalled();
  yard.change(({ orders }) => {
    orders[1]!.resource = "TRK-1";
    orders[1]!.status = "assigned";
  });
  await eventually(() => expect(onUpdate.mock.calls).toEqual([["RESOURCEINFORMATION", "TRK-1"]]));

  await close();
  await eventually(() => expect(onConnection.mock.calls).toEqual([[false]]));
  await open(Number(new URL(url).port), yard);
  await eventually(() => expect(onConnection.mock.calls).toEqual([[false], [true]]));
  await eventually(() => expect(onUpdate.mock.calls.slice(1)).toEqual([["RESOURCEINFORMATION"]]));
  expect(await channel.send(ResourceApi.getBreakReasons({}))).toHaveProperty("answer");
});

test("after a lost connection updates come over a new socket: the old one may be dead without a word", async () => {
  const { url, yard } = await open();
  const { channel, options, onUpdate } = connect(url);
  await channel.send(signIn());
  await eventually(() => expect(yard.devices).toBe(1));
  options.post = async () => {
    options.post = fetch;
    throw new Error("no reception");
  };
  expect(await channel.send(ResourceApi.getBreakReasons({}))).toHaveProperty("failure");
  await eventually(() => expect(onUpdate).toHaveBeenCalledWith("RESOURCEINFORMATION"));
  await eventually(() => expect(yard.devices).toBe(1));
});

test.each(["getBreakReasons", "getBreakReasons connectionCheck"])(
  "while %s can't get through, and the rest does, not everything is read again each time",
  async (lost) => {
    vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout", "performance"] });
    opened.push({ close: vi.useRealTimers });
    const sockets: EventTarget[] = [];
    class Socket extends EventTarget {
      constructor() {
        super();
        sockets.push(this);
        setTimeout(() => this.dispatchEvent(new Event("open")), 10);
      }
      send() {}
      close() {}
    }
    const { channel, onConnection, onUpdate } = connect("", {
      clock: systemClock,
      Socket: Socket as unknown as SocketClass,
      async post(_, { body }) {
        if (lost.includes(JSON.parse(body).operation)) throw new Error("cut off");
        return { status: 200, text: async () => '{"answer":{"sessionId":"1"}}' };
      },
    });
    await channel.send(signIn());
    const readLost = () => void channel.send(ResourceApi.getBreakReasons({}));
    const readAll = () => {
      readLost();
      void channel.send(ResourceApi.getResourceProfiles({ userrole: "", resource: "" }));
    };
    onUpdate.mockImplementation(readAll);
    onConnection.mockImplementation((isConnected) => isConnected && readLost());
    readAll();
    await vi.advanceTimersByTimeAsync(100);
    expect(onUpdate).toHaveBeenCalledOnce(); // the socket may have died with the first
    await vi.advanceTimersByTimeAsync(300_000);
    expect(onUpdate.mock.calls.length).toBeLessThan(20);
    if (!lost.includes("connectionCheck")) expect(onConnection).not.toHaveBeenCalled();
  },
);

test("passwords and session ids are in no address, log or answer", async () => {
  const { url, yard } = await open();
  const addresses: string[] = [];
  const { channel } = connect(url, {
    post: (address, request) => {
      addresses.push(address);
      return fetch(address, request);
    },
    Socket: class extends WebSocket {
      constructor(address: string) {
        super(address);
        addresses.push(address);
      }
    } as unknown as SocketClass,
  });
  const signedIn = await channel.send(signIn());
  await channel.send(ResourceApi.getBreakReasons({}));
  const everything = JSON.stringify([addresses, yard.log, signedIn]);
  expect(addresses).toHaveLength(3);
  expect(everything).not.toContain("secret");
  expect(everything).not.toContain(yard.sessions[0]!.id);
});
