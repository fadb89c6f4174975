import { type Action, actionSequence, openDialog } from "#platform";
import { loadReloadInfo } from "../library/session/steps.ts";
import { LoginUserDialog } from "./login-user-dialog.ts";

/** From the sign-in to the choice of role. */
export const tabletStartSequence: Action = actionSequence(
  [loadReloadInfo, openDialog({ dialog: LoginUserDialog, transition: "root" })],
  { blocking: true },
);
