import { type Action, does, type Nothing, perform, type Step, step } from "../actions/step.ts";
import { bound, type TextSource } from "../models/bound.ts";
import type { DataModel } from "../models/model.ts";
import type { Source } from "../models/readable.ts";
import type { DialogValues } from "../models/values.ts";
import { actionBar } from "../views/buttons.ts";
import type { Control } from "../views/control.ts";
import { type Entries, entryList } from "../views/entries.ts";
import { type NumberField, type NumberOptions, numberInput } from "../views/inputs.ts";
import { popoverView } from "../views/view.ts";
import { enter } from "./input.ts";
import { cancelPopover, closePopover, shown } from "./popovers.ts";

// ---- One of several actions

export interface ActionSheetOptions {
  id?: string;
  title?: TextSource;
  description?: TextSource;
  entries: Entries;
}
/** Offers actions; the chosen one runs once the sheet has gone. */
export const actionSheet = ({
  id = "action-sheet",
  title,
  description,
  entries,
}: ActionSheetOptions): Step =>
  step(function* () {
    let chosen: Action | Nothing;
    const choose = (action: Action | Nothing): Action => [
      does(() => {
        chosen = action;
      }),
      closePopover(),
    ];
    const actions = bound([entries], (all) =>
      (all || []).map((entry) => entry && { ...entry, action: choose(entry.action) }),
    );
    const sheet = () =>
      popoverView({ id, header: { title, description }, content: entryList({ actions }) });
    return (yield* shown(sheet, undefined)) ? yield* perform(chosen) : true;
  });

// ---- A number

export interface QuantityInputOptions {
  id: string;
  label?: TextSource;
  instruction?: TextSource;
  /** Written once, when the user confirms. */
  data: DataModel<number | undefined>;
  min?: Source<number | null | undefined>;
  max?: Source<number | null | undefined>;
  /** None when left out. */
  decimals?: number;
}
const { kind: numberKind } = numberInput({});
/** A number with a button on either side that takes one less or one more. */
export const quantityField = (options: NumberOptions<number | undefined>): Control => ({
  kind: { ...numberKind, name: "quantityField" },
  options,
});
/** What a tap on its buttons would lead to; nothing where the bounds end. */
export function steppedValue(field: NumberField, by: 1 | -1): number | undefined {
  const next = ((field.data.value as number | undefined) ?? 0) + by;
  const min = field.get("min") ?? Number.NEGATIVE_INFINITY;
  const max = field.get("max") ?? Number.POSITIVE_INFINITY;
  return (by > 0 ? next <= max : next >= min) ? next : undefined;
}
export function stepBy(field: NumberField, by: 1 | -1) {
  const next = steppedValue(field, by);
  if (next !== undefined) enter(field, next);
}

/** Asks for a number. */
export const quantityInput = ({
  id,
  label,
  instruction,
  data,
  decimals = 0,
  ...bounds
}: QuantityInputOptions): Step =>
  step(function* () {
    let entered: number | undefined;
    const prompt = (values: DialogValues<{ quantity?: number }>) => {
      values.quantity.value = data.value;
      return popoverView({
        id,
        header: { title: label || "bxl.numericInput" },
        content: quantityField({
          id: `${id}-quantity`,
          label: instruction,
          data: values.quantity,
          required: true,
          decimals,
          ...bounds,
        }),
        footer: actionBar({
          id: `${id}-actionbar`,
          actions: [
            { id: `${id}-cancel`, label: "bxl.cancel", action: cancelPopover() },
            {
              id: `${id}-confirm`,
              label: "save",
              primary: true,
              useDialogValidation: true,
              triggerOnDialogSubmit: true,
              action: [
                does(() => {
                  entered = values.quantity.value;
                }),
                closePopover(),
              ],
            },
          ],
        }),
      });
    };
    if (yield* shown(prompt as never, undefined)) data.value = entered;
    return true;
  });
