import { addAllDrawings } from "./drawings.ts";
import { showDialogs } from "./page.tsx";

/** With every kind of control from the first moment. */
export function mount(root: HTMLElement) {
  addAllDrawings();
  showDialogs(root);
}
