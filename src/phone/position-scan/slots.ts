// Lanes and their slots, as a walk along them counts. Slots begin at 1; at slot 0 none is left.

import { displayCodeOf, formatMakeAndModel } from "#library/formatters.ts";
import type { RoleAccessItem } from "#platform";
import type {
  LaneScan,
  PositionScanDirection,
  PositionScanInformation,
} from "#services/master-data/positions.ts";
import type { HandlingUnit } from "#services/units/handling-units.ts";

type Entered = number | null | undefined;

/** A slot of a lane, as reports name it. */
export interface SlotPlace {
  lane: string;
  slot: number;
}
export const laneSlotKey = ({ lane, slot }: SlotPlace): string => `${lane}-${slot}`;

export const toggleScanDirection = (direction: PositionScanDirection): PositionScanDirection =>
  direction === "UP" ? "DOWN" : "UP";

/** The user steps by hand: never below the first slot. */
export const stepSlot = (direction: PositionScanDirection, slot: number): number =>
  direction === "UP" ? slot + 1 : Math.max(1, slot - 1);
/** After a report: counting down ends at 0. */
export const nextSlotIndex = (slot: number, direction: PositionScanDirection): number =>
  direction === "UP" ? slot + 1 : Math.max(0, slot - 1);

/** How the backend writes that there is no maximum. */
export const noMaximum = -1;
export const enteredMaximum = (entered: Entered): number | undefined =>
  entered && entered !== noMaximum ? entered : undefined;
/** Where the lane ends: at the entered maximum, else at its last slot. */
export const highestSlot = (lane: LaneScan | undefined, entered: Entered): number | undefined =>
  enteredMaximum(entered) ?? lane?.handlingUnitLimit;

/** Where a lane is entered: at the slot that the user names, else at the lane's beginning in that direction. */
export const initialSlot = (
  direction: PositionScanDirection,
  startSlot: Entered,
  maxSlot: number | undefined,
): number => startSlot || (direction === "DOWN" && maxSlot) || 1;

/** Counting up, nobody can begin behind the maximum. */
export const beginsBehind = (
  maximum: Entered,
  startSlot: Entered,
  direction: PositionScanDirection | null | undefined,
): boolean =>
  direction === "UP" && (startSlot ?? 0) > (enteredMaximum(maximum) ?? Number.POSITIVE_INFINITY);

export const unitIn = (lane: LaneScan | undefined, slot: number): HandlingUnit | undefined =>
  lane?.slots?.[slot - 1]?.handlingunit;

/** The lanes with what was found in a slot; nothing empties it. A slot behind the last one is added. */
export function withSlot(
  { lanes = [] }: PositionScanInformation,
  { lane, slot }: SlotPlace,
  unit: HandlingUnit | undefined,
): PositionScanInformation {
  const changed = (one: LaneScan): LaneScan => {
    const length = Math.max(one.slots?.length ?? 0, slot);
    const slots = Array.from({ length }, (_, index) => one.slots?.[index] ?? null);
    slots[slot - 1] = unit ? { handlingunit: unit } : null;
    return { ...one, slots };
  };
  return { lanes: lanes.map((one) => (one.lane === lane ? changed(one) : one)) };
}

// ---- The overview of a lane

export interface LaneOverviewEntry {
  identifier: string;
  title: string;
  timeInfo: string;
  isVin: boolean;
}

/** The slots that the walk covers, and those behind them that were reported all the same. */
export function laneOverviewEntries(
  lane: LaneScan | undefined,
  {
    maxSlot = noMaximum,
    startSlot,
    direction,
    highestSlotScanned = 0,
  }: {
    maxSlot?: number;
    /** Only of the lane where the scan began. */
    startSlot?: Entered;
    direction: PositionScanDirection;
    highestSlotScanned?: number;
  },
  rights: readonly RoleAccessItem[],
): LaneOverviewEntry[] {
  const isUp = direction === "UP";
  const known = lane?.slots?.length ?? 0;
  const upTo = maxSlot === noMaximum ? known : isUp ? maxSlot : Math.min(known, maxSlot);
  const first = (isUp && startSlot) || 1;
  const last = Math.max((!isUp && startSlot) || upTo, highestSlotScanned);
  return Array.from({ length: Math.max(0, last - first + 1) }, (_, index) => {
    const slot = first + index;
    const unit = unitIn(lane, slot);
    return {
      identifier: unit ? displayCodeOf(unit) : "zib.noVin",
      title: formatMakeAndModel(unit, rights),
      timeInfo: laneSlotKey({ lane: lane?.lane ?? "", slot }),
      isVin: !!unit,
    };
  });
}
