import { bound, closeDialog, type DataModel, observeActive, showToast, text } from "#platform";
import type { Readable } from "#platform/models/readable.ts";
import { findSame } from "#platform/views/matching.ts";
import { hasLeft, spokenName } from "#platform/views/subject.ts";

/**
 * The record that a page was opened for, as its list has it now. When the office has taken it away, the page closes with
 * a word.
 */
export function oneOfAList<Item>(
  list: DataModel<Item[] | undefined>,
  record: Item,
): Readable<Item> {
  const subject = { record, list };
  observeActive(
    [list],
    () =>
      hasLeft(subject) && [
        closeDialog(),
        showToast({ message: text("zib.noLongerAvailable", spokenName(subject)), type: "INFO" }),
      ],
  );
  return bound([list], (all) => findSame(all ?? [], record) ?? record) as Readable<Item>;
}
