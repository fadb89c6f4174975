import {
  type Action,
  type Dialog,
  lazyDialog,
  type OpenDialogOptions,
  openDialog,
} from "#platform";
import { app } from "#platform/app.ts";
import { fetched } from "#platform/dialogs/navigation.ts";

const missing = new Set<unknown>();

/** Stands for a dialog that is still to come: the start dialog opens in its place. */
export function missingDialog<Parameter = object>(): Dialog<Parameter> {
  const dialog = lazyDialog(async () => fetched(app.definition.startDialog as Dialog<Parameter>));
  missing.add(dialog);
  return dialog;
}
/** Menus leave its entry out. */
export const isMissing = (dialog: unknown) => missing.has(dialog);
/** For rows and entries that are left out as long as nothing opens there. */
export const openUnlessMissing = <Parameter = object>(
  options: OpenDialogOptions<Parameter>,
): Action | false => !isMissing(options.dialog) && openDialog(options);
