import type { Work } from "../shell/late-work.ts";
import { startDialog } from "../shell/start-dialog.ts";
import { appMenu } from "./app-menu.ts";
import { refreshOnResourceInformationUpdate } from "./routing.ts";
import { tabletStartSequence } from "./start-sequence.ts";

export * as dialogs from "./openers.ts";
export const work: Work = {
  appDialog: tabletStartSequence,
  startDialog: startDialog(refreshOnResourceInformationUpdate),
  appMenu,
};
