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
  #ends: (() => void)[] = [];
  #isClosed = false;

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
  listen(listener: Listener) {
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
    return () => {};
  }
  reload() {
    return this.#model.reload();
  }
  ready() {
    return this.#model.ready();
  }

  standFor(model: Model<T>) {
    const before = this.#model;
    if (before === model) return;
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
  }
  feed(live: Cell<T>) {
    if (this.#isClosed) return; // nobody would end it
    if (this.#model instanceof RequestModel) return this.standFor(live);
    const cell = this.#model;
    cell.feed(live);
    // What it stands for may outlive this dialog: a stored value, one of the caller's. Its request does not.
    if (cell instanceof Cell)
      this.#ends.push(() => {
        if (cell.origin === live) cell.endFeed();
      });
  }
  /** Its dialog has gone: still readable and writable, but nothing loads or listens. */
  close() {
    this.#isClosed = true;
    for (const stop of this.#listeners.values()) stop();
    this.#listeners.clear();
    for (const end of this.#ends.splice(0)) end();
    this.#release?.();
    this.#release = undefined;
  }
  /** The name stays, what it stood for goes. */
  empty() {
    this.close();
    this.#isClosed = false;
    this.#target.value = new Cell(undefined as T);
  }
}

const slotsOf = new WeakMap<object, Map<PropertyKey, Slot<unknown>>>();

export function dialogValues<Shape>(): DialogValues<Shape> {
  const slots = new Map<PropertyKey, Slot<unknown>>();
  const slot = (name: PropertyKey) => {
    const found = slots.get(name) ?? new Slot<unknown>();
    slots.set(name, found);
    return found;
  };
  const values = new Proxy({} as DialogValues<Shape>, {
    get: (_, name) => slot(name),
    set: (_, name, model) => {
      slot(name).standFor(model);
      return true;
    },
  });
  slotsOf.set(values, slots);
  return values;
}

export function closeValues(values: object) {
  for (const slot of slotsOf.get(values)!.values()) slot.close();
}
export function emptyValues(values: object) {
  for (const slot of slotsOf.get(values)!.values()) slot.empty();
}
