import { useEffect, useRef } from "preact/hooks";
import type { Surface } from "../dialogs/surface.ts";

const complaint = '.field > em, [aria-invalid="true"]';

/** After a refused press the user sees why: what is wrong may stand far above the button. */
export function FirstInvalid({ surface }: { surface: Surface }) {
  const mark = useRef<HTMLSpanElement>(null);
  const refusals = surface.marksInvalid.value;
  useEffect(() => {
    const found = refusals && mark.current!.closest("form")!.querySelector<HTMLElement>(complaint);
    if (!found) return;
    const field = found.closest<HTMLElement>(".field, .scan, .list") ?? found;
    field.scrollIntoView({ block: "center" });
    field.querySelector<HTMLElement>("input, textarea, button")?.focus({ preventScroll: true });
  }, [refusals]);
  return <span ref={mark} hidden />;
}
