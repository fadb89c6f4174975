/*
 * Gathers role, resource, location, profile and start position on one page and begins work with
 * them. The selects write into the shared `values`; `loginAction` derives from these whether a
 * resource is needed, whether the choice is complete and whether engine hours must be asked for.
 * Depending on that, the button starts work at once, logs the resource in first, or goes through
 * the engine hours dialog. All three ways end in `beginWork`.
 */
import { engineHoursDialog } from "#library/session/engine-hours-dialog.ts";
import { afterResourceDelay } from "#library/session/resource-delay.ts";
import { isYzfSystem } from "#library/session/session-values.ts";
import { getLegalButton, getPreferencesButton } from "#library/session/sign-in.ts";
import { startDialogErrorAction, startWork, type WorkStart } from "#library/session/steps.ts";
import {
  locationSelect,
  loginResource,
  prepareResourceLogin,
  prepareWorkplace,
  profileSelect,
  type ResourceLoginValues,
  resourceLogin,
  resourceLoginReads,
  resourceSelect,
  startPositionSelect,
  userRoleSelect,
  type WorkplaceValues,
  workplaceReads,
  worksAsResource,
} from "#library/session/workplace.ts";
import { atWork } from "#library/shell/start-dialog.ts";
import {
  actionBar,
  type ButtonOptions,
  bound,
  conditionalAction,
  connectionTypeModel,
  type DialogValues,
  type DialogView,
  dialogView,
  featureFlagModel,
  globalValues,
  hasAccessRight,
  observeActive,
  openDialog,
  openPopover,
  openStartDialog,
} from "#platform";
import { FeatureFlag } from "#services/session/session.ts";
import { StartWaitingDialog, startBreakPopover } from "../openers.ts";
import { refreshOnResourceInformationUpdate } from "../routing.ts";

/**
 * One model for the whole module: the start position's visibility and the login button both depend
 * on it and so agree on the type of system.
 */
const systemType = connectionTypeModel();

/** All that a user chooses before work, on one page. */
export function LoginUserDialog(
  values: DialogValues<WorkplaceValues & ResourceLoginValues>,
): DialogView {
  // Taken out before `prepareWorkplace` runs, so that call has to fill these two models and must
  // not replace them. Otherwise the resource login and the profile select would follow models that
  // no control writes to.
  const { selectedUserRole, selectedResource } = values;
  prepareWorkplace(values);
  prepareResourceLogin(values, selectedUserRole, selectedResource);
  // Reacts to a resource delay while this dialog is active. With the feature flag off,
  // `startBreak` is `false` and the waiting dialog is the one way offered.
  observeActive(
    [globalValues.resourceDelay, featureFlagModel(FeatureFlag.GPSRESOURCEDELAYUSEBREAK)],
    (delay, usesBreak) =>
      afterResourceDelay(delay, {
        startBreak: usesBreak && openPopover({ popover: startBreakPopover }),
        StartWaitingDialog,
      }),
  );

  return dialogView({
    id: "login-user-dialog",
    header: { title: "zib.login.yourWorkingEnvironment" },
    reads: [...workplaceReads(values), ...resourceLoginReads(values)],
    content: [
      userRoleSelect(values),
      resourceSelect(values),
      locationSelect(values),
      profileSelect(values, selectedResource),
      startPositionSelect(values, {
        hidden: bound([selectedUserRole, systemType], (...chosen) => !worksAsResource(...chosen)),
      }),
    ],
    footer: actionBar({
      id: "login-action-bar",
      actions: [getPreferencesButton(), getLegalButton(), loginAction(values)],
    }),
  });
}

/**
 * Derives the button's label, its enabled state and its action from the same few models, so they
 * can't contradict each other: a user who reads "continue" is one who will be asked for engine
 * hours.
 */
function loginAction(values: DialogValues<WorkplaceValues & ResourceLoginValues>): ButtonOptions {
  const { selectedUserRole, selectedResource, selectedLocation } = values;
  const needsResource = bound([selectedUserRole, systemType], worksAsResource);
  const chosen = resourceLogin(values, selectedUserRole, selectedResource);
  // The right alone is not enough. A role that holds it but works without a resource is not asked,
  // as there is no engine to report on.
  const asksForHours = bound(
    [selectedUserRole, needsResource],
    (role, needed) => needed && hasAccessRight(role?.roleAccessItems, "ZIB.ENTER_ENGINE_HOURS"),
  );
  // The type of system is looked at first: on a YZF system the location decides, even where a
  // resource would be needed. Elsewhere a role that needs a resource waits for `chosen`, and one
  // that doesn't is ready as soon as the role is.
  const isChosen = bound([systemType, needsResource], (type, needed) => {
    if (isYzfSystem(type)) return selectedLocation;
    return needed ? chosen : true;
  });
  return {
    id: "login-resource-action",
    label: bound([asksForHours], (asks) => (asks ? "zib.continue" : "zib.login2")),
    primary: true,
    isEnabled: bound([selectedUserRole, isChosen], (role, isDone) => !!role && !!isDone),
    action: conditionalAction(
      [selectedUserRole, needsResource, asksForHours, chosen],
      (userRole, needed, asks, login) => {
        // Has to come before the check of `login`, since a role without a resource may have no
        // login to show. It begins work with the role alone; `login.resource` is then missing, and
        // `beginWork` leaves out the refresh by resource status.
        if (!needed) return userRole && beginWork({ userRole });
        if (!login) return;
        return asks
          ? openDialog({ dialog: EngineHoursDialog, parameter: login })
          : loginResource(login, beginWork(login));
      },
    ),
  };
}

/** Whoever signs in during a break or a wait gets back into it. */
const beginWork = (login: WorkStart) =>
  startWork(login, [
    openStartDialog({ onError: startDialogErrorAction }),
    login.resource && refreshOnResourceInformationUpdate(atWork),
  ]);
/**
 * Must stay below `beginWork`, a constant that is read right here while the module loads.
 * `loginAction` can name this dialog further up because its action runs later.
 */
export const EngineHoursDialog = engineHoursDialog({
  bar: { id: "zib.save-engine-hours" },
  onSuccess: beginWork,
});
