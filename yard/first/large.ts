/*
 * Grows a terminal in place by a block of full lanes, one order for each new vehicle, and a set of
 * docks with deliveries. Lanes come first, because vehicles and orders both take their position
 * codes from that array. Everything is appended, so the terminal needs at least one position
 * beforehand, whose gps is reused. A second call on the same terminal would add the same keys
 * again.
 */
import type { Terminal, YardPosition } from "../terminal.ts";
import { delivery, deliveryAction } from "./deliveries.ts";
import { order } from "./orders.ts";
import { vehicle, vin } from "./units.ts";

/**
 * Has to stay a multiple of slotsInLane: with 5,010 there would still be 100 lanes, and vehicle
 * 5,000 would look up lanes[100] and fail on lane.code.
 */
const vehicles = 5_000;
const orders = 5_000;
/** Besides the one that he has in every yard. */
const ofDriver = 9;
const slotsInLane = 50;
const loadingSites = 60;
const slotsAtSite = 4;
const deliveries = 300;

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
    // Slots count from 1: index 1,234 lands in lanes[24], which is C25, at slot 35.
    const place = { position: lane.code, slot: (index % slotsInLane) + 1 };
    terminal.units.push(vehicle(1_000 + index, place));
  }
  for (let index = 0; index < orders; index++) {
    // 7 shares no factor with 5,000, so each vehicle gets exactly one order; index 715 gives 5,005
    // % 5,000 = 5, the sixth vehicle of C1.
    const one = (index * 7) % vehicles; // neighbours are not called one after the other
    const start = lanes[Math.floor(one / slotsInLane)]!.code;
    const fields = { key: String(10_000 + index), unit: vin(1_000 + one), start, end: "B2" };
    terminal.orders.push(order(index < ofDriver ? { ...fields, resource: "TRK-1" } : fields));
  }
  addDeliveries(terminal);
  // Lies above 14999, the highest order key made here, so numbers counted up from it cannot meet
  // one.
  terminal.lastKey = 20_000;
}

const states = ["ACTIONINPROGRESS", "CALLED", "ATPOSITION", "ACTIONFINISHED", "ATPLANT"] as const;
/** A plant at its busiest: at most of the sites a truck is being worked at, and others wait. */
function addDeliveries(terminal: Terminal) {
  const { gps } = terminal.positions[0]!;
  for (let index = 0; index < loadingSites; index++) {
    const site = { code: `E${index + 1}`, name: `Ramp ${index + 1}` };
    const hall = `Hall ${Math.floor(index / 12) + 1}`;
    terminal.positions.push({ ...site, use: "dock", gps });
    terminal.loadingSites.push({ ...site, group: hall, groupName: hall, slots: slotsAtSite });
  }
  for (let index = 0; index < deliveries; index++) {
    const key = `DL-${1_000 + index}`;
    const turn = Math.floor(index / loadingSites);
    // The turn is added because 60 sites divide evenly by 5 states: without it, all five
    // deliveries of a site would share one state. E1 gets index 0, 60, 120, 180 and 240, and so
    // each state once.
    const deliveryState = states[(index + turn) % states.length]!;
    const position = `E${(index % loadingSites) + 1}`;
    const slot = (turn % slotsAtSite) + 1;
    // A called truck is not at the site yet, so the site is its next position. With ATPLANT
    // neither pair is set, as spreading false adds nothing.
    const place =
      deliveryState === "CALLED"
        ? { nextPosition: position, nextSlot: slot }
        : { currentPosition: position, currentSlot: slot };
    const isAtWork = deliveryState === "ACTIONINPROGRESS";
    terminal.deliveries.push(
      delivery({
        key,
        licensePlate: `HB TR ${1_000 + index}`,
        carrier: index % 2 ? "Nordline" : "Railco",
        supplier: "Velin Seats",
        deliveryState,
        inPlant: true,
        ...(deliveryState !== "ATPLANT" && place),
        actions: [
          deliveryAction({
            key: `${key}-1`,
            position,
            actionState: isAtWork ? "INPROGRESS" : "OPEN",
          }),
        ],
      }),
    );
  }
}
