import type { Browser } from "playwright-core";
import { at, serveTestPage, tablet } from "../journeys/browser.ts";
import { glance } from "./start.ts";

/** Milliseconds until a dispatcher sees it on his tablet: 60 loading sites, 300 deliveries. */
export interface BoardTimes {
  /** From the tap to the first trucks. */
  overview: number;
  /** The same elements with the DOM alone. */
  bare: number;
  /** From an answer in which one truck has changed. */
  update: number;
}

export async function openBoard(browser: Browser, slowdown: number) {
  const site = await serveTestPage("bench/board.html");
  const page = await browser.newPage({ viewport: tablet });
  await page.goto(site.url);
  const session = await page.context().newCDPSession(page);
  await session.send("Emulation.setCPUThrottlingRate", { rate: slowdown });

  const press = async (key: string) => {
    await glance(page);
    await page.keyboard.press(key);
  };
  async function timeOf(key: string) {
    await page.evaluate(() => {
      window.truckSeen = undefined;
    });
    await press(key);
    const handle = await page.waitForFunction(() => window.truckSeen);
    return (await handle.jsonValue()) as number;
  }
  async function measure(): Promise<BoardTimes> {
    const overview = await timeOf("o");
    await at(page, "E60").waitFor();
    await at(page, "refresh").click();
    const update = await timeOf("u");
    await press("l");
    const bare = await timeOf("b");
    await press("t");
    return { overview, bare, update };
  }
  return { measure, close: site.close };
}
