// Places of the yard, and what a walk along the lanes finds there.
import type { GpsCoordinates } from "../basics.ts";
import { members, type Value } from "../enumeration.ts";
import type { HandlingUnit } from "../units/handling-units.ts";

export interface Position {
  code: string;
  name?: string;
  slot?: number;
  type?: PositionType;
  /** Code of the block above a lane. */
  master?: string;
  /** Key of the unit that this place is: an order may end in a trailer. */
  handlingUnit?: string;
  isVpcReservable?: boolean;
  virtual?: boolean;
  slotRequired?: boolean;
}

export const PositionType = members("Railtrack", "Truckposition", "Lane", "Block");
export type PositionType = Value<typeof PositionType>;

/** `key` and `code` hold the same text. */
export interface Location {
  key: string;
  code: string;
  name: string;
}

export interface PositionScanInformation {
  /** In the order in which they are scanned. */
  lanes?: LaneScan[];
}

export interface LaneScan {
  lane: string;
  /** Slot n stands at index n - 1. */
  slots: (SlotEntry | null)[];
  /** Number of slots. */
  handlingUnitLimit: number;
}

export interface SlotEntry {
  handlingunit: HandlingUnit;
}

export interface ReportedPositionScan {
  newPosition: string;
  newSlot: string;
  /** Missing: the slot is empty. */
  handlingUnit?: string;
  gps?: GpsCoordinates;
  visit?: string;
  offline?: boolean;
}

export const PositionScanDirection = members("UP", "DOWN");
export type PositionScanDirection = Value<typeof PositionScanDirection>;
