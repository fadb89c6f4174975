import type { ResourceApi } from "#services/resources/resource-api.ts";
import { findByCode, findByKey, type Handlers, refuse } from "../desk.ts";
import { put, standsIn, unitInSlot, vacate } from "../moves.ts";
import { positionAt, unitRecord } from "../records.ts";
import { addOrder } from "./new-orders.ts";
import { lanesBetween } from "./units.ts";

export const positionScans = {
  ResourceApi: {
    createPositionScan({ positionScanCreateRequest: { start, end, direction } }, desk) {
      const lanes = lanesBetween(desk.terminal, start, end);
      const scan = addOrder(desk, {
        start: lanes[0],
        end: lanes.at(-1),
        status: "started",
        resource: desk.resource?.resourceCode,
        workOrderType: "INSPECTION",
        subOrderType: "SUPPLY",
        orderType: { name: `Position scan ${direction}`, orderMask: "POSITIONSCAN" },
        cancelReasons: [{ code: "STOPPED", displayText: "Stopped", requiresRemark: false }],
      });
      return { result: { orderkey: scan.key } };
    },

    getPositionScanInformation({ order, maxSlot = -1, blocks }, { terminal }) {
      const { start, end } = findByKey(terminal.orders, order, "Order");
      if (!start) refuse("This order has no lane to scan");
      const lanes = blocks?.length
        ? terminal.positions.filter(({ master }) => master && blocks.includes(master))
        : lanesBetween(terminal, start, end).map((code) =>
            findByCode(terminal.positions, code, "Lane"),
          );
      return {
        lanes: lanes.map(({ code, slots = 0 }) => {
          const inLane = terminal.units.filter(
            ({ place }) => place && "position" in place && place.position === code,
          );
          return {
            lane: code,
            handlingUnitLimit: slots,
            slots: Array.from({ length: maxSlot > 0 ? maxSlot : slots }, (_, index) => {
              const unit = inLane.find((one) => standsIn(one, code, index + 1));
              return unit ? { handlingunit: unitRecord(terminal, unit) } : null;
            }),
          };
        }),
      };
    },

    /** What is seen counts, whatever was thought before. */
    reportPositionScan: ({ reportedPositionScans }, { terminal }) =>
      reportedPositionScans.flatMap(({ newPosition, newSlot, handlingUnit, gps }) => {
        const slot = Number(newSlot);
        const { slots } = findByCode(terminal.positions, newPosition, "Position");
        const unit = handlingUnit && findByKey(terminal.units, handlingUnit, "Unit");
        // It was seen before others have moved it.
        const { given = 0 } = terminal;
        const known = [unit, unitInSlot(terminal, newPosition, slot)];
        if (known.some((one) => one && (one.movedAt ?? 0) > given)) refuse("Moved since");
        vacate(terminal, newPosition, slot, unit || undefined);
        if (!unit) return [];
        // More may stand in a lane than it was made for.
        const isBeyond = slots !== undefined && slot > slots;
        put(terminal, unit, { position: newPosition, slot: (!isBeyond && slot) || undefined });
        unit.gpsCoordinates = gps ?? unit.gpsCoordinates;
        return [
          { ...unitRecord(terminal, unit), position: positionAt(terminal, newPosition), slot },
        ];
      }),

    performOrderByType({ request: { handlingUnitKey } }, { terminal }) {
      findByKey(terminal.units, handlingUnitKey, "Unit");
    },
  } satisfies Handlers<typeof ResourceApi>,
};
