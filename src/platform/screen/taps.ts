import { effect } from "@preact/signals";
import {
  arrivals,
  endTouch,
  glanceAt,
  lastSpot,
  restsAt,
  type Spot,
  type Target,
  touch,
} from "../dialogs/gestures.ts";
import { restingPart } from "../dialogs/news.ts";

/** What takes a tap as a whole: it stays the same element as long as the same control stands there. */
const controls = "button, a, label, input, select, textarea, summary, canvas, img";

function targetAt(hit: Element): Target {
  const control = hit.closest(controls);
  const element = control ?? hit;
  // Of a row all that it says: the next one under the finger is another one.
  const { textContent, ariaLabel } = element.closest(".item") ?? element;
  const id = element.closest<HTMLElement>("[data-id]")?.dataset.id;
  return {
    control: control?.matches(".leads") ? "leads" : control,
    words: [id, ariaLabel, textContent].join(" "),
    isInTurn: control?.hasAttribute("data-in-turn"),
  };
}

/** A key presses the control that has the focus, wherever the pointer is. */
function spotOf({ detail, clientX: x, clientY: y }: MouseEvent, target: Element, isAimed: boolean) {
  // The second click of a double click was on its way before anything could be seen.
  if (detail) return { x, y, isAimed: isAimed && detail < 2 };
  const { left, top, width, height } = target.getBoundingClientRect();
  return { x: left + width / 2, y: top + height / 2, isAimed: true };
}

/** Holds back a second tap before anything on the page hears of it. */
export function guardTaps() {
  let isAimed = false;
  const notePointer = ({ pointerType }: PointerEvent) => {
    isAimed = pointerType === "mouse";
  };
  const hold = (event: MouseEvent) => {
    const element = event.target as Element;
    const spot = spotOf(event, element.closest(controls) ?? element, isAimed);
    if (touch(spot, targetAt(element), event.timeStamp)) setTimeout(endTouch);
    else {
      event.preventDefault();
      event.stopImmediatePropagation();
    }
  };
  document.addEventListener("pointerdown", notePointer, true);
  document.addEventListener("click", hold, true);
  effect(() => {
    void arrivals.value;
    showRest();
  });
}

const resting = { buttons: ".btn, .tile", all: ".body, .bar" };
/** What takes no tap for a glance fades in until then. */
function showRest() {
  const spot = lastSpot();
  const hit = spot && document.elementFromPoint(spot.x, spot.y);
  if (hit && restsAt(spot, targetAt(hit))) dim(hit.closest(controls), spot);
  const others = restingPart();
  const page = others && document.querySelector(".view:not([hidden])");
  for (const element of page?.querySelectorAll(resting[others!]) ?? []) dim(element);
}
/** The page itself stays as it is: whoever waits until it is still, waits no longer for that. */
const dim = (element: Element | null, spot?: Spot) =>
  element?.animate({ opacity: [0.6, 1] }, glanceAt(spot));
