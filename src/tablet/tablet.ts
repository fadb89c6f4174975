import type { AppDefinition } from "#platform";
import { startDialog } from "../shell/start-dialog.ts";
import { getTabletCustomerTranslations, getTabletLanguages } from "../texts/tablet.ts";
import { appMenu } from "./app-menu.ts";
import { TabletLoginDialog } from "./login-dialog.ts";
import { refreshOnResourceInformationUpdate } from "./routing.ts";
import { tabletStartSequence } from "./start-sequence.ts";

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
  appDialog: tabletStartSequence,
  startDialog: startDialog(refreshOnResourceInformationUpdate),
  appMenu,
};
