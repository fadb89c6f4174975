// What the menus of both builds are made of.

import {
  type Action,
  type AppMenu,
  badge,
  bound,
  callbackAction,
  connectionInfoModel,
  type Dialog,
  type DialogValues,
  type GlobalValues,
  type Glyph,
  globalValues,
  hasAccessRight,
  logoutAction,
  type MenuEntry,
  type OpenDialogOptions,
  openDialog,
  openUserPreferences,
  type RoleAccessItem,
  roleAccessItemsModel,
  sendClientLogAction,
  showToast,
  type Tone,
} from "#platform";
import type { LogoutAnswer } from "#services/resources/resources.ts";
import type { AccessRight } from "#services/session/session.ts";
import { refusalText } from "../commands.ts";
import { LegalDialog } from "../session/sign-in.ts";

/** Opens a dialog in the place of all others. */
export const opens = <Parameter extends object>(
  dialog: Dialog<Parameter>,
  parameter: Parameter,
  more?: Pick<OpenDialogOptions<object>, "transition" | "contextManipulator">,
): Action =>
  openDialog({ dialog: dialog as Dialog<object>, transition: "root", parameter, ...more });

/** For roles that may use it. */
export function entry(
  id: string,
  label: string,
  icon: Glyph,
  allowed: AccessRight | ((rights: RoleAccessItem[]) => boolean),
  target: Dialog<object> | Action,
): MenuEntry {
  const action = typeof target === "function" ? opens(target, {}) : target;
  const hidden = bound([roleAccessItemsModel()], (rights) =>
    typeof allowed === "string" ? !hasAccessRight(rights, allowed) : !allowed(rights),
  );
  return { id, label, icon, hidden, action };
}

/** Before a role is taken the menu leads nowhere else, so the way back is kept. */
const besideWork = (open: (transition: "root" | "forward") => Action): Action =>
  callbackAction(() => open(globalValues.userRole.value ? "root" : "forward"));

/** Who works as what, whether the backend is there, and the way to the settings and out. */
export const menuHeader = (
  { resource, userRole }: DialogValues<GlobalValues>,
  logout: Action,
): AppMenu["header"] => ({
  title: "zib.mainMenuTitle",
  subtitle: bound([resource, userRole], (working, role) =>
    [working?.resourceCode, role?.code].filter(Boolean).join("\n"),
  ),
  tags: bound([connectionInfoModel()], ({ connected }) =>
    badge({
      id: "connection-status",
      value: connected ? "zib.mainmenu.tags.online" : "zib.mainmenu.tags.offline",
      color: connected ? "dark-green" : "dark-red",
    }),
  ),
  buttons: [
    {
      id: "userPreferences",
      label: "bxl.userPreferences",
      icon: "settings",
      action: besideWork((transition) =>
        openUserPreferences({
          transition,
          showLanguageSelector: true,
          clientLogAction: sendClientLogAction(),
        }),
      ),
    },
    {
      id: "logout",
      label: "zib.logOut",
      icon: "logout",
      destructive: true,
      action: logout,
    },
  ],
});

export const menuFooter: MenuEntry = {
  id: "legal-dialog",
  label: "zib.legal-dialog",
  action: besideWork((transition) => openDialog({ dialog: LegalDialog, transition })),
};

/** The office decides whether the resource may go: now, after its orders, or not at all. */
export function logoutResultAction(answer: LogoutAnswer | null, whenLater: Action): Action {
  const refused = (type: Tone) =>
    showToast({ message: refusalText("zib.logoutNotPossible", answer?.message), type });
  switch (answer?.logoutResult ?? "NOW") {
    case "NOW":
      return logoutAction;
    case "LATER":
      return [whenLater, showToast({ message: "zib.logoutLater" })];
    case "DENIED":
      return refused("WARNING");
    default:
      return refused("ERROR");
  }
}
