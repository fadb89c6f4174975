import { currentStrand } from "../actions/runs.ts";
import { app } from "../app.ts";
import { tell } from "../feedback.ts";
import { text, textOf } from "../models/bound.ts";
import { controlsOf, type ResolvedControl } from "../views/resolve.ts";
import { endPopover, hasRequestOut, type Surface } from "./surface.ts";

interface Held {
  /** Looks at one of the places alone. */
  only?: Surface;
  /** The command would come beside one of its kind that has got no answer. */
  isBeside?: boolean;
}
/**
 * Whoever has typed a code and not sent it means that one; a command would still speak of the one before. Tells whether
 * such a text holds back what the present run is about to do. It may stand on the page, or in one of the questions that
 * have led here.
 */
export function holdsForUnsent({ only, isBeside }: Held = {}): boolean {
  for (let { run } = currentStrand()!; run.control; ) {
    const { surface, path } = run.control;
    if (surface.view.isMenu) return false; // it is about no page
    const isInTheWay = (one: ResolvedControl) => {
      const unsent = one.path !== path && one.kind.unsent?.(one);
      return unsent && !unsent.beside.has(run) && (!unsent.isOut || isBeside);
    };
    const field =
      (!only || surface === only) && controlsOf(surface, { rows: false }).find(isInTheWay);
    if (field) {
      askToSend(field);
      return true;
    }
    if (!surface.askedBy) return false;
    run = surface.askedBy;
  }
  return false;
}
function askToSend(field: ResolvedControl) {
  const { surface, path } = field;
  const { text: code, isOut } = field.kind.unsent!(field)!;
  const { run } = currentStrand()!;
  const above = app.popovers.peek().filter(({ under }) => under === surface.dialog);
  for (const popover of above.slice(above.indexOf(surface) + 1).reverse())
    if (!hasRequestOut(popover, run)) endPopover(popover, false);
  surface.sight.value = { path, takesFocus: true };
  app.around.play("ERROR");
  tell({ message: textOf(isOut ? "form.unanswered" : text("scan.notSent", code)), type: "ERROR" });
}
