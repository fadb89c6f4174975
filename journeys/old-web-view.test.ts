import { type Browser, chromium } from "playwright-core";
import { test } from "vitest";
import { ResourceApi } from "#services/resources/resource-api.ts";
import { findBrowser } from "../scripts/prepare.mjs";
import { vin } from "../yard/first/units.ts";
import { serve } from "../yard/serve.ts";
import { Yard } from "../yard/yard.ts";
import { launch, phone, visit } from "./browser.ts";
import { openOldPage, PlainHands, speakPlainly } from "./old-web-view.ts";

async function openNewPage() {
  const browser: Browser = await chromium.launch({ executablePath: findBrowser() });
  const page = await browser.newPage({ viewport: phone });
  return { send: await speakPlainly(page), close: () => browser.close() };
}

test.concurrent.for([
  ["Chromium 78", openOldPage],
  ["the present one", openNewPage],
] as const)(
  "in %s a vehicle is scanned and its damage noted, the backend goes, the page is loaded again, and all arrives",
  { timeout: 120_000 },
  async ([, open], { expect, skip }) => {
    const browser = await open();
    if (!browser) return skip();
    const yard = new Yard({
      password: "secret",
      change: ({ featureFlags, positions }) => {
        featureFlags.YMT = ["OFFLINEPOSITIONSCANANDDAMAGECAPTURE"];
        const lane = { type: "Lane", master: "A", gps: positions[0]!.gps } as const;
        positions.push({ ...lane, code: "A12", slots: 6 }, { ...lane, code: "A13", slots: 4 });
      },
    });
    const { url, close } = await serve({ port: 0, yard, isQuiet: true });
    const { send } = browser;
    const user = new PlainHands(send);
    const signIn = async () => {
      await user.type("password", "secret");
      await user.scan("");
      await user.tapOn("login-action");
    };
    await send("Network.enable");
    await send("Page.navigate", { url: `${url}/phone.html` });
    await user.type("user-name", "checker");
    await signIn();
    await user.tapOn("create-position-scan_with_damage");
    await user.choose("start-position", "A12");
    await user.choose("endposition", "A13");
    await user.tapOn("start-position-scan");
    await user.sees("A12-1");
    await send("Network.setBlockedURLs", { urls: ["*/cmd"] });
    await user.scan(vin(1));
    await user.tapOn("finish-damage-inspection");
    await user.sees("A12-2");
    expect(yard.sent(ResourceApi.reportPositionScan)).toEqual([]);

    await send("Page.reload");
    await send("Network.setBlockedURLs", { urls: [] });
    await signIn();
    await expect.poll(() => yard.sent(ResourceApi.performOrderByType).length).toBe(1);
    const unit = yard.terminal.units.find(({ key }) => key === vin(1));
    expect(unit?.place).toEqual({ position: "A12", slot: 1 });
    await browser.close();
    await close();
  },
);

test("in Chromium 78 whoever loses the line while the app is still coming gets in once it is back", {
  timeout: 120_000,
}, async ({ expect, skip }) => {
  const browser = await openOldPage();
  if (!browser) return skip();
  const yard = new Yard({ password: "secret" });
  const before = await serve({ port: 0, yard, isQuiet: true });
  const { send } = browser;
  const user = new PlainHands(send);
  await send("Network.enable");
  const kilobyte = 1000;
  await send("Network.emulateNetworkConditions", {
    offline: false,
    latency: 150,
    downloadThroughput: 150 * kilobyte,
    uploadThroughput: 50 * kilobyte,
  });
  await send("Page.navigate", { url: `${before.url}/phone.html` });
  await user.type("user-name", "checker");
  await before.close();
  await user.type("password", "secret");
  await user.scan("");
  await user.sees("No connection");

  const { close } = await serve({ port: Number(new URL(before.url).port), yard, isQuiet: true });
  await user.scan("");
  await user.tapOn("login-action");
  await user.tapOn("vin-information");
  expect(await user.sees("Scan or enter the VIN")).toBe(true);
  await browser.close();
  await close();
});

test("a web view that is too old says so, also where some of the app would run, and stays at it", async ({
  expect,
}) => {
  const browser = await launch();
  const { page, close } = await visit(browser, "/phone.html", {
    userAgent: "Mozilla/5.0 (Linux; Android 9) Chrome/70.0.3538.110 Mobile",
  });
  const notice = page.getByText("This device's web view is too old.");
  await page.waitForLoadState("networkidle");
  expect(await notice.isVisible()).toBe(true);
  await page.route("**/assets/**", (route) => route.abort());
  await page.reload();
  await notice.waitFor();
  await browser.close();
  await close();
});
