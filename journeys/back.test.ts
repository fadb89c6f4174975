import { expect, test } from "vitest";
import { at, dialog, launch, signIn, visit } from "./browser.ts";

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
