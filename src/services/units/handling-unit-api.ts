/*
 * Declares the calls that find handling units, describe them, move, receive, hold, link and load
 * them. A caller gets a unit from a search or by its key and passes that key on, under the name
 * that each call declares: `key`, `huKey`, `hukey` or `handlingUnitKey`; several calls take a
 * `vin` instead. Many changes answer nothing, so the unit has to be read again to see their
 * effect. Refusals come in two ways: `handlingUnitPositionChange` fails with a code, while
 * `prepareForLinking` answers without a key. Catching failures alone therefore misses some of
 * them.
 */
import { type NoInput, operation, service } from "#platform/backend/request.ts";
import type {
  AdditionalDataValue,
  CodeAndName,
  DialogConfiguration,
  GenericResult,
  Photo,
  PrintingValue,
  UseCase,
} from "../basics.ts";
import type { Attachment, JobPart } from "../jobs/jobs.ts";
import type { Position } from "../master-data/positions.ts";
import type { Order, WorkOrderStatus, WorkOrderType } from "../orders/orders.ts";
import type {
  HandlingUnit,
  HandlingUnitSearchResult,
  HandlingUnitType,
  Hold,
  HoldType,
  TrailerStatus,
} from "./handling-units.ts";
import type {
  AdditionalDataAnswer,
  BundleUseCase,
  CreateHandlingUnitRequest,
  HandleBundleRequest,
  HandlingUnitAdditionalInformationAnswer,
  HandlingUnitPositionChangeRequest,
  HandlingUnitToApplyEventInformationAnswer,
  HuDetailsAnswer,
  LinkHandlingUnitToDriverAnswer,
  NextPositionAfterVpcAnswer,
  PrepareForLinkingRequest,
  PrintingValuesByHandlingUnitAnswer,
  ReceiveHandlingUnitAnswer,
  ReceiveHandlingUnitRequest,
  ReceiveTrailerRequest,
  SearchHandlingUnitTrailerAnswer,
  SetHandlingUnitLeftRequest,
  VinValidator,
  VinWithNewPosition,
  VpcVehicleExchangeRequest,
  VpcVehicleList,
} from "./unit-requests.ts";

/**
 * Some calls build on the answers of others. `releaseHold` needs a hold key from
 * `getHoldsForHandlingUnit`. An event type from `getHandlingUnitsEventTypes` goes to
 * `getHandlingUnitToApplyEventInformation` and then, with the filled-in values, to
 * `applyEventToHandlingUnit`. Asking for the next position after VPC is more than a read, because
 * the position is kept for the vehicle: a caller that asks twice or gives up midway has to think
 * of `clearPlannedPositionForHandlingUnit`. In the same way `vpcReservationReserveHandlingUnit`
 * has its counterpart in `vpcReservationFreeHandlingUnit`, and `vpcReservationCheckReservation`
 * only tells whether the vehicle is reserved.
 */
export const HandlingUnitApi = service("HandlingUnitApi", {
  /** `null`, or a record without a key, means an unknown unit. */
  getHandlingUnit: operation<{ key: string }, HandlingUnit | null>(),
  getLinkedHandlingUnit: operation<{ key: string }, HandlingUnit[]>(),
  getHandlingUnitsByUnitType: operation<{ handlingUnitType: HandlingUnitType }, HandlingUnit[]>(),
  getHandlingUnitsToBeReportedFree: operation<
    { handlingUnitType: HandlingUnitType },
    HandlingUnit[]
  >(),
  getHandlingUnitsToBeReportedFull: operation<
    { handlingUnitType: HandlingUnitType },
    HandlingUnit[]
  >(),
  getOfflineVehiclesForVisit: operation<{ visitKey: string }, { handlingUnits: HandlingUnit[] }>(),
  /** The units carry their damages. */
  getVinsOnLanes: operation<{ start: string; end?: string }, { handlingUnits?: HandlingUnit[] }>(),
  /** The units carry their damages. */
  getVinsOnBlocks: operation<{ blocks: string[] }, { handlingUnits?: HandlingUnit[] }>(),
  getOrdersForHandlingunit: operation<
    { key: string; workOrderType?: WorkOrderType | null; orderStatus?: WorkOrderStatus | null },
    Order[]
  >(),
  getVinValidators: operation<NoInput, { vinValidators: VinValidator[] }>(),
  getHandlingUnitAdditionalInformation: operation<
    NoInput,
    HandlingUnitAdditionalInformationAnswer
  >(),
  /** With RECEIVETRAILER the key is "". */
  getAdditionalData: operation<
    {
      /**
       * The type does not let it be left out, so a caller without a unit passes "" explicitly.
       * Nothing ties the key to the use case: the compiler accepts "" beside "STOCK_CHECK" just as
       * it does beside RECEIVETRAILER.
       */
      key: string;
      /**
       * Wider than the `UseCase` that `addAttachments` takes, so a variable of this type has to be
       * narrowed before it can be passed on there. One request carries one use case: a view that
       * shows both VIN_DETAILS_UPPER and VIN_DETAILS_LOWER calls twice with the same key.
       * `straighten` works on replies and does not correct what is sent; here the literal types
       * guard the letter case, and "vin_details_upper" does not compile.
       */
      useCase:
        | UseCase
        | "STOCK_CHECK"
        | "TRUCK_INFORMATION"
        | "VIN_DETAILS_UPPER"
        | "VIN_DETAILS_LOWER"
        | "INFORMATION";
    },
    AdditionalDataAnswer
  >(),
  searchHandlingUnitsCreateOrder: operation<{ search: string }, HandlingUnitSearchResult>(),
  searchHandlingUnitsReleaseHold: operation<{ search: string }, HandlingUnitSearchResult>(),
  searchHandlingUnitsLinkVinToDriver: operation<{ search: string }, HandlingUnitSearchResult>(),
  /** May allow to create the unit. */
  searchHandlingUnitsReceive: operation<{ search: string }, HandlingUnitSearchResult>(),
  searchHandlingUnitsVinInformation: operation<{ search: string }, HandlingUnitSearchResult>(),
  searchHandlingUnitsUnloadVin: operation<{ search: string }, HandlingUnitSearchResult>(),
  searchHandlingUnitsForLabelPrinting: operation<{ search: string }, HandlingUnitSearchResult>(),
  searchHandlingUnitsLoadVerification: operation<{ search: string }, HandlingUnitSearchResult>(),
  searchHandlingUnitsAddOrRemoveVinFromTruck: operation<
    { search: string },
    HandlingUnitSearchResult
  >(),
  searchHandlingUnitsVpc: operation<{ search: string }, HandlingUnitSearchResult>(),
  searchHandlingUnitsFindVehicle: operation<{ search: string }, HandlingUnitSearchResult>(),
  searchHandlingUnitsStockCheck: operation<{ search: string }, HandlingUnitSearchResult>(),
  /** The units carry their holds. */
  searchHandlingUnitsLeft: operation<{ search: string }, HandlingUnitSearchResult>(),
  searchHandlingUnitsPositionScan: operation<{ key: string }, HandlingUnitSearchResult>(),
  searchHandlingUnitTrailer: operation<{ key: string }, SearchHandlingUnitTrailerAnswer>(),
  createHandlingUnit: operation<
    { key: string; request: CreateHandlingUnitRequest },
    { handlingUnit?: HandlingUnit }
  >(),
  /**
   * Takes the changed fields. The message "KEP_NUMBER_CONFIRMATION_NEEDED" asks the user;
   * `orderKey` is an order made for a low battery.
   */
  updateHandlingUnit: operation<
    { key: string; request: { handlingUnit: Partial<HandlingUnit> } },
    GenericResult
  >(),
  /**
   * Without a parameter the unit goes to the resource's working position. A refusal is a failure
   * whose code is a `PositionChangeErrorCode`.
   */
  handlingUnitPositionChange: operation<
    { key: string; positionChangeParameter: HandlingUnitPositionChangeRequest },
    void
  >(),
  changeHandlingUnitPosition: operation<
    { key: string; request: { position: string; slot?: number } },
    void
  >(),
  handlingUnitNotFound: operation<{ key: string }, void>(),
  receiveHandlingUnit: operation<
    { key: string; request: ReceiveHandlingUnitRequest },
    ReceiveHandlingUnitAnswer
  >(),
  receiveTrailer: operation<{ key: string; request: ReceiveTrailerRequest }, GenericResult>(),
  setHandlingUnitFree: operation<
    { key: string; request: { position?: string; selfassign: boolean } },
    void
  >(),
  setHandlingUnitFull: operation<{ key: string }, void>(),
  setHandlingUnitLeft: operation<{ key: string; request: SetHandlingUnitLeftRequest }, void>(),
  addAttachments: operation<
    { huKey: string; request: { photos: Photo[]; useCase: UseCase } },
    void
  >(),
  getHoldsForHandlingUnit: operation<{ hukey: string }, { holds: Hold[] }>(),
  /** The new hold has the key "". */
  createHold: operation<
    { hukey: string; request: { hold: { key: string; type: HoldType; remark?: string } } },
    void
  >(),
  releaseHold: operation<
    { hukey: string; holdkey: string; request: { confirmationCode?: string } },
    void
  >(),
  getHandlingUnitsEventTypes: operation<NoInput, CodeAndName[]>(),
  getHandlingUnitToApplyEventInformation: operation<
    { key: string; event: string },
    HandlingUnitToApplyEventInformationAnswer
  >(),
  applyEventToHandlingUnit: operation<
    { key: string; event: string; values: AdditionalDataValue[] },
    void
  >(),
  linkHandlingUnitToDriver: operation<
    { key: string; request: { driver: string } },
    LinkHandlingUnitToDriverAnswer
  >(),
  /** An empty list means that the label has been printed already. */
  getPrintingValuesByHandlingUnit: operation<
    { handlingUnitKey: string },
    PrintingValuesByHandlingUnitAnswer
  >(),
  getPrintingValuesByHandlingUnitForAdvancedReceive: operation<
    { handlingUnitKey: string },
    { printingValues?: PrintingValue[] }
  >(),
  /** `selectedSegment` is the id of the open tab. */
  printServiceList: operation<
    { key: string; printServiceListRequest: { selectedSegment: string } },
    void
  >(),
  linkHandlingUnit: operation<{ key: string; linkHandlingUnits: HandlingUnit[] }, void>(),
  unlinkHandlingUnit: operation<{ key: string; unlinkHandlingUnits: HandlingUnit[] }, void>(),
  /** An answer without a key is a refusal. */
  prepareForLinking: operation<
    { key: string; request: PrepareForLinkingRequest },
    { handlingUnit?: HandlingUnit }
  >(),
  prepareHandling: operation<
    { key: string; request: { usecase: BundleUseCase; startPreparing: boolean } },
    GenericResult
  >(),
  handleBundle: operation<{ request: HandleBundleRequest }, GenericResult>(),
  completeLoading: operation<{ key: string }, void>(),
  completeLoadingWithSeals: operation<
    { key: string; request: { seals: string[]; additionaData: AdditionalDataValue[] } },
    void
  >(),
  updateTrailer: operation<
    { key: string; request: { additionalData: AdditionalDataValue[] } },
    void
  >(),
  unloadHandlingUnit: operation<{ huKey: string }, void>(),
  moveBlockingVehicle: operation<{ key: string }, void>(),
  changePositionsOfBlockingVehicles: operation<
    { newPositions?: { vinsWithNewPositions: VinWithNewPosition[] } },
    void
  >(),
  findHandlingUnitsForVpcInBuffer: operation<NoInput, VpcVehicleList>(),
  findHandlingUnitsForVpcPosition: operation<NoInput, VpcVehicleList>(),
  /** Names `VehicleDetailTab`s, `VehicleDetailAction`s and `VehicleDetailControl`s. */
  getVehicleDetailDialogConfig: operation<
    {
      /**
       * A `vin`, where `getHuDetails` below takes a `key`. Both are strings, so the compiler does
       * not notice when one is passed for the other. The answer belongs to vehicle and context
       * together: a configuration that is kept for reuse has to be stored under both.
       */
      vin: string;
      /**
       * Tells from where the dialog is opened. These values are in mixed case, unlike those of
       * `useCase` above, and must be written exactly so: "VEHICLESCAN" does not compile. A further
       * place that opens the dialog needs its own literal here.
       */
      callercontext:
        | "VehicleInVpcBuffer"
        | "VehicleAtVpcPosition"
        | "VehicleScan"
        | "NextBestVehicle";
    },
    DialogConfiguration
  >(),
  getHuDetails: operation<{ key: string }, HuDetailsAnswer>(),
  getParts: operation<{ hukey: string; byresourceposition: boolean }, { parts: JobPart[] }>(),
  getHandlingUnitDocumentationForVpc: operation<
    { huKey: string },
    { attachments?: Attachment[] }
  >(),
  updateVpcRemark: operation<{ huKey: string; request: { vpcRemark: string } }, void>(),
  vpcReservationCheckReservation: operation<{ vin: string }, { isReserved: boolean }>(),
  vpcReservationReserveHandlingUnit: operation<{ vin: string }, void>(),
  vpcReservationFreeHandlingUnit: operation<{ vin: string }, void>(),
  /** Keeps the position for the vehicle. */
  getNextPositionAfterVpc: operation<{ vin: string }, NextPositionAfterVpcAnswer>(),
  /** Keeps the position for the vehicle. */
  getNextPositionAfterVpcNearHandlingUnit: operation<
    { vin: string; nextvin: string },
    { nextPosition: Position }
  >(),
  /** `positionKey` is the code of the position that was kept. */
  clearPlannedPositionForHandlingUnit: operation<{ huKey: string; positionKey: string }, void>(),
  vpcVehicleExchange: operation<{ request: VpcVehicleExchangeRequest }, void>(),
  vpcBlackboxEntrance: operation<{ vin: string; request: NoInput }, void>(),
  vpcBlackboxGetNextPosition: operation<{ vin: string }, { nextPosition: Position }>(),
  vpcBlackboxExit: operation<{ vin: string; request: { position: { code: string } } }, void>(),

  // Named by this project; a backend that calls them otherwise is fitted here.
  /** All that is left out counts as any: nothing asks for the whole yard. What stands at a position: `unitsAt`. */
  searchHandlingUnits: operation<
    {
      /**
       * Optional here but required in the searches above, so this call can also look by position
       * or type alone, without a typed text.
       */
      search?: string;
      /**
       * Narrows the search to one type; `getHandlingUnitsByUnitType` requires the type and offers
       * nothing else to narrow by.
       */
      handlingUnitType?: HandlingUnitType;
      /**
       * A plain string, though units and their answers deal in `Position` records elsewhere;
       * passing such a record does not compile.
       */
      position?: string;
      /**
       * Takes one status at a time. Trailers in two statuses need two calls, and one that changes
       * its status in between may turn up in both answers or in neither, so merge them by key.
       */
      trailerStatus?: TrailerStatus;
      /**
       * Any string is accepted, unlike the status above, so the compiler does not catch a misspelt
       * type.
       */
      trailerType?: string;
    },
    HandlingUnitSearchResult
  >(),
});
