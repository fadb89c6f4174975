import type { BackendRequest } from "../backend/request.ts";
import type { CreatedKey } from "./command-store.ts";

/** Longer texts are photos, not keys. */
const longestKey = 100;

/** Keys that the device has made for what it created without a connection, and the real ones once they are known. */
export class MadeKeys {
  #real = new Map<string, string | undefined>();

  get areNone() {
    return !this.#real.size;
  }
  has(key: string | undefined) {
    return this.#real.has(key as string);
  }
  load(keys: readonly [made: string, real: string | undefined][]) {
    this.#real = new Map(keys);
  }
  add(made: string) {
    if (!this.#real.has(made)) this.#real.set(made, undefined);
  }

  /** The real key in the place of the device's own. What has none yet is sent as new. */
  inPlace<Request extends BackendRequest<unknown>>(
    request: Request,
    created?: CreatedKey,
  ): Request {
    if (!this.#real.size) return request;
    const made = created && at(request.record, created.at);
    const isNew = made !== undefined && this.#real.has(made) && !this.#real.get(made);
    const record = isNew ? withMember(request.record, created!.at, undefined) : request.record;
    return { ...request, record: this.#translate(record) };
  }
  #translate(part: unknown): unknown {
    if (typeof part === "string") return part.length > longestKey ? part : this.realOf(part);
    if (Array.isArray(part)) return part.map((one) => this.#translate(one));
    if (!part || typeof part !== "object") return part;
    return Object.fromEntries(
      Object.entries(part).map(([name, value]) => [name, this.#translate(value)]),
    );
  }
  /** Those of the device's own for which the backend has told none yet. */
  openIn(record: unknown): string[] {
    const isOpen = (key: string) => this.#real.has(key) && !this.#real.get(key);
    return this.#real.size ? keysIn(record).filter(isOpen) : [];
  }
  realOf(key: string): string {
    return this.#real.get(key) ?? key;
  }

  /** What the answer tells of a key that the device has made; nothing when that is known, or no key of ours. */
  learn(made: string | undefined, created: CreatedKey | undefined, answer: unknown) {
    if (made === undefined || !this.#real.has(made) || this.#real.get(made)) return undefined;
    const real = created && at(answer, created.answeredAs);
    if (!real) return undefined;
    this.#real.set(made, real);
    return [made, real] satisfies [string, string];
  }
}

/** Every text that may be a key. */
export function keysIn(part: unknown): string[] {
  if (typeof part === "string") return part.length > longestKey ? [] : [part];
  return part && typeof part === "object" ? Object.values(part).flatMap(keysIn) : [];
}
/** The text at a path such as "damage.damageKey". */
export function at(record: unknown, path: string): string | undefined {
  let part = record;
  for (const name of path.split(".")) part = (part as Record<string, unknown> | null)?.[name];
  return part ? String(part) : undefined;
}
/** A copy with another value at the path; without one the member is gone. */
export function withMember(record: unknown, path: string, value: unknown): unknown {
  const [name = "", ...rest] = path.split(".");
  const { [name]: member, ...others } = record as Record<string, unknown>;
  if (rest.length) return { ...others, [name]: withMember(member, rest.join("."), value) };
  return value === undefined ? others : { ...others, [name]: value };
}
