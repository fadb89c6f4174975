import { type Control, type DataModel, numberInput, observe, setDialogValue } from "#platform";
import type { NumberOptions } from "#platform/views/inputs.ts";

type Slot = DataModel<number | null | undefined>;

/** A slot goes with the place that it was told for. It may be told first, and a place that is typed comes letter by letter. */
export function letSlotFollow(
  place: DataModel<string | null | undefined>,
  slot: Slot,
  { isTyped = false } = {},
) {
  let before = place.value;
  observe([place], (now) => {
    const isOther = !!before && now !== before && !(isTyped && now?.startsWith(before));
    before = now;
    return isOther && setDialogValue(slot, undefined);
  });
}

/** The slot in a `place`, which is known by its code. */
export function slotInput({
  place,
  ...options
}: Omit<NumberOptions<unknown>, "data" | "decimals" | "validate"> & {
  place: DataModel<string | null | undefined>;
  data: Slot;
}): Control {
  letSlotFollow(place, options.data);
  return numberInput({ decimals: 0, min: 1, ...options });
}
