import type { Browser, Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { at, launch, signIn, tap, visit } from "./browser.ts";

const vin = "WTARV000000000005";
const southWest = { latitude: 54.1005, longitude: 7.9505, accuracy: 5 };
const colours = { user: [90, 156, 240], unit: [255, 159, 28], way: [179, 71, 0] };

let browser: Browser;
beforeAll(async () => {
  browser = await launch();
});
afterAll(() => browser?.close());

/** Where the colours are in the picture, in pixels from its middle. */
const drawn = (page: Page, map = "find-hu-map") =>
  at(page, map)
    .locator(".ol-layer canvas")
    .evaluate((canvas: HTMLCanvasElement, colours) => {
      const { width, height } = canvas;
      const { data } = canvas.getContext("2d")!.getImageData(0, 0, width, height);
      const placeOf = (colour: number[]) => {
        const places: [number, number][] = [];
        for (let at = 0; at < data.length; at += 4)
          if (colour.every((part, index) => data[at + index] === part))
            places.push([(at / 4) % width, Math.floor(at / 4 / width)]);
        const middle = (axis: 0 | 1, size: number) =>
          Math.round(
            places.reduce((sum, place) => sum + place[axis], 0) / places.length - size / 2,
          );
        return places.length ? { x: middle(0, width), y: middle(1, height) } : undefined;
      };
      const [user, unit, way] = [colours.user, colours.unit, colours.way].map(placeOf);
      return { user, unit, way };
    }, colours);

async function open(page: Page, entry: string) {
  await signIn(page, "checker");
  await tap(page, "login-action");
  await at(page, entry).click();
}
async function findVehicle(page: Page) {
  await open(page, "finde_vehicle");
  await at(page, "vin").locator("input").fill(vin);
  await page.keyboard.press("Enter");
  await at(page, "find-hu-map").locator("canvas").first().waitFor();
}
async function dragByFinger(page: Page, distance: number) {
  const map = (await at(page, "find-hu-map").boundingBox())!;
  const finger = await page.context().newCDPSession(page);
  const touch = (type: "touchStart" | "touchMove" | "touchEnd", moved = 0) =>
    finger.send("Input.dispatchTouchEvent", {
      type,
      touchPoints:
        type === "touchEnd"
          ? []
          : [{ x: map.x + map.width / 2 + moved, y: map.y + map.height * 0.8 }],
    });
  await touch("touchStart");
  for (const part of [0.25, 0.5, 0.75, 1]) await touch("touchMove", distance * part);
  await page.waitForTimeout(300); // it rests: the map does not glide on
  await touch("touchEnd");
}
const distance = (page: Page, text: string) => page.getByRole("group", { name: text });

test("the way to a vehicle is measured and stays in view while the user walks", async () => {
  const { page, close } = await visit(browser, "/phone.html", {
    geolocation: southWest,
    permissions: ["geolocation"],
    hasTouch: true,
  });
  const errors: string[] = [];
  page.on("pageerror", ({ message }) => errors.push(message));
  await findVehicle(page);
  await distance(page, "125 m").waitFor();
  const { user, unit, way } = await drawn(page);
  expect(unit!.x - user!.x).toBeGreaterThan(100);
  expect(user!.y - unit!.y).toBeGreaterThan(50);
  expect(way!.x).toBeGreaterThan(user!.x);

  await dragByFinger(page, -60);
  await expect.poll(async () => (await drawn(page)).unit!.x).toBeLessThan(unit!.x - 40);

  // The next step of the user brings both back into view.
  await page.context().setGeolocation({ ...southWest, latitude: 54.102 });
  await distance(page, "148 m").waitFor();
  await expect.poll(async () => (await drawn(page)).user!.y).toBeLessThan(-50);
  const fitted = (await drawn(page)).unit!;
  expect(fitted.y).toBeGreaterThan(50);
  await at(page, "find-hu-map").getByTitle("Zoom in").click();
  await expect.poll(async () => (await drawn(page)).unit?.y ?? 1000).toBeGreaterThan(fitted.y + 30);
  expect(errors).toEqual([]);
  await close();
});

test("the map of the user begins where he is, and then stays while he walks", async () => {
  const { page, close } = await visit(browser, "/phone.html", {
    geolocation: southWest,
    permissions: ["geolocation"],
  });
  await open(page, "user-status");
  await at(page, "map-tab").click();
  const user = async () => (await drawn(page, "user-location-map")).user;
  await expect.poll(async () => Math.abs((await user())?.y ?? 100)).toBeLessThan(3);
  await page.context().setGeolocation({ ...southWest, latitude: southWest.latitude + 0.003 });
  await expect.poll(async () => (await user())?.y).toBeLessThan(-50);
  await close();
});

test("without tiles and without a position the vehicle is on the map all the same", async () => {
  const { page, close } = await visit(browser, "/phone.html");
  await page.route("**/tiles/**", (route) => route.abort());
  await findVehicle(page);
  await expect.poll(async () => (await drawn(page)).unit).toBeTruthy();
  expect((await drawn(page)).user).toBeUndefined();
  await close();
});
