// Dialogs that both builds have. What is said here is the phone's own.

import { changePositionDialog } from "#library/session/change-position.ts";
import { endWaitDialog, startWaitingDialog } from "#library/session/waiting.ts";
import { sendMessageDialog } from "#library/tools/messages.ts";
import { numberOfResourcesPerLocationDialog } from "#library/tools/resource-count.ts";
import { listItem, openDialog, openStartDialog } from "#platform";
import {
  afterRefusedCommand,
  beginRest,
  goToWorkHome,
  openDialogForResourceStatus,
} from "../routing.ts";

export const ChangePositionDialog = changePositionDialog(() => openStartDialog());
export const SendMessageDialog = sendMessageDialog(goToWorkHome);
export const EndWaitDialog = endWaitDialog({
  openDialogForResourceStatus,
  goOn: goToWorkHome,
  onRefused: afterRefusedCommand("WAITING"),
  sendMessageDialog: SendMessageDialog,
});
export const StartWaitingDialog = startWaitingDialog(
  openDialog({ dialog: EndWaitDialog, transition: "root" }),
  beginRest,
);
export const NumberOfResourcesPerLocationDialog = numberOfResourcesPerLocationDialog(
  ({ code, resourceType, count }) =>
    listItem({ identifier: resourceType, title: count, subTitle: code }),
);
