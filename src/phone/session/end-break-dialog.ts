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
  bound,
  type DialogValues,
  type DialogView,
  dialogView,
  hiddenUnlessRight,
  readAgain,
  textInput,
} from "#platform";
import type { ResourceInformation } from "#services/resources/resources.ts";
import { SendMessageDialog } from "../openers.ts";
import {
  afterRefusedCommand,
  goToWorkHome,
  refreshOnResourceInformationUpdate,
} from "../routing.ts";

/** The root while the resource is paused. */
export function EndBreakDialog(
  values: DialogValues<EndBreakValues>,
  { resourceInformation }: { resourceInformation?: ResourceInformation },
): DialogView {
  prepareEndBreak(values, resourceInformation);
  const { currentBreakReason, currentRemark, selectedPosition } = values;
  const hidesRemark = hiddenUnlessRight("ZIB.BREAK.SHOW_REMARK");

  return dialogView({
    id: "end-break-dialog",
    disableMenu: true,
    reads: endBreakReads(values),
    onEntityUpdate: (entity) =>
      entity === "RESOURCEINFORMATION" && refreshOnResourceInformationUpdate(["PAUSED"], readAgain),
    header: endBreakHeader(values, SendMessageDialog),
    content: [
      ...endBreakPosition(values),
      textInput({
        id: "endbreak-remark",
        label: "zib.endBreak.remark",
        data: currentRemark,
        hidden: hidesRemark,
      }),
    ],
    footer: actionBar({
      id: "end-break-actionbar",
      actions: [
        {
          id: "update-remark-button",
          label: "zib.endBreak.update-remark",
          hidden: hidesRemark,
          // Not before the break has loaded, or its remark would be lost.
          isEnabled: bound(
            [currentBreakReason, currentRemark],
            (reason, remark) => reason && remark !== (reason.remark ?? ""),
          ),
          disabledDescription: "form.unchanged",
          action: saveBreakRemark(values),
        },
        {
          ...endBreakButton(values, {
            next: goToWorkHome,
            onRefused: afterRefusedCommand("PAUSED"),
          }),
          isEnabled: selectedPosition.member("code"),
        },
      ],
    }),
  });
}
