// What comes over the wire, from whomever: read, handed to the yard, and its answer written.
import type { Message } from "#platform/backend/wire.ts";
import type { Yard } from "./yard.ts";

/** Bytes: a damage with all its photos. */
export const longestMessage = 50_000_000;
/** Whoever has no session can do nothing but name one, or sign in. */
export const longestOfStranger = 4_000;

export interface Reply {
  /** Of the answer to a POST. */
  status: number;
  text: string;
}
export const refusal = (status: number, message: string, id?: unknown): Reply => ({
  status,
  text: JSON.stringify({ id, failure: { message } }),
});

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === "object" && value !== null;

/** A member called `__proto__` would change what a record is as soon as somebody copies it. */
export function readRecord(text: string): Record<string, unknown> {
  try {
    const value = JSON.parse(text, (name, part) => (name === "__proto__" ? undefined : part));
    return isRecord(value) ? value : {};
  } catch {
    return {};
  }
}

const isTextOrMissing = (value: unknown) => value === undefined || typeof value === "string";
function messageIn({
  service,
  operation,
  request = {},
  commandId,
  user,
  age = 0,
}: Record<string, unknown>) {
  const isMessage =
    typeof service === "string" &&
    typeof operation === "string" &&
    isRecord(request) &&
    typeof age === "number" &&
    [commandId, user].every(isTextOrMissing);
  return isMessage ? ({ service, operation, request, commandId, user, age } as Message) : undefined;
}

/** Whatever the text holds, there is a reply to it; nothing when the connection is to break. */
export async function replyTo(
  yard: Yard,
  text: string,
  session: string | undefined,
): Promise<Reply | undefined> {
  const { id, ...record } = readRecord(text);
  const message = messageIn(record);
  if (!message) return refusal(400, "Expected {service, operation, request} as JSON", id);
  try {
    const { status, ...reply } = await yard.answer(message, session);
    return "lost" in reply ? undefined : { status, text: JSON.stringify({ id, ...reply }) };
  } catch {
    return refusal(400, "Nested too deeply", id);
  }
}
