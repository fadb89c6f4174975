/*
 * Binds the library's message dialog to the action that opens the start dialog.
 */
import { openStartDialog } from "#platform";
import { sendMessageDialog } from "../library/session/messages.ts";

export const SendMessageDialog = sendMessageDialog(openStartDialog());
