/*
 * Times a list of 500 rows in the app and on a bare page made of the same elements: to its first
 * picture, and from a key in the search field to its effect. Each round opens the list on both,
 * types into both and closes it in the app; the bare page goes back at the next `measure`.
 */
import { at, serveTestPage } from "../journeys/browser.ts";
import { TapTwice } from "./bare.ts";
import { Handheld, type Time } from "./handheld.ts";
import type { Site } from "./site.ts";
import { heading, showPair } from "./table.ts";

const rounds = 8;
/** Each key leaves another row at the top. */
const keys = "943";
const rows = '[data-dialog="rows"] .list';

/** Runs in the page. */
function filterByHand(list: string) {
  const all = [...document.querySelectorAll(`${list} > *`)];
  // Texts are read once, before typing, so that a key costs only the comparison and the exchange
  // of rows.
  const texts = new Map(all.map((row) => [row, row.textContent]));
  const input = document.querySelector("input")!;
  input.addEventListener("input", () => {
    const left = all.filter((row) => texts.get(row)!.includes(input.value));
    document.querySelector(list)!.replaceChildren(...left);
  });
}

/** From each key to what it leaves of the rows. */
async function type(handheld: Handheld) {
  const { keyboard } = handheld.page;
  await handheld.page.locator("input").focus();
  const times: Time[] = [];
  for (const key of keys)
    times.push(await handheld.timeTo(`${rows} > :first-child`, () => keyboard.press(key)));
  return times;
}

export async function showRows({ browser }: Site) {
  heading("A list of 500 rows, beside a bare page that makes all of them at once");
  const site = await serveTestPage("bench/rows.html");
  const handheld = await Handheld.open(browser);
  const { page } = handheld;
  await page.goto(site.url);
  const list = new TapTwice(
    handheld,
    () => at(page, "open"),
    `${rows} > *`,
    `${rows} > :nth-child(500)`,
  );
  const filter: { app: Time[]; bare: Time[] } = { app: [], bare: [] };
  // Nine passes give eight times for the opening, as the first only makes the bare page, but 9 × 3
  // = 27 for the keys on each side.
  for (let round = 0; round <= rounds; round++) {
    await list.measure();
    await page.locator(list.last).waitFor();
    const bare = list.barePage!;
    // Needed in each round: the bare page makes its elements anew whenever the list is opened, and
    // the input that had the listener is gone.
    await bare.page.evaluate(filterByHand, rows);
    filter.app.push(...(await type(handheld)));
    filter.bare.push(...(await type(bare)));
    await page.locator('[data-dialog="rows"] header button').first().click();
  }
  showPair("to their first picture", list);
  showPair("a key above them to its effect", filter);
  await list.barePage!.close();
  await handheld.close();
  await site.close();
}
