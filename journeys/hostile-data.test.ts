import { type Browser, chromium } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { findBrowser } from "../scripts/prepare.mjs";
import { visit } from "./browser.ts";

let browser: Browser;
beforeAll(async () => {
  // Not by `launch`: here the policy is to be broken.
  browser = await chromium.launch({ executablePath: findBrowser() });
});
afterAll(() => browser?.close());

test.each(["/?choose", "/phone.html", "/tablet.html", "/migration.html"])(
  "%s runs nothing but its own scripts, should markup ever get into it",
  async (path) => {
    const { page, close } = await visit(browser, path);
    const outcome = await page.evaluate(async () => {
      const refused = new Set<string>();
      addEventListener("securitypolicyviolation", ({ violatedDirective }) =>
        refused.add(violatedDirective),
      );
      document.body.insertAdjacentHTML(
        "beforeend",
        `<img src="https://stranger.example/" onerror="window.ran = 1"><b style="color: red"></b>`,
      );
      // Later: what a test runs in a page may do anything.
      setTimeout(() => new Function("window.ran = 2")());
      await new Promise((done) => setTimeout(done, 200));
      return { refused: [...refused].sort(), hasRun: "ran" in window };
    });
    expect(outcome).toEqual({
      refused: ["img-src", "script-src", "script-src-attr", "style-src-attr"],
      hasRun: false,
    });
    await close();
  },
);
