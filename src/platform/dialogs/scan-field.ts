// Where the next code goes.
import { controlsOf, type ResolvedControl } from "../views/resolve.ts";
import type { Surface } from "./surface.ts";

/**
 * Takes the next scan: the one with the focus, else the first that wants to keep it, else the first that would keep the
 * code and has none yet, else the first.
 */
export function scanField(surface: Surface) {
  const fields = controlsOf(surface, { rows: false }).filter(
    (control) => control.kind.submit && control.isEnabled && !control.isReadonly,
  );
  return (
    fields.find(({ path }) => path === surface.focus.value) ??
    fields.find((control) => control.get("keepFocus")) ??
    fields.find((control) => control.get("keepScannedValue") && control.isEmpty) ??
    fields[0]
  );
}

/** Beside one, a search takes no codes: they would run together there. */
export const hasScanField = (surface: Surface) =>
  [...controlsOf(surface, { rows: false })].some(({ kind }) => kind.submit);

/** While the user types into a field that would take the code, no scan field stands out. */
export const takesNextScan = ({ surface, path }: ResolvedControl) =>
  (codesGoTo(surface) ?? path) === path && scanField(surface)?.path === path;

/** The text that the user types there. */
export const typedInto = (surface: Surface) =>
  controlsOf(surface, { rows: false })
    .map((control) => control.kind.unsent?.(control))
    .find((unsent) => unsent && !unsent.hasNoAnswer)?.text;

function codesGoTo(surface: Surface) {
  const focus = surface.focus.value;
  const field = controlsOf(surface, { rows: false }).find(({ path }) => path === focus);
  return field?.kind.takesNoCodes?.(field) ? undefined : focus;
}
