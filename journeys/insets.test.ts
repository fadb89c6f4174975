import type { Browser } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { launch, phone, tablet, visit } from "./browser.ts";
import { walk } from "./walk.ts";

let browser: Browser;
beforeAll(async () => {
  browser = await launch();
});
afterAll(() => browser?.close());

/** An iPhone's clock and its home indicator. */
const insets = { top: 47, bottom: 34 };

test.concurrent.each([
  ["phone", phone],
  ["tablet", tablet],
] as const)(
  "%s: nothing to tap lies under the clock or the home indicator",
  async (build, size) => {
    const { page, yard, close } = await visit(browser, `/${build}.html`, { viewport: size });
    const device = await page.context().newCDPSession(page);
    await device.send("Emulation.setSafeAreaInsetsOverride" as never, { insets } as never);
    const faults: string[] = [];
    await walk(page, yard.password!, async (screen) => {
      const hidden = await page.evaluate(({ top, bottom }) => {
        const all = document.querySelectorAll<HTMLElement>("button, a, input, select, textarea");
        return [...all].flatMap((one) => {
          const box = one.getBoundingClientRect();
          const middle = box.left + box.width / 2;
          const edges = [box.top + 1, box.bottom - 1].filter(
            (y) => y > 0 && y < innerHeight && (y < top || y > innerHeight - bottom),
          );
          const isThere = edges.some((y) => one.contains(document.elementFromPoint(middle, y)));
          return isThere
            ? [one.closest<HTMLElement>("[data-id]")?.dataset["id"] ?? one.outerHTML]
            : [];
        });
      }, insets);
      if (hidden.length) faults.push(`${screen}: ${hidden}`);
    });
    expect(faults).toEqual([]);
    await page.close();
    await close();
  },
  120_000,
);
