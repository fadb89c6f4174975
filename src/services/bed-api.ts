/*
 * Declares the backend calls about beds and the records they carry: the calls that change a known
 * bed take its bedId beside a nested request, while reporting an unknown bed sends a position and
 * no id.
 */
import { type NoInput, operation, service } from "#platform/backend/request.ts";
import type { CodeAndName } from "./basics.ts";
import type { Position } from "./master-data/positions.ts";

export interface Bed {
  bedId: string;
  /** Missing: an unknown bed. */
  bedType?: CodeAndName;
  currentPosition?: Position;
}

export interface BedDefectType {
  key: string;
  name: string;
}

export interface BedDefect {
  /**
   * The whole record when read; addDefect takes only its key, so a defect that was read cannot be
   * sent back unchanged.
   */
  damageType: BedDefectType;
  remark?: string;
}

/**
 * Type and position go as plain text here, where Bed holds a record for each, so a caller has to
 * pick the text out of both.
 */
export interface ReleaseBedRequest {
  bedType: string;
  currentPosition: string;
  remark?: string;
}

export interface CleanBedRequest {
  bedPollution: string;
  currentPosition: string;
  remark?: string;
}

export const BedApi = service("BedApi", {
  getBedInformation: operation<{ bedId: string }, { bedInformation?: Bed }>(),
  getBedPositions: operation<NoInput, Position[]>(),
  getBedTypes: operation<NoInput, CodeAndName[]>(),
  getBedPollutions: operation<NoInput, CodeAndName[]>(),
  getBedDefectTypes: operation<NoInput, BedDefectType[]>(),
  getBedDefects: operation<{ bedId: string }, BedDefect[]>(),
  releaseBed: operation<{ bedId: string; request: ReleaseBedRequest }, void>(),
  cleanBed: operation<{ bedId: string; request: CleanBedRequest }, void>(),
  unknownBed: operation<{ request: { currentPosition: string; remark?: string } }, void>(),
  /** `damageType` is the defect type's key. */
  addDefect: operation<{ bedId: string; request: { damageType: string; remark?: string } }, void>(),
});
