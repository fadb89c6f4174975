import { type Control, type DataModel, numberInput, showToast } from "#platform";

/** Slots begin at 1. */
export const slotInput = (
  id: "start-slot" | "max-slot",
  data: DataModel<number | null | undefined>,
): Control =>
  numberInput({
    id,
    label: id === "start-slot" ? "zib.startSlot" : "zib.maxSlot",
    data,
    min: 1,
    decimals: 0,
  });

/** Counting up, nobody can begin behind the last slot. */
export const startsBehindMaximum = showToast({
  message: "zib.vinStartSlotGreaterThanMaxSlot",
  type: "ERROR",
  sticky: true,
});
