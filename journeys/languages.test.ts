import type { Browser } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import type { LanguageEntry } from "#platform/texts/texts.ts";
import type { Catalogue } from "#platform/texts/translate.ts";
import { getPhoneLanguages } from "../src/texts/phone.ts";
import { getTabletLanguages } from "../src/texts/tablet.ts";
import { launch, phone, serveTestPage, tablet } from "./browser.ts";
import { walk } from "./walk.ts";

let browser: Browser;
beforeAll(async () => {
  browser = await launch();
});
afterAll(() => browser?.close());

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

test.concurrent.each([
  ["phone", phone, getPhoneLanguages],
  ["tablet", tablet, getTabletLanguages],
] as const)(
  "%s: whatever the menu opens can be read in every language, also with large text",
  async (build, size, translations) => {
    const { url, yard, close } = await serveTestPage("journeys/speaking.html");
    const texts = await byKey(translations());
    const english = texts.get("EN")!;
    const names = new Set(named(yard.terminal)).add(english["zib.mainMenuTitle"]!);
    const page = await browser.newPage({ viewport: size });
    await page.goto(`${url}#${build}`);

    const faults: string[] = [];
    async function read(screen: string) {
      for (const [language, own] of texts) {
        const { texts: shown, cut } = await page.evaluate((key) => window.readIn(key), language);
        const translated = new Set(Object.values(own));
        const left = shown.filter(
          (text) =>
            text in english ||
            (!translated.has(text) && !names.has(text) && Object.values(english).includes(text)),
        );
        if (left.length) faults.push(`${screen} in ${language}, not translated: ${left}`);
        if (cut.length) faults.push(`${screen} in ${language}, cut off: ${cut}`);
      }
      await page.evaluate(() => window.readIn("EN"));
    }

    await walk(page, yard.password!, read);
    expect(faults).toEqual([]);
    await page.close();
    await close();
  },
  300_000,
);
