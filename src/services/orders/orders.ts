// Orders, and the commands that work them.
import type {
  AdditionalDataValue,
  CodeAndName,
  DateTime,
  DocumentationType,
  GpsCoordinates,
  LabelAndValue,
  Priority,
} from "../basics.ts";
import { members, type Value } from "../enumeration.ts";
import type { Position } from "../master-data/positions.ts";
import type { Contact, ResourceInformation } from "../resources/resources.ts";
import type { FuelType, HandlingUnit, HandlingUnitDisplayOption } from "../units/handling-units.ts";
import type { CheckList, OrderDataField } from "./check-lists.ts";

/**
 * Only `key`, `nr` and `status` are required. The rest may be missing and has to be checked before
 * use, also one level down: `transportDetails` can be there without its `displayFields`.
 */
export interface Order {
  collective?: boolean;
  multipleTour?: boolean;
  /** A number as text. Users know the order by its `nr`. */
  key: string;
  /**
   * Some calls want this number although their parameter is named `key`: `getRoute`,
   * `createRetourOrder` and those that find a part picking list by its order. Both are strings, so
   * the compiler doesn't notice when the wrong one is passed.
   */
  nr: string;
  status: WorkOrderStatus;
  workOrderType?: WorkOrderType;
  subOrderType?: SubOrderType;
  orderType?: { name?: string; orderMask?: OrderMask };
  quantity?: number;
  priority?: Priority;
  actionLabel?: OrderActionLabel;
  orderDisplayOptions?: OrderDisplayOption[];
  handlingUnit?: HandlingUnit;
  startName?: string;
  endName?: string;
  startPosition?: Position;
  endPosition?: Position;
  /**
   * A number, like `alternativeSlot` in `FinishOrderData`, whereas a reported position scan
   * carries its slot as text.
   */
  endSlot?: number;
  finalEndPosition?: Position;
  dueTime?: DateTime;
  remark?: string;
  activity?: { name: string };
  additionalDetail?: LabelAndValue;
  transportDetails?: {
    displayFields?: LabelAndValue[];
    displayOptions?: HandlingUnitDisplayOption[];
  };
  patient?: {
    name?: string;
    dateOfBirth?: string;
    visitNumber?: string;
    ward?: string;
    room?: string;
  };
  refuelingInstruction?: {
    full?: boolean;
    quantity?: number;
    unit?: string;
    suggestedFuelType?: FuelType;
    allowedFuelTypes?: FuelType[];
  };
  vehicleSwapOrder?: {
    handlingUnit?: {
      code?: string;
      make?: string;
      model?: string;
      color?: string;
      additionalDetail?: string;
    };
    scanValues?: string[];
  };
  documentationDetails?: {
    documents?: OrderDocument[];
    documentationsFields?: DocumentationField[];
  };
  allowReportDamages?: boolean;
  hasLoaditemInformation?: boolean;
  qrCode?: { data: string; withLabel?: boolean };
  confirmationCodes?: { codes: ConfirmationCode[] };
  cancelReasons?: CancelReason[];
  possibleProblems?: CodeAndName[];
  hasReinforcement?: boolean;
  contactDetails?: Contact;
  /** When set, a return order can be made. */
  orderRetourOption?: string;
  signatureFieldOption?: SignatureFieldOption;
  additionalFields?: AdditionalField[];
  orderDataFields?: OrderDataField[];
  checkLists?: CheckList[];
  contentInformation?: OrderContent[];
  routeInformations?: {
    name?: string;
    currentStep?: string;
    currentPosition?: string;
    options?: RouteOption[];
  };
}

/**
 * Keys and values differ in case: `WorkOrderStatus.New` is "new", so a comparison with "New" never
 * matches.
 */
export const WorkOrderStatus = {
  New: "new",
  Blocked: "blocked",
  Assigned: "assigned",
  Started: "started",
  Completed: "completed",
  Cancelled: "cancelled",
} as const;
export type WorkOrderStatus = Value<typeof WorkOrderStatus>;

export const WorkOrderType = members("MOVE", "PICKING", "INSPECTION", "HANDLING");
export type WorkOrderType = Value<typeof WorkOrderType>;

export const SubOrderType = members("LOAD", "UNLOAD", "LOADUNLOAD", "SUPPLY");
export type SubOrderType = Value<typeof SubOrderType>;

export const OrderMask = members("POSITIONSCAN", "LOADCARGO");
export type OrderMask = Value<typeof OrderMask>;

/**
 * Spelled out because three values have underscores that their keys lack: ENDLOADING, GOTOUNIT and
 * STARTLOADING. A received "GO_TO_UNIT" therefore can't be used as a key of this object; compare
 * it with the values.
 */
export const OrderActionLabel = {
  ARRIVE: "ARRIVE",
  CALLED: "CALLED",
  COUPLE: "COUPLE",
  DECOUPLE: "DECOUPLE",
  DELIVER: "DELIVER",
  ENDLOADING: "END_LOADING",
  EXECUTE: "EXECUTE",
  GOTOUNIT: "GO_TO_UNIT",
  LOAD: "LOAD",
  PICK: "PICK",
  READ: "READ",
  START: "START",
  STARTLOADING: "START_LOADING",
  UNLOAD: "UNLOAD",
  WAIT: "WAIT",
} as const;
export type OrderActionLabel = Value<typeof OrderActionLabel>;

export const OrderDisplayOption = members(
  "SHOWINLIST",
  "ROUTEMAP",
  "HIDEBADGES",
  "DISABLEFINISHATFINALEND",
  "DISABLEFINISHATINTERMEDIATEEND",
);
export type OrderDisplayOption = Value<typeof OrderDisplayOption>;

export const RouteOption = members("FINISHORDERDISABLED", "ALTERNATIVETARGET");
export type RouteOption = Value<typeof RouteOption>;

export const SignatureFieldOption = members("ENABLED", "REQUIRED");
export type SignatureFieldOption = Value<typeof SignatureFieldOption>;

/**
 * Look at `type` before comparing a scan with `code`. With a REGEX code of "A[0-9]+" the scan
 * "A12" matches the pattern but doesn't equal it, so a plain comparison would turn it down.
 */
export interface ConfirmationCode {
  /** Of type REGEX: a pattern. */
  code: string;
  group?: ConfirmationCodeGroup;
  type?: ConfirmationCodeType;
}

export const ConfirmationCodeGroup = members(
  "ORDERID",
  "MATERIAL",
  "STARTPOSITION",
  "ENDPOSITION",
  "LOCATION",
  "TRAILER",
);
export type ConfirmationCodeGroup = Value<typeof ConfirmationCodeGroup>;

export const ConfirmationCodeType = members("FIX", "REGEX");
export type ConfirmationCodeType = Value<typeof ConfirmationCodeType>;

/**
 * Goes out in `FinishOrderData.scannedCodes`. It has no `type`, since `code` is the text that was
 * captured and not a pattern; `manual` keeps typed input apart from a real scan.
 */
export interface ScannedConfirmationCode {
  code: string;
  manual: boolean;
  group?: ConfirmationCodeGroup;
}

export interface CancelReason {
  code: string;
  displayText: string;
  /**
   * When true, `remark` in `OrderCancellation` has to be filled in. It is optional there, so the
   * compiler doesn't enforce this.
   */
  requiresRemark: boolean;
  onlyOptionForOrder?: boolean;
}

export interface OrderCancellation {
  key: string;
  /** Empty for an order without reasons. */
  cancelReason: { code?: string; remark?: string };
}

/**
 * `code` ties the definition to the `AdditionalFieldValue` that is sent when the order is
 * finished. A mandatory field without a value still type-checks, so that rule has to be tested
 * before sending.
 */
export interface AdditionalField {
  code: string;
  label: string;
  mandatory: boolean;
}

export interface AdditionalFieldValue {
  code: string;
  value: string;
}

export interface OrderContent {
  code: string;
  contentDescription?: string;
}

export interface OrderDocument {
  key: string;
  documentationType: DocumentationType;
  contents?: string[];
  /** Image data; of a URL its address. */
  content?: string;
  message?: string;
}

/**
 * Tells whether data of this type is there but doesn't hold it; documents stand in the `documents`
 * list next to these fields or come from `getDocumentationsForOrder`.
 */
export interface DocumentationField {
  documentationType: DocumentationType;
  dataAvailable: boolean;
  mandatory: boolean;
}

/**
 * One entry of the list that `finishOrder` sends. Several orders finished together give several
 * entries, each with its own `key`. Nothing else is required, so what the order demands, such as
 * mandatory fields or a signature, has to be checked before the entry is built.
 */
export interface FinishOrderData {
  key: string;
  scannedCodes?: ScannedConfirmationCode[];
  alternativeTarget?: string;
  alternativeSlot?: number;
  lastStep?: boolean;
  vehicleSwapConfirmation?: { type: VehicleSwapConfirmationType };
  /**
   * Bears the name of the key in `OrderCommandResult.confirmation`, so a finish that was answered
   * with a question can be sent again with the key from that answer.
   */
  confirmationKey?: string;
  additionalFields?: AdditionalFieldValue[];
  /**
   * Answers the order's `orderDataFields`, as `additionalFields` answers the list of that name.
   * The two lists have different value types and can't be merged.
   */
  orderDataFields?: AdditionalDataValue[];
  signature?: string;
  signatureName?: string;
  orderRetour?: OrderRetour;
  orderRetourScan?: string;
  refuelingConfirmation?: { fuelType: FuelType; quantity: number };
  gps?: GpsCoordinates;
}

export const VehicleSwapConfirmationType = members("SWAPPED", "NOSWAPEMPTYSLOT");
export type VehicleSwapConfirmationType = Value<typeof VehicleSwapConfirmationType>;

export const OrderRetour = members("NOTHING", "ASSIGN", "CREATE");
export type OrderRetour = Value<typeof OrderRetour>;

/**
 * A call that succeeds can still have refused single orders, so each `code` has to be read. Codes
 * 0 and 3, for example, mean that the second order was refused and the first wasn't. The entries
 * don't name their orders, and the list itself may be missing.
 */
export interface OrderCommandAnswer {
  result?: OrderCommandResult[];
  resourceInformation?: ResourceInformation;
  message?: string;
}

/** What became of one order. */
export interface OrderCommandResult {
  /** Above 0: refused. */
  code: number;
  message?: string;
  /** The backend asks to confirm the position. */
  confirmation?: { confirmationKey: string; message?: string };
}

/**
 * The key is spelled `orderKey` here but `orderkey` in `AssignSelfRequest` and `NewOrderAnswer`.
 * `assignResult` may be missing, so a test for FAILED alone doesn't prove that the order was
 * assigned.
 */
export interface AssignAnswer {
  assignResult?: AssignResult;
  assignResultDisplay?: string;
  resourceInformation?: ResourceInformation;
  /** The order that a free scan assigned. */
  orderKey?: string;
}

export const AssignResult = members("ASSIGNED", "LOADED", "FAILED");
export type AssignResult = Value<typeof AssignResult>;

export interface AvailableOrders {
  orders: Order[];
  freeLoadingOptions?: FreeLoadingOption[];
  /** Missing or 0: no maximum. */
  maxOrders?: number;
  /**
   * `AssignSelfRequest` has a field of the same name, in which this text can be handed back when
   * one of these orders is taken.
   */
  context?: string;
  additionalInfo?: string;
  allowFreeScanning?: boolean;
  ordersAssigned?: boolean;
}

export const FreeLoadingOption = members(
  "LOADINGHU",
  "WITHSELECT",
  "WITHSCAN",
  "ALLOWMANUALSELECT",
);
export type FreeLoadingOption = Value<typeof FreeLoadingOption>;

export const FinishLoadingReason = members("FULL");
export type FinishLoadingReason = Value<typeof FinishLoadingReason>;

/**
 * The key stands in one of two places, so both have to be read: `{ result: { orderkey: "12" } }`
 * has none at the top. Both may be missing, which leaves the caller without a key to open the new
 * order.
 */
export interface NewOrderAnswer {
  orderkey?: string;
  result?: { orderkey: string };
}

export interface TransportType {
  code: string;
  name?: string;
  orderType: WorkOrderType;
}

export const OrderCreateOption = members("HUAUTOMATICTARGET", "HUMIXEDTARGET", "HUONTARGET");
export type OrderCreateOption = Value<typeof OrderCreateOption>;

/**
 * Looked up from a scanned text by `getStandingOrderGroup`. `selfAssignable` bears on the
 * `selfAssign` flag that `callStandingOrderGroup` sends, and it may be missing.
 */
export interface StandingOrderGroup {
  key: string;
  name: string;
  standingOrders: Order[];
  selfAssignable?: boolean;
}

export interface OrderListAnswer {
  caption?: string;
  orders: Order[];
}

export const OrderListType = members("ALL", "OWN");
export type OrderListType = Value<typeof OrderListType>;

export interface PickingTour {
  code: string;
  /**
   * Can be missing as well as empty, so fall back to an empty list before counting or looping.
   */
  pickingItems?: PickingItem[];
  dueIntervalFrom?: DateTime;
  dueIntervalTo?: DateTime;
}

export interface PickingItem {
  code: string;
  status: PickingItemStatus;
  statusDescription?: string;
  currentPosition?: Position;
  startPosition?: Position;
  endPosition?: Position;
  content?: string;
}

/** What orders have, too, is written as theirs: records don't tell the two apart by a name. */
export const PickingItemStatus = {
  ASSIGNED: "assigned",
  COMPLETED: "completed",
  DELETED: "Deleted",
  READY: "Ready",
  WAITING: "Waiting",
} as const;
/**
 * The case is mixed and matters: "assigned" and "completed" are lower case, while "Deleted",
 * "Ready" and "Waiting" start with a capital. Compare with the members instead of typing the text.
 */
export type PickingItemStatus = Value<typeof PickingItemStatus>;
