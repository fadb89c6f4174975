import { endWaitDialog } from "../library/session/waiting.ts";
import { SendMessageDialog } from "./openers.ts";
import { openDialogForResourceStatus, startWithBestOrder } from "./routing.ts";

export const EndWaitDialog = endWaitDialog({
  openDialogForResourceStatus,
  goOn: startWithBestOrder(),
  sendMessageDialog: SendMessageDialog,
});
