// Operations whose names, requests and answers this project chose itself. A backend that calls
// them otherwise is fitted here; each service holds them among its own.
import { type NoInput, operation } from "../request.ts";
import type {
  AdditionalDataValue,
  CodeAndName,
  GenericResult,
  Priority,
} from "./records/basics.ts";
import type { CheckList } from "./records/check-lists.ts";
import type { DamagePicture } from "./records/damages.ts";
import type {
  HandlingUnit,
  HandlingUnitSearchResult,
  HandlingUnitType,
  TrailerStatus,
} from "./records/handling-units.ts";
import type { JobClassification } from "./records/jobs.ts";
import type {
  NewOrderAnswer,
  OrderListAnswer,
  OrderListType,
  StandingOrderGroup,
  TransportType,
} from "./records/orders.ts";
import type { BreakReason, Contact, UserInformation, WaitingReason } from "./records/resources.ts";
import type { UserSession } from "./records/session.ts";
import type { InspectionRailcar, TrainInspection } from "./records/train-inspections.ts";
import type { LoadingDirection } from "./records/visits.ts";

export const ownLoginOperations = {
  /** A refused sign-in is a failed request. The password is kept and logged nowhere. */
  login: operation<{ request: { userName: string; password: string } }, UserSession>(),
  /** Ends the session. */
  logout: operation<NoInput, void>(),
};

export const ownActionGroupOperations = {
  performAction: operation<
    { key: string; request: { inputs: AdditionalDataValue[] } },
    GenericResult
  >(),
};

export interface EditOrderRequest {
  end?: string;
  transportType?: TransportType;
  priority?: Priority;
  remark?: string;
}

export const ownResourceOperations = {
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
    { trailers: HandlingUnit[] }
  >(),
  startLoadingHandlingUnit: operation<
    { key: string; startLoadingRequest: { direction: LoadingDirection; position: string } },
    GenericResult
  >(),
  sendClientLog: operation<{ log: string }, void>(),
};

export const ownHandlingUnitOperations = {
  searchHandlingUnits: operation<
    {
      search?: string;
      handlingUnitType?: HandlingUnitType;
      position?: string;
      trailerStatus?: TrailerStatus;
      trailerType?: string;
    },
    HandlingUnitSearchResult
  >(),
};

export const ownDamageOperations = {
  /** `key` is the unit's. */
  getDamagePicture: operation<{ key: string }, DamagePicture | null>(),
};

export interface SaveChecklistForJobRequest {
  jobClassification: JobClassification;
  checkList: CheckList;
  complete: boolean;
}

export const ownJobOperations = {
  /** `complete` false saves the answers, true confirms the list. */
  saveChecklistForJob: operation<
    { jobKey: string; request: SaveChecklistForJobRequest },
    GenericResult
  >(),
};

export const ownTrainInspectionOperations = {
  /** By the code of a track or the key of a train's visit. */
  startInspection: operation<{ request: { track?: string; train?: string } }, TrainInspection>(),
  /** Checks, damages, removes, restores, moves and adds. */
  saveRailcar: operation<{ key: string; railcar: InspectionRailcar }, TrainInspection>(),
  finishInspection: operation<{ key: string }, void>(),
  cancelInspection: operation<{ key: string }, void>(),
};
