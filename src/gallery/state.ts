import { type Control, captionText, column } from "#platform";

/** One page of the gallery: a dialog whose content shows controls in their states. */
export interface Page {
  title: string;
  content: () => readonly Control[];
}
/** A control in one of its states, under a line that says which. */
export const state = (caption: string, ...controls: readonly Control[]): Control =>
  column({ content: [captionText({ text: caption }), ...controls] });
