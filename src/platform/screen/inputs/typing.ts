import { useReducer } from "preact/hooks";
import { typeInto } from "../../dialogs/input.ts";
import type { ResolvedControl } from "../../views/resolve.ts";

type Box = HTMLInputElement | HTMLTextAreaElement;

/** Tells the layer where the user types, since a scan goes there. */
export const focusOf = ({ surface: { focus }, path }: ResolvedControl) => ({
  onFocus: () => {
    focus.value = path;
  },
  onBlur: () => {
    if (focus.peek() === path) focus.value = undefined;
  },
});
/** A field that holds a text: each keystroke is written, and what is not taken goes again at once. */
export const typing = (control: ResolvedControl) => ({
  ...focusOf(control),
  value: control.shownText,
  onInput: ({ currentTarget: box }: { currentTarget: Box }) => {
    typeInto(control, box.value);
    const shown = control.shownText;
    if (box.value !== shown) box.value = shown;
  },
});

/** A tick that was not taken must not stay on the screen. */
export const useRedraw = (): (() => void) => {
  const [, redraw] = useReducer((count: number, _: undefined) => count + 1, 0);
  return () => redraw(undefined);
};
