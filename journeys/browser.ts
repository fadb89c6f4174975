import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { type Browser, type BrowserContextOptions, chromium, type Page } from "playwright-core";
import { build } from "vite";
import { findBrowser } from "../scripts/prepare.mjs";
import { strictPages } from "../scripts/strict-pages.ts";
import { serve } from "../yard/serve.ts";
import { Yard, type YardOptions } from "../yard/yard.ts";

/** Hands out a new page of the browser for each test. Whatever breaks a page's content policy ends the run. */
export async function launch(args: readonly string[] = []): Promise<Browser> {
  const browser = await chromium.launch({ executablePath: findBrowser(), args: [...args] });
  browser.on("context", (context) =>
    context.on("console", (line) => {
      if (/content security policy/i.test(line.text())) void Promise.reject(new Error(line.text()));
    }),
  );
  return browser;
}

/** Builds a page that belongs to the tests alone. `open` serves it with a yard of its own. */
export async function buildTestPage(path: string) {
  const folder = await mkdtemp(join(tmpdir(), "page-"));
  await build({
    configFile: false,
    logLevel: "error",
    plugins: [strictPages()],
    build: { outDir: folder, emptyOutDir: true, rolldownOptions: { input: path } },
  });
  return {
    async open() {
      const { url, yard, close } = await serve({ port: 0, pages: folder, isQuiet: true });
      return { url: `${url}/${path}`, yard, close };
    },
    remove: () => rm(folder, { recursive: true }),
  };
}

export async function serveTestPage(path: string) {
  const page = await buildTestPage(path);
  const { url, close } = await page.open();
  return { url, close: () => close().then(page.remove) };
}

/** What a page asks of other servers. Nothing, if all is well. */
export function strangersAskedBy(page: Page) {
  const asked: string[] = [];
  page.on("request", (request) => {
    const { protocol, hostname } = new URL(request.url());
    if (/^(https?|wss?):$/.test(protocol) && hostname !== "localhost") asked.push(request.url());
  });
  return asked;
}

// ---- The built pages, and what a user does on them

export const phone = { width: 360, height: 740 };
export const tablet = { width: 1280, height: 800 };

interface VisitOptions extends BrowserContextOptions {
  change?: YardOptions["change"];
}
/** The pages before a yard of their own, seen by a user whose device knows nothing yet. */
export async function visit(
  browser: Browser,
  path: string,
  { change, ...device }: VisitOptions = {},
) {
  const yard = new Yard({ password: "secret", change });
  const { url, close } = await serve({ port: 0, yard, isQuiet: true });
  const page = await browser.newPage({ viewport: phone, ...device });
  await page.goto(url + path);
  // A page left open goes on asking for its yard.
  return { page, yard, url, close: () => page.close().then(close) };
}

export const dialog = (page: Page, id: string) => page.locator(`[data-dialog="${id}"]:visible`);
export const at = (page: Page, id: string) => page.locator(`[data-id="${id}"]:visible`).last();

/** A control that has come by itself. Nobody taps on what he has not seen yet, and the app holds back whoever does. */
export async function tap(page: Page, id: string) {
  await at(page, id).waitFor();
  await page.waitForTimeout(500);
  await at(page, id).click();
}

export async function signIn(page: Page, user: string, password = "secret") {
  await at(page, "user-name").locator("input").fill(user);
  await at(page, "password").locator("input").fill(password);
  await page.keyboard.press("Enter");
}
export async function choose(page: Page, field: string, title: string) {
  await at(page, field).getByRole("button").click();
  await page.locator(".sheet").getByText(title, { exact: true }).click();
}

const endings = {
  Enter: { key: "Enter", code: "Enter", windowsVirtualKeyCode: 13, text: "\r" },
  Tab: { key: "Tab", code: "Tab", windowsVirtualKeyCode: 9 },
};
/** As a scanner that is plugged in or paired sends it: all keys at once, however busy the machine is. */
export async function pullTrigger(
  page: Page,
  code: string,
  ending: keyof typeof endings = "Enter",
) {
  const keyboard = await page.context().newCDPSession(page);
  const keys = [...[...code].map((key) => ({ key, text: key })), endings[ending]];
  await Promise.all(
    keys.flatMap((key) => [
      keyboard.send("Input.dispatchKeyEvent", { type: "keyDown", ...key }),
      keyboard.send("Input.dispatchKeyEvent", { type: "keyUp", ...key, text: undefined }),
    ]),
  );
  await keyboard.detach();
}
