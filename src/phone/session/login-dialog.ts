import {
  getLoginContent,
  type LoginValues,
  loginBar,
  prepareLogin,
} from "#library/session/sign-in.ts";
import {
  type Action,
  type DialogValues,
  type DialogView,
  dialogView,
  LOGIN_SUCCESS_EVENT,
  lazyAction,
  navigateToPath,
  removeLocalStorageValues,
  setLocalStorageValues,
} from "#platform";
import { app } from "#platform/app.ts";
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

/** The way to the work goes on by itself while the rest is done. */
const handleSuccessfulLogin = (): Action => [
  navigateToPath("app"),
  setLocalStorageValues({ "login.time": new Date(app.clock.now()) }),
  lazyAction(async () => (await import("./first-reads.ts")).firstReads),
];
