import { connect } from "node:net";
import { afterAll, beforeAll, expect, test } from "vitest";
import { WebSocket } from "ws";
import { serve } from "./serve.ts";
import { Yard } from "./yard.ts";

const yard = new Yard({ password: "secret" });
let served: Awaited<ReturnType<typeof serve>>;
beforeAll(async () => {
  served = await serve({ port: 0, pages: "none", yard, isQuiet: true });
});
afterAll(() => served.close());

const post = async (body: string, session?: string) => {
  const headers = session ? { Authorization: `Bearer ${session}` } : undefined;
  const response = await fetch(`${served.url}/cmd`, { method: "POST", headers, body });
  return { status: response.status, ...(await response.json()) };
};
const login = (request: unknown) =>
  `{"service":"LoginApi","operation":"login","request":${request}}`;
const brackets = (depth: number) => "[".repeat(depth) + "]".repeat(depth);

test.each([
  ["a command", '{"service":"ResourceApi","operation":"callOrder"}', 401],
  ["with a command id", '{"service":"ResourceApi","operation":"callOrder","commandId":"1"}', 401],
  ["named after a method", '{"service":"constructor","operation":"__proto__"}', 401],
  ["no texts", '{"service":{"toString":1,"valueOf":1},"operation":"x"}', 400],
  ["no record", "[]", 400],
  ["nothing", "", 400],
  ["longer than a sign-in", login(`"${"x".repeat(5_000_000)}"`), 401],
  ["nested brackets", login(brackets(1500)), 403],
  ["a wrong password", login('{"request":{"userName":"chief","password":{}}}'), 403],
  ["a prototype", login('{"request":{"__proto__":{"userName":"chief"}}}'), 403],
])("a stranger's post is refused and leaves nothing behind: %s", async (_, body, status) => {
  expect(await post(body)).toMatchObject({ status, failure: {} });
  expect([yard.log, yard.sessions]).toEqual([[], []]);
});

/** What the server says to a request in these very words, until it hangs up. */
const say = (words: string) =>
  new Promise<string>((heard) => {
    let answer = "";
    const socket = connect(Number(new URL(served.url).port), "127.0.0.1", () =>
      socket.write(words),
    );
    socket.on("data", (part) => {
      answer += part;
    });
    socket.on("close", () => heard(answer));
    socket.on("error", () => {});
  });
const upgrade = "Connection: Upgrade\r\nUpgrade: websocket\r\n";

test.each([
  ["no key", `GET /cmd HTTP/1.1\r\nHost: x\r\n${upgrade}\r\n`, /^HTTP\/1.1 400/],
  ["elsewhere", `GET /constructor HTTP/1.1\r\nHost: x\r\n${upgrade}\r\n`, /^$/],
  [
    "no socket at all",
    "GET /cmd HTTP/1.1\r\nHost: x\r\nUpgrade: h2c\r\nConnection: Upgrade\r\n\r\n",
    /^HTTP\/1.1 400/,
  ],
  ["no HTTP", "\0\x01\x02 hello\r\n\r\n", /^HTTP\/1.1 400/],
])("an odd request for a socket is turned down: %s", async (_, words, answer) => {
  expect(await say(words)).toMatch(answer);
});

test.each([
  ["an unknown session", '{"session":"__proto__"}', 4401],
  ["a command", '{"service":"LoginApi","operation":"login","request":{}}', 4401],
  ["more than a session is long", "x".repeat(100_000), 1006],
])("a socket that does not name its session is closed: %s", async (_, first, code) => {
  for (const path of ["/cmd", "/push"]) {
    const socket = new WebSocket(served.url.replace("http", "ws") + path);
    socket.on("open", () => socket.send(first));
    expect(await new Promise((closed) => socket.on("close", closed))).toBe(code);
  }
  expect(yard.devices).toBe(0);
});

test("what a user sends is answered, too, whatever it is, and long photos get through", async () => {
  const { id } = yard.signIn("chief");
  const save = (damage: string) =>
    `{"service":"DamageApi","operation":"saveDamage","request":{"key":"WTARV000000000001","damage":${damage}}}`;
  expect(await post(save(brackets(100_000)), id)).toMatchObject({ status: 400 });
  expect(await post(save("null"), id)).toMatchObject({ status: 500 });
  const photo = `{"key":"","photos":[{"content":"${"x".repeat(5_000_000)}"}]}`;
  expect(await post(save(photo), id)).toMatchObject({ status: 200 });
  expect(await post(save(photo), "an ended session")).toMatchObject({ status: 401 });
});
