import { expect, test } from "vitest";
import type { LoadingMode, Trip } from "#services/visits/visits.ts";
import { inTrainOrder, nextPlace, numberWagons, placeNow, previousPlace } from "./wagons.ts";

const wagon = (key: string, sequenceInTrain?: number): Trip => ({
  key,
  wagonInformation: { wagonNo: `0${key}`, sequenceInTrain, numberOfLevels: 3 },
});

test("wagons without a number come last, as they were given; numbered anew, they keep all else", () => {
  const wagons = inTrainOrder([wagon("X"), wagon("B", 7), wagon("Y"), wagon("A", 2)]);
  expect(wagons.map(({ key }) => key).join("")).toBe("ABXY");
  expect(numberWagons(wagons)[3]!.wagonInformation).toEqual({
    wagonNo: "0Y",
    sequenceInTrain: 4,
    numberOfLevels: 3,
  });
});

test.each([
  ["B1", "ABC", "B1"],
  ["B1", "AC", "C1"],
  ["B1", "AD", "D1"],
  ["D1", "AB", "A2"],
  ["D2", "AB", "B2"],
  ["B1", "", undefined],
  ["X1", "AB", undefined],
])("who stood at %s of ABCD, of which %s are left, stands at %s", (stood, left, result) => {
  const [before, now] = ["ABCD", left].map((keys) => [...keys].map((key) => ({ key })));
  const place = { wagon: { key: stood[0]! }, level: Number(stood[1]) };
  const { wagon, level } = placeNow({ wagons: before!, levels: 2 }, place, now!) ?? {};
  expect(wagon && wagon.key + level).toBe(result);
});

test.each<[LoadingMode | undefined, string]>([
  [undefined, "A1 B1 A2 B2"],
  ["UP", "A1 B1 A2 B2"],
  ["DOWN", "A2 B2 A1 B1"],
])("a train that is loaded %s is walked from end to end, and back", (mode, way) => {
  const walk = { wagons: [wagon("A"), wagon("B")], levels: 2, mode };
  const walked = (step: typeof nextPlace, wagonKey: string, level: number) => {
    const places: string[] = [];
    let place: ReturnType<typeof nextPlace<Trip>> = { wagon: wagon(wagonKey), level };
    for (; place; place = step(walk, place)) places.push(place.wagon.key + place.level);
    return places.join(" ");
  };
  const [first, last] = mode === "DOWN" ? [2, 1] : [1, 2];
  expect(walked(nextPlace, "A", first)).toBe(way);
  expect(walked(previousPlace, "B", last)).toBe(way.split(" ").reverse().join(" "));
});
