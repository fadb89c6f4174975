import { engineHoursDialog } from "#library/session/engine-hours-dialog.ts";
import { afterResourceDelay } from "#library/session/resource-delay.ts";
import { startWork } from "#library/session/steps.ts";
import {
  loginResource,
  prepareResourceLogin,
  profileSelect,
  type ResourceLogin,
  type ResourceLoginValues,
  resourceLogin,
  resourceLoginReads,
  startPositionSelect,
} from "#library/session/workplace.ts";
import {
  actionBar,
  bound,
  conditionalAction,
  type DataModel,
  type DialogValues,
  type DialogView,
  dialogView,
  featureFlagModel,
  globalValues,
  hasAccessRight,
  localStorageValue,
  noAction,
  observeForSession,
  openDialog,
  reloadDialogValue,
  runRequest,
  textInput,
} from "#platform";
import { ResourceApi } from "#services/resources/resource-api.ts";
import type { Resource } from "#services/resources/resources.ts";
import { FeatureFlag, type UserRole } from "#services/session/session.ts";
import { StartBreakDialog, StartWaitingDialog } from "../openers.ts";
import { goToWorkHome } from "../routing.ts";

interface LoginResourceValues extends ResourceLoginValues {
  driverName?: string | null;
}
interface Chosen {
  userRole: DataModel<UserRole | null | undefined>;
  resource: DataModel<Resource | null | undefined>;
}

export function LoginResourceDialog(
  values: DialogValues<LoginResourceValues>,
  { userRole, resource }: Chosen,
): DialogView {
  values.selectedProfile = localStorageValue("login.profile");
  prepareResourceLogin(values, userRole, resource);
  watchConnection();
  watchResourceDelay();

  const { driverName } = values;
  const chosen = resourceLogin(values, userRole, resource);
  const asksForDriver = bound([resource], (one) => !!one?.driver?.show);
  const isDriverRequired = bound(
    [asksForDriver, userRole],
    (asks, role) => asks && !hasAccessRight(role?.roleAccessItems, "ZIB.DRIVER_NAME_OPTIONAL"),
  );
  const asksForHours = bound([userRole], (role) =>
    hasAccessRight(role?.roleAccessItems, "ZIB.ENTER_ENGINE_HOURS"),
  );
  return dialogView({
    id: "login-resource-dialog",
    header: { title: "zib.login.yourWorkingEnvironment" },
    reads: resourceLoginReads(values),
    content: [
      profileSelect(values, resource),
      startPositionSelect(values),
      textInput({
        id: "driver-name",
        label: "zib.yourDriverName",
        data: driverName,
        required: isDriverRequired,
        hidden: bound([asksForDriver], (asks) => !asks),
      }),
    ],
    footer: actionBar({
      id: "login-resource-bar",
      actions: [
        {
          id: "login-resource-action",
          label: bound([asksForHours], (asks) => (asks ? "zib.continue" : "zib.login2")),
          primary: true,
          isEnabled: bound(
            [chosen, isDriverRequired, driverName],
            (login, needsDriver, driver) => login && (!needsDriver || driver),
          ),
          action: conditionalAction([chosen, driverName, asksForHours], (choice, driver, asks) => {
            if (!choice) return;
            const login = { ...choice, driverName: driver };
            return asks
              ? openDialog({ dialog: EngineHoursDialog, parameter: login })
              : loginResource(login, beginWork(login));
          }),
        },
      ],
    }),
  });
}

const beginWork = (login: ResourceLogin) => startWork(login, goToWorkHome);
export const EngineHoursDialog = engineHoursDialog({
  bar: { id: "save-engine-hours" },
  onSuccess: beginWork,
});

// Both go on until the logout, whatever dialog is in front.

/** A check a minute; the next minute begins with the answer, or without one. */
const watchConnection = () =>
  observeForSession(
    "connection-check",
    [globalValues.connectionCheckTimer, featureFlagModel(FeatureFlag.CONNECTIONCHECK)],
    (seconds, isOn) =>
      isOn &&
      seconds !== undefined &&
      seconds <= -60 && [
        runRequest({ request: ResourceApi.connectionCheck({}), onError: noAction }),
        reloadDialogValue(globalValues.connectionCheckTimer),
      ],
  );

const watchResourceDelay = () =>
  observeForSession(
    "resource-delay",
    [globalValues.resourceDelay, featureFlagModel(FeatureFlag.GPSRESOURCEDELAYUSEBREAK)],
    (delay, usesBreak) =>
      afterResourceDelay(delay, {
        startBreak: usesBreak && openDialog({ dialog: StartBreakDialog, transition: "root" }),
        StartWaitingDialog,
      }),
  );
