import { effect } from "@preact/signals";
import { render } from "preact";
import { app } from "../app.ts";
import { Screen } from "./frame.tsx";
import { guardTaps } from "./taps.ts";
import "./styles/index.css";

/** For hyphens, voices and the way the page runs. */
function followLanguage() {
  const { language, direction } = app.around.texts;
  const page = document.documentElement;
  if (language) page.lang = language.toLowerCase();
  if (direction) page.dir = direction;
}

/** Draws the dialogs of the installed app, whatever opens them. */
export function showDialogs(root: HTMLElement) {
  guardTaps();
  effect(followLanguage);
  root.replaceChildren();
  render(<Screen />, root);
}
