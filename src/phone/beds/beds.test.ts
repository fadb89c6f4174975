/*
 * Plays whole reports through the menu, the scan and the dialogs, against a backend that keeps its
 * own beds. Each test starts with caretaker, then taps, scans and chooses as a user would, and
 * compares the front dialog, the toasts and what the backend holds. With backend.next a test
 * decides how the next call of one request ends: refused, answered with given data, or carried out
 * with its answer lost.
 */
import { expect, test } from "vitest";
import { drive } from "#platform/testing/drive.ts";
import { BedApi } from "#services/bed-api.ts";
import type { AccessRight } from "#services/session/session.ts";
import { yard } from "#yard";
import { BedHandlingMenuDialog } from "./bed-handling-menu-dialog.ts";

const all: AccessRight[] = [
  "ZIB.BEDHANDLING.CHECKBED",
  "ZIB.BEDHANDLING.DIRTYBED",
  "ZIB.BEDHANDLING.RELEASEBED",
  "ZIB.BEDHANDLING.UNKNOWNBED",
];
/**
 * Backend and app get the same rights, so the two can't disagree. bed looks the record up at each
 * call and therefore shows its present state.
 */
async function caretaker(rights = all) {
  const backend = yard({ rights });
  const app = drive({ send: backend.send, rights });
  await app.open(BedHandlingMenuDialog);
  const bed = (id: string) => backend.terminal.beds.find(({ bedId }) => bedId === id);
  return { backend, app, bed };
}

test("one bed after the other is reported dirty; a refusal keeps what was entered", async () => {
  const { backend, app, bed } = await caretaker();
  await app.tap("dirty-bed");
  await app.scan("BED-1");
  expect([app.front, app.textIn("bed-position")]).toEqual(["clean-bed", "Shelf 1"]);
  expect(app.control("clean-bed").isEnabled).toBe(false);
  await app.choose("clean-bed-pollution", "Stains");
  await app.choose("bed-position", "Disposal");
  await app.type("remark", "Coffee");
  // Typed and then emptied, the remark must be missing from the request that is compared below.
  await app.type("remark", "");
  // Only the next call is refused, so the second tap goes through with the entries that were kept.
  backend.next(BedApi.cleanBed).fails({ message: "Closed for today" });
  await app.tap("clean-bed");
  expect([app.front, app.toasts]).toEqual(["clean-bed", ["Closed for today"]]);
  await app.tap("clean-bed");
  expect([app.front, app.toasts]).toEqual(["scan-bed", ["zib.clean-bed-dialog.toast.success"]]);
  expect(backend.sent(BedApi.cleanBed).at(-1)).toEqual({
    bedId: "BED-1",
    request: { bedPollution: "STAINS", currentPosition: "S9" },
  });
  // The second bed starts with an empty pollution: nothing is carried over from the report before.
  await app.scan("BED-2");
  expect([app.front, app.textIn("clean-bed-pollution")]).toEqual(["clean-bed", ""]);
  expect(bed("BED-1")).toMatchObject({ state: "DIRTY", position: "S9" });
});

// All three answers fail the same check for a bed type in the scan dialog, though they break off
// at different depths.
test.each([
  ["nobody knows", {}],
  ["has no type", { bedInformation: { bedId: "TAG-9" } }],
  ["has no record", null],
])("a tag of a bed that %s opens no report, whatever is to be reported", async (_, answer) => {
  const { backend, app } = await caretaker();
  for (const report of ["dirty-bed", "release-bed", "defect-bed"]) {
    await app.tap(report);
    backend.next(BedApi.getBedInformation).answers(answer);
    await app.scan("TAG-9");
    expect([app.front, app.toasts, app.textIn("bed-id")]).toEqual([
      "scan-bed",
      ["zib.scan-bed-dialog.unknown-bed.error"],
      "",
    ]);
    // Back to the menu, where the next report is tapped.
    await app.goBack();
  }
});

test("a bed is released with the type that it has, and once, although the answer was lost", async () => {
  const { backend, app, bed } = await caretaker();
  await app.tap("release-bed");
  await app.typeCode("bed-id", "BED-2");
  expect([app.textIn("release-bed-type"), app.control("release-bed-type").isReadonly]).toEqual([
    "Care bed",
    true,
  ]);
  // The backend releases the bed, but the app does not hear of it and stays in the dialog.
  backend.next(BedApi.releaseBed).losesAnswer();
  await app.tap("release-bed");
  expect(app.front).toBe("release-bed");
  expect(bed("BED-2")?.state).toBe("RELEASED");
  await app.tap("release-bed");
  expect(app.front).toBe("scan-bed");
  // Both taps must carry the same commandId, so the set holds one. Log entries without an id are
  // dropped.
  expect(new Set(backend.log.flatMap(({ commandId }) => commandId ?? [])).size).toBe(1);
});

test("a defect stands in the list once it is added, also when nobody was told that it was", async () => {
  const { backend, app } = await caretaker();
  await app.tap("defect-bed");
  await app.scan("BED-1");
  expect([app.textIn("bed-position"), app.rows("damages").length]).toEqual(["Shelf 1", 0]);
  await app.tap("add-defect");
  await app.choose("defect-type", "Motor");
  await app.tap("add-defect");
  expect([app.front, app.toasts]).toEqual(["defect-bed", ["zib.add-defect-dialog.toast.success"]]);
  const defects = () => app.rows("damages").map((row) => row.text("title" as never));
  expect(defects()).toEqual(["Motor"]);
  await app.tap("add-defect");
  await app.choose("defect-type", "Wheel");
  backend.next(BedApi.addDefect).losesAnswer();
  await app.tap("add-defect");
  // Another one would come beside it.
  expect(app.control("defect-type").isReadonly).toBe(true);
  // The defect had reached the backend, so the list shows it although no success was reported.
  await app.goBack();
  expect([app.front, defects()]).toEqual(["defect-bed", ["Motor", "Wheel"]]);
});

test("whoever finds an unknown bed says where; each report needs a right of its own", async () => {
  const { backend, app } = await caretaker(["ZIB.BEDHANDLING.UNKNOWNBED"]);
  expect(app.controls("dirty-bed")).toEqual([]);
  await app.tap("unknown-bed");
  expect(app.control("unknown-bed").isEnabled).toBe(false);
  await app.choose("bed-position", "Shelf 2");
  await app.tap("unknown-bed");
  expect(app.front).toBe("bedhandling-menu-dialog");
  expect(backend.terminal.unknownBeds).toEqual([{ position: "S2" }]);
});

test("what a colleague has told of a bed meanwhile is seen after a refusal; what the user has entered stays", async () => {
  const { backend, app, bed } = await caretaker();
  await app.tap("release-bed");
  await app.scan("BED-2");
  const shown = () => ["release-bed-type", "bed-position"].map((id) => app.textIn(id));
  const [type, position] = shown();
  await app.type("remark", "Wheel is new");
  // Changes the backend's own record behind the app's back.
  Object.assign(bed("BED-2")!, { type: "STANDARD", position: "S9" });
  backend.next(BedApi.releaseBed).fails({ message: "It has another type" });
  await app.tap("release-bed");
  expect(shown()).not.toContain(type);
  // The first entry makes sure that the position was another one before. The user had not touched
  // it, so it follows the backend to "Disposal", while the typed remark stays.
  expect([position === "Disposal", shown()[1], app.textIn("remark")]).toEqual([
    false,
    "Disposal",
    "Wheel is new",
  ]);
});
