/** What records go by, the first that both carry counts. */
const names = ["key", "code", "resourceCode", "nr"] as const;

const isRecord = (item: unknown): item is Record<string, unknown> =>
  typeof item === "object" && item !== null;
const contentOf = (item: unknown) => JSON.stringify(item);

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
