import { enter } from "../dialogs/input.ts";
import type { Source } from "../models/readable.ts";
import { type Control, type ControlKind, control, type InputOptions } from "./control.ts";

export interface ChoiceOptions<Item> extends InputOptions<Item | null | undefined> {
  items: Source<readonly Item[] | undefined>;
  title: (item: Item) => string;
}

const choosing: Omit<ControlKind, "name"> = {
  choices: (control) =>
    (control.get<readonly unknown[] | undefined>("items") ?? []).map((item) => ({
      item,
      title: control.option<(item: unknown) => string>("title")(item),
    })),
  choose: (control, item) => enter(control, item),
};
const selectOf = control<ChoiceOptions<never>>("select", choosing);
const radioListOf = control<ChoiceOptions<never>>("radioList", choosing);

export const select = <Item>(options: ChoiceOptions<Item>): Control => selectOf(options as never);
export const radioList = <Item>(options: ChoiceOptions<Item>): Control =>
  radioListOf(options as never);
