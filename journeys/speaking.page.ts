// A build that can be asked how its screen reads in each language.
import { app } from "#platform/app.ts";
import { startApp } from "#platform/screen/start.ts";
import type { Texts } from "#platform/texts/texts.ts";

export interface Reading {
  /** What stands on the page, and what is only said or still to be filled in. */
  texts: string[];
  /** What runs over the edge of the page or of its own box, also with large text. */
  cut: string[];
}
declare global {
  interface Window {
    readIn(language: string): Promise<Reading>;
  }
}

const plain = (text: string | null) => text?.replace(/\s+/g, " ").trim() ?? "";

/** A message keeps the language in which it came. */
const leftOut = "svg, script, style, .toast";
/** A text may be made of several elements: codes stand in their own. */
const isText = (element: Element) =>
  !!plain(element.textContent) &&
  !element.closest(leftOut) &&
  ![...element.querySelectorAll("*")].some(({ tagName }) => !/^(B|BDI|CODE|WBR)$/.test(tagName));

const seen = () => [...document.body.querySelectorAll("*")].filter((one) => one.checkVisibility());
const textsOf = (elements: Element[]) =>
  elements.filter((one) => isText(one) && !isText(one.parentElement!));

const spoken = ["placeholder", "aria-label", "title", "alt"];
function readTexts() {
  const elements = seen();
  const said = elements.flatMap((one) => spoken.map((name) => plain(one.getAttribute(name))));
  const written = textsOf(elements).map(({ textContent }) => plain(textContent));
  return [...written, ...said.filter(Boolean)];
}

/** Tabs and maps are moved sideways to be read. */
const moves = ".tabs, .map, .photos";
function isCut(element: Element) {
  const range = document.createRange();
  range.selectNodeContents(element);
  const { left, right } = range.getBoundingClientRect();
  const isOver = element.scrollWidth > element.clientWidth + 1;
  const isClipped = isOver && getComputedStyle(element).overflowX !== "visible";
  return (left < -1 || right > innerWidth + 1 || isClipped) && !element.closest(moves);
}
const readCuts = () =>
  textsOf(seen())
    .filter(isCut)
    .map(({ textContent }) => plain(textContent));

const drawn = () => new Promise((done) => setTimeout(done));

window.readIn = async (language) => {
  await (app.around.texts as Texts).chooseLanguage(language);
  await drawn();
  const { style } = document.documentElement;
  const [texts, cut] = [readTexts(), readCuts()];
  style.fontSize = "200%";
  cut.push(...readCuts());
  style.fontSize = "";
  return { texts, cut };
};

const builds = {
  phone: async () => (await import("../src/phone/phone.ts")).phone,
  tablet: async () => (await import("../src/tablet/tablet.ts")).tablet,
};
await startApp(await builds[location.hash === "#tablet" ? "tablet" : "phone"]());
