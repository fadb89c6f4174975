import type { AppDefinition } from "../dialogs/start-up.ts";
import { dialogView } from "../views/view.ts";

/** A build without anything of its own. */
export const bareDefinition: AppDefinition = {
  appIdentifier: "TEST",
  configuration: {
    labelStyle: "stacked",
    useSocketMessageService: false,
    useConnectivityService: false,
    allowOfflineLogin: false,
    servers: [],
    websocketUrl: "/push",
    activatePushNotifications: false,
    environments: {},
  },
  translations: () => [],
  customerTranslation: () => [],
  loginDialog: () => dialogView({ id: "logindialog", header: { title: "login" } }),
  appDialog: [],
  startDialog: () => dialogView({ id: "start-dialog", header: { title: "start" } }),
  appMenu: () => ({ items: [] }),
};
