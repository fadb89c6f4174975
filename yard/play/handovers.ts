/*
 * Makes the order that sends a unit from where it stands to a free lane, and answers with both
 * ends of the way and a value for printing. The unit's status and the lanes are checked before
 * addOrder writes to the terminal, so a refusal there leaves no order behind.
 */
import type { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import { findByKey, type Handlers, refuse } from "../desk.ts";
import { freeSlot } from "../moves.ts";
import { positionAt, unitRecord, whereabouts } from "../records.ts";
import { addOrder } from "./new-orders.ts";

/** A vehicle is handed to a driver, who takes it to the first free lane. */
export const handovers = {
  HandlingUnitApi: {
    linkHandlingUnitToDriver({ key, request: { driver } }, desk) {
      const { terminal } = desk;
      const unit = findByKey(terminal.units, key, "Unit");
      if (unit.handlingUnitStatus !== "ON_TERMINAL") refuse(`${key} is not on the terminal`);
      const { position: start, slot } = whereabouts(terminal, unit);
      // The lane where the unit stands already is passed over. With the unit on L1 and L2 full, L3
      // is taken if it has a free slot.
      const lane = terminal.positions.find(
        ({ code, type }) => type === "Lane" && code !== start && freeSlot(terminal, code),
      );
      const end = lane?.code ?? refuse("All lanes are full");
      // Asked before the order is added, so the answer names the slot that was free when the lane
      // was chosen.
      const endSlot = freeSlot(terminal, end);
      addOrder(desk, { unit: key, start, end, remark: `For ${driver}` });
      return {
        order: {
          handlingUnit: unitRecord(terminal, unit),
          startPosition: start ? { ...positionAt(terminal, start)!, slot } : undefined,
          endPosition: { ...positionAt(terminal, end)!, slot: endSlot },
          endSlot,
        },
        printingValues: [{ key: "{GATE}", value: "North gate" }],
      };
    },
  } satisfies Handlers<typeof HandlingUnitApi>,
};
