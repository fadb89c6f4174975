import { expect, test } from "vitest";
import { drive, newDevice } from "#platform/testing/drive.ts";
import { noteOf } from "#platform/views/why-off.ts";
import { RailPlanApi } from "#services/trains/rail-plan-api.ts";
import { yard } from "#yard";
import { ActiveRailPlanDialog } from "../../openers.ts";

const rights = ["ZIB.RAIL_SPOTTER"] as const;
async function spotter(device = newDevice(), backend = yard({ rights: [...rights] })) {
  const app = drive({ send: backend.send, device, rights });
  await app.open(ActiveRailPlanDialog);
  await app.tap("track");
  const form = () =>
    [
      "scanned-key",
      "selected-type",
      "first-level-capacity",
      "second-level-capacity",
      "third-level-capacity",
    ].map((id) => (app.controls(id).length ? app.textIn(id) : undefined));
  const saved = () => backend.sent(RailPlanApi.saveSpottedRailCar).at(-1)?.railPlanEntry;
  return { backend, device, app, form, saved };
}

test("railcars are recorded from the end of the track, and counted there", async () => {
  const { app, form, saved } = await spotter();
  await app.tap("spot-new-railcar");
  expect([app.title, app.control("next-slot").isEnabled]).toEqual(["4", false]);
  await app.scan("045002");
  expect(form()).toEqual(["045002", "TRI_LEVEL", "5", "5", "4"]);
  await app.type("third-level-capacity", "0");
  expect(app.control("save-current-railcar").isEnabled).toBe(false);
  await app.choose("railcar-direction", "zib.up");
  await app.choose("railcar-problems", "DAMAGED");
  await app.tap("save-current-railcar");
  expect(saved()).toEqual({
    railcar: {
      key: "045002",
      railcartype: "TRI_LEVEL",
      firstlevelcapacity: 5,
      secondlevelcapacity: 5,
      thirdlevelcapacity: 0,
    },
    slot: 4,
    track: "R1",
    problems: ["DAMAGED"],
    direction: "UP",
    fillingstatus: "EMPTY",
  });
  // It stays where it is, with what was entered.
  expect([app.title, form()[4], app.toasts]).toEqual(["4", "0", ["zib.savedSuccess"]]);
  expect(app.control("save-current-railcar").isEnabled).toBe(false);

  await app.goBack();
  expect(app.rows("rail-plan-entries")).toHaveLength(2);
  await app.tap("railentry-delete", 0);
  await app.answer(true);
  await app.goBack();
  expect(app.show("track", "subTitle")).toBe("1 zib.spotted");
});

test("another car in a slot brings its own type, and an answer belongs to the slot where the car was scanned", async () => {
  const { app, backend, form, saved } = await spotter();
  await app.tap("rail-plan-entry");
  expect(form()).toEqual(["045001", "BI_LEVEL_S", "6", "0", undefined]);
  expect(noteOf(app.control("save-current-railcar"))).toBe("form.unchanged");

  backend.next(RailPlanApi.getRailCarForKey).waits(5);
  await app.scan("045002");
  await app.tap("next-slot");
  await app.pass(5);
  expect([app.title, form()[0], app.chosen("railcar-direction")]).toEqual(["3", "", ["zib.up"]]);
  await app.tap("previous-slot");
  expect(form()).toEqual(["045002", "TRI_LEVEL", "5", "5", "4"]);
  const told = () => ["railcar-direction", "railcar-problems"].flatMap((id) => app.chosen(id));
  expect(told()).toEqual([]);
  await app.scan("045001");
  expect([form()[2], told()]).toEqual(["6", ["zib.down", "DIRTY"]]);

  await app.scan("NEW-1");
  expect(form()).toEqual(["NEW-1", "", "", "", undefined]);
  await app.choose("selected-type", "BI_LEVEL_S");
  await app.choose("railcar-direction", "zib.up");
  backend.next(RailPlanApi.saveSpottedRailCar).losesAnswer();
  await app.tap("save-current-railcar");
  expect(app.control("save-current-railcar").isEnabled).toBe(true);
  await app.tap("save-current-railcar");
  expect(saved()).toMatchObject({ railcar: { key: "NEW-1", firstlevelcapacity: 5 }, slot: 2 });
  expect(app.control("save-current-railcar").isEnabled).toBe(false);
});

test("what was entered and not saved outlives a step back and a restart, and then it is saved", async () => {
  const { app, device, backend } = await spotter();
  await app.tap("spot-new-railcar");
  await app.scan("045002");
  await app.type("third-level-capacity", "3");
  await app.goBack();
  await app.tap("spot-new-railcar");
  expect(app.textIn("third-level-capacity")).toBe("3");
  await app.choose("railcar-direction", "zib.up");
  await app.goBack();

  const again = await spotter(device, backend);
  await again.app.tap("spot-new-railcar");
  expect([again.form(), again.app.chosen("railcar-direction")]).toEqual([
    ["045002", "TRI_LEVEL", "5", "5", "3"],
    ["zib.up"],
  ]);
  await again.app.tap("save-current-railcar");
  // From now on the office's word counts.
  await again.app.goBack();
  await again.app.tap("railentry-delete", 1);
  await again.app.answer(true);
  await again.app.tap("spot-new-railcar");
  expect([again.app.title, again.form()[0]]).toEqual(["4", ""]);
});

test("what was entered doesn't cover the railcar that a colleague has found there since", async () => {
  const { app, backend, device } = await spotter();
  await app.tap("spot-new-railcar");
  await app.scan("OLD-1");
  await app.choose("selected-type", "BI_LEVEL_S");
  await app.choose("railcar-direction", "zib.up");
  const [plan] = backend.terminal.railPlans;
  plan!.entries.push({ ...plan!.entries[0]!, railcar: { key: "NEW-1" }, slot: 4, track: "R1" });
  await app.refresh();
  expect(app.textIn("scanned-key")).toBe("OLD-1");
  await app.goBack();

  const again = await spotter(device, backend);
  await again.app.tap("rail-plan-entry", 1);
  expect([again.app.title, again.form()[0]]).toEqual(["4", "NEW-1"]);
  // Whoever knows better finds all that he has told before.
  await again.app.scan("OLD-1");
  await again.app.tap("save-current-railcar");
  expect(again.saved()).toMatchObject({ railcar: { key: "OLD-1" }, slot: 4, direction: "UP" });
});
