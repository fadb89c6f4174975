/*
 * Builds the sign-in page from the library's sign-in parts. `prepareLogin` runs first because the
 * content and the footer bar both work on the `values` it prepares; the login success event then
 * leads on to the path "app".
 */
import {
  getLoginContent,
  type LoginValues,
  loginBar,
  prepareLogin,
} from "#library/session/sign-in.ts";
import {
  type DialogValues,
  type DialogView,
  dialogView,
  LOGIN_SUCCESS_EVENT,
  navigateToPath,
} from "#platform";
import backgroundImage from "../../assets/background_tablet.svg";

export function TabletLoginDialog(values: DialogValues<LoginValues>): DialogView {
  prepareLogin(values);
  return dialogView({
    id: "logindialog",
    header: { title: "zib.mainMenuTitle" },
    backgroundImage,
    statusBarTheme: "DARK",
    onEvent: { [LOGIN_SUCCESS_EVENT]: () => navigateToPath("app") },
    content: getLoginContent(values),
    footer: loginBar("action-bar", values),
  });
}
