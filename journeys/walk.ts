// Whoever may do everything opens each menu entry of a build, and the pages of work behind some.
import type { Page } from "playwright-core";
import { at, choose, dialog, pullTrigger, signIn } from "./browser.ts";

async function beginWork(page: Page, password: string) {
  await signIn(page, "chief", password);
  await choose(page, "user-role", "ALL");
  await choose(page, "resource", "TEC-1");
  const next = at(page, "login-action");
  if (await next.count()) await next.click();
  await choose(page, "resource-position", "Lane A1");
  await at(page, "login-resource-action").click();
  await at(page, "engine-hours").locator("input").fill("1201");
  await at(page, "zib.save-engine-hours").click();
}

const menu = (page: Page) => dialog(page, "menu");
/** By whatever leads back from where the user is. */
async function openMenu(page: Page) {
  const ways = '[data-id="menu"]:visible, header [aria-label="Back"]:visible';
  while (!(await menu(page).count())) {
    if (await page.locator(".sheet:visible").count()) await page.keyboard.press("Escape");
    const way = page.locator(ways).last();
    const isMenu = (await way.getAttribute("data-id")) === "menu";
    await way.click();
    if (isMenu) await menu(page).waitFor();
  }
}

/** Nothing is on its way any more. */
const rest = (page: Page) =>
  page.waitForFunction(() => {
    const signs = document.querySelectorAll('.running, .late, [aria-busy="true"]');
    return ![...signs].some((sign) => sign.checkVisibility());
  });

const scanned = (code: string) => (page: Page) => pullTrigger(page, code);
const tapped =
  (title = "") =>
  (page: Page) =>
    page.locator(".list > .item:visible", { hasText: title }).first().click();

/** A position is chosen, a visit is tapped, a code is scanned: what the user then works with. */
const deeper: Record<string, (page: Page) => Promise<void>> = {
  "assigned-orders": tapped(),
  "current-deliveries": tapped("HH AK 2290"),
  "damage-capture": scanned("WTARV000000000003"),
  "load-cargo": scanned("TRL-1"),
  "load-verification": tapped("T9"),
  "receive-train": tapped("TR1"),
  "stock-check": scanned("WTARV000000000003"),
  "truck-loading": tapped("TK2"),
  "vin-information": scanned("WTARV000000000003"),
  receive_cargo: tapped("Lane B1"),
  async "create-position-scan"(page) {
    await choose(page, "start-position", "Lane A1");
    await at(page, "start-position-scan").click();
    await at(page, "scan-vin").waitFor();
  },
  async "tally-in-out"(page) {
    await at(page, "loading-direction").getByText("Loading", { exact: true }).click();
    await at(page, "transport-means").getByText("Vessel", { exact: true }).click();
    await at(page, "confirm").click();
    await at(page, "visit").click();
    await at(page, "tally-restrictions-save").click();
    await dialog(page, "tally-scan-outgoing-dialog").waitFor();
  },
};

/** From the sign-in through a share of the entries ("2 of 3"). `see` gets a name for each screen. */
export async function walk(
  page: Page,
  password: string,
  share: string,
  see: (screen: string) => Promise<void>,
) {
  const [which, shares] = share.split(" of ").map(Number) as [number, number];
  await at(page, "user-name").waitFor();
  await see("login");
  await beginWork(page, password);
  await openMenu(page);
  await see("menu");
  const entries = await menu(page)
    .locator("[data-id]")
    .evaluateAll((all: HTMLElement[]) => all.map(({ dataset }) => dataset["id"]!));
  // From the board of loading sites only the logout leads away.
  const [board, others] = [true, false].map((isBoard) =>
    entries.filter((id) => !/connection|logout/.test(id) && (id === "loadingsite") === isBoard),
  );
  const all = [...others!, ...board!];
  for (const id of all.filter((_, at) => at % shares === which - 1)) {
    await openMenu(page);
    await menu(page).locator(`[data-id="${id}"]`).click();
    await menu(page).waitFor({ state: "detached" });
    await rest(page);
    await see(id);
    if (!deeper[id]) continue;
    await deeper[id](page);
    await rest(page);
    await see(`${id}, at work`);
  }
}
