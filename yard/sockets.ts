import type { IncomingMessage } from "node:http";
import type { Duplex } from "node:stream";
import { type WebSocket, WebSocketServer } from "ws";
import { unknownSession } from "#platform/backend/standing-socket.ts";
import type { Session } from "./desk.ts";
import { pathOf } from "./http.ts";
import { longestMessage, longestOfStranger, readRecord, replyTo } from "./replies.ts";
import type { Yard } from "./yard.ts";

/** Milliseconds for naming a session. */
const patience = 10_000;
/** Milliseconds. Proxies, firewalls and radio networks drop what is silent for a minute. */
const heartbeat = 30_000;

type Serve = (yard: Yard, socket: WebSocket, session: Session) => void;

const serveCommands: Serve = (yard, socket, session) => {
  const leave = yard.attach(session, { signedOut: () => socket.close(unknownSession) });
  socket.on("close", leave);
  socket.on("message", async (text) => {
    const reply = await replyTo(yard, String(text), session.id);
    if (reply) socket.send(reply.text);
    else socket.terminate();
  });
};

const servePushes: Serve = (yard, socket, session) => {
  const leave = yard.attach(session, {
    updated: (entity, id) => socket.send(JSON.stringify({ entity, id })),
    signedOut: () => socket.close(unknownSession),
  });
  socket.on("close", leave);
};

const served = new Map([
  ["/cmd", serveCommands],
  ["/push", servePushes],
]);

/** Takes the sockets of commands and updates, and tells whether it did. */
export function answerSockets(yard: Yard) {
  const server = new WebSocketServer({ noServer: true, maxPayload: longestMessage });
  return (request: IncomingMessage, wire: Duplex, head: Buffer) => {
    const serve = served.get(pathOf(request).replace(/\/$/, ""));
    if (!serve) return false;
    server.handleUpgrade(request, wire, head, (socket) => {
      socket.on("error", () => socket.terminate());
      const beat = setInterval(() => socket.ping(), heartbeat);
      socket.on("close", () => clearInterval(beat));
      welcome(yard, socket, wire, (session) => serve(yard, socket, session));
    });
    return true;
  };
}

/** The first message names the session. Until then nothing long is taken, and nobody is waited for. */
function welcome(yard: Yard, socket: WebSocket, wire: Duplex, enter: (session: Session) => void) {
  let isStranger = true;
  let length = 0;
  const late = setTimeout(() => socket.terminate(), patience);
  socket.on("close", () => clearTimeout(late));
  wire.on("data", (part) => {
    length += part.length;
    if (isStranger && length > longestOfStranger) socket.terminate();
  });
  socket.once("message", (text) => {
    clearTimeout(late);
    const session = yard.sessionOf(readRecord(String(text))["session"]);
    if (!session) return socket.close(unknownSession);
    isStranger = false;
    enter(session);
  });
}
