// The yard on a port: commands by POST and over sockets, updates, and map tiles.
import type { IncomingMessage, ServerResponse } from "node:http";
import type { Duplex } from "node:stream";
import { type WebSocket, WebSocketServer } from "ws";
import { unknownSession } from "#platform/backend/standing-socket.ts";
import type { Message } from "#platform/backend/wire.ts";
import type { Session } from "./desk.ts";
import { tile } from "./tiles.ts";
import type { Yard } from "./yard.ts";

const longestBody = 50_000_000;

/** Answers what is meant for the yard; `next` gets the rest. */
export function answerHttp(yard: Yard) {
  return async (request: IncomingMessage, response: ServerResponse, next: () => void) => {
    const path = pathOf(request);
    if (path !== "/cmd" && !path.startsWith("/tiles/")) return next();
    // An installed app comes from elsewhere. No cookie is in play, so this opens nothing.
    response.setHeader("Access-Control-Allow-Origin", "*");
    if (path !== "/cmd") return sendTile(yard, path, response);
    if (request.method === "OPTIONS") {
      response.setHeader("Access-Control-Allow-Headers", "Authorization, Content-Type");
      return response.writeHead(204).end();
    }
    if (request.method !== "POST") return send(response, 405, { failure: { message: "Use POST" } });
    const body = await bodyOf(request).catch(() => undefined);
    if (body === undefined) return; // its connection broke before it had said everything
    const message = readMessage(body);
    if (!message?.service)
      return send(response, 400, {
        failure: { message: "Expected {service, operation, request} as JSON" },
      });
    const session = request.headers.authorization?.replace(/^Bearer /, "");
    const { status, ...reply } = await yard.answer(message, session).catch(broken);
    if ("lost" in reply) request.socket.destroy();
    else send(response, status, reply);
  };
}

const broken = () => ({ status: 400, failure: { message: "Not a command" } });

function send(response: ServerResponse, status: number, reply: unknown) {
  response.writeHead(status, { "Content-Type": "application/json", "Cache-Control": "no-store" });
  response.end(JSON.stringify(reply));
}

async function bodyOf(request: IncomingMessage) {
  const chunks: Buffer[] = [];
  let length = 0;
  for await (const chunk of request) {
    length += chunk.length;
    if (length > longestBody) return "";
    chunks.push(chunk);
  }
  return Buffer.concat(chunks).toString();
}

function readMessage(text: string): (Message & { id?: unknown; session?: string }) | undefined {
  try {
    const message = JSON.parse(text);
    return typeof message === "object" && message ? { request: {}, ...message } : undefined;
  } catch {
    return undefined;
  }
}

const pathOf = ({ url }: IncomingMessage) => (url ?? "/").replace(/\?.*/, "");

function sendTile(yard: Yard, path: string, response: ServerResponse) {
  const [zoom, x, y] = (path.match(/\d+/g) ?? []).map(Number);
  response.writeHead(200, { "Content-Type": "image/svg+xml", "Cache-Control": "max-age=3600" });
  response.end(tile(yard.terminal.positions, zoom ?? 0, x ?? 0, y ?? 0));
}

/** Takes the sockets of commands and updates, and tells whether it did. */
export function answerSockets(yard: Yard) {
  const server = new WebSocketServer({ noServer: true, maxPayload: longestBody });
  return (request: IncomingMessage, socket: Duplex, head: Buffer) => {
    const path = pathOf(request).replace(/\/$/, "");
    const serve = { "/cmd": serveCommands, "/push": servePushes }[path];
    if (!serve) return false;
    server.handleUpgrade(request, socket, head, (opened) => welcome(yard, opened, serve));
    return true;
  };
}

type Serve = (yard: Yard, socket: WebSocket, session: Session) => void;

/** The first message names the session. */
function welcome(yard: Yard, socket: WebSocket, serve: Serve) {
  socket.on("error", () => socket.terminate());
  socket.once("message", (text) => {
    const session = yard.sessionOf(readMessage(String(text))?.session);
    if (session) serve(yard, socket, session);
    else socket.close(unknownSession);
  });
}

const serveCommands: Serve = (yard, socket, session) => {
  const leave = yard.attach(session, { signedOut: () => socket.close(unknownSession) });
  socket.on("close", leave);
  socket.on("message", async (text) => {
    const message = readMessage(String(text));
    if (!message) return;
    const { status, ...reply } = await yard.answer(message, session.id).catch(broken);
    if ("lost" in reply) socket.terminate();
    else socket.send(JSON.stringify({ id: message.id, ...reply }));
  });
};

const servePushes: Serve = (yard, socket, session) => {
  const leave = yard.attach(session, {
    updated: (entity, id) => socket.send(JSON.stringify({ entity, id })),
    signedOut: () => socket.close(unknownSession),
  });
  socket.on("close", leave);
};
