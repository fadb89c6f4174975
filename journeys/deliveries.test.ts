import type { Browser } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { at, dialog, launch, phone, signIn, tablet, tap, visit } from "./browser.ts";

let browser: Browser;
beforeAll(async () => {
  browser = await launch();
});
afterAll(() => browser?.close());

test.each([
  ["/phone.html", phone, "login-action", "current-deliveries", "current-deliveries-dialog"],
  ["/tablet.html", tablet, "login-resource-action", "loadingsite", "delivery-list"],
])(
  "%s: the minutes until a truck is due go on by themselves",
  async (path, size, login, entry, list) => {
    const { page, yard, close } = await visit(browser, path, { viewport: size });
    await page.clock.install();
    await page.reload();
    await signIn(page, "gate");
    await tap(page, login);
    await dialog(page, "start-dialog").waitFor();
    yard.change(({ deliveries }) => {
      deliveries[1]!.plannedStart = new Date(Date.now() + 20.5 * 60_000).toISOString();
    });
    await at(page, "menu").click();
    await at(page, entry).click();
    await dialog(page, list).getByText("in 20 Min").waitFor();
    const asked = yard.log.length;
    await page.clock.runFor(61_000);
    await dialog(page, list).getByText("in 19 Min").waitFor();
    expect(yard.log.length).toBe(asked);
    await close();
  },
);
