import type { Steps } from "../actions/runs.ts";
import { type Action, does, follow, type Nothing, step } from "../actions/step.ts";
import { app } from "../app.ts";
import { enter } from "../dialogs/input.ts";
import { closePopover, openPopover } from "../dialogs/popovers.ts";
import { isFree, runFor } from "../dialogs/presses.ts";
import { goOnWith } from "../dialogs/queue.ts";
import { Bound, type TextSource, text, textOf } from "../models/bound.ts";
import { modelOf } from "../models/model.ts";
import type { Source } from "../models/readable.ts";
import { actionBar, type ButtonOptions, linkButton } from "./buttons.ts";
import {
  type Behaviour,
  type Choice,
  type Control,
  type ControlOptions,
  control,
  type InputOptions,
} from "./control.ts";
import type { IconSource } from "./icons.ts";
import { searchField } from "./inputs.ts";
import { findSame, isSameItem } from "./matching.ts";
import {
  type AnyChoice,
  type AnyChoiceOptions,
  type ChoiceOptions,
  chosenTexts,
  dropWithdrawn,
  type GroupedSelectOptions,
  headingsOf,
  listOf,
  type ManyChoicesOptions,
  offeredChoices,
  toggled,
  toggledGroup,
} from "./offer.ts";
import { latest, type ResolvedControl } from "./resolve.ts";
import { popoverView } from "./view.ts";

// ---- Lists in the content

function* take(control: AnyChoice, value: unknown): Steps {
  goOnWith(control.surface, () => {
    control.data.value = value;
  });
  return yield* follow(control.options.onSelect, value);
}
function choose(control: AnyChoice, value: unknown) {
  if (!control.options.onSelect) enter(control, value);
  else if (isFree(control) && !control.isReadonly) runFor(control, take(control, value));
}
const one: Behaviour<AnyChoiceOptions> = {
  inside: (control) => ({
    search:
      !!control.get("search") &&
      searchField({
        id: `${control.id}-search`,
        placeholder: "select.filterItems",
        data: control.own("search"),
      }),
  }),
  choices: offeredChoices,
  choose,
  asksFor: (control) => control.isEmpty && "noSelection",
  settle: dropWithdrawn,
};
const several: Behaviour<AnyChoiceOptions> = {
  ...one,
  choose: (control, item) => choose(control, toggled(control, item)),
};

export const radioList: <Item>(options: ChoiceOptions<Item>) => Control = control("radioList", one);
/** The same, by the name that fits a list whose choice leads on. */
export const selectionList = radioList;

/** Its value holds the chosen records in the order of choosing. */
export const multiSelectList: <Item>(options: ManyChoicesOptions<Item>) => Control = control(
  "multiSelectList",
  several,
);

/** Several choices under headings, each with a button for all of them. */
export const groupedSelect: <Item>(options: GroupedSelectOptions<Item>) => Control = control(
  "groupedSelect",
  {
    ...several,
    inside: (control: AnyChoice) => ({
      ...one.inside!(control),
      headings: headingsOf(control).map((heading) =>
        linkButton({
          id: `${control.id}-all`,
          label: "bxl.selectAllInGroup",
          hidden: control.isReadonly,
          isEnabled: control.isEnabled,
          action: step(() => take(control, toggledGroup(control, heading))),
        }),
      ),
    }),
  },
);

// ---- A field that opens a sheet

interface SheetOptions {
  /** The label, when left out. */
  sheetTitle?: TextSource;
}
export type SelectOptions<Item> = ChoiceOptions<Item> & SheetOptions & { multiple?: false };
export type SelectManyOptions<Item> = ManyChoicesOptions<Item> & SheetOptions & { multiple: true };

/** From so many items on a sheet offers a search by itself. */
const longList = 9;

/** On a sheet a scanned code chooses the one that it names. Any other stands in the search: the user sees what was read. */
const takesCodes = (
  valueWith: (list: AnyChoice, choice: Choice) => unknown,
): Behaviour<AnyChoiceOptions> => ({
  *submit(list, code) {
    const search = list.own<string>("search");
    search.value = undefined;
    const isCode = (text: string | undefined) =>
      !!text && text.toLowerCase() === code.toLowerCase();
    const [named, ...others] = offeredChoices(list).filter(
      ({ title, description }) => isCode(title) || isCode(description),
    );
    if (named && !others.length) return yield* take(list, valueWith(list, named));
    app.around.play("ERROR");
    if (list.get("search")) search.value = code;
    return true;
  },
});
const listOfOne = control<AnyChoiceOptions>("radioList", {
  ...one,
  ...takesCodes((_, { item }) => item),
});
const listOfSeveral = control<AnyChoiceOptions>("multiSelectList", {
  ...several,
  ...takesCodes((list, { item, isChosen }) => (isChosen ? list.data.value : toggled(list, item))),
});

function openSheet(field: AnyChoice): Action | Nothing {
  if (field.isReadonly) return;
  const isMany = !!field.options.multiple;
  const picked = modelOf(field.data.value);
  const list = () => {
    const now = latest(field);
    const options = {
      ...now.options,
      id: `${field.id}-items`,
      label: undefined,
      isValid: undefined,
      data: picked,
      autoFocus: true,
      search: !!now.get("search") || listOf(now.get("items")).length >= longList,
    };
    return isMany
      ? listOfSeveral({ ...options, onSelect: undefined })
      : listOfOne({ ...options, onSelect: closePopover() });
  };
  const clear = does(() => {
    picked.value = undefined;
  });
  const buttons: (ButtonOptions | Nothing)[] = [
    !isMany &&
      !field.isEmpty &&
      !field.get("required") && {
        id: `${field.id}-clear`,
        label: "select.clear",
        action: [clear, closePopover()],
      },
    isMany && {
      id: `${field.id}-take`,
      label: text("select.take", new Bound(() => listOf(picked.value).length)),
      primary: true,
      action: closePopover(),
    },
  ];
  return openPopover({
    popover: () =>
      popoverView({
        id: `${field.id}-sheet`,
        header: { title: field.options.sheetTitle || field.options.label },
        content: new Bound(list),
        footer: actionBar({ actions: buttons }),
      }),
    onSuccess: () => step(() => take(latest(field), picked.value)),
  });
}

const fieldOfOne: Behaviour<AnyChoiceOptions> = {
  shows: (field) =>
    chosenTexts(field)
      .map(({ title }) => title)
      .join(", "),
  choices: offeredChoices,
  choose,
  tap: openSheet,
  settle: dropWithdrawn,
};
const selectOf = control<AnyChoiceOptions, ControlOptions>("select", fieldOfOne);
const selectManyOf = control<AnyChoiceOptions, ControlOptions>("select", {
  ...fieldOfOne,
  choose: several.choose,
});
/** Shows the choice and opens a sheet with all there is to choose from. */
export function select<Item>(options: SelectOptions<Item>): Control;
export function select<Item>(options: SelectManyOptions<Item>): Control;
export function select(options: ControlOptions & { multiple?: boolean }): Control {
  return (options.multiple ? selectManyOf : selectOf)(options);
}

// ---- Buttons side by side

export interface ChoiceButton<Value> {
  id?: string;
  /** May be an empty text, which is a choice like any other. */
  value: Value;
  title?: TextSource;
  icon?: IconSource;
}
interface Buttons<Value> extends ControlOptions {
  buttons: Source<readonly ChoiceButton<Value>[] | undefined>;
}
export type SegmentedOptions<Value> = InputOptions<Value | null | undefined> & Buttons<Value>;
export type ToggleOptions<Value> = InputOptions<Value[] | null | undefined> & Buttons<Value>;

const buttonChoices = (control: ResolvedControl<Buttons<unknown>>) => {
  const chosen = listOf(control.data.value);
  return (control.get("buttons") ?? []).map(({ id, value, title, icon }) => ({
    id,
    item: value,
    title: textOf(title),
    icon,
    isChosen: findSame(chosen, value) !== undefined,
  }));
};
export const segmentedButtons: <Value>(options: SegmentedOptions<Value>) => Control = control(
  "segmentedButtons",
  {
    isEmpty: (value) => value === undefined || value === null,
    choices: buttonChoices,
    choose: enter,
  },
);

/** The same with several on. */
export const toggleButtons: <Value>(options: ToggleOptions<Value>) => Control = control(
  "toggleButtons",
  {
    choices: buttonChoices,
    choose: (control, value) => {
      const chosen = listOf(control.data.value);
      const others = chosen.filter((one) => !isSameItem(one, value));
      enter(control, others.length < chosen.length ? others : [...chosen, value]);
    },
  },
);
