import type { Browser, Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { ResourceApi } from "#services/resources/resource-api.ts";
import type { FeatureFlag } from "#services/session/session.ts";
import { vehicle, vin } from "../yard/first/units.ts";
import { at, choose, dialog, launch, pullTrigger, signIn, tap, visit } from "./browser.ts";

let browser: Browser;
beforeAll(async () => {
  browser = await launch();
});
afterAll(() => browser?.close());

/** Lane A12 has six slots and holds vehicle 22 in the second; A13 has four. */
async function checker(flags: FeatureFlag[]) {
  const visited = await visit(browser, "/phone.html", {
    change: ({ featureFlags, positions, units }) => {
      featureFlags.YMT = flags;
      const lane = { type: "Lane", master: "A", gps: positions[0]!.gps } as const;
      positions.push({ ...lane, code: "A12", slots: 6 }, { ...lane, code: "A13", slots: 4 });
      units.push(vehicle(22, { position: "A12", slot: 2 }));
    },
  });
  await enter(visited.page);
  return visited;
}
async function enter(page: Page) {
  await signIn(page, "checker");
  await tap(page, "login-action");
  await dialog(page, "start-dialog").waitFor();
}
async function begin(page: Page, entry: string) {
  await at(page, entry).click();
  await choose(page, "start-position", "A12");
  await choose(page, "endposition", "A13");
  await at(page, "start-position-scan").click();
}
const standsAt = (page: Page, place: string) =>
  at(page, "position-scan-info").getByText(place, { exact: true }).waitFor();

test("scan follows scan, also after a tap and in the next lane, and nobody touches the scan field", async () => {
  const { page, yard, close } = await checker([]);
  await begin(page, "create-position-scan");
  await standsAt(page, "A12-1");
  const field = at(page, "scan-vin").locator("input");
  // Who has to wait for the answer sees what he has scanned.
  await page.route("**/cmd", () => {});
  await pullTrigger(page, vin(1));
  await expect.poll(() => field.inputValue()).toBe(vin(1));
  await page.unroute("**/cmd");
  await standsAt(page, "A12-2");
  await at(page, "confirm").click();
  await standsAt(page, "A12-3");
  await pullTrigger(page, vin(2));
  await pullTrigger(page, vin(3));
  await standsAt(page, "A12-5");
  await at(page, "finish-lane").click();
  await at(page, "start-next-lane").click();
  await standsAt(page, "A13-4");
  await pullTrigger(page, vin(4));
  await standsAt(page, "A13-3");

  // Typed by hand, a number that nobody knows gives way to the next one.
  await field.click();
  for (const typed of ["NO", "X1"]) {
    await page.keyboard.type(typed, { delay: 120 });
    expect(await field.inputValue()).toBe(typed);
    await page.keyboard.press("Enter");
    await at(page, "scan-vin").locator("em").getByText(typed, { exact: true }).waitFor();
  }

  const reported = yard
    .sent(ResourceApi.reportPositionScan)
    .map(({ reportedPositionScans: [one] }) => [
      `${one!.newPosition}-${one!.newSlot}`,
      one!.handlingUnit,
    ]);
  expect(reported).toEqual([
    ["A12-1", vin(1)],
    ["A12-2", vin(22)],
    ["A12-3", vin(2)],
    ["A12-4", vin(3)],
    ["A13-4", vin(4)],
  ]);
  await close();
});

test("a form keeps its places, whatever can't be chosen yet, and while it is being sent", async () => {
  const { page, close } = await checker(["OFFLINEPOSITIONSCANANDDAMAGECAPTURE"]);
  await at(page, "create-position-scan").click();
  await at(page, "endposition").locator(":disabled").waitFor();
  const before = await at(page, "direction").boundingBox();
  await choose(page, "start-position", "A12");
  await page.route("**/cmd", () => {});
  await at(page, "start-position-scan").click();
  await at(page, "start-position").locator(":disabled").waitFor();
  expect(await at(page, "direction").boundingBox()).toEqual(before);
  await close();
});

test("a lane that has ended is finished where it always was", async () => {
  const { page, close } = await checker([]);
  await begin(page, "create-position-scan");
  const places = () =>
    Promise.all(["finish-lane", "empty"].map((id) => at(page, id).boundingBox()));
  await standsAt(page, "A12-1");
  const before = await places();
  for (const slot of [2, 3, 4, 5, 6, 7]) {
    await at(page, "empty").click();
    await standsAt(page, `A12-${slot}`);
  }
  await page.getByText("No more slots in lane").waitFor();
  expect(await places()).toEqual(before);
  await close();
});

test("what was scanned without reception is on the device: it outlives a reload and goes out after the sign-in", async () => {
  const { page, yard, close } = await checker(["OFFLINEPOSITIONSCANANDDAMAGECAPTURE"]);
  await begin(page, "create-position-scan_with_damage");
  await standsAt(page, "A12-1");
  const commands = "**/cmd";
  await page.route(commands, (route) => route.abort());
  for (const [number, next] of [1, 2, 3].entries()) {
    await pullTrigger(page, vin(next));
    await at(page, "finish-damage-inspection").click();
    await standsAt(page, `A12-${number + 2}`);
  }
  expect(yard.sent(ResourceApi.reportPositionScan)).toEqual([]);

  await page.reload();
  await page.unroute(commands);
  await enter(page);
  await expect.poll(() => yard.sent(ResourceApi.performOrderByType).length).toBe(3);
  const places = [1, 2, 3].map((one) => yard.terminal.units.find(({ key }) => key === vin(one)));
  expect(places.map((unit) => unit?.place)).toEqual(
    [1, 2, 3].map((slot) => ({ position: "A12", slot })),
  );
  await close();
});
