import { at } from "../journeys/browser.ts";
import { TapTwice } from "./bare.ts";
import { openDriver, type Site } from "./site.ts";
import { heading, showPair } from "./table.ts";

const rounds = 16;
const inFront = (dialog: string, rest: string) => `[data-dialog="${dialog}"]:not([hidden]) ${rest}`;

export async function showTaps(site: Site) {
  heading("From a tap to its picture, beside a bare page with the same elements");
  const { handheld, page, end } = await openDriver(site);
  const row = inFront("assignedordersdialog", '[data-id="assignedorderslist"] button');
  const taps = {
    "to the driver's orders": new TapTwice(handheld, () => at(page, "assigned-orders"), row),
    "to one of them": new TapTwice(
      handheld,
      () => page.locator(row).nth(3),
      inFront("detailorderdialog", '[data-id="order-type"]'),
    ),
    "to the next dialog": new TapTwice(
      handheld,
      () => at(page, "call-contact"),
      inFront("call-contact-dialog", "[data-id]"),
    ),
  };
  const openMenu = async () => {
    await handheld.pointAt(at(page, "menu"));
    await handheld.tap();
  };
  for (let round = 0; round <= rounds; round++)
    for (const [name, tap] of Object.entries(taps)) {
      if (name !== "to one of them") await openMenu();
      await tap.measure();
    }
  for (const [name, tap] of Object.entries(taps)) {
    showPair(name, tap, 1.5);
    await tap.barePage!.close();
  }
  await end();
}
