// What is asked and answered about units, besides the units themselves.
import type {
  AdditionalDataDefinition,
  AdditionalDataValue,
  DateTime,
  GpsCoordinates,
  Organization,
  PrintingValue,
} from "../basics.ts";
import { members, type Value } from "../enumeration.ts";
import type { Position } from "../master-data/positions.ts";
import type {
  Dimensions,
  HandlingUnit,
  HandlingUnitDisplayOption,
  HandlingUnitType,
  MoveOrder,
  VehicleState,
} from "./handling-units.ts";

/**
 * `type` decides how `value` is to be read. It is text even for a length, so turn it into a number
 * before comparing: as strings, "9" sorts after "17".
 */
export interface VinValidator {
  type: VinValidationType;
  value: string;
}

export const VinValidationType = members("MINLENGTH", "MAXLENGTH", "REGEX");
export type VinValidationType = Value<typeof VinValidationType>;

export const HandlingUnitActionType = members("DAMAGE", "HOLD");
export type HandlingUnitActionType = Value<typeof HandlingUnitActionType>;

export const PositionChangeErrorCode = members("CONFIRMOCCUPIED", "DRIVERREQUIRED");
export type PositionChangeErrorCode = Value<typeof PositionChangeErrorCode>;

/**
 * All three fields are required, so a unit cannot be sent with a wagon but no level. `level` is a
 * number here, while the tally types hold levels as text.
 */
export interface TrainInfo {
  visitKey: string;
  wagonKey: string;
  level: number;
}

export const BundleUseCase = members("ACCEPT", "DELIVER");
export type BundleUseCase = Value<typeof BundleUseCase>;

export interface VinWithNewPosition {
  vin: string;
  lanePosition: string;
}

export interface VpcVehicleList {
  /** When set, the list is shown in groups. */
  groupingLabel?: string;
  handlingUnits: VpcVehicleEntry[];
}

export interface VpcVehicleEntry {
  handlingUnit: HandlingUnit;
  /**
   * Optional even when the list has a `groupingLabel`, so a grouped view needs a place for entries
   * without a value.
   */
  groupingValue?: string;
  orderDescriptions?: string;
  additionalDescription1?: string;
  additionalDescription2?: string;
  firstScheduledStart?: DateTime;
  technicalOrderDescription?: string;
  technicalReferenceNumber?: string;
  technicalInstruction?: string;
  lastedEnd?: DateTime;
}

/** The backend may name them by their place here. */
export const VehicleDetailAction = members(
  "AdHocJob",
  "NextVehicle",
  "MoveOutVehicle",
  "MoveOutAndNextVehicle",
  "StartStopJob",
  "CompleteJob",
  "ShowJobDetail",
  "ShowAllParts",
  "ChangePosition",
  "AddDamage",
  "ShowDamageOptions",
  "EditVehicleRemark",
);
/**
 * New actions belong at the end of the list. One put before "StartStopJob" would move that and all
 * later ones by a place, and a place named by the backend would then pick a different action.
 */
export type VehicleDetailAction = Value<typeof VehicleDetailAction>;

export const VehicleDetailControl = members("VehicleRemark");
export type VehicleDetailControl = Value<typeof VehicleDetailControl>;

/** In the order in which they stand. */
export const VehicleDetailTab = members(
  "JobsAtPosition",
  "OpenJobs",
  "OtherJobs",
  "PartsAtPosition",
  "Details",
  "Damages",
  "Documentation",
);
export type VehicleDetailTab = Value<typeof VehicleDetailTab>;

export interface HandlingUnitAdditionalInformationAnswer {
  additionalInformation: AdditionalDataDefinition[];
  handlingUnitActions: HandlingUnitActionType[];
}

export interface AdditionalDataAnswer {
  additionalData: AdditionalDataDefinition[];
  displayOptions?: HandlingUnitDisplayOption[];
}

/**
 * Built like `HandlingUnitSearchResult`, but the units stand under `trailers`, so code that shows
 * search results cannot read both alike.
 */
export interface SearchHandlingUnitTrailerAnswer {
  code?: number;
  message?: string;
  trailers?: HandlingUnit[];
}

export interface CreateHandlingUnitRequest {
  type: HandlingUnitType;
  gps?: GpsCoordinates;
  positionKey?: string;
}

/**
 * With all fields optional an empty request compiles; it is up to the caller to put in a target.
 */
export interface HandlingUnitPositionChangeRequest {
  newPosition?: string;
  /**
   * Text, whereas a unit's own `slot` is a number: slot 5 goes out as "5".
   */
  newSlot?: string;
  gpsCoordinates?: GpsCoordinates;
  driver?: string;
  /**
   * Takes the same codes that name the obstacle, and has room for one. "CONFIRMOCCUPIED" and
   * "DRIVERREQUIRED" cannot both be sent in a single request.
   */
  confirmationCode?: PositionChangeErrorCode;
}

export interface ReceiveHandlingUnitRequest {
  /** A key, as `model`. */
  make?: string;
  model?: string;
  color?: string;
  /** On YZF systems the typed remark. */
  position?: string;
  slot?: string;
  emails?: string[];
  signature?: string;
  vehicleStates?: VehicleState[];
  trainInfo?: TrainInfo;
  location?: string;
  gpsCoordinates?: GpsCoordinates;
  /**
   * Nested here, while `HandlingUnit` holds length, width and height directly, so sizes copied
   * from a unit have to be regrouped.
   */
  dimensions?: Dimensions;
  additionalData?: AdditionalDataValue[];
}

export interface ReceiveHandlingUnitAnswer {
  handlingUnit?: HandlingUnit;
  additionalData?: AdditionalDataValue[];
}

export interface ReceiveTrailerRequest {
  nextLocation?: string;
  position: string;
  trailerType: string;
  additionalData?: AdditionalDataValue[];
  /**
   * Required, so the caller has to decide each time; there is no default to fall back on.
   */
  forceSetOnTerminal: boolean;
}

export interface SetHandlingUnitLeftRequest {
  signature?: string;
  /**
   * Called `additionalData` in the receive requests. An object built for one of those does not
   * carry its values over.
   */
  additionalDataValues?: AdditionalDataValue[];
  position?: string;
  gpsCoordinates?: GpsCoordinates;
}

export interface HandlingUnitToApplyEventInformationAnswer {
  handlingunit?: HandlingUnit;
  displayInformation?: AdditionalDataDefinition[];
}

export interface LinkHandlingUnitToDriverAnswer {
  order: MoveOrder;
  printingValues?: PrintingValue[];
}

export interface PrintingValuesByHandlingUnitAnswer {
  printingValues?: PrintingValue[];
  additionalData?: AdditionalDataValue[];
}

export interface PrepareForLinkingRequest {
  usecase?: "KEP_RECEIVE" | "HU_CLOSE";
  /**
   * Asks for the key alone, yet a whole `HandlingUnit` fits by structure and would take all its
   * other fields along. Build a new object with just the key.
   */
  handlingUnit?: { key: string };
  carrier?: Organization;
}

export interface HandleBundleRequest {
  bundles: HandlingUnit[];
  signatureName?: string;
  signature: string;
  usecase: BundleUseCase;
}

export interface HuDetailsAnswer {
  vpcRemark?: string;
  fields: AdditionalDataDefinition[];
}

export interface NextPositionAfterVpcAnswer {
  nextPosition: Position;
  possiblePositions?: Position[];
}

/**
 * The vehicles go by key, but the position goes as a whole object.
 */
export interface VpcVehicleExchangeRequest {
  positionAfterVpc: Position;
  currentHuKey: string;
  nextHuKey: string;
}
