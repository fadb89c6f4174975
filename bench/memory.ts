/*
 * Shows how much heap the driver's page holds after 20 and after 200 dialogs, opened in one and
 * the same session. The collector runs before each reading, so the difference between the two is
 * what the page still refers to.
 */
import { at } from "../journeys/browser.ts";
import type { Handheld } from "./handheld.ts";
import { openDriver, type Site } from "./site.ts";
import { heading, show } from "./table.ts";

/** Megabytes that are in use when nobody waits for the collector. */
async function memoryOf({ session }: Handheld) {
  await session.send("HeapProfiler.collectGarbage");
  const { usedSize } = await session.send("Runtime.getHeapUsage");
  return usedSize / 1_000_000;
}

export async function showMemory(site: Site) {
  heading("Memory of the page");
  const { handheld, page, end } = await openDriver(site);
  const row = page.locator('[data-dialog="assignedordersdialog"] .item');
  let opened = 0;
  /** Each dialog closes the one before. */
  async function openUntil(count: number) {
    // Each turn opens two dialogs, the list and an order. `opened` outlives the call, so the
    // second one goes on from 20 and takes 90 turns.
    for (; opened < count; opened += 2) {
      await at(page, "menu").click();
      await at(page, "assigned-orders").click();
      // `opened` is even here, so the rows 0, 2, 4 and 6 are taken in turn.
      await row.nth(opened % 8).click();
      await page.locator('[data-dialog="detailorderdialog"]').waitFor();
    }
    return memoryOf(handheld);
  }
  for (const count of [20, 200])
    show({ name: `after ${count} dialogs`, value: await openUntil(count), unit: "MB" });
  await end();
}
