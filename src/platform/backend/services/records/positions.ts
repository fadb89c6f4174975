// Places of the yard, and what a walk along the lanes finds there.

import { members, type Value } from "../enumeration.ts";
import type { GpsCoordinates } from "./basics.ts";
import type { HandlingUnit } from "./handling-units.ts";

export interface Position {
  code: string;
  name?: string;
  slot?: number;
  type?: PositionType;
  master?: string;
  handlingUnit?: string;
  isVpcReservable?: boolean;
  virtual?: boolean;
  slotRequired?: boolean;
}

export const PositionType = members("Railtrack", "Truckposition", "Lane", "Block");
export type PositionType = Value<typeof PositionType>;

export interface Location {
  key: string;
  code: string;
  name: string;
}

export interface PositionScanInformation {
  lanes: LaneScan[];
}

export interface LaneScan {
  lane: string;
  slots: (SlotEntry | null)[];
  handlingUnitLimit: number;
}

export interface SlotEntry {
  handlingunit: HandlingUnit;
}

export interface ReportedPositionScan {
  newPosition: string;
  newSlot: string;
  handlingUnit?: string;
  gps?: GpsCoordinates;
  visit?: string;
  offline?: boolean;
}

export const PositionScanDirection = members("UP", "DOWN");
export type PositionScanDirection = Value<typeof PositionScanDirection>;
