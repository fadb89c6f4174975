import { type Step, showToast } from "#platform";

/** Follows the start dialog of a role that has nothing to start. */
export const startDialogErrorAction: Step = showToast({
  message: "zib.dialog.missing-rights-dialog.error.subtitle",
  type: "ERROR",
});
