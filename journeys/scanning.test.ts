import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Browser, Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { launch, pullTrigger, serveTestPage, strangersAskedBy } from "./browser.ts";
import { filmCode } from "./picture-of-code.ts";

const vin = "WTMSA0062VR263610";

let site: Awaited<ReturnType<typeof serveTestPage>>;
let browser: Browser;
let films: string;
beforeAll(async () => {
  films = await mkdtemp(join(tmpdir(), "films-"));
  [site, browser] = await Promise.all([serveTestPage("journeys/scanning.html"), launch()]);
});
afterAll(async () => {
  await Promise.all([browser?.close(), site?.close(), rm(films, { recursive: true })]);
});

const at = (page: Page, id: string) => page.locator(`[data-id="${id}"]`);
async function open(page: Page) {
  await page.goto(site.url);
  await at(page, "vehicle").waitFor();
  return page;
}
/** What the fields have taken, once that many have. */
async function taken(page: Page, count: number) {
  const lines = at(page, "line");
  await lines.nth(count - 1).waitFor();
  return lines.allTextContents();
}
const remark = (page: Page) => at(page, "remark").locator("input").inputValue();

test("a scanner's keys are one scan, wherever the focus is; typed ones are typed", async () => {
  const page = await open(await browser.newPage());
  await page.evaluate(() => (document.activeElement as HTMLElement | null)?.blur());
  await pullTrigger(page, vin);
  await page.keyboard.type("12", { delay: 120 });
  await page.keyboard.press("Enter");
  await at(page, "ask").focus();
  await pullTrigger(page, "AB 12", "Tab"); // a blank or Enter would press the button
  await at(page, "driver").locator("input").focus();
  await pullTrigger(page, "JOE");
  await page.keyboard.insertText("ANN"); // some handhelds hand over the whole code at once
  await page.keyboard.press("Enter");
  await page.keyboard.type("4711", { delay: 120 });
  await page.keyboard.press("Enter");
  expect(await taken(page, 6)).toEqual([
    `code SCANNED ${vin}`,
    "code TYPED 12",
    "code SCANNED AB 12",
    "driver SCANNED JOE",
    "driver SCANNED ANN",
    "driver TYPED 4711",
  ]);

  await at(page, "remark").locator("input").focus();
  await pullTrigger(page, "A-1");
  expect([await remark(page), await at(page, "line").count()]).toEqual(["A-1", 6]);
  await page.close();
});

test("a code that is read while a quantity is typed leaves the quantity as it is", async () => {
  const page = await open(await browser.newPage());
  const quantity = at(page, "quantity").locator("input");
  await quantity.focus();
  await page.keyboard.type("15", { delay: 120 });
  await page.waitForTimeout(600); // the hand goes to the trigger
  await pullTrigger(page, "S2");
  await page.keyboard.type("0", { delay: 120 });
  expect([await taken(page, 1), await quantity.inputValue()]).toEqual([["code SCANNED S2"], "150"]);
  await page.close();
});

test("ten scans in two seconds arrive whole and in order, also after a question", async () => {
  const page = await open(await browser.newPage());
  await at(page, "ask").click();
  await at(page, "close").click();
  const codes = Array.from({ length: 10 }, (_, index) => `LANE-${index}-${vin}`);
  for (const code of codes) await pullTrigger(page, code);
  expect(await taken(page, 10)).toEqual(codes.map((code) => `code SCANNED ${code}`));
  await page.close();
});

test("a code that has begun stays whole when the focus moves", async () => {
  const page = await open(await browser.newPage());
  /** Half the code, then the focus goes elsewhere, as a new dialog or a finger makes it, then the rest. */
  const scanAcross = async (from: string, to: string) => {
    await at(page, from).locator("input").focus();
    await page.evaluate(
      ([code, id]) => {
        const type = (key: string) => {
          const field = document.activeElement as HTMLInputElement;
          const event = new KeyboardEvent("keydown", { key, bubbles: true, cancelable: true });
          if (!field.dispatchEvent(event) || key.length > 1) return;
          field.setRangeText(key, field.value.length, field.value.length, "end");
          field.dispatchEvent(new InputEvent("input", { bubbles: true, data: key }));
        };
        for (const key of code!.slice(0, 9)) type(key);
        document.querySelector<HTMLElement>(`[data-id="${id}"] input`)!.focus();
        for (const key of code!.slice(9)) type(key);
        type("Enter");
      },
      [vin, to],
    );
  };
  await scanAcross("vehicle", "remark");
  expect([await taken(page, 1), await remark(page)]).toEqual([[`code SCANNED ${vin}`], ""]);
  await scanAcross("remark", "vehicle");
  expect([await at(page, "line").count(), await remark(page)]).toEqual([1, vin]);
  await page.close();
});

test("a scanner may pause after its first key: the whole field counts", async () => {
  const page = await open(await browser.newPage());
  await at(page, "vehicle").locator("input").focus();
  await page.evaluate(async (code) => {
    const press = (key: string) =>
      document.activeElement!.dispatchEvent(
        new KeyboardEvent("keydown", { key, bubbles: true, cancelable: true }),
      );
    press(code[0]!);
    await new Promise((go) => setTimeout(go, 200));
    for (const key of [...code.slice(1), "Enter"]) press(key);
  }, vin);
  expect(await taken(page, 1)).toEqual([`code SCANNED ${vin}`]);
  await page.close();
});

test.each(["qrcode", "code39"] as const)(
  "a %s held before the camera is a scan, also without a connection",
  async (kind) => {
    const film = join(films, `${kind}.y4m`);
    await filmCode(film, kind, vin);
    const withCamera = await launch([
      "--use-fake-device-for-media-stream",
      "--use-fake-ui-for-media-stream",
      `--use-file-for-fake-video-capture=${film}`,
    ]);
    const page = await withCamera.newPage();
    const strangers = strangersAskedBy(page);
    await open(page);
    await page.locator('[data-camera="fetched"]').waitFor();
    await page.context().setOffline(true);
    await at(page, "driver").getByRole("button").click();
    expect(await taken(page, 1)).toEqual([`driver SCANNED ${vin}`]);
    expect(strangers).toEqual([]);
    await withCamera.close();
  },
);

test("a label beside what the camera shows is not taken, and the same one in its middle is", async () => {
  // The view shows the middle of a wide picture.
  const wide = { width: 1280, height: 480, fills: 0.25 };
  for (const [middle, isSeen] of [
    [0.1, false],
    [0.5, true],
  ] as const) {
    const film = join(films, `at ${middle}.y4m`);
    await filmCode(film, "qrcode", vin, { ...wide, middle });
    const withCamera = await launch([
      "--use-fake-device-for-media-stream",
      "--use-fake-ui-for-media-stream",
      `--use-file-for-fake-video-capture=${film}`,
    ]);
    const page = await open(await withCamera.newPage());
    await at(page, "driver").getByRole("button").click();
    if (isSeen) expect(await taken(page, 1)).toEqual([`driver SCANNED ${vin}`]);
    else {
      await page.locator("video").waitFor();
      await page.waitForFunction(() => document.querySelector("video")!.currentTime > 2);
      expect(await at(page, "camera-cancel").count()).toBe(1);
    }
    await withCamera.close();
  }
});

test("a camera that is given up submits nothing", async () => {
  const withCamera = await launch([
    "--use-fake-device-for-media-stream",
    "--use-fake-ui-for-media-stream",
  ]);
  const page = await open(await withCamera.newPage());
  await at(page, "vehicle").getByRole("button").click();
  await at(page, "camera-cancel").click();
  await page.getByText("Scan canceled").waitFor();
  expect(await at(page, "line").count()).toBe(0);
  await withCamera.close();
});

test("a tag is a scan", async () => {
  const page = await browser.newPage();
  // No browser on a desk reads tags: this one's reader has a tag held to it by the test.
  await page.addInitScript(() => {
    class Reader extends EventTarget {
      async scan() {
        const data = new TextEncoder().encode("BED-17");
        const message = { records: [{ recordType: "text", encoding: "utf-8", data }] };
        setTimeout(() => this.dispatchEvent(Object.assign(new Event("reading"), { message })), 50);
      }
    }
    Object.assign(globalThis, { NDEFReader: Reader });
  });
  await open(page);
  await at(page, "tags").click();
  expect(await taken(page, 1)).toEqual(["code SCANNED BED-17"]);
  await page.close();
});
