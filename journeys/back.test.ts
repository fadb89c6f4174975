import { expect, test } from "vitest";
import { at, dialog, launch, pullTrigger, signIn, tap, visit } from "./browser.ts";

test("the browser's step back is one in the app, and never leaves it", async () => {
  const browser = await launch();
  const { page, close } = await visit(browser, "/phone.html");
  const address = page.url();
  await signIn(page, "driver");
  await dialog(page, "login-user-dialog").waitFor();
  await at(page, "user-role").getByRole("button").click();
  await page.locator("dialog").waitFor();
  await page.goBack();
  await page.locator("dialog").waitFor({ state: "detached" });
  await page.goBack();
  await dialog(page, "login-user-dialog").waitFor();
  expect(page.url()).toBe(address);
  await close();
  await browser.close();
});

test("whoever taps the way back in his rhythm gets one page back with each tap", async () => {
  const browser = await launch();
  const { page, close } = await visit(browser, "/phone.html", { hasTouch: true, isMobile: true });
  await signIn(page, "checker");
  await tap(page, "login-action");
  await tap(page, "menu");
  await tap(page, "vin-information");
  await dialog(page, "vin-information").waitFor();
  await pullTrigger(page, "WTARV000000000003");
  await tap(page, "Damages-list");
  await dialog(page, "damage-list-dialog").waitFor();
  const { x, y } = (await page.locator(".head .ico:visible").first().boundingBox())!;
  for (const front of ["vin-details-dialog", "vin-information"]) {
    await page.touchscreen.tap(x + 20, y + 20);
    await dialog(page, front).waitFor({ timeout: 2000 });
    await page.waitForTimeout(200);
  }
  await close();
  await browser.close();
});
