// The form in which a user signs in, for both builds.
import {
  type Action,
  actionBar,
  type ButtonOptions,
  beginSession,
  button,
  type Control,
  checkbox,
  conditionalAction,
  type DialogValues,
  lazyDialogs,
  localStorageValue,
  openDialog,
  openUserPreferences,
  runRequest,
  setLocalStorageValues,
  showToast,
  text,
  textInput,
} from "#platform";
import { LoginApi } from "#services/session/login-api.ts";

export const { LegalDialog } = lazyDialogs(() => import("./legal-dialog.ts"));

export interface LoginValues {
  userName?: string | null;
  /** Never stored or logged. */
  password?: string | null;
  /** Whether the device keeps the name for the next time. */
  remembersUser: boolean;
}
type Values = DialogValues<LoginValues>;
const lastUser = "login.userName";

/** The last user of the device is likely to be the next one. */
export function prepareLogin(values: Values) {
  values.userName.value = localStorageValue<string>(lastUser).value;
  values.remembersUser = localStorageValue("login.rememberMe", true);
}

export const getLoginContent = ({ userName, password, remembersUser }: Values): Control[] => [
  textInput({ id: "user-name", type: "username", label: "zib.user", data: userName }),
  textInput({ id: "password", type: "password", label: "zib.password", data: password }),
  checkbox({ id: "remember-me", label: "bxl.rememberMe", data: remembersUser }),
  // Who has chosen a wrong server can't sign in to choose another one.
  button(getPreferencesButton()),
];
export const getPreferencesButton = (): ButtonOptions => ({
  id: "preferences",
  label: "bxl.userPreferences",
  style: "clear",
  action: openUserPreferences({ showLanguageSelector: true }),
});
export const getLegalButton = (): ButtonOptions => ({
  id: "legal",
  label: "zib.legal-dialog",
  style: "clear",
  action: openDialog({ dialog: LegalDialog }),
});

export const loginBar = (id: string, values: Values): Control =>
  actionBar({
    id,
    actions: [
      {
        id: "login",
        label: "zib.login",
        primary: true,
        triggerOnDialogSubmit: true,
        action: startLoginAction(values),
      },
    ],
  });

/** What was typed stays until the backend has accepted it. */
const startLoginAction = ({ userName, password, remembersUser }: Values): Action =>
  conditionalAction([userName, password, remembersUser], (name, secret, remembers) =>
    name && secret
      ? runRequest({
          request: LoginApi.login({ request: { userName: name, password: secret } }),
          // The form stays as it is until the work has loaded: emptied, it would look refused.
          onSuccess: ({ userName: user, systemType, featureFlags = [] }) => [
            setLocalStorageValues({ [lastUser]: remembers ? name : undefined }),
            beginSession({ userName: user, connectionType: systemType, featureFlags }),
          ],
          onError: ({ message }) =>
            showToast({
              message: [text("co.loginFailed").value, text(message).value].join("\n"),
              type: "ERROR",
            }),
        })
      : showToast({ message: "co.missingUserOrPassword", type: "ERROR" }),
  );
