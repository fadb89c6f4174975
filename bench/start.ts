import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Browser, Page } from "playwright-core";
import { build } from "vite";
import { serve } from "../yard/serve.ts";
import { Yard } from "../yard/yard.ts";

/** Runs in the page: notes how long after a tap the next dialog can be seen. */
function noteNextDialog() {
  const front = () =>
    [...document.querySelectorAll<HTMLElement>("[data-dialog]:not([hidden])")].at(-1);
  const note = ({ timeStamp }: Event) => {
    const before = front();
    const observer = new MutationObserver(() => {
      if (front() === before) return;
      observer.disconnect();
      requestAnimationFrame(() =>
        scheduler.postTask(
          () => {
            window.painted = performance.now() - timeStamp;
          },
          { priority: "user-blocking" }, // the frame has been painted, what the app does then has not begun
        ),
      );
    });
    observer.observe(document, { subtree: true, childList: true, attributeFilter: ["hidden"] });
  };
  addEventListener("click", note, { capture: true });
}

/** Runs in the page: notes when the login form stands. */
function noteForm() {
  const observer = new MutationObserver(() => {
    if (!document.querySelector('[data-id="user-name"]')) return;
    observer.disconnect();
    performance.mark("form");
  });
  observer.observe(document, { subtree: true, childList: true });
}
/** Runs in the page. What is fetched from then on delays nobody. */
function codeBeforeForm() {
  const form = performance.getEntriesByName("form")[0]!.startTime;
  const files = performance.getEntriesByType("resource") as PerformanceResourceTiming[];
  const code = files
    .filter(({ name, startTime }) => startTime < form && /\.(js|css)$/.test(name))
    .filter(({ name }) => !name.includes("/en-")) // texts
    .reduce((sum, { encodedBodySize }) => sum + encodedBodySize, 0);
  return { form, code };
}

/** Rests a moment. Forced, or the tool itself looks for what was hit, and has the page laid out for it. */
export const finger = { delay: 60, force: true };

/** Nobody taps on what he has not seen yet. */
export const glance = (page: Page) => page.waitForTimeout(500);

async function tap(page: Page, id: string) {
  await glance(page);
  await page.locator(`[data-id="${id}"]:visible`).last().click(finger);
  const handle = await page.waitForFunction(() => window.painted);
  const time = (await handle.jsonValue()) as number;
  await page.evaluate(() => {
    window.painted = undefined;
  });
  return time;
}

/** The dialogs come while the user types. On a slow device there are pauses between them. */
async function allFetched(page: Page) {
  const count = () => page.evaluate(() => performance.getEntriesByType("resource").length);
  for (let last = 0, now = await count(); now > last; last = now, now = await count())
    await page.waitForTimeout(1000);
}

export interface Start {
  /** Bytes on the wire before the login form stands, without the texts. */
  code: number;
  /** Milliseconds until it stands. */
  form: number;
  /** The slowest of some taps that wait for nothing. */
  tap: number;
}

/** The phone's built page, from the first byte to a checker at work. */
export async function openPhone(browser: Browser, slowdown: number) {
  const folder = await mkdtemp(join(tmpdir(), "phone-"));
  await build({ logLevel: "error", build: { outDir: folder, emptyOutDir: true } });
  const yard = new Yard({ password: "bench" });
  const { url, close } = await serve({ port: 0, pages: folder, yard, isQuiet: true });

  async function measure(): Promise<Start> {
    const context = await browser.newContext({ viewport: { width: 360, height: 740 } });
    const page = await context.newPage();
    await page.addInitScript(noteForm);
    await page.addInitScript(noteNextDialog);
    const session = await context.newCDPSession(page);
    await session.send("Emulation.setCPUThrottlingRate", { rate: slowdown });
    await page.goto(`${url}/phone.html`, { waitUntil: "commit" });
    const field = page.locator('[data-id="user-name"] input');
    await field.waitFor();
    const { form, code } = await page.evaluate(codeBeforeForm);

    await field.fill("checker");
    await page.locator('[data-id="password"] input').fill("bench");
    await allFetched(page);
    await page.keyboard.press("Enter");
    await page.locator('[data-id="login-action"]:enabled').waitFor();
    const taps = [await tap(page, "login-action"), await tap(page, "call-contact")];
    await context.close();
    return { code, form, tap: Math.max(...taps) };
  }
  return {
    measure,
    async close() {
      await close();
      await rm(folder, { recursive: true });
    },
  };
}
