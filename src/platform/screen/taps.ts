import { endTouch, touch } from "../dialogs/deeds.ts";

/** What takes a tap as a whole: it stays the same element as long as the same control stands there. */
const controls = "button, a, label, input, select, textarea, summary, canvas, img";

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
    const target = element.closest(controls) ?? element;
    if (touch(spotOf(event, target, isAimed), target)) setTimeout(endTouch);
    else {
      event.preventDefault();
      event.stopImmediatePropagation();
    }
  };
  document.addEventListener("pointerdown", notePointer, true);
  document.addEventListener("click", hold, true);
}
