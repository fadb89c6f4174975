// The form in which requests and answers travel. A backend that speaks another one is fitted here.
import { isSearch, maySpeak, onlyReads } from "./order.ts";
import type { BackendRequest, Failure, Outcome } from "./request.ts";

export interface Message {
  service: string;
  operation: string;
  request: unknown;
  /** The backend carries out a command with the same id once, however often it comes. */
  commandId?: string;
  /** Who has given it, when that is not the user who is signed in. */
  user?: string;
  /** Seconds since he has: what others have done meanwhile is newer. */
  age?: number;
}
export type Reply = Outcome<unknown>;

export const messageOf = ({
  service,
  operation,
  record,
  commandId,
  user,
  age,
}: BackendRequest<unknown>): Message => ({
  service,
  operation,
  request: record,
  commandId,
  user,
  age,
});

const signedOutCode = 401;
const forbiddenCode = 403;
const tooLongCode = 413;
/** Too many requests, or a server that is away for a while: nobody has looked at the command, whatever comes with it. */
const notNowCodes: unknown[] = [429, 502, 503, 504];

/** Each way of not getting an answer has its own sentence. */
export const failures = {
  late: { message: "bxl.connection.late", unreachable: true },
  lost: { message: "bxl.connection.lost", unreachable: true },
  unreadable: { message: "bxl.connection.unreadable", unreachable: true },
  /** What reads the answer belongs to a release that the server no longer has. */
  outdated: { message: "bxl.appRenewed", unreachable: true },
  signedOut: { message: "bxl.connection.signedOut", code: signedOutCode },
  signInRefused: { message: "bxl.connection.signInRefused" },
  tooLong: { message: "bxl.connection.tooLong", code: tooLongCode },
} satisfies Record<string, Failure>;

/** The backend knows no such session. */
export const isSignedOut = (reply: Reply) =>
  "failure" in reply && reply.failure === failures.signedOut;

/** Nobody knows whether it was carried out, or nobody has looked at it: it may go out again. */
export const isUnanswered = (outcome: Outcome<unknown>) =>
  isSignedOut(outcome) || ("failure" in outcome && !!outcome.failure.unreachable);

/**
 * Only a record with an `answer` or a `failure` comes from the backend. Whatever else arrives, a page that says "500" or
 * asks for a login, comes from something in front of it: the command may never have got there. What is too long for one
 * of them stays so, however often it is sent, and is refused by whoever says it.
 * Over a socket there is no `status`, and the code of the failure tells the same.
 */
export function replyOf(reply: ReturnType<typeof parse>, status?: number): Reply {
  const { message, code } = (reply?.["failure"] ?? {}) as Failure;
  const kind = status ?? code;
  if (reply && kind === signedOutCode) return { failure: failures.signedOut };
  if (kind === tooLongCode) return { failure: failures.tooLong };
  // Until when it is down, only the backend knows.
  if (notNowCodes.includes(kind))
    return { failure: { ...failures.lost, ...(message && { message }), code: kind as number } };
  if (reply && "answer" in reply) return { answer: reply["answer"] };
  if (reply && "failure" in reply)
    return { failure: { message, code, ...(kind === forbiddenCode && { forbidden: true }) } };
  const failure = status && status >= 400 ? failures.lost : failures.unreadable;
  return { failure: { ...failure, code: status } };
}

export const readReply = (text: string, status?: number): Reply => replyOf(parse(text), status);

/** The record that a text holds; nothing when it holds another thing. */
export function parse(text: unknown): Record<string, unknown> | undefined {
  try {
    const value: unknown = JSON.parse(String(text));
    return value && typeof value === "object" ? (value as Record<string, unknown>) : undefined;
  } catch {
    return undefined;
  }
}

/** A command that the backend answers with an error has failed, unless its caller judges that. */
export function judge({ answersAsIs }: BackendRequest<unknown>, outcome: Outcome<unknown>) {
  if (answersAsIs || !("answer" in outcome)) return outcome;
  const { responsetype, message, code } = (outcome.answer ?? {}) as Record<string, unknown>;
  if (responsetype !== "ERROR") return outcome;
  return { failure: { message, code } as Failure };
}

/** A search that was refused has not found that there is nothing: what shows its result keeps what it has. */
export function withRefusedSearch(
  request: BackendRequest<unknown>,
  outcome: Outcome<unknown>,
): Outcome<unknown> {
  if (!isSearch(request) || !("answer" in outcome)) return outcome;
  const { code, message, handlingUnits } = (outcome.answer ?? {}) as Record<string, unknown>;
  const isRefused = typeof code === "number" && code > 299 && !(handlingUnits as unknown[])?.length;
  return isRefused ? { failure: { message, code } as Failure } : outcome;
}

/**
 * Whoever has carried out a command says more than a sentence: words alone tell why it was not done. A caller that judges
 * the answer itself finds that there.
 */
export function withRefusalInWords(
  request: BackendRequest<unknown>,
  outcome: Outcome<unknown>,
): Outcome<unknown> {
  if (onlyReads(request) || maySpeak(request) || !("answer" in outcome)) return outcome;
  const { message, ...others } = (outcome.answer ?? {}) as Record<string, unknown>;
  const saysMore = Object.values(others)
    .flat()
    .some((one) => one !== undefined && one !== null);
  if (!message || typeof message !== "string" || saysMore) return outcome;
  return request.answersAsIs
    ? { answer: { responsetype: "ERROR", message } }
    : { failure: { message } };
}
