// What a choice offers, and what of it is chosen.

import type { Branch } from "../actions/step.ts";
import { groupBy } from "../group-by.ts";
import { type TextSource, textOf } from "../models/bound.ts";
import { loadOf, read, type Source } from "../models/readable.ts";
import { matchesSearch } from "../texts/search.ts";
import type { Choice, CommonOptions, InputOptions } from "./control.ts";
import { findEach, presentAmong } from "./matching.ts";
import { loadOfEmpty, loadTexts } from "./reads.ts";
import type { ResolvedControl } from "./resolve.ts";

/** A function, or the name of the member that holds the text. */
export type ItemText<Item> = ((item: Item) => TextSource) | (keyof Item & string);
/** One record is a list of one; nothing is an empty list. */
export type Items<Item> = Source<readonly Item[] | Item | null | undefined>;

interface OfferOptions<Item> {
  items: Items<Item>;
  /** Offered above the others, unsorted. */
  extraItems?: Items<Item>;
  title: ItemText<Item>;
  description?: ItemText<Item>;
  sort?: (one: Item, other: Item) => number;
  search?: Source<unknown>;
  /** What an empty offer says. */
  noDataText?: TextSource;
  /** Shows the choice first, where the list is longer than the screen. */
  autoFocus?: boolean;
}
export interface ChoiceOptions<Item>
  extends InputOptions<NoInfer<Item> | null | undefined>,
    OfferOptions<Item> {
  /** Runs at every choice, also when the same item is chosen again. */
  onSelect?: Branch<[Item | undefined]>;
}
export interface ManyChoicesOptions<Item>
  extends InputOptions<NoInfer<Item>[] | null | undefined>,
    OfferOptions<Item> {
  onSelect?: Branch<[Item[]]>;
}
export interface GroupedSelectOptions<Item> extends ManyChoicesOptions<Item> {
  /** The heading that an item stands under. */
  group: (item: Item) => TextSource;
}

/** What any choice may have been given; no kind understands all of it. */
export interface AnyChoiceOptions extends CommonOptions, OfferOptions<unknown> {
  onSelect?: Branch<[unknown]>;
  group?: (item: unknown) => TextSource;
  sheetTitle?: TextSource;
  multiple?: boolean;
}
export type AnyChoice = ResolvedControl<AnyChoiceOptions>;

export const listOf = (items: unknown): readonly unknown[] =>
  Array.isArray(items) ? items : items === undefined || items === null ? [] : [items];

export function offeredItems(control: AnyChoice): unknown[] {
  const items = listOf(control.get("items"));
  const sort = control.options.sort;
  return [...listOf(control.get("extraItems")), ...(sort ? items.toSorted(sort) : items)];
}
/** Many yards name a place by its code: that is said once. */
function textsOf(control: AnyChoice, item: unknown): Pick<Choice, "title" | "description"> {
  const [title, description] = [
    itemText(control, "title", item),
    itemText(control, "description", item),
  ];
  return { title, description: description === title ? "" : description };
}
function itemText(control: AnyChoice, name: "title" | "description", item: unknown): string {
  const text = control.options[name];
  if (!text) return "";
  const record = item as Record<string, TextSource>;
  return textOf(typeof text === "function" ? text(item) : record[text]);
}

/** The offered items that the value stands for. One that comes from elsewhere may count unseen. */
const chosenAmong = (items: readonly unknown[], value: unknown) =>
  presentAmong(items, listOf(value));

/** What was chosen, and what of it stood in the list. */
interface Seen {
  items: unknown;
  value: unknown;
  offered: readonly unknown[];
}
/** What was offered here and isn't any more is chosen no longer: nobody sees it, and it would still be sent. */
export function dropWithdrawn(control: AnyChoice): boolean {
  const items = control.get("items");
  const { value } = control.data;
  const seen = control.own<Seen>("seen");
  const before = seen.value;
  if (!items || (before?.items === items && before.value === value)) return false;
  const chosen = listOf(value);
  const present = findEach([...listOf(control.get("extraItems")), ...listOf(items)], chosen);
  const wasOffered = findEach(before?.offered ?? [], chosen);
  const left = chosen.filter((one) => present(one) !== undefined || !wasOffered(one));
  const isKept = left.length === chosen.length;
  const now = isKept ? value : Array.isArray(value) ? left : undefined;
  seen.value = { items, value: now, offered: left.filter((one) => present(one) !== undefined) };
  if (!isKept) control.data.value = now;
  return !isKept;
}

/** Without the items that a search hides. */
export function offeredChoices(control: AnyChoice): Choice[] {
  const items = offeredItems(control);
  const chosen = new Set(chosenAmong(items, control.data.value));
  const group = control.options.group;
  const search = control.own<string>("search").value;
  const choices = items
    .map((item) => ({
      item,
      ...textsOf(control, item),
      isChosen: chosen.has(item),
      group: group && textOf(group(item)),
    }))
    .filter(({ title, description }) => matchesSearch(search, title, description));
  return group ? [...groupBy(choices, (choice) => choice.group).values()].flat() : choices;
}
export const headingsOf = (control: AnyChoice): string[] => [
  ...new Set(offeredChoices(control).map((choice) => choice.group ?? "")),
];

/** What stands in the place of the choices when there are none; nobody says that there is nothing before he knows. */
export function noChoicesText(control: AnyChoice): string {
  const items = control.get("items");
  const load = loadOfEmpty(items, loadOf(control.options.items));
  if (load) return textOf(loadTexts[load]);
  const isSearched = listOf(items).length > 0;
  return textOf((!isSearched && control.options.noDataText) || "bxl.noData");
}

/** For buttons side by side, which say nothing when there are none. */
export function missingButtons({ options }: ResolvedControl): string {
  const { buttons } = options as { buttons?: unknown };
  const load = loadOfEmpty(read(buttons), loadOf(buttons));
  return load ? textOf(loadTexts[load]) : "";
}

/** Why nobody could choose anything here. It is told before he opens the field. */
export function obstacleToChoice(field: AnyChoice): string {
  const items = field.get("items");
  const load = loadOf(field.options.items);
  const isKnown = load === "failed" || (items && !load && field.options.noDataText);
  return isKnown && !offeredItems(field).length ? noChoicesText(field) : "";
}
/** What a field shows without a choice; nothing where nobody can choose. */
export const unchosenText = (field: AnyChoice): string =>
  obstacleToChoice(field) || (field.get("readonly") ? "" : textOf("noSelection"));

/** What a field shows of its choice. Without a list there is nothing to compare: the selection speaks for itself. */
export function chosenTexts(control: AnyChoice): Pick<Choice, "title" | "description">[] {
  const { value } = control.data;
  const hasItems = control.get("items") !== undefined;
  // Unsorted: a closed field is drawn often, and a yard has thousands of places.
  const offered = () => [control.get("extraItems"), control.get("items")].flatMap(listOf);
  const chosen = hasItems ? chosenAmong(offered(), value) : listOf(value);
  return chosen.map((item) => textsOf(control, item));
}

/** Chosen records keep the order of choosing. An equal one from elsewhere is taken back with its item. */
export function toggled(control: AnyChoice, item: unknown): unknown[] {
  const selected = listOf(control.data.value);
  const offered = findEach(offeredItems(control), selected);
  const others = selected.filter((one) => offered(one) !== item);
  return others.length < selected.length ? others : [...selected, item];
}
/** All items of a heading that the search shows are added, or taken back when all of them are chosen. */
export function toggledGroup(control: AnyChoice, group: string): unknown[] {
  const choices = offeredChoices(control).filter((choice) => choice.group === group);
  const missing = choices.filter(({ isChosen }) => !isChosen).map(({ item }) => item);
  const selected = listOf(control.data.value);
  if (missing.length) return [...selected, ...missing];
  const offered = findEach(offeredItems(control), selected);
  const members = new Set(choices.map(({ item }) => item));
  return selected.filter((one) => !members.has(offered(one)));
}
