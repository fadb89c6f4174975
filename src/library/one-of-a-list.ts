import {
  type Action,
  bound,
  closeDialog,
  type DataModel,
  observeActive,
  showToast,
  text,
} from "#platform";
import type { Readable } from "#platform/models/readable.ts";
import { findSame } from "#platform/views/matching.ts";
import { hasLeft, spokenName } from "#platform/views/subject.ts";

type List<Item> = DataModel<Item[] | undefined>;

/** The record that a page was opened for, as its list has it now; as it was then, when the office has taken it away. */
export const asListed = <Item>(list: List<Item>, record: Item) =>
  bound([list], (all) => findSame(all ?? [], record) ?? record) as Readable<Item>;

/** The record that the page is about is there no more. */
export const closeAsGone = (name: string): Action => [
  closeDialog(),
  showToast({ message: text("zib.noLongerAvailable", name), type: "INFO" }),
];

/** The same for a page that means nothing without its record: it closes with a word. */
export function whileListed<Item>(list: List<Item>, record: Item): Readable<Item> {
  const subject = { record, list };
  observeActive([list], () => hasLeft(subject) && closeAsGone(spokenName(subject)));
  return asListed(list, record);
}

/** For a page that reads its record by itself: the office knows it no more. */
export const whileThere = <Item>(record: DataModel<Item | null | undefined>, name: string) =>
  observeActive([record], (now) => now === null && closeAsGone(name));
