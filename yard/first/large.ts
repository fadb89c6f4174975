import type { Terminal, YardPosition } from "../terminal.ts";
import { order } from "./orders.ts";
import { vehicle, vin } from "./units.ts";

const vehicles = 5_000;
const orders = 500;
const slotsInLane = 50;

/** Fills the terminal up to the size of a real one, to see how the app bears it. */
export function enlarge(terminal: Terminal) {
  const block: YardPosition = {
    code: "C",
    name: "Block C",
    type: "Block",
    gps: terminal.positions[0]!.gps,
  };
  const lanes = Array.from({ length: vehicles / slotsInLane }, (_, index): YardPosition => {
    const code = `C${index + 1}`;
    const { longitude, latitude } = block.gps;
    const gps = { longitude: longitude + index / 20_000, latitude: latitude + 0.002 };
    return { code, name: `Lane ${code}`, type: "Lane", master: "C", slots: slotsInLane, gps };
  });
  terminal.positions.push(block, ...lanes);
  for (let index = 0; index < vehicles; index++) {
    const lane = lanes[Math.floor(index / slotsInLane)]!;
    const place = { position: lane.code, slot: (index % slotsInLane) + 1 };
    terminal.units.push(vehicle(1_000 + index, place));
  }
  for (let index = 0; index < orders; index++) {
    const start = lanes[Math.floor((index * 7) / slotsInLane)]!.code;
    const fields = { key: String(10_000 + index), unit: vin(1_000 + index * 7), start, end: "B2" };
    // Ten of them are the driver's.
    terminal.orders.push(order(index < 10 ? { ...fields, resource: "TRK-1" } : fields));
  }
  terminal.lastKey = 20_000;
}
