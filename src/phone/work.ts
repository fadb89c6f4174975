import type { Work } from "#library/shell/late-work.ts";
import { startDialog } from "#library/shell/start-dialog.ts";
import { appMenu } from "./app-menu.ts";
import { refreshOnResourceInformationUpdate } from "./routing.ts";
import { appStartupSequence } from "./session/start-sequence.ts";

export * as dialogs from "./openers.ts";
export const work: Work = {
  appDialog: appStartupSequence,
  startDialog: startDialog(refreshOnResourceInformationUpdate),
  appMenu,
};
