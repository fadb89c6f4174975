import type { Work } from "#library/shell/late-work.ts";
import { startDialog } from "#library/shell/start-dialog.ts";
import { appMenu } from "./app-menu.ts";
import * as openers from "./openers.ts";
import { refreshOnResourceInformationUpdate } from "./routing.ts";
import { TabletAppDialog } from "./session/app-dialog.ts";

/** In the order in which they are fetched: first what a resource's status leads to. */
export const dialogs = [
  openers.OrderDetailDialog,
  openers.AssignedOrdersDialog,
  openers.EndBreakDialog,
  ...Object.values(openers),
];
export const work: Work = {
  appDialog: TabletAppDialog,
  startDialog: startDialog(refreshOnResourceInformationUpdate),
  appMenu,
};
