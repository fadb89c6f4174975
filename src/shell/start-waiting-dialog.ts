import { openDialog } from "#platform";
import { startWaitingDialog } from "../library/session/waiting.ts";
import { EndWaitDialog } from "./openers.ts";

const openEndWaitDialog = openDialog({ dialog: EndWaitDialog, transition: "root" });
export const StartWaitingDialog = startWaitingDialog(openEndWaitDialog);
