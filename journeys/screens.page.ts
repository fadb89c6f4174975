// A build that can be asked how its screen reads in each language, and what of it can't be seen or tapped.
import { app } from "#platform/app.ts";
import { tell } from "#platform/feedback.ts";
import { textOf } from "#platform/models/bound.ts";
import { startApp } from "#platform/screen/start.ts";
import type { Texts } from "#platform/texts/texts.ts";

export interface Reading {
  /** What stands on the page, and what is only said or still to be filled in. */
  texts: string[];
  /** What runs over the edge of the page or of its own box, also with large text. */
  cut: string[];
}
/** What the device itself keeps: a clock, a home indicator. */
interface Insets {
  top: number;
  bottom: number;
}
declare global {
  interface Window {
    readIn(language: string): Promise<Reading>;
    findHidden(insets: Insets): Promise<string[]>;
  }
}

const plain = (text: string | null) => text?.replace(/\s+/g, " ").trim() ?? "";

/** A message keeps the language in which it came. */
const leftOut = "svg, script, style, .toast";
/** A text may be made of several elements: codes stand in their own. */
const isText = (element: Element) =>
  !element.querySelector(":not(b, bdi, code, wbr)") &&
  !element.closest(leftOut) &&
  !!plain(element.textContent);

const seen = () => [...document.body.querySelectorAll("*")].filter((one) => one.checkVisibility());
function textsOf(elements: Element[]) {
  const texts = new Set(elements.filter(isText));
  return [...texts].filter((one) => !texts.has(one.parentElement!));
}
const read = (elements: Element[]) => elements.map(({ textContent }) => plain(textContent));

const spoken = ["placeholder", "aria-label", "title", "alt"];
const saidBy = (element: Element) =>
  spoken.map((name) => plain(element.getAttribute(name))).filter(Boolean);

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

const drawn = () => new Promise((done) => setTimeout(done));

/** Shows a message over the page until `look` has seen it. */
async function withMessage<T>(message: string, look: () => T): Promise<T> {
  const before = app.toasts.value;
  tell({ message, type: "ERROR", sticky: "everywhere" });
  while (!all(".toast").length) await drawn();
  const seen = look();
  app.toasts.value = before;
  await drawn();
  return seen;
}
/** By language, in pixels: what fits there fits on the pages before. */
const narrowest = new Map<string, number>();
/** What everybody reads sooner or later, and on any page, has to be read without a tap. */
async function readCutMessage(language: string) {
  const width = all(".title")[0]?.offsetWidth ?? Number.POSITIVE_INFINITY;
  if (width >= (narrowest.get(language) ?? Number.POSITIVE_INFINITY)) return [];
  narrowest.set(language, width);
  return withMessage(textOf("bxl.connection.lost"), () =>
    read(
      all(".toast b").filter(({ scrollHeight, clientHeight }) => scrollHeight > clientHeight + 1),
    ),
  );
}

window.readIn = async (language) => {
  await (app.around.texts as Texts).chooseLanguage(language);
  await drawn();
  const elements = seen();
  const written = textsOf(elements);
  const texts = [...read(written), ...elements.flatMap(saidBy)];
  const cut = read(written.filter(isCut));
  const { style } = document.documentElement;
  style.fontSize = "200%";
  cut.push(...read(written.filter(isCut)));
  style.fontSize = "";
  cut.push(...(await readCutMessage(language)));
  return { texts, cut };
};

// ---- What can be seen and tapped

/** On what lies on top: a sheet, or the page. */
function all(selector: string) {
  const top = [...document.querySelectorAll("dialog[open]")].at(-1) ?? document;
  return [...top.querySelectorAll<HTMLElement>(selector)].filter((one) => one.checkVisibility());
}
const nameOf = (element: HTMLElement) =>
  element.closest<HTMLElement>("[data-id]")?.dataset["id"] ?? element.outerHTML.slice(0, 80);
const boxOf = (element: Element) => element.getBoundingClientRect();

/** Under the clock or the home indicator. */
function liesUnderDevice(element: HTMLElement, { top, bottom }: Insets) {
  const box = boxOf(element);
  const middle = box.left + box.width / 2;
  return [box.top + 1, box.bottom - 1]
    .filter((y) => y > 0 && y < innerHeight && (y < top || y > innerHeight - bottom))
    .some((y) => element.contains(document.elementFromPoint(middle, y)));
}

const lieOnEachOther = (one: DOMRect, other: DOMRect) =>
  one.left < other.right - 1 &&
  other.left < one.right - 1 &&
  one.top < other.bottom - 1 &&
  other.top < one.bottom - 1;
/** What somebody at work reads or taps next, however long the message is that comes up meanwhile. */
async function findCovered() {
  const message = "WTARV000000000006 is not expected in this lane. Scan another one.";
  return withMessage(message, () => {
    const messages = all(".toast").map(boxOf);
    return all(".scan, .info[role=alert]:not(.toast), .bar > .btn, .head .ico, .ribbon")
      .filter((one) => messages.some((message) => lieOnEachOther(message, boxOf(one))))
      .map(nameOf);
  });
}

const isInSight = (element: HTMLElement) => {
  const { left, top, bottom } = boxOf(element);
  return [top + 2, bottom - 2].every((y) =>
    element.contains(document.elementFromPoint(left + 20, y)),
  );
};

/** The place of every choice of a group, whichever is taken. */
function movesWhenTaken(group: HTMLElement) {
  const inputs = [...group.querySelectorAll("input")];
  const taken = inputs.map(({ checked }) => checked);
  const places = inputs.map((input) => {
    for (const one of inputs) one.checked = one === input;
    return inputs.map((one) => Object.values(boxOf(one.parentElement!).toJSON())).join();
  });
  inputs.forEach((input, at) => {
    input.checked = taken[at]!;
  });
  return new Set(places).size > 1;
}

window.findHidden = async (insets) => {
  const kinds = {
    "under the clock or the home indicator": all("button, a, input, select, textarea")
      .filter((one) => liesUnderDevice(one, insets))
      .map(nameOf),
    "under a message": await findCovered(),
    "the next scan, out of sight": all(".view .scan.next")
      .filter((one) => !isInSight(one))
      .map(nameOf),
    "moves when it is taken": all(".segments").filter(movesWhenTaken).map(nameOf),
  };
  return Object.entries(kinds).flatMap(([kind, found]) =>
    found.length ? `${kind}: ${found}` : [],
  );
};

const builds = {
  phone: async () => (await import("../src/phone/phone.ts")).phone,
  tablet: async () => (await import("../src/tablet/tablet.ts")).tablet,
};
await startApp(await builds[location.hash === "#tablet" ? "tablet" : "phone"]());
