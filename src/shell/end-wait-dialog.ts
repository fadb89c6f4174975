import { endWaitDialog } from "../library/session/waiting.ts";
import { SendMessageDialog } from "./openers.ts";
import { goToWorkHome, openDialogForResourceStatus } from "./routing.ts";

export const EndWaitDialog = endWaitDialog({
  openDialogForResourceStatus,
  goOn: goToWorkHome,
  sendMessageDialog: SendMessageDialog,
});
