/*
 * Provides railcar types, railcars and a plan that places one of the cars on a track. A car names
 * its type by key.
 */
import type { RailCar, RailCarType } from "#services/trains/rail-plan-api.ts";
import type { YardRailPlan } from "../terminal.ts";

export const railCarTypes = (): RailCarType[] => [
  { key: "BI_LEVEL_S", levelcount: 2, firstlevelcapacity: 5, secondlevelcapacity: 5 },
  {
    key: "TRI_LEVEL",
    levelcount: 3,
    firstlevelcapacity: 5,
    secondlevelcapacity: 5,
    thirdlevelcapacity: 4,
  },
];

/**
 * The first car states capacities of its own, 6 and 0, where its type has 5 and 5; the second
 * states none.
 */
export const railCars = (): RailCar[] => [
  { key: "045001", railcartype: "BI_LEVEL_S", firstlevelcapacity: 6, secondlevelcapacity: 0 },
  { key: "045002", railcartype: "TRI_LEVEL" },
];

/**
 * The car is taken from a fresh list, so it is not the same object as the one in the terminal's
 * railCars, and a change to one does not reach the other.
 */
export const railPlans = (): YardRailPlan[] => [
  {
    key: "RP1",
    name: "Morning",
    tracks: [{ key: "R1", name: "Track 1", slots: 4 }],
    entries: [
      {
        track: "R1",
        slot: 2,
        railcar: railCars()[0]!,
        direction: "DOWN",
        fillingstatus: "FULL_INBOUND",
        problems: ["DIRTY"],
      },
    ],
  },
];
