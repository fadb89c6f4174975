import { isYzfSystem } from "#library/session/session-values.ts";
import { startDialogErrorAction, startWork } from "#library/session/steps.ts";
import {
  locationSelect,
  prepareWorkplace,
  resourceSelect,
  userRoleSelect,
  type WorkplaceValues,
  workplaceReads,
  worksAsResource,
} from "#library/session/workplace.ts";
import {
  actionBar,
  type ButtonOptions,
  bound,
  conditionalAction,
  connectionTypeModel,
  type DialogValues,
  type DialogView,
  dialogView,
  hasAccessRight,
  observeForSession,
  openDialog,
  openStartDialog,
  roleAccessItemsModel,
  setNfcReaderActive,
} from "#platform";
import { LoginResourceDialog } from "./login-resource-dialog.ts";

export function LoginUserDialog(values: DialogValues<WorkplaceValues>): DialogView {
  // Wherever the rights come from later: the login of a resource, another role.
  observeForSession("tags", [roleAccessItemsModel()], (rights) =>
    setNfcReaderActive(hasAccessRight(rights, "ZIB.USE_NFC_READER")),
  );
  prepareWorkplace(values);
  return dialogView({
    id: "login-user-dialog",
    header: { title: "zib.login.yourWorkingEnvironment" },
    reads: workplaceReads(values),
    content: [
      userRoleSelect(values),
      resourceSelect(values, { namesAssigned: true }),
      locationSelect(values),
    ],
    footer: actionBar({ id: "login-user-bar", actions: [loginAction(values)] }),
  });
}

/** Who works as a resource goes on to its profile and position, everybody else to work. */
function loginAction(values: DialogValues<WorkplaceValues>): ButtonOptions {
  const { selectedUserRole, selectedResource, selectedLocation } = values;
  const systemType = connectionTypeModel();
  const needsResource = bound([selectedUserRole, systemType], worksAsResource);
  const isChosen = bound([systemType, needsResource], (type, needed) => {
    if (isYzfSystem(type)) return selectedLocation;
    return needed ? selectedResource : true;
  });
  return {
    id: "login-action",
    primary: true,
    label: bound([systemType, selectedUserRole, needsResource], (type, role, needed) =>
      isYzfSystem(type) || (role && !needed) ? "zib.login" : "zib.continue",
    ),
    isEnabled: bound([selectedUserRole, isChosen], (role, isDone) => !!role && !!isDone),
    action: conditionalAction([selectedUserRole, needsResource], (userRole, needed) => {
      if (!userRole) return;
      if (!needed)
        return startWork({ userRole }, openStartDialog({ onError: startDialogErrorAction }));
      return openDialog({
        dialog: LoginResourceDialog,
        parameter: { userRole: selectedUserRole, resource: selectedResource },
      });
    }),
  };
}
