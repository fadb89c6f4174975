import { appMenu } from "./app-menu.ts";
import type { Work } from "./late-work.ts";
import { refreshOnResourceInformationUpdate } from "./routing.ts";
import { startDialog } from "./start-dialog.ts";
import { appStartupSequence } from "./start-sequence.ts";

export * as dialogs from "./openers.ts";
export const work: Work = {
  appDialog: appStartupSequence,
  startDialog: startDialog(refreshOnResourceInformationUpdate),
  appMenu,
};
