// The user's choice to work offline. It stands in the global value `online`: true means offline work.
import {
  type Action,
  type Control,
  callbackAction,
  type DialogView,
  dialogView,
  globalValues,
  observe,
  setDialogValue,
  setOnlineState,
  textLabel,
  toggleSwitch,
} from "#platform";

export const offlineHeader = (): Control =>
  textLabel({ id: "offline-header", text: "zib.offline-setting.title" });
export const offlineSwitch = (): Control =>
  toggleSwitch({
    id: "online-switch",
    // What it does, not how things stand: what waits on the device marks a page as offline, too.
    label: "zib.offlineSetting",
    data: globalValues.online,
  });

/** Lets the dialog that is being set up carry out the choice, also while another one covers it. */
export const observeOfflineSwitch = (options?: { atStart?: boolean }) =>
  observe(
    [globalValues.online],
    (worksOffline) => setOnlineState({ online: !worksOffline }),
    options,
  );

/** Open dialogs whose work can go on offline. */
const atWork = new Set<object>();
/**
 * Called while such a dialog is set up. What it gives belongs into its `onClosed`: the choice ends with the work, however
 * that is left, or whoever may not change it would stay offline. Another dialog of the same work takes it over.
 */
export function beginOfflineWork(): Action {
  const here = {};
  atWork.add(here);
  return callbackAction(() => {
    atWork.delete(here);
    return (
      !atWork.size && [setDialogValue(globalValues.online, false), setOnlineState({ online: true })]
    );
  });
}

export function OfflineSettingDialog(): DialogView {
  observeOfflineSwitch();
  return dialogView({
    id: "offline-setting-dialog",
    header: { title: "zib.offline-setting.title" },
    content: [offlineHeader(), offlineSwitch()],
  });
}
