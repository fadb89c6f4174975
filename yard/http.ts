import type { IncomingMessage, ServerResponse } from "node:http";
import { longestMessage, longestOfStranger, type Reply, refusal, replyTo } from "./replies.ts";
import { tile } from "./tiles.ts";
import type { Yard } from "./yard.ts";

/** Browsers ask before each request whether it is allowed, unless they are told for how long that holds. */
const secondsAllowed = 7_200;

/** Answers commands and map tiles; `next` gets the rest. */
export function answerHttp(yard: Yard) {
  return async (request: IncomingMessage, response: ServerResponse, next: () => void) => {
    const path = pathOf(request);
    if (path !== "/cmd" && !path.startsWith("/tiles/")) return next();
    // An installed app comes from elsewhere. No cookie is in play, so this opens nothing.
    response.setHeader("Access-Control-Allow-Origin", "*");
    if (path !== "/cmd") return sendTile(yard, path, response);
    if (request.method === "OPTIONS") {
      response.setHeader("Access-Control-Allow-Headers", "Authorization, Content-Type");
      response.setHeader("Access-Control-Max-Age", secondsAllowed);
      return response.writeHead(204).end();
    }
    if (request.method !== "POST") return send(response, refusal(405, "Use POST"));
    try {
      const reply = await answerCommand(yard, request);
      if (reply) send(response, reply);
      else request.socket.destroy();
    } catch {
      // The connection broke before it had said everything.
    }
  };
}

async function answerCommand(yard: Yard, request: IncomingMessage) {
  const session = request.headers.authorization?.replace(/^Bearer /, "");
  const isKnown = !!yard.sessionOf(session);
  const text = await textOf(request, isKnown ? longestMessage : longestOfStranger);
  if (text !== undefined) return replyTo(yard, text, session);
  return isKnown ? refusal(413, "Too long") : refusal(401, "Sign in first");
}

/** Hears out what is too long, or its sender would never hear the answer, but keeps none of it. */
async function textOf(request: IncomingMessage, longest: number) {
  const parts: Buffer[] = [];
  let length = 0;
  for await (const part of request) {
    length += part.length;
    if (length > longest) parts.length = 0;
    else parts.push(part);
  }
  return length > longest ? undefined : Buffer.concat(parts).toString();
}

function send(response: ServerResponse, { status, text }: Reply) {
  response.writeHead(status, { "Content-Type": "application/json", "Cache-Control": "no-store" });
  response.end(text);
}

export const pathOf = ({ url }: IncomingMessage) => (url ?? "/").replace(/\?.*/, "");

function sendTile(yard: Yard, path: string, response: ServerResponse) {
  const [zoom, x, y] = (path.match(/\d+/g) ?? []).map(Number);
  response.writeHead(200, { "Content-Type": "image/svg+xml", "Cache-Control": "max-age=3600" });
  response.end(tile(yard.terminal.positions, zoom ?? 0, x ?? 0, y ?? 0));
}
