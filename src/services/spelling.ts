// The backend promises no letter case for the members of its enumerations. Answers get here the one that the
// services declare, so that whoever reads them compares with ===.
import * as basics from "./basics.ts";
import * as deliveries from "./deliveries/deliveries.ts";
import type { Value } from "./enumeration.ts";
import * as jobs from "./jobs/jobs.ts";
import { StoragePositionFlag, WorkflowUseCase } from "./master-data/master-data-api.ts";
import { PositionScanDirection, PositionType } from "./master-data/positions.ts";
import * as checkLists from "./orders/check-lists.ts";
import * as orders from "./orders/orders.ts";
import { LoadItemStatus } from "./orders/transport-order-api.ts";
import { CrossCheckNextAction, LabelType } from "./parts/cross-check-api.ts";
import { PartPickingItemStatus } from "./parts/part-picking-list-api.ts";
import { PurchaseItemStatus } from "./parts/purchase-order-api.ts";
import { InformationObjectType, MapTileType, StartBreakResult } from "./resources/resource-api.ts";
import * as resources from "./resources/resources.ts";
import { ReloadInfoItem } from "./session/reload-info-api.ts";
import { AccessLevel, FeatureFlag, SystemType } from "./session/session.ts";
import { ShuttleStatus } from "./shuttle-api.ts";
import { FillingStatus, RailCarDirection, RailCarProblem } from "./trains/rail-plan-api.ts";
import { DamageCatalogue, WeatherCondition } from "./units/damages.ts";
import * as units from "./units/handling-units.ts";
import {
  HandlingUnitActionType,
  PositionChangeErrorCode,
  VinValidationType,
} from "./units/unit-requests.ts";
import { TourStatus } from "./visits/tour-api.ts";
import { TallyDisplayAction, TallyDisplayIcon } from "./visits/visit-api.ts";
import * as visits from "./visits/visits.ts";

/**
 * What the members of answers hold, by their names. An operation whose answer brings an enumeration that is missing here
 * does not compile.
 */
export const enumerations = {
  accessLevel: [AccessLevel],
  actionCompleteDialog: [deliveries.ActionCompleteDialog],
  actionLabel: [orders.OrderActionLabel],
  actionProperties: [deliveries.DeliveryActionProperty],
  actionState: [deliveries.DeliveryActionState],
  actionType: [deliveries.DeliveryActionType],
  allowedActions: [deliveries.DeliveryActionFlag],
  /** The answer itself. */
  answer: [visits.TransportMeans],
  assignResult: [orders.AssignResult],
  catalogue: [DamageCatalogue],
  checkListItemState: [checkLists.CheckListItemResult],
  checkListState: [checkLists.CheckListState],
  /** Of a failure. */
  code: [PositionChangeErrorCode],
  contactType: [resources.ContactType],
  defaultHandlingUnitType: [units.HandlingUnitType],
  deliveryLockingType: [deliveries.LockingType],
  deliveryState: [deliveries.DeliveryState],
  direction: [deliveries.GateDirection, PositionScanDirection, RailCarDirection],
  displayAction: [TallyDisplayAction],
  displayIcon: [TallyDisplayIcon],
  displayOptions: [units.HandlingUnitDisplayOption],
  documentationType: [basics.DocumentationType],
  featureFlags: [FeatureFlag],
  fillingstatus: [FillingStatus],
  flags: [StoragePositionFlag],
  freeLoadingOptions: [orders.FreeLoadingOption],
  group: [orders.ConfirmationCodeGroup],
  handlingUnitActions: [HandlingUnitActionType],
  handlingUnitStatus: [units.HandlingUnitStatus],
  handlingUnitTypes: [units.HandlingUnitType],
  informationObjectType: [InformationObjectType],
  item: [ReloadInfoItem],
  itemStatus: [PurchaseItemStatus],
  jobClassification: [jobs.JobClassification],
  jobStatus: [jobs.JobStatus],
  jobTabs: [jobs.JobTab],
  labelType: [LabelType],
  loadVerificationStatus: [
    units.HandlingUnitLoadVerificationStatus,
    visits.TripLoadVerificationStatus,
  ],
  loadingMode: [visits.LoadingMode],
  logoutResult: [resources.LogoutResult],
  nextAction: [CrossCheckNextAction],
  options: [orders.RouteOption],
  orderDisplayOptions: [orders.OrderDisplayOption],
  orderMask: [orders.OrderMask],
  orderType: [orders.WorkOrderType],
  priority: [basics.Priority],
  problems: [RailCarProblem],
  resourceStatus: [resources.ResourceStatus],
  responsetype: [basics.ResponseType],
  scanProcess: [jobs.PartScanProcess],
  selectionType: [basics.SelectionMode],
  shuttleStatus: [ShuttleStatus],
  signatureFieldOption: [orders.SignatureFieldOption],
  startBreakResult: [StartBreakResult],
  status: [
    orders.WorkOrderStatus,
    orders.PickingItemStatus,
    LoadItemStatus,
    jobs.PartStatus,
    PartPickingItemStatus,
  ],
  subOrderType: [orders.SubOrderType],
  systemType: [SystemType],
  tileType: [MapTileType],
  tourStatus: [TourStatus],
  trailerStatus: [units.TrailerStatus],
  type: [
    basics.AdditionalDataFieldType,
    checkLists.OrderDataFieldType,
    deliveries.GateTaskType,
    orders.ConfirmationCodeType,
    PositionType,
    resources.SelectionType,
    units.HandlingUnitType,
    VinValidationType,
  ],
  useCase: [basics.UseCase, WorkflowUseCase],
  visitType: [visits.TransportMeans],
  weatherCondition: [WeatherCondition],
  workOrderType: [orders.WorkOrderType],
};

/** By the name of the member: its values in capitals, and as they are declared. */
const spellings = new Map(
  Object.entries(enumerations).map(([name, held]) => {
    const values = held.flatMap((one) => Object.values<string>(one));
    return [name, new Map(values.map((value) => [value.toUpperCase(), value]))];
  }),
);

/**
 * Brings a whole reply into the form that `services` declares: enumerations in their letter case, and no `null`, which is a
 * value that is missing. An answer may be nothing as a whole, and an item of a list keeps its place.
 */
export function straighten<Reply extends object>(reply: Reply): Reply {
  const parts = reply as Record<string, unknown>;
  const isNothing = parts["answer"] === null;
  walk(parts);
  if (isNothing) parts["answer"] = null;
  return reply;
}
/** `list`: what the list is called whose items these are. Answers are long: only what differs is written. */
function walk(members: Record<string, unknown>, list?: string) {
  for (const member in members) {
    const value = members[member];
    const name = list ?? member;
    if (typeof value === "string") {
      const declared = spellings.get(name)?.get(value.toUpperCase());
      if (declared && declared !== value) members[member] = declared;
    } else if (value === null) {
      if (list === undefined) delete members[member];
    } else if (typeof value === "object")
      walk(value as Record<string, unknown>, Array.isArray(value) ? name : undefined);
  }
}

// ---- Whether one is missing above

type Listed = typeof enumerations;
type ValueOf<Enumerations> = Enumerations extends unknown ? Value<Enumerations> : never;
type ListedFor<Name> = Name extends keyof Listed ? ValueOf<Listed[Name][number]> : never;

/** Records hold each other, so the search ends somewhere. */
type Depth = [1, 2, 3, 4, 5, 6];
type Below<Levels> = Levels extends [unknown, ...infer Rest] ? Rest : never;

/** Members of an answer that `straighten` does not know, with their values. */
export type Unlisted<Answer, Levels = Depth, Name = "answer"> = Levels extends []
  ? never
  : Answer extends string
    ? string extends Answer
      ? never
      : Answer extends ListedFor<Name>
        ? never
        : [Name, Answer]
    : Answer extends readonly (infer Item)[]
      ? Unlisted<Item, Levels, Name>
      : Answer extends object
        ? {
            // Rights are compared letter for letter, and a vehicle's colour is free text.
            [Member in Exclude<keyof Answer, "key" | "color">]-?: Unlisted<
              Answer[Member],
              Below<Levels>,
              Member
            >;
          }[Exclude<keyof Answer, "key" | "color">]
        : never;
