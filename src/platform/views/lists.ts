import type { Color } from "#services/basics.ts";
import type { Action, Nothing } from "../actions/step.ts";
import { enter } from "../dialogs/input.ts";
import { groupBy } from "../group-by.ts";
import { type TextSource, textOf } from "../models/bound.ts";
import type { DataModel } from "../models/model.ts";
import { loadOf, type Source } from "../models/readable.ts";
import type { ReadState } from "./buttons.ts";
import { type ButtonOptions, button } from "./buttons.ts";
import { type Behaviour, type Control, type ControlOptions, control, type Row } from "./control.ts";
import type { Tag } from "./display.ts";
import type { Icon, IconSource } from "./icons.ts";
import { presentAmong } from "./matching.ts";
import { loadOfEmpty, loadTexts } from "./reads.ts";
import type { ResolvedControl } from "./resolve.ts";
import type { ContextMenu } from "./view.ts";
import { awaitedScan } from "./why-off.ts";

// ---- Lists

export type GroupKey = string | number | boolean | null | undefined;
export interface NoDataInfo {
  title?: TextSource;
  subTitle?: TextSource;
  icon?: IconSource;
}
/** Which rows can be ticked, and which ticks are decided elsewhere, such as by scans. */
export interface SelectInfo<Item> {
  allowsSelection?: boolean;
  allowsDeselection?: boolean;
  /** Without `selected` the tick is the user's own. */
  of: (item: Item) => { selected?: boolean; selectable?: boolean };
}
export interface ListOptions<Item> extends ControlOptions {
  data: Source<readonly Item[] | null | undefined>;
  /** `index` is the place in the data, whatever is sorted or filtered. */
  listItem: (item: Item, index: number) => Control;
  /** Hides rows; their ticks stay. */
  filter?: Source<((item: Item) => unknown) | undefined>;
  sort?: (one: Item, other: Item) => number;
  /** Rows of one key stand together under a heading. */
  groupBy?: (item: Item) => GroupKey;
  groupTitle?: (key: never) => TextSource;
  /** Groups that are not named here follow as they come. */
  groupOrder?: readonly GroupKey[];
  /** What an empty list says; an empty record says nothing. */
  noDataInfo?: Source<NoDataInfo | Nothing>;
  /** True stands for "several". */
  selectable?: Source<"single" | "several" | boolean | undefined>;
  /** In the order of choosing. */
  selectedItems?: DataModel<Item[] | undefined>;
  selectInfo?: Source<SelectInfo<Item> | undefined>;
  /** Its rows are boxes of their own, side by side where there is room. */
  boxes?: boolean;
}
export type AnyList = ResolvedControl<ListOptions<unknown>>;

const dataOf = (list: AnyList) => list.get("data") ?? [];

function rowsOf(list: AnyList): Row[] {
  const { listItem, sort, groupBy: keyOf, groupTitle, groupOrder = [] } = list.options;
  const filter = list.get("filter");
  let rows: Row[] = dataOf(list).map((entry, index) => ({
    entry,
    index,
    make: () => listItem(entry, index),
  }));
  if (filter) rows = rows.filter(({ entry }) => filter(entry));
  if (sort) rows = rows.toSorted((one, other) => sort(one.entry, other.entry));
  if (!keyOf) return rows;
  const groups = groupBy(rows, ({ entry }) => keyOf(entry));
  const keys = [...groupOrder, ...groups.keys()];
  return [...new Set(keys)].flatMap((key) => {
    const [first, ...others] = groups.get(key) ?? [];
    if (!first) return [];
    const heading = textOf(groupTitle ? groupTitle(key as never) : String(key ?? ""));
    return [{ ...first, heading }, ...others];
  });
}

export const list: <Item>(options: ListOptions<Item>) => Control = control("list", {
  rows: rowsOf,
  asksFor: (list) => list.get("selectable") && !ticksOf(list).value?.length && "noSelection",
  settle: (list) => settleTicks(list),
});

export const isLoading = (list: AnyList) => loadOf(list.options.data) === "loading";

/** What stands in the place of the rows when there are none; nobody says that there is nothing before he knows. */
export function noDataOf(list: AnyList): NoDataInfo | undefined {
  const data = list.get("data");
  const load = loadOfEmpty(data, loadOf(list.options.data));
  if (load) return { title: loadTexts[load] };
  const { noDataInfo } = list.options;
  const info =
    noDataInfo === undefined ? { title: "bxl.noData" } : list.get("noDataInfo") || undefined;
  const awaited = !data && info?.title && awaitedScan(list.surface);
  return awaited ? { title: awaited } : info;
}

// ---- Ticks of a list

const ticksOf = (list: AnyList) =>
  list.options.selectedItems ?? list.own<unknown[]>("selectedItems");

/** Ticks go with their rows, and are those that are there now: of three that read alike one may be ticked. */
function settleTicks(list: AnyList): boolean {
  if (!list.get("selectable") || !list.get("data")) return false;
  const model = ticksOf(list);
  const before = model.value ?? [];
  const present = presentAmong(dataOf(list), before);
  const info = list.get("selectInfo");
  const ticked = info ? followMarks(info, dataOf(list), present) : present;
  if (ticked.length === before.length && ticked.every((item, index) => item === before[index]))
    return false;
  model.value = ticked;
  return true;
}

/** Marks are set elsewhere, too. */
function followMarks({ of }: SelectInfo<unknown>, data: readonly unknown[], ticked: unknown[]) {
  const before = new Set(ticked);
  const marked = data.filter((item) => {
    const { selected, selectable = true } = of(item);
    return selected ?? (selectable && before.has(item));
  });
  const now = new Set(marked);
  return [...ticked.filter((item) => now.has(item)), ...marked.filter((item) => !before.has(item))];
}

export interface Tick {
  kind: "single" | "several";
  isOn: boolean;
  isEnabled: boolean;
}
/** The tick of a row; nothing where rows can't be chosen. */
export function tickOf(row: ResolvedControl): Tick | undefined {
  const { list, entry } = row;
  const selectable = list?.get("selectable");
  if (!list || !selectable) return;
  const isOn = !!ticksOf(list).value?.includes(entry);
  const info = list.get("selectInfo");
  const allowed = isOn
    ? info?.allowsDeselection
    : info?.allowsSelection !== false && info?.of(entry).selectable;
  return {
    kind: selectable === "single" ? "single" : "several",
    isOn,
    isEnabled: row.isEnabled && allowed !== false,
  };
}
export function tick(row: ResolvedControl) {
  const found = tickOf(row);
  if (!found?.isEnabled) return;
  const model = ticksOf(row.list!);
  const others =
    found.kind === "single" ? [] : (model.value ?? []).filter((item) => item !== row.entry);
  enter(row.list!, found.isOn ? others : [...others, row.entry], model);
}

// ---- Rows

/** At the end of a row there is only room for its icon; the label is for those who can't see it. */
export interface RowAction extends ButtonOptions {
  icon: IconSource;
}
export interface ListItemOptions extends ControlOptions {
  identifier?: TextSource;
  title?: TextSource;
  subTitle?: TextSource;
  shortText?: TextSource;
  longText?: TextSource;
  timeInfo?: TextSource;
  /** 0 shows. */
  quantity?: TextSource;
  /** One, or two that stand above each other. */
  icon?: IconSource | readonly Icon[];
  tags?: Source<readonly (Tag | Nothing)[] | undefined>;
  readState?: Source<ReadState | undefined>;
  /** It has led to the page below. */
  isCurrent?: boolean;
  highlighted?: Source<unknown>;
  highlightColor?: Source<Color | undefined>;
  contextMenu?: Source<ContextMenu | Nothing>;
  /** Further actions at the end of the row; gloves can't swipe, so that one stands there too. */
  rightAction?: Source<RowAction | Nothing>;
  leftSwipeAction?: Source<RowAction | Nothing>;
  /** Without one the row does not look as if it could be tapped. */
  action?: Action;
}
export interface ActionListItemOptions extends ListItemOptions {
  description?: TextSource;
  /** Those that are off stay visible. */
  actions?: Source<readonly (RowAction | Nothing)[] | undefined>;
}
const hasActions: Behaviour<ActionListItemOptions> = {
  inside: (row) => {
    const own = [...(row.get("actions") ?? []), row.get("rightAction"), row.get("leftSwipeAction")];
    const menu = row.get("contextMenu") || undefined;
    return {
      actions: own.map((options) => options && button(options)),
      menu: menu?.actions.map((options) => options && button(options)),
    };
  },
};
export const listItem = control<ListItemOptions>("listItem", hasActions);
export const actionListItem = control<ActionListItemOptions>("actionListItem", hasActions);

export type Cell = { id?: string } & (
  | { text: TextSource; monospace?: boolean }
  | { value: TextSource; color?: Source<Color | undefined> }
);
export interface ThreeColumnOptions extends ControlOptions {
  titleLeft?: Source<Cell | Nothing>;
  subtitleLeft?: Source<Cell | Nothing>;
  titleCenter?: Source<Cell | Nothing>;
  subtitleCenter?: Source<Cell | Nothing>;
  titleRight?: Source<Cell | Nothing>;
  subtitleRight?: Source<Cell | Nothing>;
  titleIcon?: IconSource;
  subtitleIcon?: IconSource;
  highlighted?: Source<unknown>;
  highlightColor?: Source<Color | undefined>;
  contextMenu?: Source<ContextMenu | Nothing>;
  action?: Action;
}
export const threeColumnListItem = control<ThreeColumnOptions>("threeColumnListItem", hasActions);

export interface StatusListItemOptions extends ControlOptions {
  title?: TextSource;
  description?: TextSource;
  statusIcon?: IconSource;
  action?: Action;
}
export const statusListItem = control<StatusListItemOptions>("statusListItem");

// ---- Lists that the user puts in order

export interface SortableGroup<Item> {
  id: string;
  title?: TextSource;
  items: readonly Item[];
}
export interface SortableListOptions<Item> extends ControlOptions {
  /** Dragging writes new lists. */
  data: DataModel<SortableGroup<Item>[] | undefined>;
  /** By the item and its place in the group. */
  listItem: (item: Item, index: number) => Control;
}
export const groupsOf = (list: ResolvedControl) =>
  (list.data.value as readonly SortableGroup<unknown>[] | undefined) ?? [];
export const sortableList: <Item>(options: SortableListOptions<Item>) => Control = control(
  "sortableList",
  {
    rows: (list: ResolvedControl<SortableListOptions<unknown>>) => {
      const { listItem } = list.options;
      return groupsOf(list).flatMap(({ title, items }) =>
        items.map((entry, index) => ({
          entry,
          index,
          heading: index ? undefined : textOf(title),
          make: () => listItem(entry, index),
        })),
      );
    },
  },
);

export interface SortedPlace {
  group: string;
  index: number;
}
export const sortedPlaceOf = (list: ResolvedControl, item: unknown): SortedPlace | undefined => {
  const group = groupsOf(list).find(({ items }) => items.includes(item));
  return group && { group: group.id, index: group.items.indexOf(item) };
};
/** Puts an item in the place where it was let go; what stood there makes room. */
export function moveItem(list: ResolvedControl, item: unknown, to: SortedPlace) {
  const moved = groupsOf(list).map(({ items, ...group }) => {
    const others = items.filter((one) => one !== item);
    return {
      ...group,
      items: group.id === to.group ? others.toSpliced(to.index, 0, item) : others,
    };
  });
  enter(list, moved);
}
/** One place up or down, over the end of a group into the next one. */
export function shiftItem(list: ResolvedControl, item: unknown, by: 1 | -1) {
  const groups = groupsOf(list);
  const at = sortedPlaceOf(list, item);
  if (!at) return;
  const group = groups.findIndex(({ id }) => id === at.group);
  const index = at.index + by;
  if (index >= 0 && index < groups[group]!.items.length)
    return moveItem(list, item, { ...at, index });
  const next = groups[group + by];
  if (next) moveItem(list, item, { group: next.id, index: by > 0 ? 0 : next.items.length });
}
