import type { Work } from "../shell/late-work.ts";
import { startDialog } from "../shell/start-dialog.ts";
import { TabletAppDialog } from "./app-dialog.ts";
import { appMenu } from "./app-menu.ts";
import { refreshOnResourceInformationUpdate } from "./routing.ts";

export * as dialogs from "./openers.ts";
export const work: Work = {
  appDialog: TabletAppDialog,
  startDialog: startDialog(refreshOnResourceInformationUpdate),
  appMenu,
};
