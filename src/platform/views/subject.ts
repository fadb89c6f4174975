import { read, type Source } from "../models/readable.ts";
import { findSame } from "./matching.ts";

/**
 * One record of a list, known by its key. Whatever the user opens for it stays with it: the office may put another
 * one on the screen at any moment.
 */
export interface Subject {
  readonly record: unknown;
  readonly list: Source<readonly unknown[] | null | undefined>;
}

/** A list that is still being read has lost nothing. */
export function hasLeft({ record, list }: Subject): boolean {
  const records = read(list);
  return !!records && findSame(records, record) === undefined;
}

/** What users call a record. */
const spoken = ["nr", "displayCode", "name", "code", "key"];
export function spokenName({ record }: Pick<Subject, "record">): string {
  const members = Object(record) as Record<string, unknown>;
  return String(spoken.map((name) => members[name]).find(Boolean) ?? record ?? "");
}
