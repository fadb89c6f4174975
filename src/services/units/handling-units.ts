// Everything that is moved: vehicles, trailers, containers, parcels.
import type {
  AdditionalDataValue,
  CodeAndName,
  DateTime,
  GpsCoordinates,
  LabelAndValue,
} from "../basics.ts";
import { members, type Value } from "../enumeration.ts";
import type { Position } from "../master-data/positions.ts";
import type { Visit } from "../visits/visits.ts";
import type { Damage } from "./damages.ts";

/** May come with its key alone. */
export interface HandlingUnit {
  /** Of a vehicle: its VIN. */
  key: string;
  displayCode?: string;
  name?: string;
  /**
   * May be missing, since a unit can come with its key alone; a check for "VEHICLE" must not treat
   * a missing type as a different one.
   */
  type?: HandlingUnitType;
  /**
   * Free text beside the closed set in `type`. Nothing in the type ties the two together, so one
   * may be set without the other.
   */
  handlingUnitType?: string;
  handlingUnitStatus?: HandlingUnitStatus;
  description?: string;
  make?: string;
  model?: string;
  color?: string;
  makeData?: VehicleMake;
  modelData?: VehicleModel;
  licensePlate?: string;
  position?: Position;
  /**
   * A number here, but `newSlot` and `slot` in the unit requests are strings, so it has to be
   * converted when it is sent back. Test for undefined, because a plain truth test would take slot
   * 0 for a missing one.
   */
  slot?: number;
  gpsCoordinates?: GpsCoordinates;
  nextPosition?: Position;
  nextDestination?: CodeAndName;
  finalDestination?: CodeAndName;
  /** A code, shown as it comes. */
  nextLocation?: string;
  customer?: { name: string };
  dealer?: { key: string; name?: string };
  estimatedTimeOfArrival?: DateTime;
  externalId?: string;
  additionalId?: string;
  additionalData?: AdditionalDataValue[];
  additionalDetail?: LabelAndValue;
  remark?: string;
  portOfOrigin?: string;
  length?: number;
  width?: number;
  height?: number;
  /** Missing counts as empty. */
  filterSchemas?: string[];
  needsBatteryCheck?: boolean;
  batteryLevel?: number;
  vehicleStates?: VehicleState[];
  /**
   * May contain released holds, as each entry carries its own `released` flag. A list that is not
   * empty therefore does not prove that the unit is held.
   */
  holds?: Hold[];
  damages?: Damage[];
  hasBlockingHold?: boolean;
  rft?: boolean;
  rfp?: boolean;
  fuelType?: FuelType;
  /**
   * Nested units have the same type, so they too may bring nothing but a key.
   */
  parentHandlingUnit?: HandlingUnit;
  linkedHandlingUnits?: HandlingUnit[];
  containerType?: string;
  containerSize?: string;
  /** A code. */
  trailerType?: string;
  trailerStatus?: TrailerStatus;
  seals?: string[];
  loadingCompleted?: boolean;
  /**
   * A visit holds trips and trips hold units, so the types run in a circle. The imports between
   * the two files are type-only and vanish at run time, so no module cycle results.
   */
  onVisit?: Visit;
  /** A code. */
  tour?: string;
  loadingInformation?: { level?: string; hasHoldsPreventLoading?: boolean };
  loadVerificationStatus?: HandlingUnitLoadVerificationStatus;
  vpcReservation?: { resource: string };
}

/**
 * Two members differ from their values: `GENERALCARGO` holds "GENERAL_CARGO" and `HIGHHEAVY` holds
 * "HIGH_HEAVY". Compare with the member, not with its name as text.
 */
export const HandlingUnitType = {
  VEHICLE: "VEHICLE",
  TRAILER: "TRAILER",
  CONTAINER: "CONTAINER",
  GENERALCARGO: "GENERAL_CARGO",
  HIGHHEAVY: "HIGH_HEAVY",
  RAILCAR: "RAILCAR",
  SAPHU: "SAPHU",
} as const;
/**
 * Shares its name with the constant, which TypeScript permits because types and values are kept
 * apart. A file that uses `import type` can annotate with it but cannot read
 * `HandlingUnitType.VEHICLE`.
 */
export type HandlingUnitType = Value<typeof HandlingUnitType>;

export const HandlingUnitStatus = {
  ANNOUNCED: "ANNOUNCED",
  ONTERMINAL: "ON_TERMINAL",
  LOADED: "LOADED",
  LEFT: "LEFT",
} as const;
export type HandlingUnitStatus = Value<typeof HandlingUnitStatus>;

export const TrailerStatus = members(
  "FREE",
  "ASSIGNED",
  "ALLOTTED",
  "COUPLED",
  "ON_TOUR",
  "TO_LOAD",
  "LOADING",
  "TO_UNLOAD",
  "UNLOADING",
  "NOT_AVAILABLE",
  "NOT_REQUIRED",
);
export type TrailerStatus = Value<typeof TrailerStatus>;

export interface HandlingUnitSearchResult {
  code?: number;
  message?: string;
  handlingUnits?: HandlingUnit[];
  createHandlingUnit?: boolean;
}

export const HandlingUnitDisplayOption = members("TWOCOLUMNS");
export type HandlingUnitDisplayOption = Value<typeof HandlingUnitDisplayOption>;

export interface Hold {
  key: string;
  type: HoldType;
  remark?: string;
  released: boolean;
  isReleaseHoldAllowed?: boolean;
  handlingUnitLeftAllowed?: boolean;
  /** Shown as it comes, as `releasedAt`. */
  createdAt?: string;
  releasedAt?: string;
}

export interface HoldType {
  code: string;
  name: string;
  confirmationCodeRequired?: boolean;
}

export interface VehicleMake {
  key: string;
  code: string;
  name: string;
}

export interface VehicleModel {
  key: string;
  code: string;
  name: string;
  description?: string;
  /**
   * `dimensions` can hold a height as well, and the type does not make the two agree.
   */
  height?: number;
  dimensions?: Dimensions;
}

export interface Dimensions {
  length?: number;
  width?: number;
  height?: number;
  weight?: number;
}

export interface VehicleState {
  key: string;
  displayCode: string;
  name?: string;
}

export interface FuelType {
  code?: string;
  name?: string;
}

export const HandlingUnitLoadVerificationStatus = {
  INLOADLANE: "IN_LOADLANE",
  UNEXPECTEDVIN: "UNEXPECTED_VIN",
} as const;
export type HandlingUnitLoadVerificationStatus = Value<typeof HandlingUnitLoadVerificationStatus>;

export interface MoveOrder {
  handlingUnit: HandlingUnit;
  fromYard?: Position;
  startPosition?: Position;
  toYard?: Position;
  endPosition?: Position;
  endSlot?: number;
  remark?: string;
}
