import {
  button,
  closeDialog,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  setDialogValue,
} from "#platform";
import { slotInput } from "./slot-input.ts";
import { enteredMaximum } from "./slots.ts";

/** Up to which slot every lane is scanned; nothing stands for the whole lane. */
export function ChangeMaxSlotDialog(
  { newMaxSlotEntered }: DialogValues<{ newMaxSlotEntered?: number | null }>,
  { maxSlot }: { maxSlot: DataModel<number | null | undefined> },
): DialogView {
  newMaxSlotEntered.value = enteredMaximum(maxSlot.value);
  return dialogView({
    id: "position-scan-change-max-slot",
    header: {
      title: "zib.dialog.changeMaxSlot.title",
      right: button({
        id: "change-max-slot-save",
        label: "zib.save",
        primary: true,
        useDialogValidation: true,
        action: [setDialogValue(maxSlot, newMaxSlotEntered), closeDialog()],
      }),
    },
    content: slotInput("max-slot", newMaxSlotEntered),
  });
}
