/*
 * Binds the library's waiting dialog to the dialog that ends a wait.
 */
import { startWaitingDialog } from "../library/session/waiting.ts";
import { EndWaitDialog } from "./openers.ts";

export const StartWaitingDialog = startWaitingDialog(EndWaitDialog);
