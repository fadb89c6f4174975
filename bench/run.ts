import type { Browser, Page } from "playwright-core";
import { launch, serveTestPage } from "../journeys/browser.ts";
import { type BoardTimes, openBoard } from "./board.ts";
import { type OrderTimes, openOrders } from "./orders.ts";
import { openPhone, type Start } from "./start.ts";
import { measureTally } from "./tally.ts";

/** A handheld is about six times slower than a desktop. */
const slowdown = 6;
const rounds = 7;

const median = (numbers: readonly number[]) =>
  numbers.toSorted((one, other) => one - other)[Math.floor(numbers.length / 2)]!;

async function painted(page: Page) {
  const handle = await page.waitForFunction(() => window.painted);
  const time = (await handle.jsonValue()) as number;
  await page.evaluate(() => {
    window.painted = undefined;
  });
  return time;
}

/** To the first picture of the rows, and from a key to the filtered list. */
async function measure(browser: Browser, url: string) {
  const page = await browser.newPage({ viewport: { width: 360, height: 740 } });
  const session = await page.context().newCDPSession(page);
  await session.send("Emulation.setCPUThrottlingRate", { rate: slowdown });
  await page.goto(url);
  const rows = await painted(page);
  const complete = await page.waitForFunction(() => window.complete);
  const all = (await complete.jsonValue()) as number;
  await page.locator("input").focus();
  const keys: number[] = [];
  for (const key of "045") {
    await page.keyboard.press(key);
    keys.push(await painted(page));
  }
  await page.close();
  return { rows, all, key: Math.max(...keys) };
}

async function showStart(browser: Browser) {
  const phone = await openPhone(browser, slowdown);
  const starts: Start[] = [];
  for (let round = 0; round < rounds; round++) starts.push(await phone.measure());
  await phone.close();
  const middle = (part: keyof Start) => median(starts.map((start) => start[part]));
  console.log(`code before the login form         ${(middle("code") / 1000).toFixed(1)} KB`);
  console.log(`start to login form                ${middle("form").toFixed(0)} ms`);
  console.log(`tap to next dialog                 ${middle("tap").toFixed(0)} ms`);
}

async function showOrders(browser: Browser) {
  const orders = await openOrders(browser, slowdown);
  const times: OrderTimes[] = [];
  for (let round = 0; round < rounds; round++) times.push(await orders.measure());
  await orders.close();
  const middle = (part: keyof OrderTimes) => median(times.map((time) => time[part])).toFixed(0);
  console.log(`tap to the driver's orders         ${middle("list")} ms`);
  console.log(`tap to one of them                 ${middle("detail")} ms`);
  console.log(`answer to "finished"               ${middle("finish")} ms`);
}

async function showBoard(browser: Browser) {
  const board = await openBoard(browser, slowdown);
  const times: BoardTimes[] = [];
  for (let round = 0; round < rounds; round++) times.push(await board.measure());
  await board.close();
  const ratio = median(times.map(({ overview, bare }) => overview / bare));
  const update = median(times.map((time) => time.update));
  console.log(`overview of 300 deliveries         ${ratio.toFixed(2)}   (at most 1.5)`);
  console.log(`one of them changes                ${update.toFixed(0)} ms   (at most 100)`);
}

async function showTally(browser: Browser) {
  const { answered, offline, withKept } = await measureTally(browser, slowdown);
  const show = (name: string, times: readonly number[], aim: number) =>
    console.log(`${name.padEnd(34)} ${median(times).toFixed(0)} ms   (at most ${aim})`);
  show("answer to the verdict of the tally", answered, 50);
  show("scan to it without a connection", offline, 100);
  show("with 1,000 commands kept", withKept, 100);
}

export async function run() {
  const sites = await Promise.all(["bench/rows.html", "bench/bare.html"].map(serveTestPage));
  const browser = await launch();
  const [app, bare] = sites.map(
    (site) => ({ url: site.url, rows: [], all: [], key: [] }) as Measured,
  );
  for (let round = 0; round < rounds; round++)
    for (const one of [app!, bare!]) {
      const { rows, all, key } = await measure(browser, one.url);
      one.rows.push(rows);
      one.all.push(all);
      one.key.push(key);
    }
  await Promise.all(sites.map((site) => site.close()));
  const show = (name: string, part: "rows" | "all" | "key") => {
    const [ours, theirs] = [median(app![part]), median(bare![part])];
    const times = `${ours.toFixed(0)} ms, with the DOM alone ${theirs.toFixed(0)} ms`;
    console.log(`${name.padEnd(34)} ${(ours / theirs).toFixed(2)}   (${times})`);
  };
  console.log(`Median of ${rounds}, on a processor slowed ${slowdown} times\n`);
  show("500 rows to the first picture", "rows");
  show("until the last of them stands", "all");
  show("a key above them to its effect", "key");
  await showStart(browser);
  await showOrders(browser);
  await showBoard(browser);
  await showTally(browser);
  await browser.close();
}
interface Measured {
  url: string;
  rows: number[];
  all: number[];
  key: number[];
}
