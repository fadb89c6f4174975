import { does, type Step } from "../actions/step.ts";
import { app } from "../app.ts";
import { Cell, type DataModel, type Model, Part } from "./model.ts";

const models = new Map<string, Cell<unknown>>();

// JSON has no dates; they are kept with a mark, so that a stored value comes back with its type.
const dateMark = "$date";
const toText = (value: unknown) =>
  JSON.stringify(value, function (this: Record<string, unknown>, name, part) {
    const original = this[name];
    return original instanceof Date ? { [dateMark]: original.getTime() } : part;
  });
const fromText = (text: string): unknown =>
  JSON.parse(text, (_, part) =>
    part && typeof part === "object" && dateMark in part ? new Date(part[dateMark]) : part,
  );

function onDevice(key: string): unknown {
  const text = app?.around.storage.get(key);
  if (text === undefined) return undefined;
  try {
    return fromText(text);
  } catch {
    app.log("warn", `The stored value ${key} can't be read`);
    return undefined;
  }
}

function storedModel(key: string): Cell<unknown> {
  const known = models.get(key);
  if (known) return known;
  const model = new Cell(onDevice(key));
  models.set(key, model);
  const store = () => {
    const value = model.peek();
    if (value === undefined) app.around.storage.delete(key);
    else app.around.storage.set(key, toText(value));
  };
  model.listen({
    hear: (change) => {
      if (change !== "quiet") store();
    },
    reacts: () => false,
  });
  return model;
}

/** The whole value of a model, or another one while that is empty. */
class OrDefault<T> extends Part<T | undefined, T> {
  constructor(stored: Model<T | undefined>, defaultValue: T) {
    const shown = (value: T | undefined) => (value === undefined ? defaultValue : value);
    super(stored, shown, (_, value) => value);
  }
  override get value() {
    return super.value;
  }
  override set value(next: T) {
    if (next !== this.peek()) this.parent.value = next;
  }
  override feed(live: Cell<T>) {
    this.parent.feed(live as Cell<T | undefined>);
  }
}

/** A value of this device. It outlives sessions and restarts; all models of one key are the same one. */
export function localStorageValue<T>(key: string): DataModel<T | undefined>;
export function localStorageValue<T>(key: string, defaultValue: T): DataModel<T>;
export function localStorageValue(key: string, defaultValue?: unknown): DataModel<never> {
  const model = storedModel(key);
  return (defaultValue === undefined ? model : new OrDefault(model, defaultValue)) as never;
}

interface Remembered {
  user: string;
  /** Where he works: there may be another one of that name, and another train of that number. An older version notes none. */
  backend?: string;
  values?: Record<string, unknown>;
}
const remembered = () => storedModel("ofUser") as unknown as Model<Remembered | undefined>;
/** By those who have worked here before, the last one first. Apart, since each key that a user types writes his own. */
const leftBehind = () => storedModel("ofOthers") as unknown as Model<Remembered[] | undefined>;
/** In characters. Browsers keep some five million for the whole app. */
const roomForOthers = 1_000_000;
/**
 * The same for what one user has entered, or where he has stood: it waits for him, also behind a restart, and no other
 * user finds it.
 */
export function userValue<T>(key: string): DataModel<T | undefined>;
export function userValue<T>(key: string, defaultValue: T): DataModel<T>;
export function userValue(key: string, defaultValue?: unknown): DataModel<never> {
  const model = (remembered().member("values") as unknown as Model<Remembered["values"]>).member(
    key,
  ) as unknown as Model<unknown>;
  return (defaultValue === undefined ? model : new OrDefault(model, defaultValue)) as never;
}
/** Nobody finds what another one has left; whoever comes back finds his own. */
export function handDeviceTo(user: string, backend: string) {
  const before = remembered().peek();
  if (before?.user === user && before.backend === backend) return;
  const isHis = (one: Remembered) => one.user === user && (one.backend ?? backend) === backend;
  const all = [before ?? [], leftBehind().peek() ?? []].flat();
  const others = all.filter((one) => !isHis(one) && one.values);
  while (toText(others).length > roomForOthers) others.pop();
  leftBehind().value = others;
  remembered().value = { ...all.find(isHis), user, backend };
}

export const setLocalStorageValues = (values: Record<string, unknown>): Step =>
  does(() => {
    for (const [key, value] of Object.entries(values)) storedModel(key).value = value;
  });
export const removeLocalStorageValues = (...keys: string[]): Step =>
  does(() => {
    for (const key of keys) storedModel(key).value = undefined;
  });

/** For another device, or the same one after a restart. */
export function readDevice() {
  for (const [key, model] of models) model.put(onDevice(key), "quiet");
}
