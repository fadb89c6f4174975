import { sendMessageDialog } from "../library/session/messages.ts";
import { goToWorkHome } from "./routing.ts";

export const SendMessageDialog = sendMessageDialog(goToWorkHome);
