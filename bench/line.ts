/*
 * Times how a driver gets from the page's address to his first order, over a slow line and on a
 * slowed processor. Several sign-ins run at once, each with its own yard and browser context, and
 * the medians of three spans are shown. The pauses for typing and reading pass in real time, but
 * `order` adds up only the waits between them.
 */
import type { Locator } from "playwright-core";
import { at, choose, dialog, signIn } from "../journeys/browser.ts";
import { Handheld, slowdown, wait } from "./handheld.ts";
import { openYard, type Site } from "./site.ts";
import { heading, median, show } from "./table.ts";

const rounds = 3;

/** Milliseconds there and back, and bytes a second: the edge of a yard. */
const weakLine = { latency: 300, downloadThroughput: 50_000, uploadThroughput: 50_000 };

/** Milliseconds that a driver needs for his name and password, and to find his way on a new page. */
const typing = 5_000;
const reading = 2_000;

type Waits = Awaited<ReturnType<typeof signInOnWeakLine>>;
/** On a device that has nothing yet. */
async function signInOnWeakLine(site: Site) {
  const { address, close } = await openYard(site);
  const handheld = await Handheld.open(site.browser);
  const { page, session } = handheld;
  await session.send("Network.enable");
  // Set before `goto`, so that the very first file crosses the weak line too. At 50,000 bytes a
  // second, 500,000 bytes take at least ten seconds.
  await session.send("Network.emulateNetworkConditions", { offline: false, ...weakLine });
  await session.send("Emulation.setCPUThrottlingRate", { rate: slowdown });
  const begin = performance.now();
  // Moves on with each finished GET. Requests by other methods leave it alone and so don't stretch
  // `dialogs`.
  let lastFile = begin;
  page.on("requestfinished", (request) => {
    if (request.method() === "GET") lastFile = performance.now();
  });
  // Counts from its own call, after the tap is done; a sight that is already there adds next to
  // nothing.
  const waitFor = async (sight: Locator) => {
    const since = performance.now();
    await sight.waitFor();
    return performance.now() - since;
  };

  await page.goto(address);
  await at(page, "user-name").waitFor();
  const form = performance.now() - begin;
  await wait(typing);
  await signIn(page, "driver");
  let order = await waitFor(at(page, "resource"));
  await wait(reading);
  await choose(page, "resource", "TRK-1");
  await at(page, "login-action").click();
  order += await waitFor(at(page, "resource-position"));
  await wait(reading);
  await choose(page, "resource-position", "Lane A1");
  await at(page, "login-resource-action").click();
  order += await waitFor(dialog(page, "detailorderdialog").locator('[data-id="complete"]'));
  // Five seconds without a finished GET count as the end of loading. They are not in the result:
  // if the last file comes after 31 s, the loop ends at about 36 s and `dialogs` is still 31,000.
  while (performance.now() - lastFile < 5_000) await wait(500);
  await handheld.close();
  await close();
  return { form, order, dialogs: lastFile - begin };
}

export async function showLine(site: Site) {
  heading("A driver signs in on a weak line");
  // Side by side: nearly all of it is waiting.
  const times = await Promise.all(Array.from({ length: rounds }, () => signInOnWeakLine(site)));
  const showWait = (name: string, wait: keyof Waits, aim?: number) =>
    show({ name, value: median(times.map((time) => time[wait])), unit: "ms", aim });
  showWait("until the login form stands", "form");
  showWait("waits until the first order", "order", 4_000);
  showWait("until all dialogs are there", "dialogs", 40_000);
}
