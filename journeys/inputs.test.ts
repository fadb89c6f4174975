import type { Browser, Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { launch, serveTestPage } from "./browser.ts";

let site: Awaited<ReturnType<typeof serveTestPage>>;
let browser: Browser;
beforeAll(async () => {
  [site, browser] = await Promise.all([serveTestPage("journeys/inputs.html"), launch()]);
});
afterAll(async () => {
  await Promise.all([browser?.close(), site?.close()]);
});

const at = (page: Page, id: string) => page.locator(`[data-id="${id}"]`);
const boxIn = (page: Page, id: string) => at(page, id).locator("input").first();
async function open() {
  const page = await browser.newPage({ viewport: { width: 360, height: 740 } });
  await page.goto(site.url);
  await at(page, "scan").waitFor();
  return page;
}
/** Until the dialog has been built anew. */
async function rebuilt(page: Page, times = 1) {
  const builds = at(page, "tick").locator("output");
  const before = Number(await builds.textContent());
  await builds.getByText(String(before + times), { exact: true }).waitFor();
}
const focused = (page: Page) =>
  page.evaluate(() => document.activeElement?.closest<HTMLElement>("[data-id]")?.dataset["id"]);

test("what is being typed, its caret and ticks survive a dialog that is built anew", async () => {
  const page = await open();
  const remark = boxIn(page, "remark");
  await remark.pressSequentially("Key on dashboard");
  await remark.evaluate((box: HTMLInputElement) => box.setSelectionRange(7, 7));
  await at(page, "ticks").getByText("Y").click();
  await remark.focus();
  await rebuilt(page);
  await page.keyboard.type("the ");
  expect(await remark.inputValue()).toBe("Key on the dashboard");
  expect(await at(page, "ticks").locator("input").nth(1).isChecked()).toBe(true);

  const height = boxIn(page, "height");
  await height.pressSequentially("4x,");
  await rebuilt(page);
  await height.pressSequentially("255");
  expect([await height.inputValue(), await focused(page)]).toEqual(["4,25", "height"]);
  await page.close();
});

test("a question about photos leaves the keys to what is being typed, also when it has been answered", async () => {
  const page = await open();
  const remark = boxIn(page, "remark");
  await remark.pressSequentially("No key in it", { delay: 100 });
  const no = at(page, "confirmation-no");
  expect([await remark.inputValue(), await no.isVisible()]).toEqual(["No key in it", true]);
  await no.click();
  await no.waitFor({ state: "detached" });
  await expect.poll(() => focused(page)).toBe("remark");
  await page.close();
});

test("a scan field that keeps the focus has it again after a popover and on return", async () => {
  const page = await open();
  const seen = [await focused(page)];
  await at(page, "ask").click();
  await boxIn(page, "answer").fill("yes");
  await at(page, "close").click();
  await at(page, "question").waitFor({ state: "detached" });
  await expect.poll(() => focused(page)).toBe("scan");
  await at(page, "leave").click();
  await at(page, "return").click();
  await expect.poll(() => focused(page)).toBe("scan");
  await boxIn(page, "scan").pressSequentially("A1");
  await page.keyboard.press("Enter");
  seen.push(await focused(page));
  expect([seen, await boxIn(page, "scan").inputValue()]).toEqual([["scan", "scan"], ""]);
  await page.close();
});

test("an open sheet keeps its search and place while new items come in", async () => {
  const page = await open();
  await at(page, "lane").getByRole("button").click();
  const sheet = page.locator('[data-dialog="lane-sheet"]');
  const search = sheet.locator("input[type=search]");
  await search.pressSequentially("a2");
  const before = await sheet.getByRole("radio").count();
  await page.waitForTimeout(1500);
  await search.pressSequentially("1");
  expect([before > 1, await sheet.getByRole("radio").count()]).toEqual([true, 1]);
  await sheet.getByText("A21").click();
  await sheet.waitFor({ state: "detached" });
  await at(page, "lane").getByText("A21").waitFor();
  await page.close();
});

test("a signature is kept through a rebuild and a turned device, and can be cleared", async () => {
  const page = await open();
  const canvas = at(page, "pad").locator("canvas");
  const inkOn = () =>
    canvas.evaluate((element: HTMLCanvasElement) => {
      const { data } = element.getContext("2d")!.getImageData(0, 0, element.width, element.height);
      return data.some((part) => part > 0);
    });
  await canvas.scrollIntoViewIfNeeded();
  const { x, y } = (await canvas.boundingBox())!;
  await page.mouse.move(x + 40, y + 40);
  await page.mouse.down();
  await page.mouse.move(x + 160, y + 90, { steps: 8 });
  await page.mouse.up();
  const clear = at(page, "pad").getByRole("button");
  await clear.waitFor();
  await page.setViewportSize({ width: 740, height: 360 });
  await rebuilt(page);
  expect(await inkOn()).toBe(true);
  await clear.click();
  await clear.waitFor({ state: "detached" });
  expect(await inkOn()).toBe(false);
  await page.close();
});

test("a photo is scaled down before it is kept", async () => {
  const page = await open();
  const picture = await page.evaluate(() => {
    const canvas = document.createElement("canvas");
    canvas.width = 4000;
    canvas.height = 3000;
    return canvas.toDataURL("image/png").split(",")[1]!;
  });
  const [chooser] = await Promise.all([
    page.waitForEvent("filechooser"),
    at(page, "photos-add").click(),
  ]);
  await chooser.setFiles({
    name: "car.png",
    mimeType: "image/png",
    buffer: Buffer.from(picture, "base64"),
  });
  const photo = at(page, "photos-further").locator("img");
  await photo.waitFor();
  const size = await photo.evaluate((image: HTMLImageElement) => [
    image.naturalWidth,
    image.naturalHeight,
    image.src.slice(0, 15),
  ]);
  expect(size).toEqual([1600, 1200, "data:image/jpeg"]);
  await page.close();
});
