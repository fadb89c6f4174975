import type { Locator } from "playwright-core";
import { type Copy, glance, Handheld, type Time } from "./handheld.ts";

/** Runs in the page: a tap brings the other screen, the next one brings back the first. */
function changeScreens(other: string) {
  const root = document.querySelector("[data-dialog]")!.parentElement!;
  const first = [...root.children];
  const screen: Copy = JSON.parse(other);
  const make = ([space, name, attributes, inside]: Copy): Element => {
    const made = document.createElementNS(space, name);
    for (const [attribute, value] of attributes) made.setAttribute(attribute, value);
    made.append(...inside.map((one) => (typeof one === "string" ? one : make(one))));
    return made;
  };
  const show = (elements: Element[]) => {
    root.replaceChildren(...elements);
    for (const sheet of root.querySelectorAll("dialog")) {
      sheet.close(); // written into the page, it is open but covers nothing
      sheet.showModal();
    }
  };
  show(first);
  addEventListener("click", () => show(first[0]!.isConnected ? [make(screen)] : first));
}

/** A page of the app as it was before a tap, without its scripts. A tap there brings `after`, made with the DOM alone. */
async function openBarePage({ page }: Handheld, before: string, after: string) {
  const viewport = page.viewportSize();
  const bare = await Handheld.open(page.context().browser()!, { viewport, bypassCSP: true });
  const address = new URL("/bare.html", page.url()).href;
  await bare.page.route("**/*.js", (route) => route.abort());
  await bare.page.route(address, (route) =>
    route.fulfill({ contentType: "text/html", body: before }),
  );
  await bare.page.goto(address);
  await bare.page.evaluate(changeScreens, after);
  return bare;
}

/** A tap in the app, and beside it one that brings the same elements with the DOM alone. */
export class TapTwice {
  readonly app: Time[] = [];
  readonly bare: Time[] = [];
  barePage?: Handheld;

  constructor(
    readonly handheld: Handheld,
    readonly target: () => Locator,
    /** What the user looks for. */
    readonly sight: string,
    /** With it everything is there that the bare page has to make. */
    readonly last = sight,
  ) {}

  /** The first time warms both up. */
  async measure() {
    const { handheld, barePage, sight } = this;
    await handheld.pointAt(this.target());
    await barePage?.tap(); // back
    await glance();
    if (!barePage) return this.#copy();
    this.app.push(await handheld.timeTo(sight, handheld.tap));
    this.bare.push(await barePage.timeTo(sight, barePage.tap));
  }
  async #copy() {
    const { handheld, last } = this;
    const before = await handheld.page.content();
    await handheld.timeTo(last, handheld.tap);
    const after = await handheld.page.evaluate(() => window.copyOfSeen());
    this.barePage = await openBarePage(handheld, before, after);
    await this.barePage.timeTo(last, this.barePage.tap);
  }
}
