// The form in which a user signs in, for both builds.
import {
  type Action,
  actionBar,
  beginSession,
  button,
  type Control,
  conditionalAction,
  type DialogValues,
  localStorageValue,
  openUserPreferences,
  runRequest,
  setDialogValue,
  setLocalStorageValues,
  showToast,
  text,
  textInput,
} from "#platform";
import { LoginApi } from "#platform/backend/services/login-api.ts";

export interface LoginValues {
  userName?: string | null;
  /** Never stored or logged. */
  password?: string | null;
}
type Values = DialogValues<LoginValues>;
const lastUser = "login.userName";

/** The last user of the device is likely to be the next one. */
export function prepareLogin(values: Values) {
  values.userName.value = localStorageValue<string>(lastUser).value;
}

export const loginFields = ({ userName, password }: Values): Control[] => [
  textInput({ id: "user-name", type: "username", label: "zib.user", data: userName }),
  textInput({ id: "password", type: "password", label: "zib.password", data: password }),
  // Who has chosen a wrong server can't sign in to choose another one.
  button({
    id: "preferences",
    label: "bxl.userPreferences",
    style: "clear",
    action: openUserPreferences({ showLanguageSelector: true }),
  }),
];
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
const startLoginAction = ({ userName, password }: Values): Action =>
  conditionalAction([userName, password], (name, secret) =>
    name && secret
      ? runRequest({
          request: LoginApi.login({ request: { userName: name, password: secret } }),
          onSuccess: ({ userName: user, systemType, featureFlags }) => [
            setDialogValue(password, undefined),
            setLocalStorageValues({ [lastUser]: name }),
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
