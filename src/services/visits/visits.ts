// Vessels, trains and trucks that call at the yard, and their trips.
import type { CodeAndName, DateTime, Organization } from "../basics.ts";
import { members, type Value } from "../enumeration.ts";
import type { Position } from "../master-data/positions.ts";
import type { FuelType, HandlingUnit } from "../units/handling-units.ts";

/**
 * Just the key is certain. Lists such as `trips` may be missing altogether, which a loop has to
 * allow for.
 */
export interface Visit {
  key: string;
  code?: string;
  name?: string;
  visitType?: TransportMeans;
  visitStatus?: string;
  /** A position's code. */
  position?: string;
  trips?: Trip[];
  tour?: { carrier?: { name: string }; endLocation?: { name: string } };
  loadingRemark?: string;
  unloadingRemark?: string;
  remark?: string;
  estimatedTime?: DateTime;
  estimatedArrival?: DateTime;
  estimatedDeparture?: DateTime;
  arrival?: DateTime;
  departure?: DateTime;
  /**
   * The four counters come ready-made and apart from `trips`. Zero is a real count, so test for
   * undefined before showing something like 0 of 12.
   */
  currentLoadCount?: number;
  totalLoadCount?: number;
  currentUnloadCount?: number;
  totalUnloadCount?: number;
  loadDestinations?: CodeAndName[];
  allowedFuelTypes?: FuelType[];
  /** Missing: every restriction is allowed. */
  allowedLoadingRestrictions?: {
    deck?: LoadingRestriction;
    section?: LoadingRestriction;
    slot?: LoadingRestriction;
    height?: LoadingRestriction;
    destination?: LoadingRestriction;
    fuelTypes?: LoadingRestriction;
  };
  loadingMode?: LoadingMode;
  licensePlate?: string;
  driver?: string;
  carrier?: Organization;
}

/** On a train, one wagon. `editVisit` sends trips back with all their fields. */
export interface Trip {
  key: string;
  name?: string;
  handlingUnits?: HandlingUnit[];
  destination?: CodeAndName;
  position?: Position;
  loadLane?: Position;
  wagonInformation?: WagonInformation;
  /**
   * Optional, so a plain truth test treats a trip without the flag like one that is not incoming.
   */
  incoming?: boolean;
  loadVerificationStatus?: TripLoadVerificationStatus;
  estimatedDeparture?: DateTime;
}

export interface WagonInformation {
  wagonNo: string;
  /**
   * Optional here but required in `SortedWagon`, so a wagon without a number has to be given one
   * before a sorting is sent.
   */
  sequenceInTrain?: number;
  /** Missing: 2. */
  numberOfLevels?: number;
}

export const TransportMeans = members("TRAIN", "TRUCK", "VESSEL");
export type TransportMeans = Value<typeof TransportMeans>;

export const LoadingDirection = members("LOADING", "UNLOADING");
export type LoadingDirection = Value<typeof LoadingDirection>;

export const LoadingMode = members("UP", "DOWN");
export type LoadingMode = Value<typeof LoadingMode>;

/**
 * `allowed` set to false forbids a single restriction, whereas leaving out the visit's whole block
 * allows them all.
 */
export interface LoadingRestriction {
  allowed: boolean;
  /** Only on the destination. */
  mandatory?: boolean;
}

/**
 * Missing and unexpected VINs can occur together, and that case has its own member. A check for
 * missing VINs therefore has to test both `MISSINGVIN` and `MISSINGVINUNEXPECTEDVINS`; one for
 * unexpected VINs needs the latter and `VERIFIEDUNEXPECTEDVINS`.
 */
export const TripLoadVerificationStatus = {
  UNVERIFIED: "UNVERIFIED",
  VERIFIED: "VERIFIED",
  MISSINGVIN: "MISSING_VIN",
  VERIFIEDUNEXPECTEDVINS: "VERIFIED_UNEXPECTED_VINS",
  MISSINGVINUNEXPECTEDVINS: "MISSING_VIN_UNEXPECTED_VINS",
} as const;
export type TripLoadVerificationStatus = Value<typeof TripLoadVerificationStatus>;
