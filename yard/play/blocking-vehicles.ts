import type { HandlingUnitApi } from "#services/units/handling-unit-api.ts";
import { findByKey, type Handlers, refuse } from "../desk.ts";
import { freeSlot, put } from "../moves.ts";
import { whereabouts } from "../records.ts";
import { addOrder } from "./new-orders.ts";

export const blockingVehicles = {
  HandlingUnitApi: {
    changePositionsOfBlockingVehicles({ newPositions }, { terminal }) {
      for (const { vin, lanePosition } of newPositions?.vinsWithNewPositions ?? [])
        put(terminal, findByKey(terminal.units, vin, "Vehicle"), { position: lanePosition });
    },
    /** Somebody else clears the way. */
    moveBlockingVehicle({ key }, desk) {
      const { terminal } = desk;
      const { position: start } = whereabouts(terminal, findByKey(terminal.units, key, "Vehicle"));
      const lane = terminal.positions.find(
        ({ code, type }) => type === "Lane" && code !== start && freeSlot(terminal, code),
      );
      if (!lane) refuse("No lane is free");
      addOrder(desk, { unit: key, start, end: lane.code });
    },
  } satisfies Handlers<typeof HandlingUnitApi>,
};
