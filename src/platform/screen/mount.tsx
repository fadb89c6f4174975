import "@preact/signals";
import { render } from "preact";
import signs from "../../assets/icons.svg?raw";
import { addAllDrawings } from "./drawings.ts";
import { Screen } from "./frame.tsx";
import "./styles/index.css";

/** The signs stand in the page once; every icon refers to its own. */
function addSigns() {
  const place = document.createElement("div");
  place.hidden = true;
  place.innerHTML = signs;
  document.body.append(place);
}

/** Draws the dialogs of the installed app, whatever opens them. */
export function mount(root: HTMLElement) {
  addSigns();
  addAllDrawings();
  root.replaceChildren();
  render(<Screen />, root);
}
