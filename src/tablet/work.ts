import type { Work } from "#library/shell/late-work.ts";
import { startDialog } from "#library/shell/start-dialog.ts";
import { appMenu } from "./app-menu.ts";
import { refreshOnResourceInformationUpdate } from "./routing.ts";
import { TabletAppDialog } from "./session/app-dialog.ts";

export * as dialogs from "./openers.ts";
export const work: Work = {
  appDialog: TabletAppDialog,
  startDialog: startDialog(refreshOnResourceInformationUpdate),
  appMenu,
};
