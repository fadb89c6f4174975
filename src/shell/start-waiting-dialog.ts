import {
  type Action,
  type DialogValues,
  type DialogView,
  dialogView,
  openDialog,
  type Source,
} from "#platform";
import {
  prepareStartWaiting,
  type StartWaitingValues,
  startWaitingBar,
  startWaitingControls,
} from "../library/session/waiting.ts";
import { EndWaitDialog } from "./openers.ts";

export const openEndWaitDialog = (): Action =>
  openDialog({ dialog: EndWaitDialog, transition: "root" });

export interface StartWaitingParameters {
  /** The number of the order that the resource is working on. */
  currentWorkOrder?: Source<string | undefined>;
}
export function StartWaitingDialog(
  values: DialogValues<StartWaitingValues>,
  { currentWorkOrder }: StartWaitingParameters,
): DialogView {
  prepareStartWaiting(values);
  return dialogView({
    id: "start-waiting-dialog",
    header: { title: "zib.dialog.start-wait.title" },
    content: startWaitingControls(values),
    footer: startWaitingBar(values, currentWorkOrder, openEndWaitDialog()),
  });
}
