import type { RefObject } from "preact";
import { useEffect } from "preact/hooks";
import { press } from "../dialogs/input.ts";
import type { ResolvedControl } from "../views/resolve.ts";

/** Pixels after which letting go refreshes. */
const far = 90;

/** A pull on the top of the content reads everything again. Its button does the same for gloves. */
export function usePull(
  body: RefObject<HTMLElement | null>,
  refreshButton: () => ResolvedControl | undefined,
) {
  useEffect(() => {
    const element = body.current;
    if (!element) return;
    let from: number | undefined;
    const pulled = ({ touches }: TouchEvent) => (touches[0]?.clientY ?? 0) - (from ?? 0);
    let distance = 0;
    const begin = (event: TouchEvent) => {
      const mayPull = element.scrollTop <= 0 && event.touches.length === 1 && refreshButton();
      from = mayPull ? event.touches[0]!.clientY : undefined;
    };
    const move = (event: TouchEvent) => {
      if (from === undefined) return;
      distance = Math.max(0, pulled(event));
      element.style.setProperty("--pulled", `${Math.min(distance, far) / far}`);
      element.toggleAttribute("data-pulled", distance > 10);
    };
    const end = () => {
      element.removeAttribute("data-pulled");
      const button = distance >= far && from !== undefined ? refreshButton() : undefined;
      from = undefined;
      distance = 0;
      if (button) press(button);
    };
    element.addEventListener("touchstart", begin, { passive: true });
    element.addEventListener("touchmove", move, { passive: true });
    element.addEventListener("touchend", end);
    element.addEventListener("touchcancel", end);
    return () => {
      element.removeEventListener("touchstart", begin);
      element.removeEventListener("touchmove", move);
      element.removeEventListener("touchend", end);
      element.removeEventListener("touchcancel", end);
    };
  }, [body, refreshButton]);
}
