import type { BackendRequest, Outcome } from "../backend/request.ts";

/** An answer that refuses, or, `unreachable`, none at all. */
export class Refusal {
  constructor(
    readonly message?: string,
    readonly unreachable?: boolean,
  ) {}
}

/** Answers by the name of the operation: a record, or a function of the request. */
export class ScriptedBackend {
  readonly log: { operation: string; record: unknown; commandId?: string }[] = [];
  readonly #held = new Map<string, (() => void)[]>();
  constructor(readonly answers: Record<string, unknown> = {}) {}

  send = async (request: BackendRequest<unknown>): Promise<Outcome<unknown>> => {
    const { operation, record, commandId } = request;
    this.log.push({ operation, record, commandId });
    const held = this.#held.get(operation);
    if (held) await new Promise<void>((go) => held.push(go));
    if (!(operation in this.answers)) throw new Error(`Nobody plays ${operation}`);
    const given = this.answers[operation];
    const answer = typeof given === "function" ? given(record) : given;
    if (answer instanceof Refusal) return { failure: { ...answer } };
    return { answer: answer ?? null };
  };
  /** Keeps the answers back until `release`. */
  hold(operation: string) {
    this.#held.set(operation, []);
  }
  release(operation: string) {
    const held = this.#held.get(operation) ?? [];
    this.#held.delete(operation);
    for (const go of held) go();
  }
  /** The records that went out with an operation. */
  sent(operation: string) {
    return this.log.filter((one) => one.operation === operation).map(({ record }) => record);
  }
  /** Taken out by reading. */
  get operations() {
    return this.log.splice(0).map(({ operation }) => operation);
  }
}
