import type { Browser, Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { launch, serveTestPage, strangersAskedBy } from "./browser.ts";

let site: Awaited<ReturnType<typeof serveTestPage>>;
let browser: Browser;
beforeAll(async () => {
  [site, browser] = await Promise.all([serveTestPage("gallery.html"), launch()]);
});
afterAll(async () => {
  await Promise.all([browser?.close(), site?.close()]);
});

async function open(name: string, size = { width: 360, height: 740 }) {
  const page = await browser.newPage({ viewport: size, hasTouch: true });
  const errors: string[] = [];
  page.on("pageerror", ({ message }) => errors.push(message));
  page.on("console", (line) => line.type() === "error" && errors.push(line.text()));
  await page.goto(`${site.url}#${name}`);
  await page.locator(`[data-dialog="gallery-${name}"]`).waitFor();
  return { page, errors };
}
const at = (page: Page, id: string) => page.locator(`[data-id="${id}"]:visible`);
const toast = (page: Page) => page.locator(".toast b").last().textContent();

const pages = [
  "frame",
  "buttons",
  "inputs",
  "choices",
  "scans",
  "lists",
  "display",
  "pictures",
  "containers",
  "words",
];
test.each(pages)("%s: drawn without an error, and nothing runs over the edge", async (name) => {
  const { page, errors } = await open(name);
  const strangers = strangersAskedBy(page);
  for (const width of [360, 412, 1280]) {
    await page.setViewportSize({ width, height: 800 });
    const clipped = await page.evaluate(() =>
      [...document.querySelectorAll("main *")]
        .filter((element) => !element.closest(".tabs, .map, .photo, canvas, svg"))
        .filter((element) => {
          const frame = element.closest(".card, .panel, .list") ?? document.body;
          const { right } = element.getBoundingClientRect();
          return right > frame.getBoundingClientRect().right + 1;
        })
        .map((element) => element.className || element.tagName),
    );
    expect({ width, clipped }).toEqual({ width, clipped: [] });
  }
  expect({ errors, strangers }).toEqual({ errors: [], strangers: [] });
  await page.close();
});

test("every way out of a popover runs one branch, and gives the focus back", async () => {
  const { page } = await open("frame");
  const ways: [string, () => Promise<unknown>, string][] = [
    ["tap beside it", () => page.mouse.click(180, 40), "Dismissed"],
    ["Escape", () => page.keyboard.press("Escape"), "Dismissed"],
    [
      "Enter in its form",
      async () => {
        await at(page, "reason-text").locator("input").fill("No key");
        await page.keyboard.press("Enter");
      },
      "Confirmed",
    ],
  ];
  for (const [way, leave, said] of ways) {
    await at(page, "popover").click();
    const popover = page.locator('[data-dialog="reason"]');
    await popover.waitFor();
    await leave();
    await popover.waitFor({ state: "detached" });
    expect([way, await toast(page)]).toEqual([way, said]);
    const focused = await page.evaluate(
      () => (document.activeElement as HTMLElement).dataset["id"],
    );
    expect([way, focused]).toEqual([way, "popover"]);
    await page.locator(".toast").last().click();
  }
  await page.close();
});

test("a missing entry is marked when the form is sent, and a toast covers neither the way nor the bar", async () => {
  const { page } = await open("frame");
  await at(page, "dialog-with-everything").click();
  await at(page, "finish").click();
  await expect.poll(() => at(page, "remark").locator("em").textContent()).toBe("Required");
  await at(page, "remark").locator("input").fill("Key on the dashboard");
  await at(page, "finish").click();
  expect(await toast(page)).toBe("Order finished");
  const [way, told, bar] = await Promise.all(
    [".ribbon", ".toast", ".bar"].map((part) => page.locator(`${part}:visible`).boundingBox()),
  );
  expect(told!.y + told!.height).toBeLessThanOrEqual(way!.y);
  expect(way!.y).toBeLessThan(bar!.y);
  await page.close();
});

test("a context menu opens by its button, and its entry runs once it has gone", async () => {
  const { page } = await open("frame");
  await at(page, "dialog-with-everything").click();
  await page.getByRole("button", { name: "More" }).click();
  await at(page, "change-position").click();
  expect(await toast(page)).toBe("Changed");
  expect(await page.locator("dialog").count()).toBe(0);
  expect(await page.locator(".running").count()).toBe(0);
  await page.getByRole("button", { name: "More" }).click();
  await at(page, "print").click();
  await page.locator(".running").waitFor(); // its answer is late, and no button is left to say so
  await page.close();
});

test("the way back finds the list where it was left", async () => {
  const { page } = await open("frame");
  const body = page.locator("main:visible");
  await body.evaluate((element) => element.scrollTo(0, 200));
  await at(page, "modal-dialog").dispatchEvent("click"); // without scrolling to it
  await page.getByRole("button", { name: "Cancel", exact: true }).click();
  expect(await body.evaluate((element) => element.scrollTop)).toBe(200);
  await page.close();
});

test.each([
  ["ltr", ["A12-7", "R03-2"]],
  ["rtl", ["R03-2", "A12-7"]],
])("%s: a way begins where people begin to read", async (direction, fromTheLeft) => {
  const page = await browser.newPage();
  await page.goto(`${site.url}?dir=${direction}#frame`);
  await at(page, "dialog-with-everything").click();
  const places = await page.locator(".ribbon:visible .way code").evaluateAll((codes) =>
    codes
      .map((code) => ({ left: code.getBoundingClientRect().left, name: code.textContent }))
      .sort((one, other) => one.left - other.left)
      .map(({ name }) => name),
  );
  expect(places).toEqual(fromTheLeft);
  await page.close();
});

test("a tick beside a tap of its own has room for a glove", async () => {
  const { page } = await open("lists");
  const tick = page.getByRole("radio", { name: "VKTAEGAG1WM045036" });
  await tick.scrollIntoViewIfNeeded();
  const { x, y } = (await tick.boundingBox())!;
  await page.waitForTimeout(500); // he reads it
  await page.mouse.click(x - 8, y - 8);
  expect(await tick.isChecked()).toBe(true);
  await page.close();
});

test("rows are put in order by dragging, by two taps and by keys", async () => {
  const { page } = await open("lists");
  const list = at(page, "wagons");
  const order = () =>
    list.locator(".item b b").evaluateAll((codes) => codes.map((code) => code.textContent));
  const grip = (row: number) => list.getByRole("button", { name: "Move" }).nth(row);
  const [a, b, c] = (await order()) as [string, string, string];
  await grip(0).scrollIntoViewIfNeeded();
  await grip(0).press("ArrowDown");
  expect(await order()).toEqual([b, a, c]);
  await grip(2).click();
  await grip(0).click();
  expect(await order()).toEqual([c, b, a]);
  const [from, to] = [(await grip(0).boundingBox())!, (await grip(1).boundingBox())!];
  await page.mouse.move(from.x + 20, from.y + 20);
  await page.mouse.down();
  await page.mouse.move(to.x + 20, to.y + 20, { steps: 5 });
  await page.mouse.up();
  expect(await order()).toEqual([b, c, a]);
  await page.close();
});

test("a paper opens as pictures of its pages", async () => {
  const { page, errors } = await open("display");
  await at(page, "pdf").click();
  const paper = page.locator('[data-dialog="enlarged"] canvas');
  await paper.waitFor();
  const hasInk = () =>
    paper.evaluate((canvas: HTMLCanvasElement) => {
      const { data } = canvas.getContext("2d")!.getImageData(0, 0, canvas.width, canvas.height);
      return data.some((value, index) => index % 4 === 0 && value < 100 && data[index + 3]! > 0);
    });
  await expect.poll(hasInk).toBe(true);
  expect(errors).toEqual([]);
  await page.close();
});
