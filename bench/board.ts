/*
 * Times how the overview of deliveries opens on a tablet, in the app and on a bare page, and how
 * long a changed delivery takes to show. Each round opens it from the home screen, asks for the
 * deliveries again, releases the held answer with a key and goes home.
 */
import { at, serveTestPage, tablet } from "../journeys/browser.ts";
import { TapTwice } from "./bare.ts";
import { glance, Handheld, type Time } from "./handheld.ts";
import type { Site } from "./site.ts";
import { heading, showPair, showTimes } from "./table.ts";

const rounds = 7;
const trucks = ".slot b";

export async function showBoard({ browser }: Site) {
  heading("The tablet's overview of 300 deliveries, beside a bare page");
  const site = await serveTestPage("bench/board.html");
  const handheld = await Handheld.open(browser, { viewport: tablet });
  const { page } = handheld;
  await page.goto(site.url);
  const overview = new TapTwice(handheld, () => at(page, "open"), trucks, '[data-id="E60"]');
  const changes: Time[] = [];
  // Eight passes give seven times for the opening, as the first `measure` only makes the bare
  // page. `changes` gets a time in each of the eight.
  for (let round = 0; round <= rounds; round++) {
    await overview.measure();
    await page.locator(overview.last).waitFor();
    await at(page, "refresh").click();
    await glance();
    changes.push(await handheld.timeTo(trucks, () => page.keyboard.press("a"))); // the answer
    await page.keyboard.press("h"); // home
  }
  showPair("to its first picture", overview, 1.5);
  showTimes("one of them changes", changes, 100);
  await overview.barePage!.close();
  await handheld.close();
  await site.close();
}
