/*
 * Declares the calls that a resource makes through its working day, from login and context to
 * orders, breaks, waiting, messages and position scans. Orders are offered by `getAvailableOrders`
 * or `getFreeSelectionOrders`, taken with `assignSelf` or `callOrder`, and ended with
 * `finishOrder` or `cancelOrder`. Several of these answers can carry a `ResourceInformation`, the
 * same type that `getResourceInformation` reads. The entries hold types alone, so nothing here
 * checks what the backend really sends.
 */
import { type NoInput, operation, service } from "#platform/backend/request.ts";
import type {
  AdditionalDataValue,
  CodeAndName,
  DateTime,
  GenericResult,
  GpsCoordinates,
  Organization,
  Priority,
} from "../basics.ts";
import { members, type Value } from "../enumeration.ts";
import type {
  Location,
  Position,
  PositionScanDirection,
  PositionScanInformation,
  ReportedPositionScan,
} from "../master-data/positions.ts";
import type {
  AssignAnswer,
  AvailableOrders,
  FinishLoadingReason,
  FinishOrderData,
  NewOrderAnswer,
  Order,
  OrderCancellation,
  OrderCommandAnswer,
  OrderContent,
  OrderCreateOption,
  OrderListAnswer,
  OrderListType,
  PickingTour,
  StandingOrderGroup,
  TransportType,
} from "../orders/orders.ts";
import type { HandlingUnit } from "../units/handling-units.ts";
import type { LoadingDirection } from "../visits/visits.ts";
import type {
  BreakReason,
  Contact,
  LogoutAnswer,
  Profile,
  Resource,
  ResourceInformation,
  UserInformation,
  WaitingReason,
} from "./resources.ts";

/**
 * Either count may be missing, which is not the same as 0: adding an undefined count to a total
 * gives NaN, so use a default first.
 */
export interface OperationCount {
  finishedOrdersCount?: number;
  openOrdersCount?: number;
}

export const DamageUseCase = members("DAMAGE_INSPECTION", "ADVANCED_RECEIVE");
export type DamageUseCase = Value<typeof DamageUseCase>;

export const DeliveryMode = members("NORMAL", "DIRECT", "EXPRESS");
export type DeliveryMode = Value<typeof DeliveryMode>;

/**
 * `getTypeOfBarcode` answers with a list of these, so one barcode can have several types and the
 * caller has to look for the one it can handle.
 */
export interface BarcodeTypeInfo {
  informationObjectType: InformationObjectType;
  remark?: string;
}

export const InformationObjectType = members(
  "PACKET",
  "CONTAINER",
  "SHUTTLE",
  "POSITION",
  "GENERIC",
  "ORDER",
  "TRAILER",
  "TRUCK",
  "VIN",
);
export type InformationObjectType = Value<typeof InformationObjectType>;

/**
 * Both fields are optional. A login screen has to cope with an assigned resource, a list of free
 * ones, both or neither.
 */
export interface LoginResourcesAnswer {
  assignedResource?: Resource;
  freeResources?: Resource[];
}

export interface AssignSelfRequest {
  orderkey: string;
  /**
   * Optional for the compiler, but needed when `orderkey` is "": the scan is then what the order
   * is found by.
   */
  scanValue?: string;
  orderScanned: boolean;
  context?: string;
  orderDataFields?: AdditionalDataValue[];
}

/**
 * Every field is optional, so the compiler accepts `{}` and doesn't report a forgotten one. What a
 * certain kind of order needs has to be checked before `createOrder` is called.
 */
export interface CreateOrderRequest {
  handlingUnit?: string;
  start?: string;
  end?: string;
  transportType?: TransportType;
  quantity?: number;
  remark?: string;
  costcenter?: string;
  email?: string;
  selfAssign?: boolean;
  contentInformation?: OrderContent[];
  externalId?: string;
  contact?: string;
  phone?: string;
  retour?: boolean;
  priority?: Priority;
  earliestStart?: DateTime;
  latestEnd?: DateTime;
  orderCreateOptions?: OrderCreateOption[];
  trailerType?: string;
}

/**
 * As in `PickingItemAnswer`, a code and a message stand beside an optional result. Test
 * `pickingTour` before replacing a tour that is already shown.
 */
export interface AddPickingItemToTourAnswer {
  code?: number;
  message?: string;
  pickingTour?: PickingTour;
}

export interface HereConfigAnswer {
  /**
   * Check this before setting up a map, as a successful answer may come without it.
   */
  apiKey?: string;
  tileType?: MapTileType;
}

export const MapTileType = members("normal", "satellite", "hybrid");
export type MapTileType = Value<typeof MapTileType>;

/**
 * One request serves two purposes, which is why no field is required. Leaving out the reason and
 * the duration by mistake gives no type error, but the call then edits the running break instead
 * of starting one.
 */
export interface StartBreakRequest {
  breakReason?: string;
  duration?: number;
  remark?: string;
}

export interface StartBreakAnswer {
  /** Anything but `StartBreakResult` is a refusal. */
  startBreakResult?: string;
  resourceInformation?: ResourceInformation;
}

/**
 * No type of the same name goes with it, unlike the other enumerations here, because the answer is
 * typed as plain text. Both "now" and "later" mean that the break was granted; another text such
 * as "full", or none at all, doesn't.
 */
export const StartBreakResult = members("now", "later");

export interface StartWaitingRequest {
  waitingReason: string;
  position: string;
  /** The order's `nr`. */
  currentWorkOrder?: string;
  /**
   * Required, unlike the remark of a break, so a caller with nothing to say still has to pass a
   * string.
   */
  remark: string;
}

/**
 * The scan becomes an order: `createPositionScan` answers with a `NewOrderAnswer`, and
 * `getPositionScanInformation` takes an order and gives the lanes. What is found goes back through
 * `reportPositionScan`, where slots are text and count from 1: index 4 of a lane's `slots` is slot
 * 5, reported as "5".
 */
export interface CreatePositionScanRequest {
  start: string;
  end?: string;
  direction: PositionScanDirection;
}

/**
 * `orderType` is a `DamageUseCase` here. The same field name holds a `WorkOrderType` in
 * `TransportType` and an object with name and mask in `Order`, so values can't be passed from one
 * to the other.
 */
export interface PerformOrderByTypeRequest {
  orderType: DamageUseCase;
  handlingUnitKey: string;
  start?: DateTime;
  end?: DateTime;
}

export interface CaptureDeliveryNoteRequest {
  key: string;
  quantity: number;
  deliveryMode: DeliveryMode;
  carrier: Organization;
}

/**
 * Narrower than `CreateOrderRequest`: the start, the handling unit and the quantity have no field
 * here, so this request can't change them.
 */
export interface EditOrderRequest {
  end?: string;
  transportType?: TransportType;
  priority?: Priority;
  remark?: string;
}

/**
 * `finishOrder` and `cancelOrder` take a list even for one order, so its key is given twice: "7"
 * as `key` and again in `[{ key: "7" }]`, with a `cancelReason` when cancelling. Both may answer
 * `null`, so test the answer before reading `result`. Calls typed `void` give nothing back; to
 * show their effect, the client has to read the data again.
 */
export const ResourceApi = service("ResourceApi", {
  /** On YMT systems only. */
  getLoginResources: operation<{ userrole: string }, LoginResourcesAnswer>(),
  /** On YZF systems only. */
  getLoginLocations: operation<NoInput, Location[]>(),
  /** On YZF systems only. */
  getLocationByUser: operation<NoInput, Location | null>(),
  getResourceProfiles: operation<{ userrole: string; resource: string }, Profile[]>(),
  getResourcePositions: operation<{ userrole: string }, Position[]>(),
  getLoginPositions: operation<NoInput, Position[]>(),
  connectionCheck: operation<NoInput, void>(),
  setContext: operation<
    { contextRequest: { position: string; operation?: string } },
    { resourceInformation?: ResourceInformation }
  >(),
  contextLogOut: operation<NoInput, LogoutAnswer | null>(),
  /** `null` means "no resource" and logs the user out. A failure does not. */
  getResourceInformation: operation<NoInput, ResourceInformation | null>(),
  getAssignedOrders: operation<NoInput, Order[]>(),
  getAvailableOrders: operation<NoInput, AvailableOrders>(),
  getFreeSelectionOrders: operation<{ filterMode: string }, AvailableOrders>(),
  getFreeSelectionFilters: operation<NoInput, { filterModes: CodeAndName[] }>(),
  /** With `orderkey` "" the backend finds the order from the scan. */
  assignSelf: operation<{ assignSelfRequest: AssignSelfRequest }, AssignAnswer>(),
  callOrder: operation<NoInput, AssignAnswer>(),
  finishLoading: operation<
    { finishLoadingRequest: { reason: FinishLoadingReason } },
    { resourceInformation?: ResourceInformation }
  >(),
  /** `key` is the order, or the first of several. */
  finishOrder: operation<
    { key: string; finishOrderRequest: FinishOrderData[] },
    OrderCommandAnswer | null
  >(),
  cancelOrder: operation<
    { key: string; cancelOrderRequest: OrderCancellation[] },
    OrderCommandAnswer | null
  >(),
  blockOrder: operation<{ key: string }, void>(),
  callAssist: operation<{ key: string }, GenericResult>(),
  cancelAssist: operation<{ key: string }, GenericResult>(),
  createOrder: operation<{ orderCreateRequest: CreateOrderRequest }, NewOrderAnswer>(),
  /** The first one is the order asked for. */
  getOrder: operation<{ key: string }, Order[]>(),
  getOrdersByBarcode: operation<{ key: string }, Order[]>(),
  getContentForOrder: operation<{ key: string }, OrderContent[]>(),
  addContentToOrder: operation<{ key: string; content: { code: string } }, void>(),
  /** `contentId` is the content's code. */
  deleteContentFromOrder: operation<{ key: string; contentId: string }, void>(),
  getPickingTour: operation<NoInput, { pickingTour?: PickingTour }>(),
  addPickingItemToTour: operation<
    { request: { pickingItemKey: string } },
    AddPickingItemToTourAnswer
  >(),
  getOperations: operation<NoInput, { operations: OperationCount[] }>(),
  /** Seconds; 0 for none. */
  getOrderCompleteButtonDelay: operation<NoInput, { duration: number }>(),
  getHereConfig: operation<NoInput, HereConfigAnswer>(),
  getCurrentGPSPosition: operation<NoInput, GpsCoordinates | null>(),
  /** A `remark` alone changes the remark of the running break. */
  startBreak: operation<{ startBreakRequest: StartBreakRequest }, StartBreakAnswer>(),
  endBreakAtPosition: operation<{ endBreakRequest: { position?: string } }, void>(),
  startWaiting: operation<{ startWaitingRequest: StartWaitingRequest }, void>(),
  endWaiting: operation<{ endWaitingRequest: { position: string } }, void>(),
  getWaitingReasons: operation<NoInput, WaitingReason[]>(),
  getDefaultMessage: operation<NoInput, { defaultMessages: string[] }>(),
  createPositionScan: operation<
    { positionScanCreateRequest: CreatePositionScanRequest },
    NewOrderAnswer
  >(),
  /** `maxSlot` -1 means no limit. */
  getPositionScanInformation: operation<
    { order: string; maxSlot?: number; blocks?: string[] },
    PositionScanInformation
  >(),
  reportPositionScan: operation<
    { reportedPositionScans: ReportedPositionScan[] },
    HandlingUnit[]
  >(),
  /** ADVANCED_RECEIVE is for YMT systems only. */
  performOrderByType: operation<{ request: PerformOrderByTypeRequest }, void>(),
  printLoadingList: operation<{ request: { container: { key: string } } }, void>(),
  captureDeliveryNote: operation<{ request: CaptureDeliveryNoteRequest }, void>(),
  /** An empty list means an unknown code. */
  getTypeOfBarcode: operation<{ barcode: string }, BarcodeTypeInfo[]>(),

  // Named by this project; a backend that calls them otherwise is fitted here.
  getBreakReasons: operation<NoInput, BreakReason[]>(),
  getCurrentBreakReason: operation<NoInput, BreakReason | null>(),
  getCurrentWaitingReason: operation<NoInput, WaitingReason | null>(),
  getUserInformation: operation<NoInput, UserInformation>(),
  getMessageReceivers: operation<NoInput, CodeAndName[]>(),
  sendMessage: operation<{ sendMessageRequest: { receiver: string; message: string } }, void>(),
  getContacts: operation<NoInput, Contact[]>(),
  callAssistAtPosition: operation<
    { key: string; callAssistRequest: { position: string } },
    GenericResult
  >(),
  reportProblem: operation<
    { key: string; reportProblemRequest: { problem: string; remark?: string } },
    GenericResult
  >(),
  saveOrderDataFields: operation<{ key: string; orderDataFields: AdditionalDataValue[] }, void>(),
  /** `key` is the order's `nr`. */
  createRetourOrder: operation<{ key: string }, NewOrderAnswer>(),
  getOrderList: operation<{ orderListType: OrderListType }, OrderListAnswer>(),
  editOrder: operation<{ key: string; orderEditRequest: EditOrderRequest }, GenericResult>(),
  /** `key` is the scanned text. */
  prioritizeOrder: operation<{ key: string }, GenericResult>(),
  /** `key` is the scanned text. */
  getStandingOrderGroup: operation<{ key: string }, StandingOrderGroup | null>(),
  callStandingOrderGroup: operation<
    { key: string; callStandingOrderGroupRequest: { selfAssign: boolean } },
    GenericResult
  >(),
  getHandlingUnitsForLoading: operation<
    { direction: LoadingDirection },
    { trailers?: HandlingUnit[] }
  >(),
  startLoadingHandlingUnit: operation<
    { key: string; startLoadingRequest: { direction: LoadingDirection; position: string } },
    GenericResult
  >(),
  sendClientLog: operation<{ log: string }, void>(),
});
