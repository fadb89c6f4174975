import { type Signal, signal } from "@preact/signals-core";
import { turn } from "../actions/runs.ts";
import { type LoadState, Readable } from "./readable.ts";

/** A value that dialogs read, write, bind and observe. A write has run its observers when it returns. */
export interface DataModel<T> extends Readable<T> {
  value: T;
  /** A member as a model of its own; writing it puts a changed copy of the record here. */
  member<Name extends keyof NonNullable<T>>(
    name: Name,
  ): DataModel<NonNullable<T>[Name] | (T extends null | undefined ? undefined : never)>;
}

/** Whatever its value is. */
export type AnyModel = DataModel<never> | DataModel<unknown>;

/** A "write" counts when the value differs, an "answer" always, a "quiet" change never. */
export type Change = "write" | "answer" | "quiet";
export interface Listener {
  hear(change: Change): void;
  /** False when it only passes the value on to somebody who does not react. */
  reacts(): boolean;
  /** A load has failed without ever having answered: nobody needs to wait for it. */
  givesUp?(): void;
}

export abstract class Model<T> extends Readable<T> implements DataModel<T> {
  abstract override value: T;
  /** Reads without following, and without starting a load. */
  abstract peek(): T;
  abstract listen(listener: Listener): () => void;
  /** Requests and timers run while somebody holds, shows or observes them. */
  abstract keep(): () => void;
  /** Loads again where there is something to load; tells whether an answer has come. */
  abstract reload(): Promise<boolean>;
  /** True when an action may read the value now, else what it has to wait for. */
  abstract ready(): true | Promise<boolean>;
  /** Takes a changed copy of its record. A request that fills it goes on. */
  abstract amend(next: T): void;
  /** Lets the answers of `live` flow in until the next write. */
  abstract feed(live: Cell<T>): void;
  /** The cell behind names, members and feeds. */
  abstract readonly origin: Cell<unknown>;
  /** What it holds when a dialog opens counts as a first change. */
  abstract readonly isFed: boolean;
  abstract readonly hasAnswer: boolean;
  /** Tells apart two answers with the same value. */
  abstract readonly stamp: number;

  readonly #members = new Map<PropertyKey, Part<T, unknown>>();
  /** One model for each name, whoever asks: a view that is built again reports to the same one. */
  member<Name extends keyof NonNullable<T>>(name: Name) {
    const known = this.#members.get(name);
    if (known) return known as never;
    const part = new Part<T, unknown>(
      this,
      (record) => (record as Record<PropertyKey, unknown> | null | undefined)?.[name],
      (record, value) =>
        (Array.isArray(record)
          ? Object.assign([...record], { [name]: value })
          : { ...record, [name]: value }) as T,
    );
    this.#members.set(name, part);
    return part as never;
  }
}

export const isModel = (part: unknown): part is Model<unknown> => part instanceof Model;

export const isTimer = (model: unknown) => isModel(model) && model.origin.isTimer;

let stamps = 0;

/** Holds a value and those who listen to it. */
export class Cell<T> extends Model<T> {
  readonly #value: Signal<T>;
  #listeners: readonly Listener[] = [];
  #changes = 0;
  readonly #feed = signal<{ live: Cell<T>; end(): void } | undefined>(undefined);
  /** What was asked to get this value; nothing for what was written. */
  question?: string;
  stamp = 0;
  hasAnswer = true;
  /** It changes by itself, with time. */
  readonly isTimer: boolean = false;

  constructor(
    value: T,
    /** Given by the layer: rights, flags, answers. */
    readonly isGiven = false,
  ) {
    super();
    this.#value = signal(value);
  }

  get value(): T {
    return this.#value.value;
  }
  set value(next: T) {
    this.endFeed();
    this.put(next, "write");
  }
  peek() {
    return this.#value.peek();
  }
  amend(next: T) {
    (this.#feed.peek()?.live ?? this).outdate();
    this.put(next, "write", this.question);
  }
  /** The answer that is on its way knows nothing of what is written now. */
  protected outdate() {}

  put(next: T, change: Change, question?: string) {
    if (change === "write" && next === this.#value.peek()) return;
    turn(() => {
      if (change === "answer") this.stamp = ++stamps;
      this.hasAnswer = change !== "quiet";
      this.question = question;
      this.#value.value = next;
      const mine = ++this.#changes;
      for (const listener of this.#listeners) {
        if (this.#changes !== mine) return; // a listener wrote: everybody has had the newer value
        listener.hear(change);
      }
    });
  }

  listen(listener: Listener) {
    this.#listeners = [...this.#listeners, listener];
    return () => {
      this.#listeners = this.#listeners.filter((one) => one !== listener);
    };
  }
  protected giveUp() {
    for (const { givesUp } of this.#listeners) givesUp?.();
  }
  get isObserved(): boolean {
    return this.#listeners.some((listener) => listener.reacts());
  }
  get isFed() {
    return this.isGiven || !!this.#feed.peek();
  }
  get origin(): Cell<unknown> {
    return (this.#feed.peek()?.live ?? this) as Cell<unknown>;
  }
  override get load(): LoadState {
    return this.#feed.value?.live.load;
  }
  /** What it would ask now. */
  get nextQuestion(): string | undefined {
    return this.question;
  }
  /** Ends when the read that is on its way has been answered, or has failed. */
  get reading(): Promise<unknown> | undefined {
    return undefined;
  }

  feed(live: Cell<T>) {
    const release = live.keep(); // before the old one ends: it may be the same
    const before = this.#feed.peek()?.live;
    if (before !== live) before?.succeededBy(live);
    this.endFeed();
    const stop = live.listen({
      hear: (change) => this.put(live.peek(), change, live.question),
      reacts: () => this.isObserved,
      givesUp: () => this.giveUp(),
    });
    this.#feed.value = {
      live,
      end: () => {
        stop();
        release();
      },
    };
    if (live.hasAnswer) this.put(live.peek(), "answer", live.question);
    else this.#awaitAnswerOf(live);
  }
  /** The old answer to the same question and a plain value stay in view; else the fallback shows, or nothing. */
  #awaitAnswerOf(live: Cell<T>) {
    const stays =
      this.peek() !== undefined &&
      (this.question === undefined || this.question === live.nextQuestion);
    if (!stays) this.put(live.peek(), "quiet");
    this.hasAnswer = false;
  }
  endFeed() {
    this.#feed.peek()?.end();
    this.#feed.value = undefined;
  }
  /** Who waits for this one's answer waits for that of `next`. */
  succeededBy(_next: Cell<T>) {}

  keep() {
    return () => {};
  }
  reload(): Promise<boolean> {
    return this.#feed.peek()?.live.reload() ?? Promise.resolve(true);
  }
  ready(): true | Promise<boolean> {
    return this.hasAnswer || (this.#feed.peek()?.live.ready() ?? true);
  }
}

/** A part of a value as a model of its own. */
export class Part<Whole, T> extends Model<T> {
  constructor(
    readonly parent: Model<Whole>,
    readonly of: (whole: Whole) => T,
    readonly change: (whole: Whole, part: T) => Whole,
  ) {
    super();
  }
  get value() {
    return this.of(this.parent.value);
  }
  set value(next: T) {
    if (next !== this.peek()) this.amend(next);
  }
  amend(next: T) {
    this.parent.amend(this.change(this.parent.peek(), next));
  }
  peek() {
    return this.of(this.parent.peek());
  }
  listen({ hear, ...listener }: Listener) {
    let last = this.peek();
    return this.parent.listen({
      hear: (change) => {
        const now = this.peek();
        if (now === last) return;
        last = now;
        hear(change);
      },
      ...listener,
    });
  }
  get origin() {
    return this.parent.origin;
  }
  get isFed() {
    return this.parent.isFed;
  }
  override get load(): LoadState {
    return this.parent.load;
  }
  get hasAnswer() {
    return this.parent.hasAnswer;
  }
  get stamp() {
    return this.parent.stamp;
  }
  keep() {
    return this.parent.keep();
  }
  reload() {
    return this.parent.reload();
  }
  ready() {
    return this.parent.ready();
  }
  feed(_live: Cell<T>) {
    throw new Error("A request fills a whole value, not a member of one");
  }
}

/** A plain value or a model, under the same name. */
export type Given<T> = T | DataModel<T>;
export const modelOf = <T>(given: Given<T>): DataModel<T> =>
  isModel(given) ? (given as unknown as DataModel<T>) : new Cell(given as T);

/** Whether `entry` stands in the list, to be read and written. */
export const includedIn = <Entry>(list: DataModel<Entry[]>, entry: Entry): DataModel<boolean> =>
  new Part<Entry[], boolean>(
    list as Model<Entry[]>,
    (all) => all?.includes(entry) ?? false,
    (all, stands) => [...(all ?? []).filter((one) => one !== entry), ...(stands ? [entry] : [])],
  );
