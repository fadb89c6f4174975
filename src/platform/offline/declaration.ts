// What a use case declares so that it can go on without a connection, and the answers that stand in for the backend.
import {
  type BackendRequest,
  isRequest,
  type Operation,
  resolveRecord,
} from "../backend/request.ts";
import type { CreatedKey } from "./command-store.ts";
import { at, withMember } from "./made-keys.ts";

type Answers<Sources> = {
  -readonly [Index in keyof Sources]: Sources[Index] extends BackendRequest<infer Answer>
    ? Answer | undefined
    : never;
};
type Requests = readonly BackendRequest<unknown>[];

/** What is read beforehand and answers while there is no connection. */
export interface OfflineSource {
  readonly operation: Operation<never, unknown>;
  skipPreload?: boolean;
  dataSources?: Requests;
  transformation?(asked: never, ...contents: never[]): unknown;
  actionTransformer?: readonly [
    Operation<never, unknown>,
    (saved: never, asked: never, answer: never) => unknown,
  ];
}
/** A command that is simulated while there is no connection, and kept for later. */
export interface OfflineAction {
  readonly operation: Operation<never, unknown>;
  dataSources?: Requests;
  queue?: boolean;
  simulate(asked: never, ...contents: never[]): unknown;
  isHopeless?(answer: never): boolean;
  onAccepted?(asked: never, answer: never, ...contents: never[]): void;
  mapParameter?(asked: never, ...contents: never[]): unknown;
  createdKey?: CreatedKey;
  unit?(asked: never): string | undefined;
  isIndependent?: boolean;
}

/** For any record of the operation; each keeps an answer of its own. */
export const offlineSource = <
  Asked,
  Answer,
  const Sources extends Requests,
  Saved = never,
  Result = unknown,
>(
  operation: Operation<Asked, Answer>,
  options: {
    /** Not read at the start: `transformation` gives the first answer. */
    skipPreload?: boolean;
    dataSources?: Sources;
    transformation?(asked: Asked, ...contents: Answers<Sources>): NoInfer<Answer>;
    /** The answer after that command has run: its record, this source's record, the present answer. */
    actionTransformer?: readonly [
      Operation<Saved, Result>,
      (saved: Saved, asked: Asked, answer: Answer) => Answer,
    ];
  },
): OfflineSource => ({ operation: operation as never, ...options }) as OfflineSource;

export const offlineAction = <Asked, Answer, const Sources extends Requests>(
  operation: Operation<Asked, Answer>,
  options: {
    dataSources?: Sources;
    /** False for what only reads. */
    queue?: boolean;
    simulate(asked: Asked, ...contents: Answers<Sources>): NoInfer<Answer>;
    /** The device's answer is a refusal that nobody can change later: the command is not kept. */
    isHopeless?(answer: NoInfer<Answer>): boolean;
    /** The backend itself has carried it out: writes what the device is to know of it, should the connection go next. */
    onAccepted?(asked: Asked, answer: NoInfer<Answer>, ...contents: Answers<Sources>): void;
    /** Changes the copy that is kept. */
    mapParameter?(asked: Asked, ...contents: Answers<Sources>): Asked;
    createdKey?: { at: string; answeredAs: keyof NonNullable<Answer> & string };
    /** What a user knows the command by, should it be refused later. */
    unit?(asked: Asked): string | undefined;
    /** Of what was done to the same unit, it waits for nothing but the same deed: photos may take minutes. */
    isIndependent?: boolean;
  },
): OfflineAction => ({ operation: operation as never, ...options }) as OfflineAction;

export type Source = BackendRequest<unknown> | OfflineSource;

const named = ({ service, operation }: { service: string; operation: string }) =>
  `${service}.${operation}`;
const nameOf = (source: Source) => named(isRequest(source) ? source : source.operation);
/** Only written for what is read: commands may carry megabytes of photos. */
const exactly = (request: BackendRequest<unknown>) =>
  `${named(request)} ${JSON.stringify(resolveRecord(request.record))}`;

interface Known {
  asked: unknown;
  answer: unknown;
}

export class Declaration {
  /** By the exact question: live objects, which simulations may change. */
  readonly #known = new Map<string, Known>();
  constructor(
    readonly sources: readonly Source[],
    readonly actions: readonly OfflineAction[],
  ) {}

  get preloaded() {
    return this.sources.filter(isRequest);
  }
  actionOf(request: BackendRequest<unknown>) {
    return this.actions.find(({ operation }) => named(operation) === named(request));
  }
  sourceOf(request: BackendRequest<unknown>) {
    const sources = this.sources.filter((source) => nameOf(source) === named(request));
    return sources.find((source) => !isRequest(source) || exactly(source) === exactly(request));
  }

  note(request: BackendRequest<unknown>, answer: unknown) {
    this.#known.set(exactly(request), { asked: request.record, answer });
  }
  knows(request: BackendRequest<unknown>) {
    return this.#known.has(exactly(request));
  }
  /** The kept answer, or the one that can be made from others. */
  read(request: BackendRequest<unknown>): { answer: unknown } | undefined {
    const known = this.#known.get(exactly(request));
    if (known) return { answer: known.answer };
    const source = this.sourceOf(request);
    if (!source || isRequest(source) || !source.transformation) return undefined;
    const contents = this.#contents(source.dataSources);
    const answer = source.transformation(request.record as never, ...contents);
    this.note(request, answer);
    return { answer };
  }
  #contents(requests: Requests = []) {
    return requests.map((request) => {
      const known = this.#known.get(exactly(request));
      // "There is none" is an empty record, in which what is done here can be noted.
      if (known) known.answer ??= {};
      return known?.answer;
    }) as never[];
  }
  /** What was made of the others is made anew from them. */
  forgetMade() {
    const preloaded = new Set(this.preloaded.map(exactly));
    for (const question of this.#known.keys())
      if (!preloaded.has(question)) this.#known.delete(question);
  }

  /** The device's own answer to a command, and the record that the backend gets later. */
  simulate(action: OfflineAction, { record }: BackendRequest<unknown>) {
    const { createdKey, simulate, mapParameter } = action;
    const contents = this.#contents(action.dataSources);
    const hadKey = createdKey && at(record, createdKey.at);
    const answer = simulate(record as never, ...contents);
    const key = createdKey && at(record, createdKey.at);
    const copy = structuredClone(record) as never;
    return {
      answer,
      key,
      madeKey: hadKey ? undefined : key,
      record: mapParameter?.(copy, ...contents) ?? copy,
      unit: action.unit?.(record as never),
    };
  }
  /** The backend has carried the command out itself. */
  learn(action: OfflineAction, { record, ...request }: BackendRequest<unknown>, answer: unknown) {
    const { createdKey, onAccepted, dataSources } = action;
    onAccepted?.(record as never, answer as never, ...this.#contents(dataSources));
    const isNew = createdKey && !at(record, createdKey.at);
    const key = isNew && at(answer, createdKey.answeredAs);
    this.transform({ ...request, record: key ? withMember(record, createdKey!.at, key) : record });
  }
  /** What the command has changed in the answers of other sources. */
  transform(request: BackendRequest<unknown>) {
    for (const source of this.sources) {
      const [operation, change] = (!isRequest(source) && source.actionTransformer) || [];
      if (!operation || !change || named(operation) !== named(request)) continue;
      for (const [question, known] of this.#known) {
        if (!question.startsWith(`${nameOf(source)} `)) continue;
        const { asked, answer } = known;
        known.answer = change(request.record as never, asked as never, answer as never);
      }
    }
  }
}
