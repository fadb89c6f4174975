import { effect } from "@preact/signals";
import { render } from "preact";
import signs from "../../assets/icons.svg?raw";
import { app } from "../app.ts";
import { Screen } from "./frame.tsx";
import { guardTaps } from "./taps.ts";
import "./styles/index.css";

/** The signs stand in the page once; every icon refers to its own. */
function addSigns() {
  const place = document.createElement("div");
  place.hidden = true;
  place.append(new DOMParser().parseFromString(signs, "image/svg+xml").documentElement);
  document.body.append(place);
}

/** For hyphens, voices and the way the page runs. */
function followLanguage() {
  const { language, direction } = app.around.texts;
  const page = document.documentElement;
  if (language) page.lang = language.toLowerCase();
  if (direction) page.dir = direction;
}

/** Draws the dialogs of the installed app, whatever opens them. */
export function showDialogs(root: HTMLElement) {
  addSigns();
  guardTaps();
  effect(followLanguage);
  root.replaceChildren();
  render(<Screen />, root);
}
