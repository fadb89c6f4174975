import { lateWork } from "#library/shell/late-work.ts";
import type { AppDefinition } from "#platform";
import { getPhoneCustomerTranslations, getPhoneLanguages } from "../texts/phone.ts";
import { LoginDialog } from "./session/login-dialog.ts";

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
  ...lateWork(async () => (await import("./work.ts")).work),
};
