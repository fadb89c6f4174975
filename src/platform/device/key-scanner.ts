import { scan } from "../dialogs/input.ts";
import { codeOf } from "../preferences/settings.ts";

// A scanner types like a keyboard, only faster. Its keys are held back until it is clear who has typed them:
// a code then arrives whole or not at all, wherever the focus was and wherever it moves meanwhile.

/** Milliseconds. Nobody types faster for long; slow scanners send a key every 30. */
const pause = 60;

type Field = HTMLInputElement | HTMLTextAreaElement;
const typing =
  "textarea, input:not([type=button], [type=checkbox], [type=radio], [type=file], [type=range], [type=submit])";

const focusedField = () =>
  document.activeElement?.matches(typing) ? (document.activeElement as Field) : undefined;
/** In any other field the scanner just types. */
const takesScans = (field: Field | undefined) =>
  !field || field.readOnly || !!field.closest(".scan");

/** As if it had been typed there. */
function insert(field: Field, text: string) {
  if (field.readOnly || field.disabled) return;
  const { selectionStart, selectionEnd } = field;
  // Number fields know no selection.
  if (selectionStart === null) field.value += text;
  else field.setRangeText(text, selectionStart, selectionEnd!, "end");
  field.dispatchEvent(new InputEvent("input", { bubbles: true, data: text }));
}

/** Keys that follow each other without a pause. They belong to the field where the first one was typed. */
interface Burst {
  field?: Field;
  isScan: boolean;
  held: string;
}
let burst: Burst | undefined;
let timer: ReturnType<typeof setTimeout>;
/** The scan field that holds a text typed by hand. */
let typedIn: Field | undefined;

function goOn() {
  const field = focusedField();
  burst ??= { field, isScan: takesScans(field), held: "" };
  clearTimeout(timer);
  timer = setTimeout(release, pause);
  return burst;
}
/** It was no scanner: what was held back appears in its field. */
function release() {
  const { field, held } = burst ?? {};
  burst = undefined;
  if (!field || !held) return;
  typedIn = field;
  insert(field, held);
}

const modifiers = new Set(["Shift", "Control", "Alt", "AltGraph", "Meta", "CapsLock"]);

function onKey(event: KeyboardEvent) {
  const { key, ctrlKey, metaKey } = event;
  if (event.isComposing || key === "Unidentified") return;
  if (key === "Enter" || key === "Tab") return onEnd(event);
  if (key.length !== 1) {
    if (!modifiers.has(key)) release(); // it may be one that takes back the last letter
    return;
  }
  if (key === " " && !burst && !focusedField()) return; // presses the button that has the focus
  if ((ctrlKey || metaKey) && !event.getModifierState("AltGraph")) {
    if (burst) event.preventDefault(); // control characters of a code would open menus of the browser
    return;
  }
  take(event, key);
}
function take(event: Event, text: string) {
  const { field, isScan } = goOn();
  if (isScan) burst!.held += text;
  else if (field === document.activeElement) return;
  else insert(field!, text);
  event.preventDefault();
}

function onEnd(event: KeyboardEvent) {
  const { field, isScan, held } = burst ?? {};
  // The last keys of a quick user.
  const wasTyped = !!field?.value && field === typedIn && held!.length < 3;
  typedIn = undefined;
  if (!burst) return;
  if (isScan && wasTyped) return release();
  burst = undefined;
  if (!isScan && field === document.activeElement) return;
  // A button with the focus must not be pressed by it.
  event.preventDefault();
  event.stopPropagation();
  if (isScan && held) scan(codeOf(held));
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
