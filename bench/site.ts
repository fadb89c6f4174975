import type { Browser } from "playwright-core";
import { at, choose, dialog, signIn, tap } from "../journeys/browser.ts";
import { enlarge } from "../yard/first/large.ts";
import { vin } from "../yard/first/units.ts";
import { serve } from "../yard/serve.ts";
import { Yard } from "../yard/yard.ts";
import { Handheld, wait } from "./handheld.ts";

/** Where the built pages are, and what opens them. */
export interface Site {
  browser: Browser;
  pages: string;
}

const vehiclesForVessel = 2_000;

/** A yard of the size of a real one, and the address of the phone's page. */
export async function openYard({ pages }: Site) {
  const yard = new Yard({ password: "secret", change: enlarge });
  yard.change(({ roles, featureFlags, visits }) => {
    const driver = roles.find(({ code }) => code === "DRIVER")!;
    driver.roleAccessItems.push({ key: "ZIB.LOADINGSITE_ORDERS" });
    featureFlags.YMT.push(
      "OFFLINETALLYOUTGOING",
      "MULTIPLEBLOCKSELECTIONFORPOSITIONSCAN", // whatever stands in its slot is inspected with the scan
    );
    visits[0]!.loads = Array.from({ length: vehiclesForVessel }, (_, index) => vin(1_000 + index));
  });
  const { url, close } = await serve({ port: 0, pages, quality: 9, yard, isQuiet: true });
  return { address: `${url}/phone.html`, close };
}

async function openPhone(site: Site, user: string) {
  const { address, close } = await openYard(site);
  const handheld = await Handheld.open(site.browser);
  const { page } = handheld;
  await page.goto(address);
  await signIn(page, user);
  const end = async () => {
    await handheld.close();
    await close();
  };
  return { handheld, page, end };
}

/** The dialogs come while nothing else is to do. */
async function allFetched({ page }: Handheld) {
  const count = () => page.evaluate(() => performance.getEntriesByType("resource").length);
  for (let last = 0, now = await count(); now > last; last = now, now = await count())
    await wait(1000);
}

/** A driver before the first of his ten orders; the yard has 5,000. */
export async function openDriver(site: Site) {
  const phone = await openPhone(site, "driver");
  const { page, handheld } = phone;
  await choose(page, "resource", "TRK-1");
  await tap(page, "login-action");
  await choose(page, "resource-position", "Lane A1");
  await tap(page, "login-resource-action");
  await dialog(page, "detailorderdialog").locator('[data-id="complete"]').waitFor();
  await allFetched(handheld);
  return phone;
}

/** A checker before the first slot of a lane, in a block of 5,000 vehicles. */
export async function openLane(site: Site) {
  const phone = await openPhone(site, "checker");
  const { page, handheld } = phone;
  await tap(page, "login-action");
  await tap(page, "create-position-scan_with_damage");
  await page.getByText("C", { exact: true }).last().click();
  await tap(page, "next-button");
  await choose(page, "select-blocks", "C");
  await choose(page, "start-position", "Lane C1");
  await tap(page, "start-position-scan");
  await at(page, "position-scan-info").waitFor();
  await allFetched(handheld);
  return phone;
}

/** A checker on board of a vessel that is to take 2,000 vehicles. */
export async function openTally(site: Site) {
  const phone = await openPhone(site, "checker");
  const { page, handheld } = phone;
  await tap(page, "login-action");
  await tap(page, "tally-in-out");
  await at(page, "loading-direction").getByText("Loading", { exact: true }).click();
  await at(page, "transport-means").getByText("Vessel", { exact: true }).click();
  await tap(page, "confirm");
  await tap(page, "visit");
  await tap(page, "tally-restrictions-save");
  await dialog(page, "tally-scan-outgoing-dialog").waitFor();
  await allFetched(handheld);
  return phone;
}
