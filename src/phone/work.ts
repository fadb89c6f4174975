import type { Work } from "#library/shell/late-work.ts";
import { startDialog } from "#library/shell/start-dialog.ts";
import { appMenu } from "./app-menu.ts";
import * as openers from "./openers.ts";
import { refreshOnResourceInformationUpdate } from "./routing.ts";
import { appStartupSequence } from "./session/start-sequence.ts";

/** In the order in which they are fetched: first what a resource's status leads to. */
export const dialogs = [
  openers.OrderDetailDialog,
  openers.AssignedOrdersDialog,
  openers.EndBreakDialog,
  ...Object.values(openers),
];
export const work: Work = {
  appDialog: appStartupSequence,
  startDialog: startDialog(refreshOnResourceInformationUpdate),
  appMenu,
};
