import type { Browser, Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { launch, visit } from "./browser.ts";

let browser: Browser;
beforeAll(async () => {
  browser = await launch();
});
afterAll(() => browser?.close());

/** What the app that opens the page calls there. */
declare const getChunkCount: () => number;
declare const getChunk: (index: number) => string | undefined;
declare const getLocalStorageData: () => { key: string; value: string }[];
declare const dumpIndexDbToIab: () => void;

const exported = (value: unknown, store = "LokiAKV") =>
  JSON.stringify({ [store]: [{ key: "db", value }] });
/** A value with which the whole export is so long. */
const valueFor = (length: number) => "s".repeat(length - exported("").length);

/** A page that has been opened on a device without old data. */
async function device() {
  const visited = await visit(browser, "/migration.html");
  const lines: string[] = [];
  visited.page.on("console", (line) => lines.push(line.text()));
  await visited.page.waitForURL("**/migration.html#done");
  return { ...visited, lines };
}
const keep = (page: Page, value: unknown, store = "LokiAKV") =>
  page.evaluate(
    ([kept, name]) =>
      new Promise<void>((done, fail) => {
        indexedDB.deleteDatabase("VudaZoravav");
        const opening = indexedDB.open("VudaZoravav", 1);
        opening.onupgradeneeded = () => opening.result.createObjectStore(name).put(kept, "db");
        opening.onerror = () => fail(opening.error);
        opening.onsuccess = () => done(opening.result.close());
      }),
    [value, store] as const,
  );
async function handOn(page: Page, url: string) {
  await page.goto(`${url}/migration.html`);
  await page.waitForURL("**/migration.html#done");
  return page.evaluate(() => {
    dumpIndexDbToIab();
    return Array.from({ length: getChunkCount() }, (_, index) => getChunk(index)!);
  });
}

test("the old database is handed on in blocks, whatever its length, and without old data there are none", async () => {
  const { page, url, close } = await device();
  expect(await page.evaluate(() => [getChunkCount(), getChunk(0)])).toEqual([0, undefined]);
  for (const [length, lengths] of [
    [4096, [4096]],
    [4097, [4096, 1]],
  ] as const) {
    await keep(page, valueFor(length));
    const chunks = await handOn(page, url);
    expect(chunks.map((chunk) => chunk.length)).toEqual(lengths);
    expect(chunks.join("")).toBe(exported(valueFor(length)));
  }
  await keep(page, "Something else", "Other");
  expect(await handOn(page, url)).toEqual([]);
  await close();
});

test("a letter that falls between two blocks arrives whole", async () => {
  const { page, url, close } = await device();
  const value = `${valueFor(4094)}🚚 für Zoë`;
  await keep(page, value);
  const chunks = await handOn(page, url);
  const sent = chunks.map((chunk) => Buffer.from(chunk, "utf8").toString("utf8"));
  expect(JSON.parse(sent.join(""))).toEqual({ LokiAKV: [{ key: "db", value }] });
  await close();
});

test("old settings and the remembered login are handed on, and nothing of it is written to the console", async () => {
  const { page, url, lines, close } = await device();
  const stored = {
    "general.force-phone": "secret 1",
    "Login.Password": "secret 2",
    soundsandvibrations: "secret 3",
    "my.language": "secret 4",
    length: "secret 5",
  };
  await page.evaluate((entries) => {
    for (const [key, value] of Object.entries(entries)) localStorage.setItem(key, value);
  }, stored);
  // A number that JSON can't hold: the export fails.
  await keep(page, { password: "secret 6", count: 1n });
  expect(await handOn(page, url)).toEqual([]);
  const handedOn = await page.evaluate(() => getLocalStorageData());
  expect(Object.fromEntries(handedOn.map(({ key, value }) => [key, value]))).toEqual({
    "general.force-phone": "secret 1",
    "Login.Password": "secret 2",
    soundsandvibrations: "secret 3",
  });
  expect(lines).toContainEqual(expect.stringMatching("can't be read"));
  expect(lines.join()).not.toMatch(/secret|password/i);
  await close();
});
