import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Browser } from "playwright-core";
import { build } from "vite";
import { at, dialog, phone, pullTrigger, signIn } from "../journeys/browser.ts";
import { enlarge } from "../yard/first/large.ts";
import { vin } from "../yard/first/units.ts";
import { serve } from "../yard/serve.ts";
import { Yard } from "../yard/yard.ts";

const rounds = 9;
const vehicles = 2_000;
const keptCommands = 1_000;

declare global {
  interface Window {
    verdictOn?: (vin: string, from: "scan" | "answer") => Promise<number>;
  }
}

/** Runs in the page. */
function watch() {
  const since = { scan: 0, answer: 0 };
  const note = ({ timeStamp }: Event) => {
    since.scan = timeStamp;
  };
  addEventListener("keydown", note, { capture: true });
  const { send } = XMLHttpRequest.prototype;
  XMLHttpRequest.prototype.send = function (body) {
    if (String(body).includes('"handleOutgoingTallyScan"'))
      this.addEventListener("load", ({ timeStamp }) => {
        since.answer = timeStamp;
      });
    send.call(this, body);
  };
  window.verdictOn = (vin, from) =>
    new Promise((done) => {
      const observer = new MutationObserver(() => {
        const shown = document.querySelector('[data-id="response-vin"]')?.textContent;
        if (!shown?.includes(vin)) return;
        observer.disconnect();
        const tell = () => done(performance.now() - since[from]);
        // The frame has been painted, and what the app does then has not begun.
        requestAnimationFrame(() => scheduler.postTask(tell, { priority: "user-blocking" }));
      });
      observer.observe(document, { subtree: true, childList: true, characterData: true });
    });
}

/** A checker on board of a vessel that is to take 2,000 vehicles. */
async function openTally(browser: Browser, pages: string) {
  const yard = new Yard({ password: "secret", change: enlarge });
  yard.change(({ featureFlags, visits }) => {
    featureFlags.YMT.push("OFFLINETALLYOUTGOING");
    visits[0]!.loads = Array.from({ length: vehicles }, (_, index) => vin(1_000 + index));
  });
  const { url, close } = await serve({ port: 0, pages, yard, isQuiet: true });
  const page = await browser.newPage({ viewport: phone });
  await page.addInitScript(watch);
  await page.goto(`${url}/phone.html`);
  await signIn(page, "checker");
  await at(page, "login-action").click();
  await at(page, "tally-in-out").click();
  await at(page, "loading-direction").getByText("Loading", { exact: true }).click();
  await at(page, "transport-means").getByText("Vessel", { exact: true }).click();
  await at(page, "confirm").click();
  await at(page, "visit").click();
  await at(page, "tally-restrictions-save").click();
  await dialog(page, "tally-scan-outgoing-dialog").waitFor();
  return { page, close };
}

/** Milliseconds until the verdict on a vehicle can be read. */
export async function measureTally(browser: Browser, slowdown: number) {
  const pages = await mkdtemp(join(tmpdir(), "tally-"));
  await build({ logLevel: "error", build: { outDir: pages, emptyOutDir: true } });
  const { page, close } = await openTally(browser, pages);
  const session = await page.context().newCDPSession(page);
  const slowDown = (rate: number) => session.send("Emulation.setCPUThrottlingRate", { rate });
  let next = 1_000;
  async function measure(from: "scan" | "answer") {
    const times: number[] = [];
    await slowDown(slowdown);
    for (let round = 0; round < rounds; round++) {
      await page.waitForTimeout(500);
      const code = vin(next++);
      const time = page.evaluate(([one, start]) => window.verdictOn!(one, start), [
        code,
        from,
      ] as const);
      await pullTrigger(page, code);
      times.push(await time);
    }
    await slowDown(1);
    return times;
  }

  const answered = await measure("answer");
  await at(page, "online-switch").click();
  const offline = await measure("scan");
  for (let kept = rounds; kept < keptCommands; kept++) {
    const code = vin(next++);
    await pullTrigger(page, code);
    await at(page, "response-vin").filter({ hasText: code }).waitFor();
  }
  const withKept = await measure("scan");
  await page.close();
  await close();
  await rm(pages, { recursive: true });
  return { answered, offline, withKept };
}
