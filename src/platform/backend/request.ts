import type { Unlisted } from "#services/spelling.ts";
import { isReadable, Readable, read, type Source } from "../models/readable.ts";

/** Models may stand for their values, at any depth. */
export type Sendable<T> =
  | T
  | Readable<T | undefined>
  | (T extends readonly (infer Item)[]
      ? readonly Sendable<Item>[]
      : T extends object
        ? { [Name in keyof T]: Sendable<T[Name]> }
        : never);

/** Describes what to ask; does nothing by itself. A value, a condition or a step sends it. */
export interface BackendRequest<Answer> {
  service: string;
  operation: string;
  record: unknown;
  /** Whole seconds from one answer to the next question. Less than one means "never". */
  interval?: number;
  /** Of a command that may have to be sent again: the backend carries it out once. */
  commandId?: string;
  /** Who gave it, when somebody else is signed in by now. */
  user?: string;
  /** Seconds that it has waited on the device. */
  age?: number;
  /** The caller judges `responsetype` and `message` itself. */
  answersAsIs?: boolean;
  readonly answers?: Answer;
}

export interface Operation<Asked, Answer> {
  (record: Sendable<Asked>, reloadInterval?: number): BackendRequest<Answer>;
  readonly service: string;
  readonly operation: string;
}

/** `unreachable`: no answer came, so nobody knows whether it was carried out. */
export interface Failure {
  message?: string;
  /** Some refusals are told apart by a name. */
  code?: number | string;
  unreachable?: boolean;
  /** The user who is signed in lacks the right. */
  forbidden?: boolean;
}
export type Outcome<Answer> =
  /** `unreachable`: the device has answered, because nobody else did. */
  { answer: Answer; unreachable?: boolean } | { failure: Failure };

/** Of an operation that asks for nothing. */
export type NoInput = Record<string, never>;

/**
 * Gets its name from the service that holds it, and the name tells a question from a command: see `onlyReads`. An enumeration
 * in its answer must be one that is straightened.
 */
/* @__NO_SIDE_EFFECTS__ */
export const operation = <Asked, Answer>() =>
  ({}) as [Unlisted<Answer>] extends [never] ? Operation<Asked, Answer> : Unlisted<Answer>;

/** Left out of a page that takes only an enumeration from its module. */
/* @__NO_SIDE_EFFECTS__ */
export function service<Operations extends Record<string, Operation<never, unknown>>>(
  name: string,
  operations: Operations,
): Operations {
  const named = Object.keys(operations).map((operation) => {
    const ask = (record: unknown, interval?: number) => ({
      service: name,
      operation,
      record,
      interval,
    });
    return [operation, Object.assign(ask, { service: name, operation })];
  });
  return Object.fromEntries(named) as Operations;
}

/** For a command whose caller tells the outcomes apart by `responsetype` or `message`. */
export const answeredAsIs = <Answer>(request: BackendRequest<Answer>): BackendRequest<Answer> => ({
  ...request,
  answersAsIs: true,
});

export const isRequest = (source: unknown): source is BackendRequest<unknown> =>
  typeof source === "object" && source !== null && "operation" in source && "record" in source;

/**
 * What the device adds to a command by itself: when, and where. The same command, given again, carries another one and is
 * still the same.
 */
export class Circumstance<T> extends Readable<T> {
  constructor(readonly source: Source<T>) {
    super();
  }
  get value() {
    return read(this.source);
  }
}
export const circumstance = <T>(source: Source<T>): Readable<T> => new Circumstance(source);

/** What goes out: values in the place of models, and no members without a value. */
export const resolveRecord = (record: unknown) => resolve(record, false);
/** The same without its circumstances. */
export const askedFor = (record: unknown) => resolve(record, true);

function resolve(part: unknown, leavesOut: boolean): unknown {
  if (leavesOut && part instanceof Circumstance) return undefined;
  if (isReadable(part)) return resolve(part.value, leavesOut);
  if (Array.isArray(part)) return part.map((one) => resolve(one, leavesOut));
  if (!part || Object.getPrototypeOf(part) !== Object.prototype) return part;
  const members = Object.entries(part)
    .map(([name, value]) => [name, resolve(value, leavesOut)] as const)
    .filter(([, value]) => value !== undefined);
  return Object.fromEntries(members);
}
