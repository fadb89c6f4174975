// Where the next code goes.
import { isModel } from "../models/model.ts";
import { isSameItem } from "../views/matching.ts";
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

/**
 * What stands beside the codes says where they belong. Below those that fill a list it is about all of them, or helps to look;
 * above those that do so in the footer it is about the last one. A switch says how the page works.
 */
export const placeOn = (page: Surface) => valuesOf(placeFields(page));
/** The slot that the codes lead on from, and what stands above it: that says where, the rest how. */
export function seriesOn(page: Surface) {
  const fields = placeFields(page);
  return valuesOf(fields.slice(0, 1 + fields.findIndex(({ options }) => "due" in options)));
}
const valuesOf = (fields: readonly ResolvedControl[]) => fields.map(({ data }) => data.value);
function placeFields(page: Surface) {
  const controls = controlsOf(page, { rows: false, hiddenToo: true });
  const list = controls.findIndex(({ options }) => options.fillsList);
  if (controls[list]?.path.startsWith("footer/")) return [];
  return controls
    .slice(0, list < 0 ? undefined : list)
    .filter(({ kind, options }) => !kind.submit && !kind.rows && isModel(options.data))
    .filter(({ kind }) => kind.name !== "toggleSwitch");
}
export const isSamePlace = (before: readonly unknown[], now: readonly unknown[]) =>
  now.every((value, at) => isSameItem(value, before[at]));
