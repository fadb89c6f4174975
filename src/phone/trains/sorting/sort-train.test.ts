import { expect, test } from "vitest";
import { setLocalStorageValues } from "#platform";
import { drive } from "#platform/testing/drive.ts";
import { shiftItem } from "#platform/views/lists.ts";
import { VisitApi } from "#services/visits/visit-api.ts";
import type { Trip } from "#services/visits/visits.ts";
import { yard } from "#yard";
import { SelectWagonDialog } from "../../openers.ts";
import { groupsOfTracks, moveWagon, sortingOf, wagonsOnTracks } from "./track-groups.ts";

const wagon = (key: string, code?: string): Trip => ({
  key,
  wagonInformation: { wagonNo: `0${key}` },
  position: code ? { code } : undefined,
});
const [a, b, c, d] = [wagon("A", "2"), wagon("B", "R1"), wagon("C", "2"), wagon("D", "2")];
const x = wagon("X", "<no track>");
const groups = groupsOfTracks(wagonsOnTracks([b, a, c, d]), [x]);
const shown = (all: typeof groups) =>
  all.map(({ id, items }) => `${id}:${items.map(({ key }) => key).join("")}`).join(" ");

test.each<[string, Trip, number, number]>([
  ["2:DAC R1:B :X", d, 2, 1],
  ["2:CDA R1:B :X", a, 2, 9],
  ["2:ABCD R1: :X", b, 2, 2],
  ["2:ACD 10:X R1:B :", x, 10, 1],
  ["1:C 2:AD R1:B :X", c, 1, 3],
])(
  "a wagon goes to its new track and place, whatever its old one was called: %s",
  (result, one, track, place) => {
    expect(shown(moveWagon(groups, one, { track, place }))).toBe(result);
  },
);

test("wagons count from 0 over all tracks, and only numbers are sent as tracks", () => {
  expect(
    sortingOf(groups).map(({ key, position, sequenceInTrain }) => [key, position, sequenceInTrain]),
  ).toEqual([
    ["A", 2, 0],
    ["C", 2, 1],
    ["D", 2, 2],
    ["B", undefined, 3],
    ["X", undefined, 4],
  ]);
});

test("a train is sorted onto tracks, and sent once with all that was decided", async () => {
  const rights = ["ZIB.YZF.CAPTURETRAIN"] as const;
  const backend = yard({ user: "yzf-chief", resource: null, rights: [...rights] });
  const app = drive({ send: backend.send, rights, connectionType: "YZF" });
  await app.run(setLocalStorageValues({ userLocation: { key: "SOUTH" } }));
  await app.open(SelectWagonDialog);
  await app.choose("select-required", "TR3");
  const allocate = async (row: number, track: string) => {
    await app.tick("wagon", row);
    await app.tap("allocate");
    await app.type("position-input-quantity", track);
    await app.tap("position-input-confirm");
  };
  await allocate(2, "12");
  expect(app.control("allocate").isEnabled).toBe(false);
  await allocate(0, "11");
  expect(app.rows("tours")).toHaveLength(1);

  await app.tap("finish");
  const wagons = () => {
    const tracks = app.control("tracks");
    return tracks.kind.rows!(tracks).map(({ heading, entry }) => [heading, (entry as Trip).key]);
  };
  expect(wagons()).toEqual([
    ["Track 11", "TR3-1"],
    ["Track 12", "TR3-4"],
    ["zib.capture-train-yzf.select-wagon-dialog.track-data.title", "TR3-2"],
  ]);
  await app.tap("edit-track-and-position", 2);
  expect(app.control("confirm-track-and-position").isEnabled).toBe(false);
  await app.type("track-field", "12");
  await app.tap("confirm-track-and-position");
  shiftItem(app.control("tracks"), app.rows("tracks")[2]!.entry, -1);
  await app.settle();
  const sorted = wagons();
  await app.goBack();
  await app.tap("finish");
  expect(wagons()).toEqual(sorted);

  backend.next(VisitApi.completeSorting).fails({ message: "Track 12 is closed" });
  await app.tap("complete-sorting");
  expect([app.front, app.toasts]).toEqual(["wagon-sorting-dialog", ["Track 12 is closed"]]);
  await app.tap("complete-sorting");
  expect(backend.sent(VisitApi.completeSorting).at(-1)).toEqual({
    completeSortingRequest: {
      wagons: [
        { key: "TR3-1", position: 11, sequenceInTrain: 0 },
        { key: "TR3-4", position: 12, sequenceInTrain: 1 },
        { key: "TR3-2", position: 12, sequenceInTrain: 2 },
      ],
    },
  });
  expect([app.dialogs, app.textIn("select-required")]).toEqual([["select-wagon-dialog"], ""]);
  await app.choose("select-required", "TR3");
  expect(app.rows("tours")).toEqual([]);
  await app.tap("finish");
  expect(wagons()).toHaveLength(3);
});
