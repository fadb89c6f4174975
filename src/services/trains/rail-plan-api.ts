/*
 * Declares the calls for planning rail cars on tracks and for capturing the wagons of a train. A
 * `RailPlanTrack` brings both keys that `getRailplanEntries` takes: its own and that of its plan.
 * The entries come back with a slot each, and car key and slot together name the entry to delete,
 * while saving sends a whole entry with its plan. `captureTrain` stands apart and works by visit
 * and carrier.
 */
import { type NoInput, operation, service } from "#platform/backend/request.ts";
import type { CodeAndName } from "../basics.ts";
import { members, type Value } from "../enumeration.ts";
import type { Position } from "../master-data/positions.ts";
import type { WagonInformation } from "../visits/visits.ts";

export interface RailPlanTrack {
  key: string;
  name: string;
  spottedrailcars: number;
  slots: number;
  plan: { key: string; name: string };
}

/**
 * The slot belongs to the entry and not to the car. An entry whose car has no key lacks half of
 * what `deleteRailPlanEntry` takes.
 */
export interface RailPlanEntry {
  railcar: RailCar;
  slot: number;
  problems?: RailCarProblem[];
  direction?: RailCarDirection;
  /**
   * `straighten` finds the declared values under exactly this lower-case name.
   */
  fillingstatus?: FillingStatus;
  track?: string;
}

export interface RailCar {
  /** Missing: an unknown rail car. */
  key?: string;
  railcartype?: string;
  firstlevelcapacity?: number;
  secondlevelcapacity?: number;
  thirdlevelcapacity?: number;
}

export const RailCarProblem = members("DIRTY", "DAMAGED", "DOORDEFECT");
export type RailCarProblem = Value<typeof RailCarProblem>;

/**
 * Shares the name `direction` with `GateDirection` and `PositionScanDirection`, so a value added
 * here must not differ from one of theirs in letter case alone.
 */
export const RailCarDirection = members("UP", "DOWN");
export type RailCarDirection = Value<typeof RailCarDirection>;

export const FillingStatus = members("EMPTY", "FULL_INBOUND", "FULL_OUTBOUND");
export type FillingStatus = Value<typeof FillingStatus>;

export interface RailCarType {
  key: string;
  levelcount: number;
  firstlevelcapacity?: number;
  secondlevelcapacity?: number;
  thirdlevelcapacity?: number;
}

export type RailDestination = CodeAndName;

export interface CapturedWagon {
  destination?: RailDestination;
  position: Position;
  wagonInformation: WagonInformation;
}

export const RailPlanApi = service("RailPlanApi", {
  getTracksForActiveRailplans: operation<NoInput, RailPlanTrack[]>(),
  /** `key` is the track's. */
  getRailplanEntries: operation<{ planKey: string; key: string }, RailPlanEntry[]>(),
  /** `key` is the rail car's. */
  deleteRailPlanEntry: operation<{ key: string; slot: number }, void>(),
  /** The key " " stands for none. */
  getRailCarForKey: operation<{ key: string }, RailCar>(),
  getRailCarTypes: operation<NoInput, RailCarType[]>(),
  saveSpottedRailCar: operation<{ plan: string; railPlanEntry: RailPlanEntry }, void>(),
  getRailDestinations: operation<NoInput, { destinations: RailDestination[] }>(),
  captureTrain: operation<
    { visitKey: string; carrierKey: string; request: { wagons: CapturedWagon[] } },
    void
  >(),
});
