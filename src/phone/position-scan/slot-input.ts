import {
  type Control,
  type DataModel,
  numberInput,
  type Readable,
  type Step,
  showToast,
} from "#platform";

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

/** Counting up, nobody can begin behind the last slot: he reads so until he has put it right. */
export const tellBehindMaximum = (isBehind: Readable<boolean>): Step =>
  showToast({ message: "zib.vinStartSlotGreaterThanMaxSlot", type: "ERROR", sticky: isBehind });
