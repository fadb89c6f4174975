import type { Browser, BrowserContextOptions, CDPSession, Locator, Page } from "playwright-core";
import { phone } from "../journeys/browser.ts";

/** A handheld is about six times slower than a desktop. */
export const slowdown = 6;

/** Milliseconds until somebody should look what is wrong. */
const patience = 30_000;

/** Milliseconds: so long, on average, a screen waits before it begins a new picture. */
const halfFrame = 8;

/** An element as plain data: its namespace, name, attributes and what stands in it. */
export type Copy = [string | null, string, [string, string][], (Copy | string)[]];

declare global {
  interface Window {
    /** Tells the bench when something that matches is new, or reads otherwise, and can be seen. */
    lookFor(selector: string): void;
    /** The dialog as it was in that picture: a `Copy`, written as text. */
    copyOfSeen(): string;
    /** Given by the browser's tool: what is said here arrives outside, and nobody has to ask for it. */
    tellBench(what: string): void;
  }
}

/** Runs in the page. Its marks say how long the page's own processor time was then. */
function keepWatch() {
  for (const deed of ["pointerup", "keydown"])
    addEventListener(deed, () => performance.mark("deed"), { capture: true });

  window.XMLHttpRequest = class extends XMLHttpRequest {
    #operation = "";
    constructor() {
      super();
      // Before anybody else hears of it.
      this.addEventListener("load", () => performance.mark(this.#operation));
    }
    override send(body?: XMLHttpRequestBodyInit) {
      this.#operation = /"operation":"(\w+)"/.exec(String(body))?.[1] ?? "";
      super.send(body);
    }
  };

  let seen: Element;
  window.lookFor = (selector) => {
    const all = () => [...document.querySelectorAll(selector)];
    const before = new Map(all().map((one) => [one, one.textContent]));
    const observer = new MutationObserver(() => {
      const found = all().find((one) => one.textContent !== before.get(one));
      if (!found) return;
      observer.disconnect();
      const tell = () => {
        performance.mark("seen");
        seen = (found.closest("[data-dialog]") ?? found).cloneNode(true) as Element;
        window.tellBench("seen");
      };
      // The frame has been painted, and what the app does then has not begun.
      requestAnimationFrame(() => scheduler.postTask(tell, { priority: "user-blocking" }));
    });
    const whatever = { subtree: true, childList: true, attributes: true, characterData: true };
    observer.observe(document, whatever);
  };
  window.copyOfSeen = () => {
    const copy = (element: Element): Copy => [
      element.namespaceURI,
      element.localName,
      [...element.attributes].map(({ name, value }) => [name, value]),
      [...element.childNodes].map((one) =>
        one instanceof Element ? copy(one) : (one.textContent ?? ""),
      ),
    ];
    return JSON.stringify(copy(seen));
  };
}

/** A mark in the browser's record. */
interface Mark {
  name: string;
  /** Of the page. */
  pid: number;
  /** Microseconds: by the clock, and of the page's own work. */
  ts: number;
  tts: number;
}

export const wait = (milliseconds: number) =>
  new Promise<void>((done) => setTimeout(done, milliseconds));
/** Nobody taps on what he has not seen yet, and the app holds back whoever does. */
export const glance = () => wait(500);

/** A device, with the hand and the eye of its user. */
export class Handheld {
  private constructor(
    readonly page: Page,
    readonly session: CDPSession,
  ) {}

  static async open(browser: Browser, options: BrowserContextOptions = {}) {
    const context = await browser.newContext({ viewport: phone, ...options });
    const page = await context.newPage();
    const session = await context.newCDPSession(page);
    await session.send("Runtime.enable");
    await session.send("Runtime.addBinding", { name: "tellBench" });
    await page.addInitScript(keepWatch);
    return new Handheld(page, session);
  }
  close = () => this.page.context().close();

  /**
   * From a deed, or from the answer to an operation, until the user sees a `sight` that is new or reads otherwise.
   */
  async timeTo(sight: string, deed: () => Promise<void>, answerTo = "deed"): Promise<Time> {
    await this.page.evaluate((selector) => window.lookFor(selector), sight);
    return this.timeFrom(answerTo, deed);
  }
  /** From a mark of the page until it tells what it has seen. Waits outside: the page has nothing else to do meanwhile. */
  async timeFrom(mark: string, deed: () => Promise<unknown>): Promise<Time> {
    const browser = this.page.context().browser()!;
    const told = new Promise((tell, fail) => {
      this.session.once("Runtime.bindingCalled", tell);
      setTimeout(fail, patience, new Error("Nothing to be seen"));
    });
    await browser.startTracing(this.page, { categories: ["blink.user_timing"] });
    await deed();
    await told;
    const record = JSON.parse(String(await browser.stopTracing()));
    const marks: Mark[] = record.traceEvents;
    const end = marks.find(({ name }) => name === "seen")!;
    const begin = marks.findLast(
      ({ name, pid, ts }) => name === mark && pid === end.pid && ts < end.ts,
    )!;
    return {
      onHandheld: ((end.tts - begin.tts) / 1000) * slowdown + halfFrame,
      here: (end.ts - begin.ts) / 1000,
    };
  }

  /** The tool's own `click` would look and listen in the page, just before the app hears of it. */
  async pointAt(target: Locator) {
    await target.scrollIntoViewIfNeeded();
    const { x, y, width, height } = (await target.boundingBox())!;
    await this.page.mouse.move(x + width / 2, y + height / 2);
  }
  tap = async () => {
    await this.page.mouse.down();
    await wait(60);
    await this.page.mouse.up();
  };
}

/** Milliseconds. */
export interface Time {
  /** By the work of the page alone: other programs on this machine don't blur it. Nor do line and disk count. */
  onHandheld: number;
  /** What has gone by on this machine, whatever it was busy with. */
  here: number;
}
