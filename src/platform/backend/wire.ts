// The form in which requests and answers travel. A backend that speaks another one is fitted here.
import type { BackendRequest, Failure, Outcome } from "./request.ts";

export interface Message {
  service: string;
  operation: string;
  request: unknown;
  /** The backend carries out a command with the same id once, however often it comes. */
  commandId?: string;
}
export type Reply = Outcome<unknown>;

export const messageOf = ({
  service,
  operation,
  record,
  commandId,
}: BackendRequest<unknown>): Message => ({ service, operation, request: record, commandId });

const signedOutCode = 401;

/** Each way of not getting an answer has its own sentence. */
export const failures = {
  late: { message: "bxl.connection.late", unreachable: true },
  lost: { message: "bxl.connection.lost", unreachable: true },
  unreadable: { message: "bxl.connection.unreadable", unreachable: true },
  signedOut: { message: "bxl.connection.signedOut", code: signedOutCode },
  signInRefused: { message: "bxl.connection.signInRefused" },
} satisfies Record<string, Failure>;

/** The backend knows no such session. */
export const isSignedOut = (reply: Reply) =>
  "failure" in reply && reply.failure === failures.signedOut;

/** Nobody knows whether it was carried out, or nobody has looked at it: it may go out again. */
export const isUnanswered = (outcome: Outcome<unknown>) =>
  isSignedOut(outcome) || ("failure" in outcome && !!outcome.failure.unreachable);

/** Over a socket there is no `status`, and the code of the failure tells that the session has ended. */
export function readReply(text: string, status?: number): Reply {
  const reply = parse(text);
  const { message, code } = (reply?.["failure"] ?? {}) as Failure;
  if ((status ?? code) === signedOutCode) return { failure: failures.signedOut };
  if (reply && "answer" in reply) return { answer: reply["answer"] };
  if (reply && "failure" in reply) return { failure: { message, code } };
  if (status === undefined) return { failure: failures.unreadable };
  // A gateway answers in the place of a backend that it cannot reach.
  if (status >= 502 && status <= 504) return { failure: failures.lost };
  return {
    failure: status >= 400 ? { message: failures.unreadable.message } : failures.unreadable,
  };
}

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
  if (String(responsetype).toUpperCase() !== "ERROR") return outcome;
  return { failure: { message, code } as Failure };
}
