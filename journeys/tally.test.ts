import type { Browser, Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { VisitApi } from "#services/visits/visit-api.ts";
import { boundFor, vehicle, vin } from "../yard/first/units.ts";
import { at, choose, dialog, launch, pullTrigger, signIn, tap, visit } from "./browser.ts";

let browser: Browser;
beforeAll(async () => {
  browser = await launch();
});
afterAll(() => browser?.close());

const vehicles = Array.from({ length: 12 }, (_, index) => 101 + index);
const elsewhere = vehicles[4]!;

async function enter(page: Page) {
  await signIn(page, "checker");
  await tap(page, "login-action");
  await dialog(page, "start-dialog").waitFor();
}
/** Large text makes the scan band higher; it must not lie on the verdict. */
const seenBelowTheBand = (page: Page) =>
  page.evaluate(() => {
    const [band, box] = [".scan.next", ".info"].map((part) =>
      [...document.querySelectorAll(part)]
        .find((one) => one.checkVisibility())!
        .getBoundingClientRect(),
    );
    return box!.top >= band!.bottom;
  });
const verdict = (page: Page, words: string) =>
  at(page, "info-box").getByText(words, { exact: true }).waitFor();

test("a vessel is loaded without reception: every scan outlives a reload, and goes out once and in order", async () => {
  const { page, yard, close } = await visit(browser, "/phone.html", {
    change: ({ featureFlags, units, visits }) => {
      featureFlags.YMT = ["OFFLINETALLYOUTGOING"];
      visits[0]!.loads = vehicles.map(vin);
      for (const number of vehicles)
        units.push(
          vehicle(number, { position: "B1" }, boundFor(number === elsewhere ? "HLS" : "BRV")),
        );
    },
  });
  await enter(page);
  await at(page, "tally-in-out").click();
  await at(page, "loading-direction").getByText("Loading", { exact: true }).click();
  await at(page, "transport-means").getByText("Vessel", { exact: true }).click();
  await at(page, "confirm").click();
  await at(page, "visit").click();
  await choose(page, "destination", "BRV");
  await at(page, "tally-restrictions-save").click();
  await dialog(page, "tally-scan-outgoing-dialog").waitFor();

  const commands = "**/cmd";
  await page.route(commands, (route) => route.abort());
  const loaded = (count: number) =>
    at(page, "load-progress").getByText(`${count} of 12`, { exact: true }).waitFor();
  for (const [index, number] of vehicles.entries()) {
    await pullTrigger(page, vin(number));
    if (number === elsewhere) {
      await verdict(page, "Restriction Violated");
      await tap(page, "allow");
    }
    await loaded(index + 1);
  }
  await page.setViewportSize({ width: 360, height: 480 });
  await page.evaluate(() => {
    document.documentElement.style.fontSize = "200%";
  });
  await pullTrigger(page, "GHOST");
  await verdict(page, "VIN not on this visit");
  expect(await seenBelowTheBand(page)).toBe(true);
  await pullTrigger(page, vin(elsewhere));
  await verdict(page, "Vehicle already loaded");
  expect(yard.sent(VisitApi.handleOutgoingTallyScan)).toEqual([]);

  await page.reload();
  await page.unroute(commands);
  await enter(page);
  const sent = () =>
    yard.sent(VisitApi.handleOutgoingTallyScan).map(({ tallyScanRequest }) => tallyScanRequest);
  await expect.poll(() => sent().length).toBe(14);
  const others = vehicles.slice(5);
  expect(sent().map(({ handlingunit, allow }) => [handlingunit, allow])).toEqual([
    ...vehicles.slice(0, 5).map((number) => [vin(number), false]),
    [vin(elsewhere), true],
    ...others.map((number) => [vin(number), false]),
    [vin(elsewhere), false],
  ]);
  const onBoard = yard.terminal.units.filter(
    ({ handlingUnitStatus }) => handlingUnitStatus === "LOADED",
  );
  expect(onBoard).toHaveLength(12);
  // What was refused has been seen without the connection.
  expect(await page.locator(".toast").count()).toBe(0);
  await close();
});
