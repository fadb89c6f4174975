import type { Browser } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { LoginApi } from "#services/session/login-api.ts";
import { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import { at, choose, dialog, launch, phone, signIn, tablet, visit } from "./browser.ts";

let browser: Browser;
beforeAll(async () => {
  browser = await launch();
});
afterAll(() => browser?.close());

test("phone: two roles, no free resource, a slow backend", async () => {
  const { page, yard, close } = await visit(browser, "/phone.html", {
    change(terminal) {
      terminal.people.push({ userName: "new", systemType: "YMT", roles: ["CHECKER", "DRIVER"] });
      for (const resource of terminal.resources) resource.user = "somebody";
    },
  });
  await at(page, "user-name").locator("input").fill("new");
  await page.keyboard.press("Enter");
  await page.keyboard.type("wrong");
  await page.keyboard.press("Enter");
  await page.getByText("User name or password is wrong").waitFor();

  yard.next(HandlingUnitApi.getVinValidators).waits(1);
  await signIn(page, "new");
  await page.locator(".locked").waitFor();
  expect(await dialog(page, "login-user-dialog").count()).toBe(0);
  await dialog(page, "login-user-dialog").waitFor();

  await choose(page, "user-role", "DRIVER");
  await page.getByRole("alert").waitFor();
  expect(await at(page, "login-action").isDisabled()).toBe(true);
  await choose(page, "user-role", "CHECKER");
  await at(page, "login-action").click();
  await dialog(page, "start-dialog").waitFor();
  await at(page, "menu").click();
  expect(await dialog(page, "menu").locator("header p").textContent()).toBe("CHECKER");
  await at(page, "logout").click();
  await dialog(page, "logindialog").waitFor();
  expect(yard.log.map(({ operation }) => operation)).not.toContain("loginResource");
  await close();
});

test("tablet: a driver begins with a truck, and the connection breaks", async () => {
  const { page, yard, close } = await visit(browser, "/tablet.html", { viewport: tablet });
  await signIn(page, "driver");
  await choose(page, "resource", "TRK-2");
  await choose(page, "resource-position", "Lane A2");
  yard.next(LoginApi.loginResource).losesAnswer();
  await at(page, "login-resource-action").click();
  await page.getByRole("alert").waitFor();
  await page.waitForTimeout(500); // he reads it
  await at(page, "login-resource-action").click();
  await dialog(page, "start-dialog").waitFor();
  expect(yard.terminal.resources[1]).toMatchObject({ user: "driver", position: "A2" });
  await close();
});

test.each([
  ["/phone.html", phone, "login-action"],
  ["/tablet.html", tablet, "login-resource-action"],
])(
  "%s: on a YZF system the place is known, and no resource asked for",
  async (path, size, button) => {
    const { page, close } = await visit(browser, path, { viewport: size });
    await signIn(page, "yzf-chief");
    await at(page, "location").getByText("South terminal").waitFor();
    await choose(page, "user-role", "ALL");
    await at(page, button).click();
    await dialog(page, "start-dialog").waitFor();
    await close();
  },
);

test("the launcher opens what fits the screen; a tablet keeps the phone's layout once chosen", async () => {
  const { page, url, close } = await visit(browser, "/");
  await page.waitForURL("**/phone.html");
  const large = await browser.newPage({ viewport: tablet });
  await large.goto(url);
  await large.getByRole("button", { name: "Phone" }).click();
  await large.waitForURL("**/phone.html");
  await large.goto(`${url}/tablet.html`);
  await large.locator("#phone.main").click(); // offered beside the tablet's, or there is no way back
  await large.waitForURL("**/phone.html");
  await close();
});

/** What the language has learnt in the last five years. */
function forget() {
  const newer: [object, string][] = [
    [Array.prototype, "at findLast findLastIndex toReversed toSorted toSpliced with"],
    [String.prototype, "at isWellFormed toWellFormed"],
    [Object, "groupBy hasOwn"],
    [Map, "groupBy"],
    [Promise, "try withResolvers"],
    [Set.prototype, "difference intersection union"],
    [AbortSignal, "any timeout"],
    [Crypto.prototype, "randomUUID"],
    [window, "Iterator structuredClone"],
  ];
  for (const [owner, names] of newer)
    for (const name of names.split(" ")) Reflect.deleteProperty(owner, name);
}
test.each([
  ["/phone.html", phone, "login-action"],
  ["/tablet.html", tablet, "login-resource-action"],
])("%s works in a web view that is five years old", async (path, size, button) => {
  const { page, close } = await visit(browser, path, { viewport: size });
  const errors: string[] = [];
  page.on("pageerror", ({ message }) => errors.push(message));
  await page.addInitScript(forget);
  await page.reload();
  await signIn(page, "yzf-chief");
  await choose(page, "user-role", "ALL");
  await at(page, button).click();
  await dialog(page, "start-dialog").waitFor();
  expect(errors).toEqual([]);
  await close();
});

test("when the connection breaks during the first load, the page says so and can be asked again", async () => {
  const { page, url, close } = await visit(browser, "/");
  await page.route("**/*.js", (script) => script.abort());
  await page.goto(`${url}/phone.html`);
  const again = page.getByRole("link", { name: "Try again" });
  expect(await again.isVisible()).toBe(false);
  await page.evaluate(() => {
    for (const animation of document.getAnimations()) animation.finish();
  });
  await page.unroute("**/*.js");
  await again.click();
  await dialog(page, "logindialog").waitFor();
  await close();
});
