import { showToast } from "../actions/feedback.ts";
import type { Action } from "../actions/step.ts";
import { app } from "../app.ts";
import { openDialog } from "../dialogs/navigation.ts";
import { userNameModel } from "../dialogs/session.ts";
import { bound } from "../models/bound.ts";
import type { DataModel } from "../models/model.ts";
import { observe } from "../models/observers.ts";
import { localStorageValue } from "../models/stored-values.ts";
import type { DialogValues } from "../models/values.ts";
import { formatDateTime } from "../texts/locale.ts";
import { button } from "../views/buttons.ts";
import { select } from "../views/choices.ts";
import { row, titledSection } from "../views/containers.ts";
import { outputField } from "../views/display.ts";
import { textInput, toggleSwitch } from "../views/inputs.ts";
import { list, listItem } from "../views/lists.ts";
import { type DialogView, dialogView } from "../views/view.ts";
import { HostDialog } from "./host-dialog.ts";
import { allHosts, currentHost, type Host, hostSetting, managedHosts, ownHosts } from "./hosts.ts";
import {
  forcePortrait,
  hidesKeyboard,
  keepAwake,
  playsSounds,
  scanPrefix,
  scanSuffix,
  vibrates,
} from "./settings.ts";
import type { UserPreferences } from "./user-preferences.ts";

export const UserPreferencesDialog = (
  _values: DialogValues<object>,
  { showLanguageSelector, clientLogAction }: UserPreferences,
): DialogView =>
  dialogView({
    id: "user-preferences",
    header: { title: "bxl.userPreferences" },
    content: [
      showLanguageSelector && languageSelect(),
      titledSection({
        title: "bxl.general",
        content: [
          toggle("force-portrait", "bxl.general.forcePortraitMode", forcePortrait()),
          toggle("keep-awake", "bxl.general.preventLockScreen", keepAwake),
        ],
      }),
      titledSection({
        title: "bxl.scanning",
        content: [
          toggle("hide-keyboard", "bxl.scanning.optimizeForKeyboardScanner", hidesKeyboard),
          row({
            content: [
              textInput({ id: "scan-prefix", label: "bxl.scanning.prefix", data: scanPrefix }),
              textInput({ id: "scan-suffix", label: "bxl.scanning.suffix", data: scanSuffix }),
            ],
          }),
        ],
      }),
      titledSection({
        title: "bxl.soundsAndVibrations",
        content: [
          toggle("play-sounds", "bxl.soundsAndVibrations.playSounds", playsSounds),
          toggle("vibrate", "bxl.soundsAndVibrations.enableVibrations", vibrates),
        ],
      }),
      titledSection({ title: "bxl.host", content: hostControls() }),
      titledSection({
        title: "bxl.logs",
        content: row({
          content: [
            button({
              id: "show-logs",
              label: "bxl.logs.show",
              action: openDialog({ dialog: LogDialog }),
            }),
            !!clientLogAction &&
              button({ id: "send-logs", label: "bxl.sendlogs", action: clientLogAction }),
          ],
        }),
      }),
    ],
  });

const toggle = (id: string, label: string, data: DataModel<boolean>) =>
  toggleSwitch({ id, label, data });

function languageSelect() {
  const languages = app.definition.translations();
  return select({
    id: "language",
    label: "bxl.LanguageSelector",
    items: languages.map(({ key }) => key),
    title: (key) => languages.find((language) => language.key === key)!.displayName,
    required: true,
    data: localStorageValue("language", app.around.texts.language ?? "EN"),
  });
}

function hostControls() {
  const offered = [managedHosts, ownHosts, hostSetting] as const;
  observe([hostSetting], afterHostChange);
  return [
    select<Host>({
      id: "host",
      label: "bxl.selectServer",
      items: bound(offered, allHosts),
      title: "name",
      description: "address",
      required: true,
      data: localStorageValue("rn5.host", currentHost()),
      hidden: bound(offered, () => !allHosts().length),
    }),
    outputField({
      id: "origin",
      label: "bxl.hostAddress",
      value: app.around.device.origin,
      hidden: bound(offered, () => allHosts().length),
    }),
    row({
      content: bound(offered, () => {
        const host = currentHost();
        return [
          ownHosts.value.includes(host) &&
            button({
              id: "edit-host",
              label: "bxl.edit",
              action: openDialog({ dialog: HostDialog, parameter: { host } }),
            }),
          button({
            id: "create-host",
            label: "bxl.createHost",
            action: openDialog({ dialog: HostDialog }),
          }),
        ];
      }),
    }),
  ];
}
/** A session belongs to the server where it began. */
const afterHostChange = (): Action | false =>
  !!userNameModel().value && showToast({ message: "bxl.host.afterLogin", type: "INFO" });

/** What the device has noted, the newest first. */
const LogDialog = (): DialogView =>
  dialogView({
    id: "logs",
    header: { title: "bxl.logs" },
    content: list({
      id: "log-lines",
      data: app.logLines.toReversed(),
      listItem: (line) => {
        const [time, level, ...words] = line.split(" ");
        return listItem({
          icon: level === "info" ? "info" : "warning",
          title: words.join(" "),
          subTitle: formatDateTime(time),
        });
      },
    }),
  });
