// Dialogs that both builds have. What is said here is the tablet's own.

import { changePositionDialog } from "#library/session/change-position.ts";
import { endWaitDialog, startWaitingDialog } from "#library/session/waiting.ts";
import { sendMessageDialog } from "#library/tools/messages.ts";
import { numberOfResourcesPerLocationDialog } from "#library/tools/resource-count.ts";
import { openDialog, openStartDialog, setGlobalValues, threeColumnListItem } from "#platform";
import {
  afterRefusedCommand,
  beginRest,
  openDialogForResourceStatus,
  startWithBestOrder,
} from "../routing.ts";

/**
 * The new position is stored before the start dialog opens, so that dialog already finds it among
 * the global values.
 */
export const ChangePositionDialog = changePositionDialog((position) => [
  setGlobalValues({ loginPosition: position }),
  openStartDialog(),
]);
export const SendMessageDialog = sendMessageDialog(openStartDialog());
/**
 * Ending a wait can go three ways: to the dialog for the resource's status, on with the best
 * order, or, if refused, through the handling for WAITING.
 */
export const EndWaitDialog = endWaitDialog({
  openDialogForResourceStatus,
  goOn: startWithBestOrder(),
  onRefused: afterRefusedCommand("WAITING"),
  sendMessageDialog: SendMessageDialog,
});
/**
 * `EndWaitDialog` is read while the module loads, so it has to be declared above. It opens as the
 * root, in place of a page on top of the waiting form.
 */
export const StartWaitingDialog = startWaitingDialog(
  openDialog({ dialog: EndWaitDialog, transition: "root" }),
  beginRest,
);
export const NumberOfResourcesPerLocationDialog = numberOfResourcesPerLocationDialog(
  ({ code, resourceType, count }) =>
    threeColumnListItem({
      titleLeft: { text: code },
      titleCenter: { text: count },
      subtitleCenter: { text: resourceType },
    }),
);
