import { Handheld, type Time } from "./handheld.ts";
import { openYard, type Site } from "./site.ts";
import { heading, show, showTimes } from "./table.ts";

const rounds = 7;

/** Runs in the page, before anything else does. */
function awaitForm() {
  performance.mark("start");
  const observer = new MutationObserver(() => {
    if (!document.querySelector('[data-id="user-name"]')) return;
    observer.disconnect();
    performance.mark("seen");
    window.tellBench("seen");
  });
  observer.observe(document, { subtree: true, childList: true });
}
/** Runs in the page. What is fetched later delays nobody. */
function bytesBeforeForm() {
  const [form] = performance.getEntriesByName("seen");
  const files = performance.getEntriesByType("resource") as PerformanceResourceTiming[];
  return files
    .filter(({ name, startTime }) => startTime < form!.startTime && /\.(js|css)$/.test(name))
    .filter(({ name }) => !name.includes("/en-")) // texts
    .reduce((sum, { encodedBodySize }) => sum + encodedBodySize, 0);
}

/** From the first byte to the login form, on a device that has nothing yet. */
export async function showStart(site: Site) {
  heading("Start of the phone's page");
  const { address, close } = await openYard(site);
  const times: Time[] = [];
  let code = 0;
  for (let round = 0; round < rounds; round++) {
    const handheld = await Handheld.open(site.browser);
    const { page } = handheld;
    await page.addInitScript(awaitForm);
    times.push(await handheld.timeFrom("start", () => page.goto(address, { waitUntil: "commit" })));
    code = await page.evaluate(bytesBeforeForm);
    await handheld.close();
  }
  await close();
  show({ name: "code before the login form", value: code / 1000, unit: "KB" });
  showTimes("until the login form stands", times);
}
