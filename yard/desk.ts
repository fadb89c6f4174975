import type { Operation } from "#platform/backend/request.ts";
import type { DateTime } from "#services/basics.ts";
import type { Person, Terminal, WorkResource } from "./terminal.ts";

export interface Session {
  id: string;
  person: Person;
  /** Once it was chosen. */
  role?: string;
  resource?: string;
  /** Which build the user holds in his hands. */
  app?: string;
}

/** What an operation finds when it is called. */
export interface Desk {
  terminal: Terminal;
  session: Session;
  /** The resource that the user works as. */
  resource?: WorkResource;
  now: DateTime;
}

/** Some or all operations of a service, with the records that the app sends and reads. */
export type Handlers<Service> = {
  [Name in keyof Service]?: Service[Name] extends Operation<infer Asked, infer Answer>
    ? (asked: Asked, desk: Desk) => Answer
    : never;
};

/** What an operation is asked. */
export type Asked<Asks> = Asks extends Operation<infer Request, unknown> ? Request : never;

/** The command was not carried out, for this reason. */
export class Refusal extends Error {
  constructor(
    message: string,
    readonly code?: number | string,
    /** Of the answer to a POST. */
    readonly status = 400,
  ) {
    super(message);
  }
}
export function refuse(message: string, code?: number | string): never {
  throw new Refusal(message, code);
}

/** For want of a right. Over a socket the code alone tells so. */
export function forbid(message: string): never {
  throw new Refusal(message, 403, 403);
}

export function findByKey<Item extends { key: string }>(items: Item[], key: string, what: string) {
  return items.find((item) => item.key === key) ?? refuse(`${what} ${key} is unknown`);
}
export function findByCode<Item extends { code: string }>(
  items: Item[],
  code: string,
  what: string,
) {
  return items.find((item) => item.code === code) ?? refuse(`${what} ${code} is unknown`);
}

export const workedResource = ({ resource }: Desk) =>
  resource ?? refuse("You are not logged in with a resource");

export const newKey = (terminal: Terminal) => String(++terminal.lastKey);
