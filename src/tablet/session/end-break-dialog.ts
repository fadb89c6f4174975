/*
 * Shows the running break and its remark, and offers the button that ends it. `prepareEndBreak`
 * sets up `values`, from which the reads, the fields and both buttons then work. A changed remark
 * travels through the shared `currentRemark` model: the popover writes into it, and confirming
 * runs `saveBreakRemark` on the same `values`. When the break ends, the stored `ispaused` flag is
 * cleared before the start dialog opens.
 */
import {
  type EndBreakValues,
  endBreakButton,
  endBreakHeader,
  endBreakPosition,
  endBreakReads,
  prepareEndBreak,
  saveBreakRemark,
} from "#library/session/breaks.ts";
import {
  actionBar,
  closePopover,
  column,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  hiddenUnlessRight,
  openPopover,
  openStartDialog,
  outputField,
  type PopoverView,
  popoverView,
  readAgain,
  setLocalStorageValues,
  textInput,
  titledSection,
} from "#platform";
import type { ResourceInformation } from "#services/resources/resources.ts";
import { SendMessageDialog } from "../openers.ts";
import { afterRefusedCommand, refreshOnResourceInformationUpdate } from "../routing.ts";

/** The root while the resource is paused. */
export function EndBreakDialog(
  values: DialogValues<EndBreakValues>,
  { resourceInformation }: { resourceInformation?: ResourceInformation },
): DialogView {
  // Comes before the destructuring below, which takes the models as they stand at that moment.
  // Swapped, the field and the popover could hold models other than the ones prepared here.
  prepareEndBreak(values, resourceInformation);
  const { currentBreakReason, currentRemark } = values;
  // One right governs both the remark field and the button that changes it, so a user without it
  // gets neither.
  const hidesRemark = hiddenUnlessRight("ZIB.BREAK.SHOW_REMARK");

  return dialogView({
    id: "end-break-dialog",
    disableMenu: true,
    reads: endBreakReads(values),
    // Updates of other entities end at the comparison and yield `false`. For the resource's own,
    // the routing gets PAUSED as the status that belongs to this dialog, and `readAgain` as the
    // action to go with it.
    onEntityUpdate: (entity) =>
      entity === "RESOURCEINFORMATION" && refreshOnResourceInformationUpdate(["PAUSED"], readAgain),
    header: endBreakHeader(values, SendMessageDialog),
    content: titledSection({
      id: "end-break-dialog-group",
      content: column({
        padded: true,
        content: [
          ...endBreakPosition(values),
          outputField({
            id: "endbreak-remark",
            label: "zib.endBreak.remark",
            value: currentBreakReason.member("remark"),
            hidden: hidesRemark,
          }),
        ],
      }),
    }),
    footer: actionBar({
      id: "end-break-actions",
      actions: [
        {
          id: "update-remark-button",
          label: "zib.endBreak.update-remark",
          hidden: hidesRemark,
          // Not before the break has loaded, or its remark would be lost.
          isEnabled: currentBreakReason,
          action: openPopover({
            popover: updateRemarkPopover,
            parameters: { currentRemark },
            onSuccess: saveBreakRemark(values),
          }),
        },
        endBreakButton(values, {
          next: [setLocalStorageValues({ ispaused: false }), openStartDialog()],
          onRefused: afterRefusedCommand("PAUSED"),
        }),
      ],
    }),
  });
}

/**
 * Edits the caller's model directly and returns no value of its own. Confirming closes the popover
 * by `closePopover`, after which the opener's `onSuccess` saves. Dismissing skips the save but
 * leaves the typed text in the model, so it is there again when the popover is next opened.
 */
const updateRemarkPopover = (
  _: DialogValues<object>,
  { currentRemark }: { currentRemark: DataModel<string | undefined> },
): PopoverView =>
  popoverView({
    id: "update-remark-popover",
    header: { title: "zib.endBreak.update-remark" },
    content: textInput({
      id: "update-remark-popover-remark",
      label: "zib.endBreak.remark",
      data: currentRemark,
    }),
    footer: actionBar({
      id: "update-remark-popover-actionbar",
      actions: [
        {
          id: "update-remark-popover-confirm",
          label: "zib.confirm",
          primary: true,
          action: closePopover(),
        },
      ],
    }),
  });
