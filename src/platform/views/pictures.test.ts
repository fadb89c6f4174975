import { expect, test } from "vitest";
import {
  button,
  type DialogValues,
  dialogView,
  type ImageMark,
  imageAreaSelect,
  imageMarkerInput,
  type MarkerType,
  undoLastMarker,
} from "#platform";
import { drive } from "../testing/drive.ts";
import { header, note, type Thing } from "../testing/samples.ts";
import { ScriptedBackend } from "../testing/script.ts";
import { addMark } from "./pictures.ts";

test("an outline is taken by a tap, or asks when it stands for several areas", async () => {
  const log: unknown[] = [];
  const app = drive({ send: new ScriptedBackend({}).send });
  let given!: DialogValues<{ area?: Thing }>;
  const outline = (...keys: string[]) => ({ areas: keys.map((key) => ({ key })), polyline: [] });
  await app.open((values: typeof given) => {
    given = values;
    return dialogView({
      id: "one",
      header,
      content: imageAreaSelect({
        id: "car",
        image: "car.png",
        areas: [outline("roof"), outline("door", "bolt")],
        title: ({ key }) => key,
        sort: (one, other) => one.key.localeCompare(other.key),
        data: values.area,
        action: note(log, "taken"),
      }),
    });
  });
  await app.tap("car-outline");
  expect([given.area.value?.key, log.length]).toEqual(["roof", 1]);
  await app.tap("car-outline", 1);
  expect([app.offered("car-items"), log.length]).toEqual([["bolt", "door"], 1]);
  await app.choose("car-items", "door");
  expect([app.popover, given.area.value?.key, log.length]).toEqual([undefined, "door", 2]);
});

test("marks are set in the chosen form and taken back one by one", async () => {
  const app = drive({ send: new ScriptedBackend({}).send });
  let given!: DialogValues<{ marks?: ImageMark[]; type?: MarkerType }>;
  await app.open((values: typeof given) => {
    given = values;
    return dialogView({
      id: "one",
      header,
      content: [
        imageMarkerInput({ id: "car", image: "", data: values.marks, markerType: values.type }),
        button({ id: "undo", action: undoLastMarker() }),
      ],
    });
  });
  addMark(app.control("car"), 0.25, 0.5);
  await app.set(given.type, "TRIANGLE");
  addMark(app.control("car"), 1, 0);
  expect(given.marks.value).toEqual([
    { type: "CIRCLE", x: 0.25, y: 0.5 },
    { type: "TRIANGLE", x: 1, y: 0 },
  ]);
  await app.tap("undo");
  expect(given.marks.value?.map(({ type }) => type)).toEqual(["CIRCLE"]);
  for (const _ of [1, 2]) await app.tap("undo");
  expect(given.marks.value).toEqual([]);
});
