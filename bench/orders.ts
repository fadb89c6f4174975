/*
 * Builds the pages once into a temporary folder; then each `measure` signs a driver in to a fresh
 * yard and times three steps with him. The clock runs inside the page: `watch` notes when a tap or
 * the answer to `finishOrder` came, and `seen` subtracts that from the time at which the sight was
 * painted. Whoever calls `openOrders` has to call `close` at the end, which removes the folder.
 */
import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Browser, Page } from "playwright-core";
import { build } from "vite";
import { enlarge } from "../yard/first/large.ts";
import { serve } from "../yard/serve.ts";
import { Yard } from "../yard/yard.ts";
import { finger, glance } from "./start.ts";

/** Milliseconds until the user sees it. */
export interface OrderTimes {
  /** From the tap in the menu to the driver's list. */
  list: number;
  /** From the tap on a row to the order. */
  detail: number;
  /** From the backend's answer to the word that the order is finished. */
  finish: number;
}

declare global {
  interface Window {
    /** When the last finish was answered. */
    answeredAt?: number;
    /**
     * Resolves to the milliseconds from the latest tap, or the latest answered finish, to the
     * frame that shows `selector`. Without such an element it stays pending.
     */
    seen?: (selector: string, from: "tap" | "answer") => Promise<number>;
  }
}

/** Runs in the page. */
function watch() {
  let tappedAt = 0;
  // `timeStamp` runs on the same clock as `performance.now()`, so the two can be subtracted. It
  // tells when the click happened, not when this listener got its turn.
  addEventListener(
    "click",
    ({ timeStamp }) => {
      tappedAt = timeStamp;
    },
    { capture: true },
  );
  const { send } = XMLHttpRequest.prototype;
  XMLHttpRequest.prototype.send = function (body) {
    if (String(body).includes('"finishOrder"'))
      this.addEventListener("readystatechange", () => {
        // The state becomes DONE before `load` is fired, so what a `load` listener does with the
        // answer falls within the measured time.
        if (this.readyState === XMLHttpRequest.DONE) window.answeredAt = performance.now();
      });
    send.call(this, body);
  };
  window.seen = (selector, from) =>
    new Promise((done) => {
      const look = () => {
        if (!document.querySelector(selector)) return false;
        observer.disconnect();
        requestAnimationFrame(() =>
          scheduler.postTask(
            () => done(performance.now() - (from === "tap" ? tappedAt : window.answeredAt!)),
            { priority: "user-blocking" }, // the frame has been painted, what the app does then has not begun
          ),
        );
        return true;
      };
      const observer = new MutationObserver(look);
      observer.observe(document, { subtree: true, childList: true, attributes: true });
      // The sight may stand there already, and then no change might ever wake the observer. This
      // first look has to come after `observer` is declared, because `look` disconnects it.
      look();
    });
}

/**
 * A dialog that is in the page but hidden doesn't match, so an order left there from before can't
 * end the timing early.
 */
const inFront = (dialog: string, rest: string) => `[data-dialog="${dialog}"]:not([hidden]) ${rest}`;

async function timeOf(page: Page, id: string, selector: string, from: "tap" | "answer" = "tap") {
  await glance(page);
  // Kept as a promise and not awaited here: it settles only after the tap below, so waiting for it
  // first would block for good.
  const time = page.evaluate(([what, since]) => window.seen!(what!, since as "tap"), [
    selector,
    from,
  ] as const);
  await page.locator(`[data-id="${id}"]:visible`).last().click(finger);
  return time;
}

async function signIn(page: Page, url: string) {
  const choose = async (id: string, text: string) => {
    await page.waitForLoadState("networkidle"); // a choice stays closed until its items have come
    await page.locator(`[data-id="${id}"]:visible`).last().click();
    await page.getByText(text, { exact: true }).last().click();
  };
  await page.goto(`${url}/phone.html`);
  await page.locator('[data-id="user-name"] input').fill("driver");
  await page.locator('[data-id="password"] input').fill("bench");
  await page.keyboard.press("Enter");
  await choose("resource", "TRK-1");
  await page.locator('[data-id="login-action"]:enabled').click();
  await choose("resource-position", "Lane A1");
  await page.locator('[data-id="login-resource-action"]:enabled').click();
  await page.locator(inFront("detailorderdialog", '[data-id="complete"]')).waitFor();
}

/** A driver with ten of five hundred orders. */
export async function openOrders(browser: Browser, slowdown: number) {
  const folder = await mkdtemp(join(tmpdir(), "orders-"));
  await build({ logLevel: "error", build: { outDir: folder, emptyOutDir: true } });

  async function measure(): Promise<OrderTimes> {
    const yard = new Yard({ password: "bench", change: enlarge });
    yard.change(({ roles }) => {
      const driver = roles.find(({ code }) => code === "DRIVER")!;
      driver.roleAccessItems.push({ key: "ZIB.LOADINGSITE_ORDERS" });
    });
    const { url, close } = await serve({ port: 0, pages: folder, yard, isQuiet: true });
    const context = await browser.newContext({ viewport: { width: 360, height: 740 } });
    const page = await context.newPage();
    // Has to come before `signIn`, which loads the page: an init script takes effect at the next
    // navigation, ahead of the page's own scripts.
    await page.addInitScript(watch);
    await signIn(page, url);
    const session = await context.newCDPSession(page);
    // From here on the processor is slowed. Signing in has run at full speed and is in none of the
    // three times.
    await session.send("Emulation.setCPUThrottlingRate", { rate: slowdown });

    await page.locator('[data-id="menu"]:visible').click();
    const row = inFront("assignedordersdialog", '[data-id="assignedorderslist"] button');
    const list = await timeOf(page, "assigned-orders", row);
    await glance(page);
    // The same order as in `timeOf`, first the watch and then the tap, but the tap goes to the
    // fourth row of the list instead of to an element found by its `data-id`.
    const time = page.evaluate(
      (selector) => window.seen!(selector, "tap"),
      inFront("detailorderdialog", '[data-id="order-type"]'),
    );
    await page.locator(row).nth(3).click(finger);
    const detail = await time;
    // Counted from the answer, so the time that the request spends on its way and in the backend
    // is left out.
    const finish = await timeOf(page, "complete", ".toast", "answer");
    await context.close();
    await close();
    return { list, detail, finish };
  }
  return { measure, close: () => rm(folder, { recursive: true }) };
}
