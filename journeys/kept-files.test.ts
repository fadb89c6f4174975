import { cpSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Browser } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { serve } from "../yard/serve.ts";
import { dialog, launch } from "./browser.ts";

let browser: Browser;
beforeAll(async () => {
  browser = await launch();
});
afterAll(() => browser?.close());

test("a page finds all its files when a new release has taken them from the server, and opens without a connection", async () => {
  const pages = mkdtempSync(join(tmpdir(), "release-"));
  cpSync("dist", pages, { recursive: true });
  const isOtherLanguage = (name: string) => /^(?!en|es)[a-z]{2}-/.test(name);
  const files = readdirSync(join(pages, "assets"))
    .filter((name) => !isOtherLanguage(name))
    .map((name) => `/assets/${name}`);
  const served = await serve({ port: 0, pages, isQuiet: true });
  const page = await browser.newPage({ locale: "es" });
  await page.goto(`${served.url}/phone.html`);
  await page.waitForFunction(() => navigator.serviceWorker.controller);
  const keepsSpanish = () => page.evaluate(async () => !!(await caches.match("language/es")));
  await expect.poll(keepsSpanish, { timeout: 10_000 }).toBe(true);

  rmSync(join(pages, "assets"), { recursive: true });
  const missing = await page.evaluate(async (all) => {
    const found = await Promise.all(all.map((file) => fetch(file, { cache: "no-store" })));
    return found.filter(({ ok }) => !ok).map(({ url }) => url);
  }, files);
  expect(missing).toEqual([]);

  await served.close();
  await page.reload();
  await dialog(page, "logindialog").getByText("Iniciar sesión").waitFor();
  await page.close();
  rmSync(pages, { recursive: true });
});

test("two releases below one name keep their files apart, and both open without a connection", async () => {
  const pages = mkdtempSync(join(tmpdir(), "releases-"));
  const served = await serve({ port: 0, pages, isQuiet: true });
  const page = await browser.newPage();
  const paths = ["live", "test"];
  for (const path of paths) {
    cpSync("dist", join(pages, path), { recursive: true });
    const worker = join(pages, path, "service-worker.js");
    writeFileSync(worker, readFileSync(worker, "utf8").replace('"name":"', `$&${path}`));
    await page.goto(`${served.url}/${path}/phone.html`);
    await page.waitForFunction(() => navigator.serviceWorker.controller);
  }
  await served.close();
  for (const path of paths) {
    await page.goto(`${served.url}/${path}/phone.html`);
    await dialog(page, "logindialog").waitFor();
  }
  await page.close();
  rmSync(pages, { recursive: true });
});

test("a device that could not keep all files at once goes on with them later", async () => {
  const pages = mkdtempSync(join(tmpdir(), "release-"));
  cpSync("dist", pages, { recursive: true });
  const missing = join(pages, "licenses.json");
  rmSync(missing);
  const served = await serve({ port: 0, pages, isQuiet: true });
  const page = await browser.newPage();
  await page.clock.install();
  await page.goto(`${served.url}/phone.html`);
  const state = async () => {
    await page.clock.runFor(1_000);
    return page.evaluate(async () => {
      const registration = await navigator.serviceWorker.getRegistration();
      return registration?.active ? "kept" : registration ? "coming" : "none";
    });
  };
  for (const then of ["coming", "none"]) await expect.poll(state, { timeout: 10_000 }).toBe(then);
  cpSync("dist/licenses.json", missing);
  await expect.poll(state, { timeout: 10_000 }).toBe("kept");
  await page.close();
  await served.close();
  rmSync(pages, { recursive: true });
});

test("a dialog that a weak line has dropped is fetched again, though the browser was never offline", async () => {
  const served = await serve({ port: 0, isQuiet: true });
  const page = await browser.newPage({ serviceWorkers: "block" });
  let tries = 0;
  await page.route("**/end-break-dialog-*.js", (route) =>
    ++tries === 1 ? route.abort() : route.continue(),
  );
  await page.clock.install();
  await page.goto(`${served.url}/phone.html`);
  const later = async () => {
    await page.clock.runFor(5_000);
    return tries;
  };
  await expect.poll(later, { timeout: 20_000 }).toBeGreaterThan(1);
  await page.close();
  await served.close();
});
