// Handhelds are used for many years, and their web view may be as old. What it lacks of the language is added here,
// before anything else runs. The build takes care of the syntax.

function addMissing(owner: object, members: Record<string, unknown>) {
  for (const [name, value] of Object.entries(members))
    if (!(name in owner))
      Object.defineProperty(owner, name, { value, writable: true, configurable: true });
}

/** For records, lists and dates: the app copies nothing else. */
function copyOf(value: unknown): unknown {
  if (typeof value !== "object" || value === null) return value;
  if (value instanceof Date) return new Date(value);
  if (Array.isArray(value)) return value.map(copyOf);
  return Object.fromEntries(Object.entries(value).map(([name, member]) => [name, copyOf(member)]));
}
addMissing(globalThis, { structuredClone: copyOf });
addMissing(Object, {
  hasOwn: (owner: object, name: string) => !!Reflect.getOwnPropertyDescriptor(owner, name),
});

type List = unknown[];
const at = {
  at(this: List | string, index: number) {
    return this[index < 0 ? this.length + index : index];
  },
};
addMissing(String.prototype, {
  ...at,
  replaceAll(this: string, what: string | RegExp, by: string) {
    return typeof what === "string" ? this.split(what).join(by) : this.replace(what, by);
  },
});
addMissing(Element.prototype, {
  replaceChildren(this: Element, ...children: Node[]) {
    this.textContent = "";
    this.append(...children);
  },
});
addMissing(Array.prototype, {
  ...at,
  findLast(this: List, isWanted: (item: unknown, index: number, list: List) => unknown) {
    for (let index = this.length - 1; index >= 0; index--)
      if (isWanted(this[index], index, this)) return this[index];
  },
  toReversed(this: List) {
    return [...this].reverse();
  },
  toSorted(this: List, compare?: (one: unknown, other: unknown) => number) {
    return [...this].sort(compare);
  },
  toSpliced(this: List, ...change: [start: number, count: number]) {
    const copy = [...this];
    copy.splice(...change);
    return copy;
  },
});

/**
 * The first picture waits for them. No question tells whether there is room between the parts of a flexible box; WeakRef
 * came with it.
 */
export const olderStyles =
  "WeakRef" in globalThis ||
  import("./without-gaps.ts").then(({ leaveRoomInBoxes }) => leaveRoomInBoxes()).catch(() => {});
