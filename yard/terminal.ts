// The terminal as it stands: what is stored. Status, counts and the like are computed when asked.

import type {
  AdditionalDataValue,
  CodeAndName,
  DateTime,
  DialogConfiguration,
  DocumentationType,
  GpsCoordinates,
  Photo,
} from "#services/basics.ts";
import type { BedDefect } from "#services/bed-api.ts";
import type {
  ActionCompleteDialog,
  CreatePalletBalanceRequest,
  CreateUserCommentRequest,
  Delivery,
  DeliveryAction,
  DeliveryEvent,
  GateTask,
  LoadingSite,
  ResourceAction,
} from "#services/deliveries/deliveries.ts";
import type { Attachment, Job, JobPart, JobType, OptionCode } from "#services/jobs/jobs.ts";
import type { Position } from "#services/master-data/positions.ts";
import type { CheckList, CheckListItem } from "#services/orders/check-lists.ts";
import type {
  FreeLoadingOption,
  Order,
  OrderDocument,
  PickingItem,
  PickingTour,
  StandingOrderGroup,
} from "#services/orders/orders.ts";
import type { LoadItem } from "#services/orders/transport-order-api.ts";
import type { LabelType } from "#services/parts/cross-check-api.ts";
import type { PartPickingList } from "#services/parts/part-picking-list-api.ts";
import type {
  EditPurchaseItemRequest,
  PurchaseOrderItem,
  ReportPartsDamageRequest,
  StoredQuantity,
} from "#services/parts/purchase-order-api.ts";
import type { CaptureDeliveryNoteRequest } from "#services/resources/resource-api.ts";
import type {
  BreakReason,
  Contact,
  Resource,
  SelectionType,
  WaitingReason,
} from "#services/resources/resources.ts";
import type { FeatureFlag, SystemType, UserRole } from "#services/session/session.ts";
import type { RailCar, RailCarType, RailPlanEntry } from "#services/trains/rail-plan-api.ts";
import type { TrainInspection } from "#services/trains/train-inspections.ts";
import type { Damage } from "#services/units/damages.ts";
import type {
  GeneralCargo,
  ReceiveGeneralCargoRequest,
} from "#services/units/general-cargo-api.ts";
import type { HandlingUnit, Hold, HoldType } from "#services/units/handling-units.ts";
import type { LoadLane } from "#services/visits/load-lane-api.ts";
import type { Tour } from "#services/visits/tour-api.ts";
import type { BargeSlot } from "#services/visits/visit-api.ts";
import type { Trip, Visit } from "#services/visits/visits.ts";
import type { Catalogues } from "./first/catalogues.ts";

/** When something is planned: minutes after the yard has opened. */
export type Timetable = (minutes: number) => DateTime;

export interface Person {
  userName: string;
  systemType: SystemType;
  roles: string[];
  /** On a YZF system, where this person works. */
  location?: string;
  /** Loading sites that he looks after; without any, all. */
  workingAreas?: string[];
}

export interface WorkResource extends Resource {
  /** Codes of the roles that may work with it. */
  roles: string[];
  profiles: string[];
  profile?: string;
  /** Who is logged in with it. */
  user?: string;
  position: string;
  lastHandlingUnitKey?: string;
  break?: RunningBreak;
  /** Begins when the last order is done. */
  nextBreak?: Omit<RunningBreak, "started">;
  wait?: { reason: string; position: string; remark: string; started: DateTime; order?: string };
  /** The resource picks its orders itself, and in this way. */
  freeLoading?: {
    options: FreeLoadingOption[];
    type?: SelectionType;
    /** How many orders it may have at once. */
    max?: number;
  };
  /** An open choice of orders. */
  selection?: { type?: SelectionType };
  /** Leaves its user when the last order is done. */
  logsOutLater?: boolean;
}
export interface RunningBreak {
  reason: string;
  duration?: number;
  remark?: string;
  started: DateTime;
}

export interface YardPosition extends Position {
  /** How many slots a lane has. */
  slots?: number;
  /** Nobody puts a vehicle there without being named. */
  needsDriver?: boolean;
  /** Why nothing can be put there now. */
  closed?: string;
  gps: GpsCoordinates;
  /** Trailers, storage and trains that are sorted have places of their own, which no vehicle list offers. */
  use?: "trailer" | "storage" | "dock" | "processing" | "clearing" | "sorting";
}

/** A unit has one of these: whatever puts it somewhere takes it away from the rest. */
export type Place =
  | { position: string; slot?: number }
  | { resource: string }
  | { parent: string }
  | { trip: string; level?: string };

export interface Unit
  extends Omit<
    HandlingUnit,
    | "position"
    | "slot"
    | "nextPosition"
    | "holds"
    | "damages"
    | "hasBlockingHold"
    | "parentHandlingUnit"
    | "linkedHandlingUnits"
    | "onVisit"
  > {
  /** When the deed was given that has put it where it is. */
  movedAt?: number;
  /** Missing while it is announced, and when it has left. */
  place?: Place;
  /** Kept free for it until it is there, or until the place is given back. */
  planned?: { position: string; slot?: number };
  holds: StoredHold[];
  damages: StoredDamage[];
  attachments?: Photo[];
  events?: UnitEvent[];
  processing?: UnitProcessing;
}
/** What the bays are told of a vehicle. */
export interface UnitProcessing {
  /** Those of one group come in one after the other. */
  group?: string;
  remark?: string;
  documents?: Attachment[];
}
export interface UnitEvent {
  event: string;
  values: AdditionalDataValue[];
  time: DateTime;
}
export interface StoredHold extends Hold {
  type: HoldType;
  /** Must be given to release it. */
  confirmationCode?: string;
  preventsLoading?: boolean;
}
export type StoredDamage = Damage & { photos: Photo[] };

/** Units that are on it have its key as their place, or that of their wagon. */
export interface YardVisit
  extends Omit<
    Visit,
    "trips" | "currentLoadCount" | "totalLoadCount" | "currentUnloadCount" | "totalUnloadCount"
  > {
  /** Keys of the units that came with it. */
  brings: string[];
  /** Keys of the units that are to leave with it. */
  loads: string[];
  /** Of a train: in their order. */
  wagons?: YardWagon[];
  /** The slot used last on each deck and section. */
  usedSlots?: BargeSlot[];
  /** Of a truck: in their order. */
  trips?: YardTrip[];
  /** What was told at the gate. */
  additionalData?: AdditionalDataValue[];
}
/** One load of a truck. What is to leave with it waits on a load lane. */
export interface YardTrip
  extends Omit<Trip, "handlingUnits" | "position" | "loadLane" | "loadVerificationStatus"> {
  loadLane?: string;
  /** Keys of the vehicles that are planned on it. */
  units: string[];
  /** Keys of those that were seen on its lane, planned or not. */
  found: string[];
  /** Somebody has walked the lane to its end. */
  isVerified?: boolean;
}
export interface YardWagon extends Omit<Trip, "handlingUnits" | "position" | "loadLane"> {
  /** The track that it stands on. Missing while it is still to arrive. */
  position?: string;
  /** The track that is kept for it. */
  planned?: string;
  /** Keys of the units that it brings or takes away, wherever they are by now. */
  plan?: string[];
  /** Vehicles on each level. */
  room?: number;
}

/** Which railcar is to stand where on the tracks, and which have been found there. */
export interface YardRailPlan {
  key: string;
  name: string;
  tracks: { key: string; name: string; slots: number }[];
  entries: RailPlanEntry[];
}

/** Dealer tours are made up there, on a YZF system. The vehicles are those that stand on that position. */
export interface YardLoadLane extends Omit<LoadLane, "handlingUnits"> {
  /** Of the catalogue. */
  location: string;
  /** Keys, in loading order; whoever is missing here comes last. */
  sequence: string[];
}

/** Of the railcars on a track, or of a train's visit. */
export interface YardTrainInspection extends TrainInspection {
  track?: string;
  train?: string;
  isFinished?: boolean;
}

export interface YardOrder
  extends Omit<
    Order,
    | "handlingUnit"
    | "startPosition"
    | "endPosition"
    | "finalEndPosition"
    | "startName"
    | "endName"
    | "documentationDetails"
    | "hasLoaditemInformation"
    | "checkLists"
  > {
  /** Keys and codes of what the order is about. */
  unit?: string;
  start?: string;
  end?: string;
  finalEnd?: string;
  /** The one resource that it is assigned to. */
  resource?: string;
  documents?: OrderDocument[];
  /** Kinds of documents without which the order is not complete. */
  neededDocuments?: DocumentationType[];
  /** What must lie at each place of the load carrier. */
  loadItems?: (LoadItem & { expected?: string })[];
  checkLists?: YardCheckList[];
  /** Parts that are fetched from the storage. */
  pickingList?: PartPickingList;
  /** Asked when the unit is put down; the finish must come again with a confirmation. */
  positionQuestion?: string;
  problem?: { code: string; remark?: string };
  /** Key of the shuttle that carries it out. */
  shuttle?: string;
}

export interface YardCheckList extends Omit<CheckList, "checkListItems"> {
  checkListItems: (CheckListItem & { photos?: string[] })[];
}

/** Work on a vehicle. Its activities are jobs, too. */
export interface YardJob
  extends Omit<
    Job,
    "assignedToCurrentResource" | "endPosition" | "handlingUnit" | "jobType" | "position"
  > {
  jobType: JobType;
  /** Key of the vehicle, and code of the place where the work is done. */
  unit: string;
  position?: string;
  /** Who is to do it; anybody without. */
  plannedFor?: string;
  /** Who is at work on it. */
  workers: string[];
  /** What the office wants to be read before it ends. */
  warning?: string;
  activities?: YardJob[];
  parts?: JobPart[];
  checkLists?: YardCheckList[];
  optionCodes?: OptionCode[];
  attachments?: Attachment[];
}

export interface YardPickingTour extends Omit<PickingTour, "pickingItems"> {
  /** Codes, in the order in which they were added. */
  items: string[];
  /** Who fetches them; open without. */
  resource?: string;
}

export interface YardShuttle {
  key: string;
  position: string;
  /** The route that it was chosen for, and by whom. */
  route?: string;
  resource?: string;
  /** While it is under way. */
  started?: { position: string; time: DateTime };
}
export interface YardShuttleRoute {
  key: string;
  name: string;
  /** Codes, in their order. After the last one comes the first. */
  positions: string[];
  shuttles: string[];
}

/** Cleaned and checked before it is used again. */
export interface YardBed {
  bedId: string;
  /** Of the catalogue. */
  type: string;
  position: string;
  state: "IN_USE" | "DIRTY" | "RELEASED";
  pollution?: string;
  remark?: string;
  defects: BedDefect[];
}

export interface YardDelivery
  extends Omit<
    Delivery,
    | "actions"
    | "currentAction"
    | "allowedActions"
    | "atMyWorkingArea"
    | "currentActionDuration"
    | "currentPositionRef"
    | "nextPositionRef"
  > {
  actions: YardDeliveryAction[];
  events: DeliveryEvent[];
  checkLists?: YardCheckList[];
  /** Photos with a word about each. */
  comments?: CreateUserCommentRequest[];
  resourceActions?: ResourceAction[];
}
/** The truck's own data are those of its delivery. */
export type YardGateTask = Omit<GateTask, "deliveryState" | "vehicleLicencePlate">;
export interface YardRelation extends CodeAndName {
  /** By their codes. */
  carriers: string[];
}
export interface YardLoadingSite extends LoadingSite {
  isLocked?: boolean;
}
export interface YardDeliveryAction extends Omit<DeliveryAction, "position" | "positionSlot"> {
  position: string;
  /** What must be told when it is done. */
  completeDialog?: ActionCompleteDialog;
}

/** A box of parts that has arrived, with a label of the carrier's and one of the part's maker. */
export interface Package {
  /** Of the carrier's label. */
  barcode: string;
  partNumber: string;
  partDescription: string;
  labelType: Exclude<LabelType, "MOVRA">;
  position: string;
  isChecked: boolean;
}
export interface PurchaseItem extends Omit<PurchaseOrderItem, "changed"> {
  /** What was counted, until it is received. */
  counted?: EditPurchaseItemRequest & { nr: string; photos: string[] };
}
export interface PartsOnSite {
  packages: Package[];
  /** Opens the way for a package without its second label. */
  overridePin: string;
  purchaseItems: PurchaseItem[];
  stock: (StoredQuantity & { partNo: string })[];
  damages: (ReportPartsDamageRequest & { nr: string; partNo: string; photos: string[] })[];
}

/** Cargo that somebody has announced. */
export interface YardBooking extends GeneralCargo {
  /** The office has not said what its label shows. */
  hasNoLabel?: boolean;
  /** What was told when it came, and the unit that it is now. */
  received?: ReceiveGeneralCargoRequest & { unit: string };
}

export interface Terminal {
  featureFlags: Record<SystemType, FeatureFlag[]>;
  roles: UserRole[];
  people: Person[];
  resources: WorkResource[];
  positions: YardPosition[];
  units: Unit[];
  visits: YardVisit[];
  loadLanes: YardLoadLane[];
  tours: Tour[];
  trainInspections: YardTrainInspection[];
  orders: YardOrder[];
  jobs: YardJob[];
  /** What the office wants to see of a vehicle at its bay. */
  vehicleDetail: DialogConfiguration;
  railPlans: YardRailPlan[];
  railCars: RailCar[];
  railCarTypes: RailCarType[];
  pickingItems: PickingItem[];
  pickingTours: YardPickingTour[];
  beds: YardBed[];
  /** Found where nobody knew of them. */
  unknownBeds: { position: string; remark?: string }[];
  shuttles: YardShuttle[];
  shuttleRoutes: YardShuttleRoute[];
  breakReasons: BreakReason[];
  waitingReasons: WaitingReason[];
  loadingSites: YardLoadingSite[];
  deliveries: YardDelivery[];
  gateTasks: YardGateTask[];
  palletBalances: CreatePalletBalanceRequest[];
  standingOrderGroups: (Omit<StandingOrderGroup, "standingOrders"> & { orders: YardOrder[] })[];
  contacts: Contact[];
  messageReceivers: CodeAndName[];
  messages: { from: string; to: string; text: string }[];
  catalogues: Catalogues;
  parts: PartsOnSite;
  deliveryNotes: CaptureDeliveryNoteRequest[];
  bookings: YardBooking[];
  /** Counts up, so that no key is given twice. */
  lastKey: number;
  /** When what is being carried out was given: it may have waited on a device. */
  given?: number;
}
