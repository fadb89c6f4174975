import type { LoadingRestriction } from "#services/visits/visits.ts";
import type { Timetable, YardLoadLane, YardVisit } from "../terminal.ts";
import { vin } from "./units.ts";

const allowed: LoadingRestriction = { allowed: true };

export const visits = (at: Timetable): YardVisit[] => [
  {
    key: "VS1",
    code: "VS1",
    name: "Aurora",
    visitType: "VESSEL",
    visitStatus: "ARRIVED",
    position: "Q1",
    estimatedTime: at(-120),
    unloadingRemark: "Ramp on the port side",
    brings: [7, 8].map(vin),
    loads: [3, 5, 6].map(vin),
    loadDestinations: [
      { code: "BRV", name: "Brevik" },
      { code: "HLS", name: "Halmsted" },
    ],
    allowedFuelTypes: [
      { code: "PETROL", name: "Petrol" },
      { code: "ELECTRIC", name: "Electric" },
    ],
    allowedLoadingRestrictions: {
      deck: allowed,
      section: allowed,
      slot: allowed,
      height: allowed,
      destination: allowed,
      fuelTypes: allowed,
    },
    usedSlots: [{ deck: "3", section: "A", slot: 4 }],
  },
  {
    key: "TR1",
    code: "TR1",
    visitType: "TRAIN",
    visitStatus: "ARRIVED",
    position: "R1",
    brings: [vin(9)],
    loads: [vin(10)],
    wagons: [
      { key: "W1", planned: "R1", wagonInformation: { wagonNo: "317045", sequenceInTrain: 1 } },
      {
        key: "W2",
        position: "R1",
        destination: { code: "BRV", name: "Brevik" },
        wagonInformation: { wagonNo: "317046", sequenceInTrain: 2, numberOfLevels: 2 },
        room: 2,
      },
    ],
  },
  {
    key: "TK1",
    code: "TK1",
    visitType: "TRUCK",
    visitStatus: "ANNOUNCED",
    licensePlate: "HB TR 101",
    driver: "Mira Holm",
    carrier: { key: "C1", code: "NORDLINE", name: "Nordline" },
    estimatedArrival: at(60),
    estimatedDeparture: at(180),
    brings: [],
    loads: [1, 2, 4].map(vin),
    trips: [
      {
        key: "T9",
        loadLane: "B2",
        destination: { code: "BRV", name: "Brevik" },
        estimatedDeparture: at(180),
        units: [1, 2, 4].map(vin),
        found: [],
      },
    ],
  },
  {
    key: "TK2",
    code: "TK2",
    visitType: "TRUCK",
    visitStatus: "ARRIVED",
    position: "L1",
    licensePlate: "HB TR 102",
    arrival: at(-30),
    tour: { carrier: { name: "Nordline" }, endLocation: { name: "Brevik" } },
    brings: [],
    loads: [vin(12)],
    trips: [
      {
        key: "T10",
        destination: { code: "HLS", name: "Halmsted" },
        units: [vin(12)],
        found: [],
      },
    ],
  },
  {
    key: "TR3",
    code: "TR3",
    visitType: "TRAIN",
    visitStatus: "ANNOUNCED",
    position: "R2",
    estimatedTime: at(60),
    carrier: { key: "C2", code: "RAILCO", name: "Railco" },
    brings: [],
    loads: [],
    // The third one was left behind on the way.
    wagons: [1, 2, 4].map((place) => ({
      key: `TR3-${place}`,
      planned: "R2",
      destination: place < 4 ? { code: "BRV", name: "Brevik" } : { code: "HLS", name: "Halmsted" },
      wagonInformation: { wagonNo: `03170${place}`, sequenceInTrain: place, numberOfLevels: 3 },
    })),
  },
];

export const loadLanes = (): YardLoadLane[] => [
  { code: "A2", name: "Lane A2", location: "SOUTH", isReady: true, sequence: [] },
  { code: "B1", name: "Lane B1", location: "SOUTH", isReady: true, sequence: [] },
  { code: "B2", name: "Lane B2", location: "SOUTH", sequence: [] },
];
