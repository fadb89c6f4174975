import { calling } from "../actions/step.ts";
import { isWaiting } from "../actions/unanswered.ts";
import { app } from "../app.ts";
import { type ButtonOptions, button } from "../views/buttons.ts";
import { controlsOf, ResolvedControl } from "../views/resolve.ts";
import { tapOn } from "./input.ts";
import { openMenu } from "./menu.ts";
import { readAgain } from "./reading.ts";
import { userNameModel } from "./session.ts";
import type { Surface } from "./surface.ts";

// What every dialog offers besides its own controls.

/** How the header names the step back. A modal dialog is cancelled. */
export function wayBack(dialog: Surface): "back" | "cancel" | undefined {
  const { hideBackButton, disableMenu, onCancel } = dialog.view;
  const below = app.stack.value[app.stack.value.indexOf(dialog) - 1];
  if (!below || hideBackButton || disableMenu) return;
  return onCancel || below.session !== dialog.session ? "cancel" : "back";
}

const frameButton = (dialog: Surface, options: ButtonOptions & { id: string }) =>
  new ResolvedControl(button(options), dialog, options.id);

/** For whoever has signed in. */
export const menuButton = (dialog: Surface): ResolvedControl | undefined =>
  !dialog.view.disableMenu && userNameModel().value
    ? frameButton(dialog, { id: "menu", label: "bxl.menu", icon: "menu", action: openMenu() })
    : undefined;

/** Reads everything again: a pull on the content, or its button. */
export function refreshButton(dialog: Surface): ResolvedControl | undefined {
  const { refreshAction, reads } = dialog.view;
  if (!refreshAction && !reads) return;
  // Where nobody knows what has become of a command, a look gives no further one.
  const action = calling(() => (!isWaiting(dialog) && refreshAction) || readAgain);
  return frameButton(dialog, { id: "refresh", label: "bxl.refresh", icon: "refresh", action });
}

/** Enter in a form. */
export function submitForm(surface: Surface) {
  const found = controlsOf(surface, { rows: false }).find(
    (control) => control.options.triggerOnDialogSubmit && control.isEnabled,
  );
  if (found) tapOn(found);
}
