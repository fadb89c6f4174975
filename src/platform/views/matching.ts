import { groupBy } from "../group-by.ts";

/** What records go by, the first that both carry counts. */
const names = ["key", "code", "resourceCode", "nr"] as const;
type AnyRecord = Record<string, unknown>;

const isRecord = (item: unknown): item is AnyRecord => typeof item === "object" && item !== null;
const contentOf = (item: unknown) => JSON.stringify(item);
const namesIn = (item: AnyRecord) => names.filter((name) => item[name] != null);

/** Whether two records read alike, whatever they are called. */
export function hasSameContent(one: unknown, other: unknown): boolean {
  if (one === other) return true;
  if (!isRecord(one) || !isRecord(other)) return false;
  const members = Object.keys(one);
  return (
    members.length === Object.keys(other).length &&
    members.every((name) => hasSameContent(one[name], other[name]))
  );
}

/** Whether two records stand for the same thing, though they came with different answers. */
export function isSameItem(one: unknown, other: unknown): boolean {
  if (one === other) return true;
  if (!isRecord(one) || !isRecord(other)) return false;
  const name = names.find((name) => one[name] != null && other[name] != null);
  return name ? one[name] === other[name] : contentOf(one) === contentOf(other);
}
/** Whether a record can be told apart from others, however often it is read. */
export const isNamed = (item: unknown): boolean =>
  isRecord(item) && names.some((name) => item[name] != null);
/** The very record first, since keys may stand twice in a list. */
export const findSame = <Item>(items: readonly Item[], item: unknown): Item | undefined =>
  items.find((one) => one === item) ?? items.find((one) => isSameItem(one, item));

/**
 * Tells what each of the records stands for among the items: what `findSame` would find, but no item stands for two. In
 * one pass, for there may be thousands of both.
 */
export function findEach<Item>(items: readonly Item[], records: readonly unknown[]) {
  const others = new Set(records);
  for (const item of items) others.delete(item);
  const found = others.size ? matchOthers(items, new Set(records), others) : undefined;
  return (record: unknown) => (others.has(record) ? found?.get(record) : (record as Item));
}
/** Those that are there now, in the order of the records. */
export const presentAmong = <Item>(items: readonly Item[], records: readonly unknown[]): Item[] =>
  records.map(findEach(items, records)).filter((item) => item !== undefined);

function matchOthers<Item>(
  items: readonly Item[],
  records: ReadonlySet<unknown>,
  others: ReadonlySet<unknown>,
) {
  const found = new Map<unknown, Item>();
  const kinds = groupBy([...others].filter(isRecord), (record) => namesIn(record).join());
  const searches = [...kinds.values()].map(searchAmong);
  for (const item of items) {
    if (records.has(item) || !isRecord(item)) continue;
    for (const search of searches) {
      const record = search(item).find((one) => !found.has(one));
      if (!record) continue;
      found.set(record, item);
      break;
    }
  }
  return found;
}
/** Of records that carry the same names: what an item has in common with one of them, it has with all. */
function searchAmong(records: AnyRecord[]) {
  const carried = namesIn(records[0]!);
  const indexes = new Map<string | undefined, Map<unknown, AnyRecord[]>>();
  return (item: AnyRecord) => {
    const name = carried.find((name) => item[name] != null);
    const mark = (one: AnyRecord) => (name ? one[name] : contentOf(one));
    const index = indexes.get(name) ?? groupBy(records, mark);
    indexes.set(name, index);
    return index.get(mark(item)) ?? [];
  };
}

/** What a row is known by, so that it keeps what it holds when it moves or is loaded anew. */
export function nameOf(entry: unknown): string {
  if (!isRecord(entry)) return String(entry);
  const name = names.find((name) => entry[name] != null);
  return name ? String(entry[name]) : contentOf(entry);
}

/** Tells equal names apart by counting them. */
export class Names {
  readonly #counts = new Map<string, number>();
  next(name: string) {
    const count = this.#counts.get(name) ?? 0;
    this.#counts.set(name, count + 1);
    return count ? `${name}.${count}` : name;
  }
}
