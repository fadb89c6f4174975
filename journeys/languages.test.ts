import type { Browser, Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import type { LanguageEntry } from "#platform/texts/texts.ts";
import type { Catalogue } from "#platform/texts/translate.ts";
import { getPhoneLanguages } from "../src/texts/phone.ts";
import { getTabletLanguages } from "../src/texts/tablet.ts";
import { at, choose, dialog, launch, phone, serveTestPage, signIn, tablet } from "./browser.ts";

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

async function beginWork(page: Page, password?: string) {
  await signIn(page, "chief", password);
  await choose(page, "user-role", "ALL");
  await choose(page, "resource", "TEC-1");
  const next = at(page, "login-action");
  if (await next.count()) await next.click();
  await choose(page, "resource-position", "Lane A1");
  await at(page, "login-resource-action").click();
  await at(page, "engine-hours").locator("input").fill("1201");
  await at(page, "zib.save-engine-hours").click();
}

const menu = (page: Page) => dialog(page, "menu");
/** By whatever leads back from where the user is. */
async function openMenu(page: Page) {
  const ways = '[data-id="menu"]:visible, header [aria-label="Back"]:visible';
  while (!(await menu(page).count())) {
    if (await page.locator(".sheet:visible").count()) await page.keyboard.press("Escape");
    const way = page.locator(ways).last();
    const isMenu = (await way.getAttribute("data-id")) === "menu";
    await way.click();
    if (isMenu) await menu(page).waitFor();
  }
}

/** A position is chosen, a visit is tapped: what the user then works with. */
const deeper: Record<string, (page: Page) => Promise<void>> = {
  async "create-position-scan"(page) {
    await choose(page, "start-position", "Lane A1");
    await at(page, "start-position-scan").click();
    await at(page, "scan-vin").waitFor();
  },
  async "tally-in-out"(page) {
    await at(page, "loading-direction").getByText("Loading", { exact: true }).click();
    await at(page, "transport-means").getByText("Vessel", { exact: true }).click();
    await at(page, "confirm").click();
    await at(page, "visit").click();
    await at(page, "tally-restrictions-save").click();
    await dialog(page, "tally-scan-outgoing-dialog").waitFor();
  },
};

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

    await at(page, "user-name").waitFor();
    await read("login");
    await beginWork(page, yard.password);
    await openMenu(page);
    await read("menu");
    const entries = await menu(page)
      .locator("[data-id]")
      .evaluateAll((all: HTMLElement[]) => all.map(({ dataset }) => dataset["id"]!));
    // From the board of loading sites only the logout leads away.
    const [board, others] = [true, false].map((isBoard) =>
      entries.filter((id) => !/connection|logout/.test(id) && (id === "loadingsite") === isBoard),
    );
    for (const id of [...others!, ...board!]) {
      await openMenu(page);
      await menu(page).locator(`[data-id="${id}"]`).click();
      await menu(page).waitFor({ state: "detached" });
      await page.waitForLoadState("networkidle");
      await read(id);
      if (!deeper[id]) continue;
      await deeper[id](page);
      await read(`${id}, at work`);
    }
    expect(faults).toEqual([]);
    await page.close();
    await close();
  },
  300_000,
);
