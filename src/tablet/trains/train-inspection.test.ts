/*
 * Runs a train inspection from the choice of track to the damages of a railcar. `inspector` opens
 * the login dialog, picks "Track 2" and starts, so a test begins with the list of railcars on
 * screen. The tests then check which popover is open and what the backend has stored.
 */
import { expect, test } from "vitest";
import { drive } from "#platform/testing/drive.ts";
import type { AccessRight } from "#services/session/session.ts";
import { TrainInspectionApi } from "#services/trains/train-inspection-api.ts";
import { yard } from "#yard";
import { TrainInspectionLoginDialog } from "../openers.ts";

async function inspector(...more: AccessRight[]) {
  const rights: AccessRight[] = ["ZIB_TERMINAL_TAB_TRAININSPECTION", ...more];
  const backend = yard({ rights });
  const app = drive({ send: backend.send, rights });
  await app.open(TrainInspectionLoginDialog);
  await app.choose("track", "Track 2");
  await app.tap("start-inspection");
  // A function and not a value, so each call reads the backend's newest inspection as it is after
  // the steps taken so far.
  const railcars = () => backend.terminal.trainInspections.at(-1)!.railcars;
  return { backend, app, railcars };
}

test("a damage is added, found in the list and edited; each popover gives way to the next", async () => {
  const { app, railcars } = await inspector();
  await app.tap("error", 1);
  await app.tap("create-damage");
  await app.choose("damage-category", "Dent");
  await app.tap("save-damage");
  expect(app.popover).toBeUndefined();
  await app.tap("error", 1);
  await app.tap("edit-damage");
  await app.tap("damage");
  // The list of damages has given way to the form, which opens with the stored "Dent" already
  // chosen.
  expect([app.popover, app.chosen("damage-category")]).toEqual(["create-damage", ["Dent"]]);
  await app.choose("damage-category", "Scratch");
  await app.tap("save-damage");
  // The edited damage must keep number 1 with its new type, and `others` must be empty: an edit
  // that added a second damage would fail here.
  const [scratch, ...others] = railcars()[1]!.damages!;
  expect([app.popover, scratch, others]).toMatchObject([
    undefined,
    { nr: 1, damageType: { name: "Scratch" } },
    [],
  ]);
});

test("what is open for a railcar closes when the next answer no longer has it", async () => {
  const { app, backend } = await inspector();
  // Removes the second railcar in the backend while the app still lists it, which is why it can be
  // tapped below.
  backend.change(({ trainInspections }) => trainInspections[0]!.railcars.splice(1, 1));
  // Holds back the answer to the save, leaving time to open the popover of the railcar that is
  // about to vanish. On release, the answer arrives without it, the popover closes and the toast
  // names its number without spaces.
  const release = backend.next(TrainInspectionApi.saveRailcar).holds();
  await app.tap("check");
  await app.tap("error", 1);
  expect(app.title).toBe("0817 4521 0942");
  release();
  await app.settle();
  expect([app.popover, app.toasts]).toEqual([undefined, ["zib.noLongerAvailable|081745210942"]]);
});
