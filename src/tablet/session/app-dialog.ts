import { loadReloadInfo } from "#library/session/steps.ts";
import {
  type Action,
  actionSequence,
  appIdentifierModel,
  conditionalAction,
  noAction,
  openDialog,
} from "#platform";
import { UserRoleApi } from "#services/session/user-role-api.ts";
import { LoginUserDialog } from "./login-user-dialog.ts";

const userRoles = UserRoleApi.getUserRoles({ appIdentifier: appIdentifierModel() });

/** From the sign-in to the choice of role. That one opens when the roles are there, or can't be read. */
export const TabletAppDialog: Action = actionSequence(
  [
    loadReloadInfo,
    conditionalAction([userRoles], () => noAction),
    openDialog({ dialog: LoginUserDialog, transition: "root" }),
  ],
  { blocking: true },
);
