import type { AppDefinition } from "#platform";
import { getPhoneCustomerTranslations, getPhoneLanguages } from "../texts/phone.ts";
import { appMenu } from "./app-menu.ts";
import { LoginDialog } from "./login-dialog.ts";
import { refreshOnResourceInformationUpdate } from "./routing.ts";
import { startDialog } from "./start-dialog.ts";
import { appStartupSequence } from "./start-sequence.ts";

/** The phone build. */
export const phone: AppDefinition = {
  appIdentifier: "TARVIO_PHONE",
  configuration: {
    labelStyle: "stacked",
    useSocketMessageService: false,
    useConnectivityService: false,
    allowOfflineLogin: false,
    servers: [],
    websocketUrl: "/push",
    activatePushNotifications: true,
    pushSenderId: import.meta.env?.VITE_PUSH_SENDER_ID,
    ribbonTitleMarqueeConfig: { active: true },
    ribbonDescriptionMarqueeConfig: { active: true },
    environments: {},
  },
  translations: getPhoneLanguages,
  customerTranslation: getPhoneCustomerTranslations,
  loginDialog: LoginDialog,
  appDialog: appStartupSequence,
  startDialog: startDialog(refreshOnResourceInformationUpdate),
  appMenu,
};
