// Steps that the way from the sign-in to the first work is made of.
import {
  type Action,
  callbackAction,
  noAction,
  runRequest,
  type Step,
  setGlobalValues,
  showToast,
} from "#platform";
import { app } from "#platform/app.ts";
import { ReloadInfoApi } from "#services/session/reload-info-api.ts";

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

/** The choice of role has ended, and the work begins. */
export const afterLoginAction: Step = callbackAction(() =>
  setGlobalValues({ workStart: app.clock.now() }),
);

/** Follows the start dialog of a role that has nothing to start. */
export const startDialogErrorAction: Step = showToast({
  message: "zib.dialog.missing-rights-dialog.error.subtitle",
  type: "ERROR",
});
