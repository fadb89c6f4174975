import type { Action } from "../actions/step.ts";
import { lazyDialog, openDialog, type Transition } from "../dialogs/navigation.ts";

export interface UserPreferences {
  /** The login page has a language selector of its own. */
  showLanguageSelector?: boolean;
  /** Sends the log; without it the log is only shown. */
  clientLogAction?: Action;
}
const dialog = lazyDialog<UserPreferences>(
  async () => (await import("./preferences-dialog.ts")).UserPreferencesDialog,
);

/** What a user sets for this device, signed in or not. */
export const openUserPreferences = ({
  transition,
  ...parameter
}: UserPreferences & { transition?: Transition } = {}) =>
  openDialog({ dialog, transition, parameter });
