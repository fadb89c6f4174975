import axe, { type AxeResults } from "axe-core";
import type { Browser, Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import type { LanguageEntry } from "#platform/texts/texts.ts";
import type { Catalogue } from "#platform/texts/translate.ts";
import { getPhoneLanguages } from "../src/texts/phone.ts";
import { getTabletLanguages } from "../src/texts/tablet.ts";
import { buildTestPage, launch, tablet } from "./browser.ts";
import { walk } from "./walk.ts";

let built: Awaited<ReturnType<typeof buildTestPage>>;
let browser: Browser;
beforeAll(async () => {
  [built, browser] = await Promise.all([buildTestPage("journeys/screens.html"), launch()]);
});
afterAll(async () => {
  await Promise.all([browser?.close(), built?.remove()]);
});

const byKey = async (languages: readonly LanguageEntry[]) =>
  new Map(
    await Promise.all(
      languages.map(async ({ key, translations }) => {
        const catalogues = await Promise.all(
          translations.map(async (one) =>
            typeof one === "function" ? (await one()).default : one,
          ),
        );
        return [key, Object.assign({}, ...catalogues) as Catalogue] as const;
      }),
    ),
  );

/** Names of the yard may be English words. */
const named = (record: unknown): string[] =>
  typeof record === "string" ? [record] : record ? Object.values(record).flatMap(named) : [];

/** A small handheld, with an iPhone's clock and home indicator: all that can be in the way. */
const phone = { width: 360, height: 640 };
const insets = { top: 47, bottom: 34 };

/** What somebody who hears the page, or reads it large, can't use. */
async function audit(page: Page) {
  const run = 'axe.run({ resultTypes: ["violations"] })';
  const { violations } = await page.evaluate<AxeResults>(run);
  return violations
    .filter(({ impact }) => impact === "serious" || impact === "critical")
    .map(({ help, nodes }) => `${help}: ${nodes.map(({ html }) => html.slice(0, 160))}`);
}

/** The phone's menu is long: several walk it side by side, each his share. */
test.concurrent.each([
  ["phone", "1 of 3", phone, getPhoneLanguages],
  ["phone", "2 of 3", phone, getPhoneLanguages],
  ["phone", "3 of 3", phone, getPhoneLanguages],
  ["tablet", "1 of 1", tablet, getTabletLanguages],
] as const)(
  "%s, %s: whatever the menu opens can be seen, tapped, heard, and read in every language",
  async (build, share, size, translations) => {
    const { url, yard, close } = await built.open();
    for (const order of yard.terminal.orders) if (order.resource) order.resource = "TEC-1";
    const texts = await byKey(translations());
    const english = texts.get("EN")!;
    const inEnglish = new Set(Object.values(english));
    const names = new Set(named(yard.terminal)).add(english["zib.mainMenuTitle"]!);
    const page = await browser.newPage({ viewport: size });
    const device = await page.context().newCDPSession(page);
    await device.send("Emulation.setSafeAreaInsetsOverride" as never, { insets } as never);
    await page.goto(`${url}#${build}`);
    await page.evaluate(axe.source);

    const faults: string[] = [];
    async function look(screen: string) {
      const found = [
        ...(await page.evaluate((known) => window.findHidden(known), insets)),
        ...(await audit(page)),
      ];
      faults.push(...found.map((fault) => `${screen}, ${fault}`));
    }
    async function read(screen: string) {
      for (const [language, own] of texts) {
        const { texts: shown, cut } = await page.evaluate((key) => window.readIn(key), language);
        const translated = new Set(Object.values(own));
        const left = shown.filter(
          (text) =>
            text in english || (inEnglish.has(text) && !translated.has(text) && !names.has(text)),
        );
        if (left.length) faults.push(`${screen} in ${language}, not translated: ${left}`);
        if (cut.length) faults.push(`${screen} in ${language}, cut off: ${cut}`);
      }
      await page.evaluate(() => window.readIn("EN"));
    }

    await walk(page, yard.password!, share, async (screen) => {
      await look(screen);
      await read(screen);
    });
    expect(faults).toEqual([]);
    await page.close();
    await close();
  },
  300_000,
);
