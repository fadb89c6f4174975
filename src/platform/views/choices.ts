import type { Branch } from "../actions/step.ts";
import { enter } from "../dialogs/input.ts";
import type { TextSource } from "../models/bound.ts";
import type { Source } from "../models/readable.ts";
import { type Control, type ControlKind, control, type InputOptions } from "./control.ts";
import type { IconSource } from "./icons.ts";

/** A function, or the name of the member that holds the text. */
export type ItemText<Item> = ((item: Item) => TextSource) | (keyof Item & string);
/** One record is a list of one; nothing is an empty list. */
export type Items<Item> = Source<readonly Item[] | Item | null | undefined>;

interface OfferOptions<Item> {
  items: Items<Item>;
  title: ItemText<Item>;
  description?: ItemText<Item>;
  search?: boolean;
  sort?: (one: Item, other: Item) => number;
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
interface SheetOptions<Item> {
  /** Else the label. */
  sheetTitle?: TextSource;
  /** Offered above the others, unsorted. */
  extraItems?: Items<Item>;
}
export type SelectOptions<Item> = ChoiceOptions<Item> & SheetOptions<Item> & { multiple?: false };
export type SelectManyOptions<Item> = ManyChoicesOptions<Item> &
  SheetOptions<Item> & { multiple: true };
export interface GroupedSelectOptions<Item> extends ManyChoicesOptions<Item> {
  group: (item: Item) => TextSource;
}

const choosing: Omit<ControlKind, "name"> = {
  choices: (control) =>
    (control.get<readonly unknown[] | undefined>("items") ?? []).map((item) => ({
      item,
      title: control.option<(item: unknown) => string>("title")(item),
    })),
  choose: (control, item) => enter(control, item),
};

const selectOf = control<SelectOptions<never>>("select", choosing);
/** Shows the choice and opens a sheet with all there is to choose from. */
export function select<Item>(options: SelectOptions<Item>): Control;
export function select<Item>(options: SelectManyOptions<Item>): Control;
export function select(options: unknown): Control {
  return selectOf(options as never);
}

const radioListOf = control<ChoiceOptions<never>>("radioList", choosing);
export const radioList = <Item>(options: ChoiceOptions<Item>): Control =>
  radioListOf(options as never);
export const selectionList = radioList;

const multiSelectOf = control<ManyChoicesOptions<never>>("multiSelectList", choosing);
/** Its value holds the chosen records in the order of choosing. */
export const multiSelectList = <Item>(options: ManyChoicesOptions<Item>): Control =>
  multiSelectOf(options as never);

const groupedSelectOf = control<GroupedSelectOptions<never>>("groupedSelect", choosing);
export const groupedSelect = <Item>(options: GroupedSelectOptions<Item>): Control =>
  groupedSelectOf(options as never);

export interface ChoiceButton<Value> {
  id?: string;
  /** May be an empty text, which is a choice like any other. */
  value: Value;
  title?: TextSource;
  icon?: IconSource;
}
type Buttons<Value> = { buttons: Source<readonly ChoiceButton<Value>[] | undefined> };
export type SegmentedOptions<Value> = InputOptions<Value | null | undefined> & Buttons<Value>;
export type ToggleOptions<Value> = InputOptions<Value[] | null | undefined> & Buttons<Value>;

const segmentedOf = control<SegmentedOptions<never>>("segmentedButtons", choosing);
export const segmentedButtons = <Value>(options: SegmentedOptions<Value>): Control =>
  segmentedOf(options as never);
const togglesOf = control<ToggleOptions<never>>("toggleButtons", choosing);
/** The same with several on. */
export const toggleButtons = <Value>(options: ToggleOptions<Value>): Control =>
  togglesOf(options as never);
