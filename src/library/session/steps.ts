// Steps that the way from the sign-in to the first work is made of.
import {
  type Action,
  callbackAction,
  noAction,
  runRequest,
  type Step,
  setGlobalValues,
  setLocalStorageValues,
  setRoleAccessItems,
  showToast,
} from "#platform";
import { app } from "#platform/app.ts";
import { ReloadInfoApi } from "#services/session/reload-info-api.ts";
import type { ResourceLogin } from "./workplace.ts";

/** Lists reload by themselves as often as the backend wants it. Without an answer they don't. */
export const loadReloadInfo: Action = runRequest({
  request: ReloadInfoApi.getReloadInfo({}),
  onSuccess: (items) =>
    items?.length &&
    setGlobalValues({
      reloadInfo: Object.fromEntries(items.map(({ item, time }) => [item, time])),
    }),
  onError: noAction,
});

export type WorkStart = Pick<ResourceLogin, "userRole"> & Partial<ResourceLogin>;
/** The choice of role has ended. Only now does the menu offer what it may do; `lead` opens the first page. */
export const startWork = (
  { userRole, resource, position, driverName, engineHours }: WorkStart,
  lead: Action,
): Action =>
  callbackAction(() => [
    setGlobalValues({
      userRole,
      resource,
      loginPosition: position,
      toldAtLogin: { driverName: driverName || undefined, engineHours },
      workStart: app.clock.now(),
    }),
    setLocalStorageValues({ needsResource: !!resource }),
    setRoleAccessItems(userRole.roleAccessItems ?? []),
    lead,
  ]);

/** Follows the start dialog of a role that has nothing to start. */
export const startDialogErrorAction: Step = showToast({
  message: "zib.dialog.missing-rights-dialog.error.subtitle",
  type: "ERROR",
});
