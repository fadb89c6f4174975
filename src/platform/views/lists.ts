import type { Action } from "../actions/step.ts";
import type { TextSource } from "../models/bound.ts";
import type { Source } from "../models/readable.ts";
import { type Control, type ControlOptions, control } from "./control.ts";

export interface ListOptions<Item> extends ControlOptions {
  data: Source<readonly Item[] | undefined>;
  listItem: (item: Item, index: number) => Control;
  /** Hides rows; their ticks stay. */
  filter?: Source<(item: Item) => boolean>;
}
const listOf = control<ListOptions<never>>("list", {
  rows: (control) => {
    const all = control.get<readonly unknown[] | undefined>("data") ?? [];
    const filter = control.get<((item: unknown) => boolean) | undefined>("filter");
    const listItem = control.option<(item: unknown, index: number) => Control>("listItem");
    return (filter ? all.filter(filter) : all).map((item, index) => [item, listItem(item, index)]);
  },
});
export const list = <Item>(options: ListOptions<Item>): Control => listOf(options as never);

export interface ListItemOptions extends ControlOptions {
  identifier?: TextSource;
  title?: TextSource;
  action?: Action;
}
export const listItem = control<ListItemOptions>("listItem");
