import type { Page } from "playwright-core";
import { at, pullTrigger } from "../journeys/browser.ts";
import { vin } from "../yard/first/units.ts";
import { glance, type Handheld, type Time } from "./handheld.ts";
import { openDriver, openLane, openTally, type Site } from "./site.ts";
import { heading, showTimes } from "./table.ts";

const rounds = 12;
/** Milliseconds after the answer; and after the scan, when the device itself has to answer. */
const aim = 50;
const aimOffline = 100;
const keptCommands = 1_000;

async function showFinish(site: Site) {
  const { handheld, page, end } = await openDriver(site);
  const times: Time[] = [];
  // Each order is loaded, then unloaded.
  for (let round = 0; round < rounds; round++) {
    await handheld.pointAt(at(page, "complete"));
    await glance();
    times.push(await handheld.timeTo(".toast", handheld.tap, "finishOrder"));
  }
  await end();
  showTimes("an order is finished", times, aim);
}

/** Reads vehicle after vehicle. */
class Scanner {
  last = 1_000;
  constructor(
    readonly handheld: Handheld,
    /** Where the verdict stands. */
    readonly sight: string,
  ) {}
  scan = () => pullTrigger(this.handheld.page, vin(++this.last));

  async measure(answerTo?: string) {
    const times: Time[] = [];
    for (let round = 0; round < rounds; round++) {
      await glance();
      times.push(await this.handheld.timeTo(this.sight, this.scan, answerTo));
    }
    return times;
  }
}

async function showLane(site: Site) {
  const { handheld, page, end } = await openLane(site);
  const scanner = new Scanner(handheld, ".toast");
  showTimes("a vehicle has its slot", await scanner.measure("performOrderByType"), aim);
  await at(page, "finish-lane").click();
  await at(page, "online-switch").click();
  await at(page, "start-next-lane").click();
  showTimes("  without a connection", await scanner.measure(), aimOffline);
  await end();
}

async function showTally(site: Site) {
  const { handheld, page, end } = await openTally(site);
  const scanner = new Scanner(handheld, '[data-id="response-vin"]');
  showTimes("a vehicle is on board", await scanner.measure("handleOutgoingTallyScan"), aim);
  await at(page, "online-switch").click();
  showTimes("  without a connection", await scanner.measure(), aimOffline);
  await keepMore(page, scanner);
  showTimes("  with 1,000 commands kept", await scanner.measure(), aimOffline);
  await end();
}
async function keepMore(page: Page, scanner: Scanner) {
  const verdict = at(page, "response-vin");
  for (let kept = rounds; kept < keptCommands; kept++) {
    await scanner.scan();
    await verdict.filter({ hasText: vin(scanner.last) }).waitFor();
  }
}

export async function showVerdicts(site: Site) {
  heading("From the answer to the verdict; without a connection, from the scan");
  await showFinish(site);
  await showLane(site);
  await showTally(site);
}
