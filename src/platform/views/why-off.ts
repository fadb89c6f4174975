// Why a button is off, and what is still to be done on a page: nobody stands before a grey button without a word.

import type { Surface } from "../dialogs/surface.ts";
import { Bound, text, textOf } from "../models/bound.ts";
import { type DataModel, isModel } from "../models/model.ts";
import type { ButtonOptions } from "./buttons.ts";
import { obstacleToChoice } from "./offer.ts";
import { loadTexts, missingRead } from "./reads.ts";
import { controlsOf, type ResolvedControl } from "./resolve.ts";
import type { DialogView } from "./view.ts";

/** The line below the label of a button. While it is off it says why: the step that comes next names what is still to be filled in. */
export function noteOf(control: ResolvedControl): string {
  const { surface, isEnabled } = control;
  const { description, disabledDescription, primary } = control.options as ButtonOptions;
  const why = () =>
    (primary && unsentIn(surface)) ||
    textOf(disabledDescription) ||
    awaitedBy(control) ||
    (primary ? missingIn(surface) : "");
  return (!isEnabled && why()) || textOf(description);
}

function unsentIn(surface: Surface): string {
  for (const control of controlsOf(surface, { rows: false })) {
    const unsent = control.kind.unsent?.(control);
    if (unsent && !unsent.isOut) return textOf(text("scan.notSent", unsent.text));
  }
  return "";
}
const labelOf = (control: ResolvedControl) => control.text("label").replace(/\s*:$/, ""); // some end in one
/** What is still to be done with a field that is empty, or wrong. */
function faultOf(control: ResolvedControl): string {
  const label = labelOf(control);
  const { complaint } = control;
  if (!control.isEmpty && complaint) return [label, complaint].filter(Boolean).join(": ");
  const obstacle = control.kind.choices && obstacleToChoice(control as never);
  if (obstacle) return obstacle;
  if (/[?؟]$/.test(label)) return label; // it asks for itself
  const asked = label ? text("form.missing", label) : control.kind.asksFor?.(control);
  return textOf(asked || "noSelection"); // a list below its heading
}
/** The models that something is computed from. */
const originsOf = (source: unknown): unknown[] =>
  isModel(source)
    ? [source.origin]
    : source instanceof Bound
      ? source.sources.flatMap(originsOf)
      : [];
/** Why a button is off, by the fields of its page: one that it waits for is empty or wrong. */
function awaitedBy({ surface, options }: ResolvedControl): string {
  const origins = new Set(originsOf(options.isEnabled));
  const isAwaited = (model: unknown) => isModel(model) && origins.has(model.origin);
  const field = controlsOf(surface, { rows: false }).find((one) => {
    if (!one.isEnabled || one.isReadonly) return false;
    const { data, selectedItems, isValid } = one.options;
    if (one.kind.rows) return isAwaited(selectedItems) && !(selectedItems as Ticks).value?.length;
    return (one.isEmpty && isAwaited(data)) || (!one.isValid && isAwaited(isValid));
  });
  return field ? faultOf(field) : "";
}
type Ticks = DataModel<unknown[] | undefined>;

/** The same for the next step, which waits for the whole page: an entry, an answer, a scan. */
function missingIn(surface: Surface): string {
  const controls = controlsOf(surface, { rows: false });
  const field =
    controls.find((one) => one.isEmpty && one.get("required")) ??
    controls.find((one) => one.complaint);
  if (field) return faultOf(field);
  if (missingRead((surface.view as DialogView).reads) === "failed") return textOf(loadTexts.failed);
  return askedIn(controls);
}
const askedIn = (controls: readonly ResolvedControl[]): string =>
  controls
    .filter((one) => one.isEnabled && !one.isReadonly)
    .map((one) => textOf(one.kind.asksFor?.(one)))
    .find(Boolean) ?? "";
/** What is to be scanned here, where the page begins with that. */
export const awaitedScan = (surface: Surface): string =>
  askedIn(controlsOf(surface, { rows: false }).filter(({ kind }) => kind.submit));
