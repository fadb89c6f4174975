import { scan } from "../dialogs/queue.ts";
import { codeOf } from "../preferences/settings.ts";

// A scanner types like a keyboard, only faster. Its keys are held back until it is clear who has typed them:
// a code then arrives whole or not at all, wherever the focus was and wherever it moves meanwhile.

// All in milliseconds.
/** From key to key on average; slow scanners need 30, quick users 100. */
const scannerPace = 50;
/** One key of a scanner may be held up on its way. */
const longestGap = 150;
/** Some scanners pause after their first key. Nobody stops typing and pulls the trigger within that time. */
const longestPause = 500;
/** What is typed by hand appears after this. */
const doubt = 60;

type Field = HTMLInputElement | HTMLTextAreaElement;
const typing =
  "textarea, input:not([type=button]):not([type=checkbox]):not([type=radio]):not([type=file]):not([type=range]):not([type=submit])";

const focusedField = () =>
  document.activeElement?.matches(typing) ? (document.activeElement as Field) : undefined;
/** In any other field the scanner just types. */
const takesScans = (field: Field | undefined) =>
  !field || field.readOnly || !!field.closest(".scan, [data-typed=true]");

/** As if it had been typed there. */
function insert(field: Field, text: string) {
  if (field.readOnly || field.disabled) return;
  const { selectionStart, selectionEnd } = field;
  // Number fields know no selection.
  if (selectionStart === null) field.value += text;
  else field.setRangeText(text, selectionStart, selectionEnd!, "end");
  field.dispatchEvent(new InputEvent("input", { bubbles: true, data: text }));
}

/** Keys that follow each other. They belong to the field where the first one was typed. */
interface Burst {
  field?: Field;
  isScan: boolean;
  text: string;
  /** How much of the text stands in its field already. */
  shown: number;
  began: number;
  last: number;
}
let burst: Burst | undefined;
let timer: ReturnType<typeof setTimeout>;

/** By the clock of the keyboard: a busy page hears late of keys that came in time. */
const isGoingOn = ({ timeStamp }: Event) => !!burst && timeStamp - burst.last <= longestGap;

/** Who types on the keys of a handheld need not tap a field first: it goes where the next scan goes. */
function nextScanField() {
  const field = document.querySelector<HTMLInputElement>(".scan.next input");
  field?.focus();
  return field ?? undefined;
}

/** It may be no scanner: what was held back appears in its field. */
function show() {
  clearTimeout(timer);
  if (!burst || burst.shown === burst.text.length) return;
  burst.field ??= focusedField() ?? nextScanField();
  const { field, text, shown } = burst;
  if (!field) return;
  burst.shown = text.length;
  insert(field, text.slice(shown));
}

function take(event: Event, text: string) {
  const { timeStamp } = event;
  if (!isGoingOn(event)) {
    show();
    const field = focusedField();
    const isScan = takesScans(field);
    const isPaused = burst?.isScan && burst.field === field;
    if (!isPaused || timeStamp - burst!.last > longestPause)
      burst = { field, isScan, text: "", shown: 0, began: timeStamp, last: timeStamp };
  }
  const { field, isScan } = burst!;
  burst!.last = timeStamp;
  if (!isScan && field === document.activeElement) return;
  event.preventDefault();
  if (!isScan) return insert(field!, text);
  burst!.text += text;
  clearTimeout(timer);
  timer = setTimeout(show, doubt);
}

function end(event: KeyboardEvent) {
  const isLate = !isGoingOn(event);
  const { field, isScan, text, began } = burst ?? {};
  const isTyped = isScan && event.timeStamp - began! > scannerPace * text!.length;
  if (isLate || isTyped) show();
  clearTimeout(timer);
  burst = undefined;
  if (isLate || isTyped || (!isScan && field === document.activeElement)) return;
  // A button with the focus must not be pressed by it.
  event.preventDefault();
  event.stopPropagation();
  if (isScan) scan(codeOf(text!));
}

const modifiers = new Set(["Shift", "Control", "Alt", "AltGraph", "Meta", "CapsLock"]);

function onKey(event: KeyboardEvent) {
  const { key, ctrlKey, metaKey } = event;
  if (event.isComposing || key === "Unidentified" || modifiers.has(key)) return;
  if (key === "Enter" || key === "Tab") return end(event);
  if (key.length > 1) {
    show(); // it may be the one that takes back the last letter
    burst = undefined;
  } else if ((ctrlKey || metaKey) && !event.getModifierState("AltGraph")) {
    // Control characters of a code would open menus of the browser.
    if (isGoingOn(event)) event.preventDefault();
  } else if (key !== " " || focusedField() || isGoingOn(event)) {
    take(event, key); // any other blank presses the button that has the focus
  }
}

/** Some handhelds hand over the whole code at once, as a keyboard on the screen does with a word. */
function onText(event: InputEvent) {
  const { data, inputType, cancelable } = event;
  const isWhole = inputType === "insertText" && !!data && data.length > 1;
  if (isWhole && cancelable && takesScans(focusedField())) take(event, data);
}

export function listenForKeys() {
  addEventListener("keydown", onKey, { capture: true });
  addEventListener("beforeinput", onText, { capture: true });
}
