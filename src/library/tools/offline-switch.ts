// The user's choice to work offline. It stands in the global value `online`: true means offline work.
import {
  type Control,
  type DialogView,
  dialogView,
  globalValues,
  observe,
  setOnlineState,
  textLabel,
  toggleSwitch,
} from "#platform";

export const offlineHeader = (): Control =>
  textLabel({ id: "offline-header", text: "zib.offline-setting.title" });
export const offlineSwitch = (): Control =>
  toggleSwitch({
    id: "online-switch",
    label: "zib.mainmenu.tags.offline",
    data: globalValues.online,
  });

/** Lets the dialog that is being set up carry out the choice, also while another one covers it. */
export const observeOfflineSwitch = (options?: { atStart?: boolean }) =>
  observe(
    [globalValues.online],
    (worksOffline) => setOnlineState({ online: !worksOffline }),
    options,
  );

export function OfflineSettingDialog(): DialogView {
  observeOfflineSwitch();
  return dialogView({
    id: "offline-setting-dialog",
    header: { title: "zib.offline-setting.title" },
    content: [offlineHeader(), offlineSwitch()],
  });
}
