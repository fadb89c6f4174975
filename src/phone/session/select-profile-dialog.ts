import { byStatus, openInformed, statusOf } from "#library/shell/status-routing.ts";
import {
  type Action,
  actionBar,
  appIdentifierModel,
  bound,
  callbackAction,
  type DialogValues,
  type DialogView,
  dialogView,
  globalValues,
  list,
  listItem,
  openDialog,
  openStartDialog,
  requestModel,
  runRequest,
  select,
  setGlobalValues,
  setLocalStorageValues,
  setRoleAccessItems,
  textInput,
} from "#platform";
import type { Position } from "#services/master-data/positions.ts";
import { ResourceApi } from "#services/resources/resource-api.ts";
import type { UserRole } from "#services/session/session.ts";
import { UserRoleApi } from "#services/session/user-role-api.ts";
import { AssignedOrdersDialog, EndBreakDialog } from "../openers.ts";

interface SelectProfileParameters {
  /** Offered in place of all that the user has. */
  userRoles?: UserRole[];
  /** In place of the choice of a position. */
  successAction?: Action;
}
export function SelectProfileDialog(
  values: DialogValues<{ userRoles?: UserRole[] }>,
  { userRoles, successAction }: SelectProfileParameters,
): DialogView {
  if (!userRoles)
    values.userRoles = requestModel(
      UserRoleApi.getUserRoles({ appIdentifier: appIdentifierModel() }),
    );
  return dialogView({
    id: "selectProfile",
    header: { title: "zib.dialog.selectProfile.title" },
    reads: [values.userRoles],
    content: list<UserRole>({
      id: "profiles",
      data: userRoles ?? values.userRoles,
      noDataInfo: { title: "zib.dialog.missing-rights-dialog.error.subtitle" },
      listItem: (role) =>
        listItem({
          id: role.code,
          title: role.code,
          action: selectProfileAction(role, successAction),
        }),
    }),
  });
}

const selectProfileAction = (role: UserRole, successAction: Action | undefined): Action =>
  runRequest({
    request: UserRoleApi.setUserRole({ userRole: role.code }),
    onSuccess: [
      setRoleAccessItems(role.roleAccessItems ?? []),
      setGlobalValues({ userRole: role }),
      // Whoever has none can't miss it.
      callbackAction(() =>
        setLocalStorageValues({
          needsResource: role.needsResource && !!globalValues.resource.value,
        }),
      ),
      successAction ?? openDialog({ dialog: LoginPositionDialog, transition: "root" }),
    ],
  });

interface LoginPositionValues {
  positions?: Position[];
  operation?: string;
  selectedLoginPosition?: Position;
}
export function LoginPositionDialog(values: DialogValues<LoginPositionValues>): DialogView {
  const { operation, selectedLoginPosition } = values;
  values.positions = requestModel(ResourceApi.getLoginPositions({}));
  return dialogView({
    id: "loginResource-dialog",
    header: { title: "zib.dialog.selectPosition.title" },
    reads: [values.positions],
    content: [
      textInput({ id: "operation", label: "zib.operation", data: operation }),
      select<Position>({
        id: "positions",
        label: "zib.position",
        items: values.positions,
        title: "code",
        description: "name",
        data: selectedLoginPosition,
        required: true,
      }),
    ],
    footer: actionBar({
      actions: [
        {
          id: "submit",
          label: "zib.loginResource",
          primary: true,
          isEnabled: selectedLoginPosition,
          action: runRequest({
            request: ResourceApi.setContext({
              contextRequest: {
                position: selectedLoginPosition.member("code"),
                operation: bound([operation], (typed) => typed || undefined),
              },
            }),
            onSuccess: (answer) =>
              byStatus(statusOf(answer?.resourceInformation), {
                PAUSED: openInformed(EndBreakDialog, answer?.resourceInformation),
                BUSY: openDialog({ dialog: AssignedOrdersDialog, transition: "root" }),
                otherwise: openStartDialog(),
              }),
          }),
        },
      ],
    }),
  });
}
