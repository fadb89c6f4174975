/*
 * Declares the calls for receiving a train, from choosing carrier and position to ordering its
 * wagons. `addTrainVisit` may answer with a visit key, which the wagon calls need. `addWagon`
 * answers with a wagon key, and editing, deleting and the search for linking take both keys
 * together. Changes to wagons do not answer with the visit, so `getRTVisit` has to read it again.
 */
import { type NoInput, operation, service } from "#platform/backend/request.ts";
import type { DateTime, Organization } from "../basics.ts";
import type { Position } from "../master-data/positions.ts";
import type { HandlingUnitSearchResult } from "../units/handling-units.ts";

/**
 * `straighten` goes by member names, so it looks `status` up among the order and picking statuses
 * too; a visit status with the same letters would take their spelling.
 */
export interface TrainVisit {
  key: string;
  displayCode: string;
  name?: string;
  /** Among others "ANNOUNCED" and "ARRIVED". */
  status: string;
  arrival?: DateTime;
  position?: Position;
  levels: number;
  trainWagons?: TrainWagon[];
}

export interface TrainWagon {
  key: string;
  wagonNo: string;
  /**
   * After `reorderWagons` with the keys "b", "a", wagon "b" has 1 and "a" has 2.
   */
  sequenceInTrain: number;
  position?: Position;
}

export interface AddTrainVisitRequest {
  carrierCode: string;
  positionCode: string;
  trainNo: string;
}

export const ReceiveTrainApi = service("ReceiveTrainApi", {
  getRTVisits: operation<NoInput, TrainVisit[]>(),
  getRTVisit: operation<{ visitKey: string }, TrainVisit>(),
  getTrainCarriers: operation<NoInput, Organization[]>(),
  getTrainPositions: operation<NoInput, Position[]>(),
  addTrainVisit: operation<{ request: AddTrainVisitRequest }, { visitKey?: string }>(),
  setVisitOperational: operation<{ visitKey: string; request: { positionCode: string } }, void>(),
  addWagon: operation<
    { visitKey: string; request: { positionCode: string; wagonNo: string } },
    { wagonKey: string }
  >(),
  editWagon: operation<
    { visitKey: string; wagonKey: string; request: { positionCode: string } },
    void
  >(),
  deleteWagon: operation<{ visitKey: string; wagonKey: string }, void>(),
  /** Numbers the wagons from 1 in this order. */
  reorderWagons: operation<{ visitKey: string; request: { wagonKeys: string[] } }, void>(),
  /** May allow to create the unit. */
  searchHandlingUnitForLinking: operation<
    { search: string; visitKey: string; wagonKey: string },
    HandlingUnitSearchResult
  >(),
});
