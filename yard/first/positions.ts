/*
 * Lays out the yard as a flat list of blocks, lanes, tracks, docks and shelves. Places are given
 * in metres from one corner and turned into degrees, so the layout can be moved by changing the
 * corner alone. Lanes point to their block by its code, and orders, units and resources name
 * positions by code too.
 */
import type { YardPosition } from "../terminal.ts";

/**
 * The divisors are metres per degree, and the one for longitude holds only near this latitude.
 * Block A, 100 m east and 120 m north, comes out at about 7.95153 and 54.10108.
 */
const corner = { longitude: 7.95, latitude: 54.1 };
/** Metres from the yard's south-west corner. */
const at = (east: number, north: number) => ({
  longitude: corner.longitude + east / 65_300,
  latitude: corner.latitude + north / 111_200,
});

const block = (code: string, north: number): YardPosition => ({
  code,
  name: `Block ${code}`,
  type: "Block",
  gps: at(100, north),
});
/**
 * Master must be the code of a block, as it also starts the lane's own code: "A" and 2 give A2.
 * Lane 1 lies at 100 m east, right on its block's point, and lane 2 at 140 m.
 */
const lane = (master: string, number: number, slots: number, north: number): YardPosition => ({
  code: `${master}${number}`,
  name: `Lane ${master}${number}`,
  type: "Lane",
  master,
  slots,
  gps: at(60 + number * 40, north),
});

/**
 * Block A has to stay first: enlarge() takes the gps of positions[0] for its own block and docks.
 * It also adds the codes C, C1 to C100 and E1 to E60, which must stay free here.
 */
export const positions = (): YardPosition[] => [
  block("A", 120),
  lane("A", 1, 4, 120),
  lane("A", 2, 4, 120),
  block("B", 220),
  lane("B", 1, 6, 220),
  lane("B", 2, 6, 220),
  { code: "R1", name: "Track 1", type: "Railtrack", gps: at(300, 40) },
  { code: "R2", name: "Track 2", type: "Railtrack", gps: at(300, 60) },
  { code: "11", name: "Siding 11", use: "sorting", gps: at(340, 20) },
  { code: "12", name: "Siding 12", use: "sorting", gps: at(340, 30) },
  { code: "L1", name: "Truck 1", type: "Truckposition", needsDriver: true, gps: at(400, 120) },
  { code: "L2", name: "Truck 2", type: "Truckposition", needsDriver: true, gps: at(420, 120) },
  { code: "Q1", name: "Quay 1", gps: at(20, 20) },
  { code: "Y1", name: "Trailer place 1", use: "trailer", gps: at(400, 220) },
  { code: "Y2", name: "Trailer place 2", use: "trailer", gps: at(420, 220) },
  { code: "D1", name: "Dock 1", use: "dock", gps: at(500, 180) },
  { code: "D2", name: "Dock 2", use: "dock", gps: at(520, 180) },
  {
    code: "V1",
    name: "Processing 1",
    use: "processing",
    isVpcReservable: true,
    gps: at(220, 320),
  },
  { code: "V0", name: "Processing buffer", use: "processing", gps: at(200, 320) },
  { code: "VB", name: "Blackbox", use: "processing", gps: at(240, 320) },
  { code: "ANY", name: "Anywhere", virtual: true, gps: at(250, 180) },
  { code: "C0", name: "Clearing", use: "clearing", gps: at(530, 300) },
  { code: "S1", name: "Shelf 1", use: "storage", gps: at(540, 300) },
  { code: "S2", name: "Shelf 2", use: "storage", gps: at(545, 300) },
  { code: "S9", name: "Disposal", use: "storage", gps: at(550, 300) },
];
