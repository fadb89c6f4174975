/*
 * Describes a delivery, its actions and the records around it, such as gate tasks, loading sites
 * and pallet balances, as DeliveryApi sends and receives them. A delivery holds its actions, an
 * action its materials, and isDeliveryActionAllowed reads state, lock, position and actions from
 * here to decide what may be done. Each enumeration is a constant and a type of the same name: the
 * constant gives the values at run time, the type is the union of those values. The interfaces
 * leave no trace at run time, so nothing here checks what the backend sends.
 */
import type { AdditionalDataValue, CodeAndName, Color, DateTime, Priority } from "../basics.ts";
import { members, type Value } from "../enumeration.ts";
import type { Position } from "../master-data/positions.ts";

export interface Delivery {
  key: string;
  nr?: string;
  licensePlate?: string;
  carrier?: string;
  supplier?: string;
  description?: string;
  remark?: string;
  referenceNumber?: string;
  vehicleType?: string;
  deliveryType?: { name: string };
  deliveryState: DeliveryState;
  /** Three states: missing means that no deposit is asked for. */
  depositPayed?: boolean;
  inPlant?: boolean;
  locked?: boolean;
  showWarning?: boolean;
  priority?: Priority;
  /**
   * Times are plain strings and must be parsed before they are compared, as their zones may
   * differ: "2024-05-17T06:30:00+02:00" is earlier than "2024-05-17T05:00:00+00:00", though it
   * sorts after it as text.
   */
  plannedStart?: DateTime;
  plannedEnd?: DateTime;
  plannedExit?: DateTime;
  relevantSortingTime?: DateTime;
  /** Minutes, 0 and below included, as `currentActionDuration`. */
  plannedDuration?: number;
  currentActionDuration?: number;
  /** A code, as `nextPosition`. */
  currentPosition?: string;
  nextPosition?: string;
  currentPositionRef?: Position;
  nextPositionRef?: Position;
  currentSlot?: number;
  nextSlot?: number;
  displayOrder?: number;
  /**
   * Missing counts as true in the fallback rule for INMYWORKAREA, which refuses only an explicit
   * false.
   */
  atMyWorkingArea?: boolean;
  loadingSchemeUrl?: string;
  /**
   * The order matters: currentDeliveryAction takes the first that is OPEN or INPROGRESS. From
   * COMPLETED, OPEN, INPROGRESS it returns the second.
   */
  actions?: DeliveryAction[];
  currentAction?: DeliveryAction;
  /**
   * Missing and empty differ. Without the list the rules table decides; an empty list forbids
   * every action, because includes then gives false and ?? falls through only on null or
   * undefined.
   */
  allowedActions?: DeliveryActionFlag[];
}

/**
 * BREAK is in none of the lists of the fallback rules, so such a delivery can be locked or
 * unlocked there, but not called, arrived, started or stopped.
 */
export const DeliveryState = members(
  "PLANNED",
  "CREATED",
  "ATPLANT",
  "CALLED",
  "ATPOSITION",
  "ACTIONINPROGRESS",
  "ACTIONFINISHED",
  "COMPLETED",
  "CANCELLED",
  "DELETED",
  "BREAK",
);
export type DeliveryState = Value<typeof DeliveryState>;

export interface DeliveryAction {
  key: string;
  name: string;
  actionState: DeliveryActionState;
  actionType: DeliveryActionType;
  actionProperties?: DeliveryActionProperty[];
  /**
   * For a delivery in ATPOSITION, canBeCalled compares this code with currentPosition: at "G1", an
   * open next action at "G2" allows the call, one at "G1" or without a position does not.
   */
  position?: Position;
  positionSlot?: CodeAndName;
  bookObject?: CodeAndName;
  materials?: DeliveryMaterial[];
  remark?: string;
  loadingQuantity?: number;
  loadingUnit?: string;
  requiresPalletBalance?: boolean;
  plannedStart?: DateTime;
  plannedEnd?: DateTime;
}

export const DeliveryActionState = members("OPEN", "INPROGRESS", "COMPLETED", "DELETED");
export type DeliveryActionState = Value<typeof DeliveryActionState>;

/**
 * Not built with members, because the first two values differ from their names:
 * DeliveryActionType.LOADING is "Loading". Without "as const" the values would widen to string,
 * and the type below with them.
 */
export const DeliveryActionType = {
  LOADING: "Loading",
  UNLOADING: "Unloading",
  ENTRYHANDLING: "ENTRYHANDLING",
  EXITHANDLING: "EXITHANDLING",
} as const;
export type DeliveryActionType = Value<typeof DeliveryActionType>;

export const DeliveryActionProperty = members("CONTAINSDYNAMICUNLOADING");
export type DeliveryActionProperty = Value<typeof DeliveryActionProperty>;

export interface DeliveryMaterial {
  key: string;
  bookObject?: CodeAndName;
  loadingQuantity?: number;
  /** A record here, a text in `DeliveryAction`. */
  loadingUnit?: { code: string; description?: string };
}

/**
 * The rules table in allowed-actions.ts is a Record over these flags, so a flag added here does
 * not compile until it has a rule there.
 */
export const DeliveryActionFlag = members(
  "CALL",
  "ARRIVEPOSITION",
  "NEXTACTIONSTART",
  "ACTIONSTOP",
  "ENABLELOCK",
  "ENABLEUNLOCK",
  "SHOWLOCKDIALOG",
  "INMYWORKAREA",
);
export type DeliveryActionFlag = Value<typeof DeliveryActionFlag>;

export const ActionCompleteDialog = members("DYNAMICUNLOADING", "INNERDELIVERYLOADING");
export type ActionCompleteDialog = Value<typeof ActionCompleteDialog>;

export interface DeliveryListEntry {
  key: string;
  identifier: string;
  timeInfo?: DateTime;
  title?: string;
  subTitle?: string;
  icon?: { enumName: string; enumValue: string; id: string };
  shortText?: string;
  longText?: string;
  tags?: DeliveryTag[];
  filters?: string[];
  displayOrder?: number;
  atMyWorkingArea?: boolean;
}

export interface DeliveryTag {
  id: string;
  color: Color;
  value: string;
}

export interface TabletDeliveryListRow {
  key: string;
  displayOrder?: number;
  titleLeft?: string;
  titleCenter?: DeliveryTag;
  titleRight?: DateTime;
  subtitleLeft?: string;
  subtitleCenter?: string;
  subtitleRight?: string;
}

export const LockingType = members("MANUAL", "PERIOD");
export type LockingType = Value<typeof LockingType>;

/**
 * Fills the lock dialog, but is no LockDeliveryRequest: there the position is a text instead of a
 * record, and deliveryLockingType is called lockingType.
 */
export interface DeliveryLockInit {
  position?: LoadingSite;
  deliveryLockingType?: LockingType;
  lockedFrom?: DateTime;
  lockedUntil?: DateTime;
  automaticUnlock?: boolean;
}

export interface LoadingSite {
  code: string;
  name?: string;
  group?: string;
  groupName?: string;
  slots?: number;
  positionSlotControl?: string;
  /** Only while a change is in force, as the two below. */
  currentSlots?: number;
  currentSlotsUntil?: DateTime;
  currentSlotsReason?: string;
}

export interface WorkingArea {
  code: string;
  name: string;
  group?: string;
}

export interface GateTask {
  nr: number;
  lane: string;
  type: GateTaskType;
  direction: GateDirection;
  transportId?: string;
  deliveryState?: DeliveryState;
  vehicleLicencePlate?: string;
  trailerLicencePlate?: string;
  scannedVehicleLicencePlate?: string;
  scannedTrailerLicencePlate?: string;
  creationTime: DateTime;
}

export const GateTaskType = {
  WRONGSTATE: "WRONG_STATE",
  WRONGLICENCEPLATE: "WRONG_LICENCEPLATE",
  OPENCHECKLISTS: "OPEN_CHECKLISTS",
  QRCODEUNKNOWN: "QR_CODE_UNKNOWN",
  WEIGHTSTATUSNOTOK: "WEIGHT_STATUS_NOT_OK",
} as const;
export type GateTaskType = Value<typeof GateTaskType>;

export const GateDirection = members("ENTRY", "EXIT");
export type GateDirection = Value<typeof GateDirection>;

export interface CheckListItemPhoto {
  photo: string;
  /** Only sent: false for a photo that came from the backend. */
  changed?: boolean;
}

export interface UserComment {
  /** An absolute address. */
  picture: string;
}

export interface DeliveryEvent {
  nr: number;
  name: string;
}

export interface LoadingSiteGroup {
  code: string;
  name?: string;
  openPositionsCount?: number;
  closedPositionsCount?: number;
}

export interface OtherUnloadingAction {
  key: string;
  bookObject?: CodeAndName;
  loadingQuantity?: number;
  loadingUnit?: string;
  materials?: DeliveryMaterial[];
}

/**
 * What was loaded is counted per customer, the other two as one total each. The quantities are
 * required, so a kind that did not occur is sent as 0.
 */
export interface PalletBalance {
  unloadedPallets: PalletQuantities;
  loadedPallets: CustomerPallets[];
  loadSecurityPallets: PalletQuantities;
}

export interface PalletQuantities {
  euroPalletsQuantity: number;
  halfPalletsQuantity: number;
  chepPalletsQuantity: number;
  lprPalletsQuantity: number;
  disposablePalletsQuantity: number;
}

/**
 * Repeats the fields of PalletQuantities and adds the customer; a new kind of pallet has to be
 * entered in both.
 */
export interface CustomerPallets {
  euroPalletsQuantity: number;
  halfPalletsQuantity: number;
  chepPalletsQuantity: number;
  lprPalletsQuantity: number;
  disposablePalletsQuantity: number;
  customer: string;
}

export interface ResourceAction {
  key: string;
  position?: Position;
  loadingResourceName?: string;
  actualStart?: DateTime;
  actualEnd?: DateTime;
}

export interface LockDeliveryRequest {
  lockingType?: LockingType;
  position?: string;
  lockedFrom?: DateTime;
  lockedUntil?: DateTime;
  automaticUnlock?: boolean;
}

export interface CompleteGateTaskRequest {
  openBarrier: boolean;
  vehicleLicencePlate?: string;
  trailerLicencePlate?: string;
}

export interface CreateUserCommentRequest {
  delivery: string;
  picture: string;
  comment?: string;
}

export interface DeliveryCreateRequest {
  carrier: string;
  relation: string;
  additionalDataValues: AdditionalDataValue[];
}

export interface LoadingSiteChangeSlotsRequest {
  code: string;
  currentSlots: number;
  currentSlotsReason?: string;
}

export interface ActionDelegateMaterialRequestRequest {
  preventDynamicUnloadingRules: boolean;
  source: string[];
  target: string;
}

/**
 * Both lists are required, so one without entries goes as an empty array, and a missing reason as
 * an explicit null.
 */
export interface ActionStopAndMaterialRequestResolveRequest {
  action: string;
  reason: string | null;
  dynamicUnloadingMaterialsHandled: string[];
  dynamicUnloadingMaterialsUnhandled: string[];
}

export interface CreatePalletBalanceRequest {
  action: string;
  delivery: string | null;
  palletBalance: PalletBalance;
}
