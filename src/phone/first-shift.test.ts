import { expect, test } from "vitest";
import { openMenu } from "#platform";
import { drive } from "#platform/testing/drive.ts";
import { yard } from "#yard";
import { phone } from "./phone.ts";

// README.md tells this shift to whoever tries the app: what one does, the next one meets.
test("a vehicle comes in, is held, moved by a driver, found in its lane and loaded", async () => {
  const backend = yard({ isSignedIn: false });
  const vin = "WTARV000000000020";
  const takeDevice = async (user: string, resource?: string) => {
    const app = drive({ send: backend.connect().send, definition: phone });
    await app.open(phone.loginDialog);
    await app.type("user-name", user);
    await app.type("password", "password");
    await app.tap("login");
    if (resource) await app.choose("resource", resource);
    await app.tap("login-action");
    const openEntry = async (id: string) => {
      await app.run(openMenu());
      await app.tap(id);
    };
    const loadOnVessel = async () => {
      await openEntry("tally-in-out");
      await app.choose("loading-direction", "zib.LOADING");
      await app.choose("transport-means", "zib.VESSEL");
      await app.tap("confirm");
      await app.tap("visit");
      await app.tap("tally-restrictions-save");
      await app.scan(vin);
      return app.show("info-box", "title");
    };
    return { app, openEntry, loadOnVessel };
  };

  const checker = await takeDevice("checker");
  await checker.openEntry("advanced_receive");
  await checker.app.scan(vin);
  await checker.app.choose("make", "Taro");
  await checker.app.choose("model", "Mira");
  await checker.app.choose("position", "Lane A2");
  await checker.app.tap("receive-handling-unit");
  await checker.openEntry("vin-information");
  await checker.app.scan(vin);
  await checker.app.tap("holds-details");
  await checker.app.tap("create-hold");
  await checker.app.choose("hold-type", "Quality");
  await checker.app.tap("create-hold-create");
  expect(await checker.loadOnVessel()).toBe("zib.vinHasHold");

  await checker.openEntry("release-hold");
  await checker.app.scan(vin);
  await checker.app.tick("hold", 0);
  for (const [code, left] of [
    ["1234", 1],
    ["4711", 0],
  ] as const) {
    await checker.app.tap("release-hold");
    await checker.app.scan(code);
    await checker.app.tap("confirnationCode-popover-confirm");
    expect(checker.app.controls("hold")).toHaveLength(left);
  }

  const driver = await takeDevice("driver-2", "TRK-2");
  await driver.app.choose("resource-position", "Lane A2");
  await driver.app.tap("login-resource-action");
  await driver.openEntry("create-work-order");
  await driver.app.scan(vin);
  await driver.app.choose("end-position", "Lane B1");
  await driver.app.choose("transport-type", "Move");
  await driver.app.tap("self-assign");
  await driver.app.tap("complete");
  await driver.app.tap("complete");

  const next = await takeDevice("checker");
  await next.openEntry("create-position-scan");
  await next.app.choose("start-position", "B1");
  await next.app.tap("start-position-scan");
  expect(next.app.show("simple", "title")).toBe(vin);
  expect(await next.loadOnVessel()).toBe("zib.vinNotPlannedOnVisit");
  await next.app.tap("allow");
  expect(next.app.show("info-box", "title")).toBe("zib.vinLoaded");
});
