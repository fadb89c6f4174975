import {
  getLoginContent,
  type LoginValues,
  loginBar,
  prepareLogin,
} from "#library/session/sign-in.ts";
import { loadReloadInfo } from "#library/session/steps.ts";
import {
  type Action,
  cacheDataSources,
  conditionalAction,
  type DialogValues,
  type DialogView,
  dialogView,
  featureFlagModel,
  LOGIN_SUCCESS_EVENT,
  navigateToPath,
  removeLocalStorageValues,
  setLocalStorageValues,
} from "#platform";
import { app } from "#platform/app.ts";
import { MasterDataApi } from "#services/master-data/master-data-api.ts";
import { FeatureFlag } from "#services/session/session.ts";
import backgroundImage from "../../assets/background_phone.svg";

export function LoginDialog(values: DialogValues<LoginValues>): DialogView {
  prepareLogin(values);
  return dialogView({
    id: "logindialog",
    header: { title: "zib.mainMenuTitle" },
    backgroundImage,
    statusBarTheme: "DARK",
    onShow: () => removeLocalStorageValues("logout.request", "login.profile"),
    onEvent: { [LOGIN_SUCCESS_EVENT]: handleSuccessfulLogin },
    content: getLoginContent(values),
    footer: loginBar("login-action-bar", values),
  });
}

const day = 24 * 60 * 60 * 1000;
const cachePositions = cacheDataSources(
  [{}, { includeVirtual: false }].map((asked) => ({
    request: MasterDataApi.getAllPositions(asked),
    refreshAfter: day,
  })),
);

/** The way to the work goes on by itself while the rest is done. */
const handleSuccessfulLogin = (): Action => [
  navigateToPath("app"),
  setLocalStorageValues({ "login.time": new Date(app.clock.now()) }),
  conditionalAction(
    [featureFlagModel(FeatureFlag.YMTBASEDATACACHING)],
    (isOn) => isOn && cachePositions,
  ),
  loadReloadInfo,
];
