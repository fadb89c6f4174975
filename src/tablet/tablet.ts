import { lateWork } from "#library/shell/late-work.ts";
import type { AppDefinition } from "#platform";
import { getTabletCustomerTranslations, getTabletLanguages } from "../texts/tablet.ts";
import { TabletLoginDialog } from "./session/login-dialog.ts";

/** The tablet build. */
export const tablet: AppDefinition = {
  appIdentifier: "TARVIO_TERMINAL",
  configuration: {
    transport: "websocket",
    fallbackTransport: "jsonp",
    labelStyle: "stacked",
    useSocketMessageService: false,
    useConnectivityService: false,
    allowOfflineLogin: false,
    backendUrl: "/cmd",
    websocketUrl: "/push/",
    activatePushNotifications: true,
    pushSenderId: import.meta.env?.VITE_PUSH_SENDER_ID,
    preferences: { general: { forcePortraitMode: false } },
    servers: [],
    environments: {},
  },
  translations: getTabletLanguages,
  customerTranslation: getTabletCustomerTranslations,
  loginDialog: TabletLoginDialog,
  ...lateWork(async () => (await import("./work.ts")).work),
};
