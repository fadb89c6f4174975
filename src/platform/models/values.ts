import { type Signal, signal } from "@preact/signals-core";
import { Cell, type DataModel, type Listener, Model } from "./model.ts";
import type { LoadState } from "./readable.ts";
import { RequestModel } from "./request-model.ts";

/**
 * One model for each member of `Shape`, there as soon as it is named. While a dialog is set up it may be
 * assigned a model, which it then stands for: `values.orders = requestModel(…)`.
 */
export type DialogValues<Shape> = { [Name in keyof Shape]-?: DataModel<Shape[Name]> };

/** A name. It stands for a model, later perhaps for another one, and whoever is bound to it follows. */
class Slot<T> extends Model<T> {
  readonly #target: Signal<Model<T>> = signal(new Cell(undefined as T));
  readonly #listeners = new Map<Listener, () => void>();
  #release?: () => void;
  readonly #feeds = new Map<Cell<T>, () => void>();
  #isClosed = false;
  #holders = 0;

  get #model() {
    return this.#target.peek();
  }
  get value() {
    return this.#target.value.value;
  }
  set value(next: T) {
    this.#model.value = next;
  }
  peek() {
    return this.#model.peek();
  }
  amend(next: T) {
    this.#model.amend(next);
  }
  listen(listener: Listener) {
    if (this.#isClosed) return () => {};
    this.#listeners.set(listener, this.#model.listen(listener));
    return () => {
      this.#listeners.get(listener)?.();
      this.#listeners.delete(listener);
    };
  }
  get origin() {
    return this.#model.origin;
  }
  get isFed() {
    return this.#model.isFed;
  }
  override get load(): LoadState {
    return this.#target.value.load;
  }
  get hasAnswer() {
    return this.#model.hasAnswer;
  }
  get stamp() {
    return this.#model.stamp;
  }
  keep() {
    const release = this.#model.keep();
    this.#holders++;
    return () => {
      this.#holders--;
      release();
    };
  }
  /** Of a dialog that has gone only that is loaded again which it was handed, or has handed on. */
  reload() {
    const isGone = this.#isClosed && !this.#holders && this.#model instanceof Cell;
    return isGone ? Promise.resolve(true) : this.#model.reload();
  }
  ready() {
    return (this.#isClosed && this.hasAnswer) || this.#model.ready();
  }

  standFor(model: Model<T>) {
    const before = this.#model;
    if (before === model || this.#isClosed) return; // nobody would end it
    const release = model.keep();
    if (before instanceof RequestModel && model instanceof RequestModel) before.succeededBy(model);
    this.#release?.();
    this.#release = release;
    if (before instanceof Cell && model instanceof RequestModel && !model.hasAnswer)
      model.showUntilAnswered(before);
    this.#target.value = model;
    for (const [listener, stop] of this.#listeners) {
      stop();
      this.#listeners.set(listener, model.listen(listener));
    }
    if (before.peek() !== model.peek())
      for (const listener of this.#listeners.keys()) listener.hear("quiet");
  }
  feed(live: Cell<T>) {
    if (this.#isClosed || this.#model === live) return;
    if (this.#model instanceof RequestModel) {
      this.#model.succeededBy(live);
      this.standFor(this.#model.shown as Model<T>);
    }
    const cell = this.#model;
    cell.feed(live);
    // What it stands for may outlive this dialog: a stored value, one of the caller's. Its request does not.
    if (cell instanceof Cell)
      this.#feeds.set(cell, () => {
        if (cell.origin === live) cell.endFeed();
      });
  }
  /** Its dialog has gone: still readable and writable, but nothing loads or listens. */
  close() {
    this.#isClosed = true;
    this.#endLoads();
    this.#release?.();
    this.#release = undefined;
  }
  /** The name stays, what it stood for goes. */
  empty() {
    this.#endLoads();
    this.standFor(new Cell(undefined as T));
  }
  #endLoads() {
    for (const end of this.#feeds.values()) end();
    this.#feeds.clear();
  }
}

class Slots extends Map<PropertyKey, Slot<unknown>> {
  isClosed = false;
  named(name: PropertyKey) {
    const known = this.get(name);
    if (known) return known;
    const slot = new Slot<unknown>();
    if (this.isClosed) slot.close();
    this.set(name, slot);
    return slot;
  }
}
const slotsOf = new WeakMap<object, Slots>();

export function dialogValues<Shape>(): DialogValues<Shape> {
  const slots = new Slots();
  const values = new Proxy({} as DialogValues<Shape>, {
    get: (_, name) => slots.named(name),
    set: (_, name, model) => {
      slots.named(name).standFor(model);
      return true;
    },
  });
  slotsOf.set(values, slots);
  return values;
}

export const holdNothing = (values: object) =>
  [...slotsOf.get(values)!.values()].every((slot) => slot.peek() === undefined);
export function closeValues(values: object) {
  const slots = slotsOf.get(values)!;
  slots.isClosed = true;
  for (const slot of slots.values()) slot.close();
}
export function emptyValues(values: object) {
  for (const slot of slotsOf.get(values)!.values()) slot.empty();
}
