/*
 * Types the backend calls around a visit: finding it, scanning units for it, completing its
 * wagons, and recording arrival and departure. The lookups return visits whose trips supply the
 * keys for later calls. A tally scan answers with what to show or ask, and the scan request has
 * optional fields that can carry a reply. Apart from the scans, the calls that change something
 * return nothing, so a caller that needs the new state has to read it again.
 */
import { type NoInput, operation, service } from "#platform/backend/request.ts";
import type {
  AdditionalDataDefinition,
  AdditionalDataValue,
  DateTime,
  DialogConfiguration,
  UseCase,
} from "../basics.ts";
import { members, type Value } from "../enumeration.ts";
import type { Position } from "../master-data/positions.ts";
import type { HandlingUnit, HandlingUnitSearchResult } from "../units/handling-units.ts";
import type { LoadingDirection, TransportMeans, Trip, Visit } from "./visits.ts";

export interface AdditionalService {
  key: string;
  /** A text key. */
  label: string;
  /** A member of the icon family "Service". */
  icon: string;
}

export interface BargeInfo {
  bargeInfo: BargeSlot[];
}

export interface BargeSlot {
  deck: string;
  section: string;
  /** The one used last. */
  slot: number;
}

/**
 * Several `TallyDisplayAction`s have a counterpart among the optional fields, such as "DRIVER" and
 * `driver`, or "UNLOAD" and `unloadVin`. "INSPECTION" and "TRIPARRIVE" have none, so they cannot
 * be answered by setting a field here.
 */
export interface TallyScanRequest {
  handlingunit: string;
  visit: string;
  tripkey?: string;
  allow?: boolean;
  addVin?: boolean;
  services?: string[];
  driver?: string;
  position?: string;
  barcode?: string;
  unloadVin?: boolean;
  updateRestrictions?: boolean;
  restrictions?: TallyRestrictions;
  offline?: boolean;
}

export interface TallyRestrictions {
  unloadDestinations?: string[];
  loadDestinations?: string[];
  deck?: string;
  section?: string;
  level?: string;
  waggon?: string;
  slot?: number;
  /**
   * Plain strings, while a visit's `allowedFuelTypes` are objects whose code and name may both be
   * missing; entries have to be converted and gaps dropped.
   */
  fuelTypes?: string[];
  height?: number;
  position?: Position;
}

/**
 * Every field is optional, so even an empty answer fits the type. Code that switches on
 * `displayAction` needs a branch for a missing one.
 */
export interface TallyScanResult {
  displayAction?: TallyDisplayAction;
  displayIcon?: TallyDisplayIcon;
  displayMessage?: string;
  displayMessageDetail?: string;
  /** Missing or with the key "": an unknown unit. */
  handlingunit?: HandlingUnit;
  additionalInformation?: TallyAdditionalInfo[];
  driver?: string;
  barcode?: string;
  /**
   * A whole position, whereas the request's `position` is a string, so it cannot be passed back as
   * it comes.
   */
  position?: Position;
  loadingInformation?: VisitLoadingInformation;
}

export const TallyDisplayAction = members(
  "ALLOW",
  "ADD",
  "UNLOAD",
  "UPDATERESTRICTIONS",
  "INSPECTION",
  "TRIPARRIVE",
  "DRIVER",
  "BARCODE",
  "POSITION",
);
export type TallyDisplayAction = Value<typeof TallyDisplayAction>;

export const TallyDisplayIcon = members("ERROR", "WARNING", "LOAD", "UNLOAD", "UPDATE");
export type TallyDisplayIcon = Value<typeof TallyDisplayIcon>;

export interface TallyAdditionalInfo {
  label: string;
  value: string;
}

export interface VisitLoadingInformation {
  visitkey?: string;
  tripCounters?: TripCounter[];
}

/**
 * Holds no total of its own. A trip whose levels count 4 and 3 has 7 units, which the reader has
 * to add up, treating missing `levelCounters` as none.
 */
export interface TripCounter {
  tripkey: string;
  levelCounters?: LevelCounter[];
}

export interface LevelCounter {
  level: string;
  count: number;
  /**
   * Cannot be worked out from `count`, because no capacity comes with it.
   */
  full?: boolean;
}

/**
 * The sequence does not start again on a new track: with three wagons on the first track and two
 * on the second, the numbers are 0, 1, 2 and then 3, 4.
 */
export interface SortedWagon {
  key: string;
  /** Number of the track. */
  position?: number;
  /** Counts from 0 over all tracks. */
  sequenceInTrain: number;
}

/**
 * These are not the strings of `LoadingDirection`: "LOADING" there is "TRANSPORTDIRECTION_LOADING"
 * here, so the two need a mapping and cannot be compared directly.
 */
export const TallyConfigurationControl = members(
  "TRANSPORTDIRECTION_UNLOADING",
  "TRANSPORTDIRECTION_LOADING",
  "TRANSPORTMEAN_VESSEL",
  "TRANSPORTMEAN_TRAIN",
  "TRANSPORTMEAN_TRACK",
);
export type TallyConfigurationControl = Value<typeof TallyConfigurationControl>;

export interface RefuseHandlingUnitRequest {
  handlingUnitCode: string;
  /** The wagon's key, that is its trip's. */
  visitCode: string;
  reasonCode: string;
  returnLocationCode?: string;
  remark?: string;
}

export interface ReceiveTripRequest {
  visitKey: string;
  tripKey: string;
  position: string;
  /**
   * Required beside `position`, so both go out even when the trip stands where it was planned.
   */
  plannedPositon: string;
}

/** One that was added on the device has no key yet. */
export type EditedTrip = Omit<Trip, "key"> & { key?: string };

/**
 * A trip without a key marks a new one, so the key of an existing trip must survive editing.
 * `Visit` holds its carrier as an `Organization`, which has to be reduced to its code here.
 */
export interface EditVisitRequest {
  /** All of the visit. */
  trips?: EditedTrip[];
  driver?: string;
  licensePlate?: string;
  /** Its code. */
  carrier?: string;
}

export interface ReceiveVisitRequest {
  visitKey: string;
  arrival: DateTime;
  position: string;
  driver?: string;
  licensePlate?: string;
  /**
   * Required, so send an empty list when there is nothing to fill in.
   */
  additionalData: AdditionalDataValue[];
}

export interface DepartVisitRequest {
  visitKey: string;
  departure: DateTime;
  driver?: string;
  licensePlate?: string;
  additionalData: AdditionalDataValue[];
}

/**
 * Lists come in two shapes: `getVisits` and the lookups by location and search value give a bare
 * array, while those such as `getVisitsEditTrain` wrap it in `visits`. `getVisits` lets the
 * direction be left out, but `getVisitsByLocation` wants an explicit null.
 */
export const VisitApi = service("VisitApi", {
  getVisit: operation<{ key: string }, Visit>(),
  getVisitByDirection: operation<{ key: string; direction: LoadingDirection }, Visit>(),
  getVisits: operation<{ transportMeans: TransportMeans; direction?: LoadingDirection }, Visit[]>(),
  getVisitsByLocation: operation<
    { transportMeans: TransportMeans; direction: LoadingDirection | null; location: string },
    Visit[]
  >(),
  getVisitsBySearchValue: operation<
    {
      searchValue: string;
      direction: LoadingDirection;
      transportMeans: TransportMeans;
      useCase: UseCase;
    },
    Visit[]
  >(),
  getVisitsEditTrain: operation<NoInput, { visits: Visit[] }>(),
  getVisitsCompleteTruck: operation<NoInput, { visits: Visit[] }>(),
  getVisitsAddRemoveVin: operation<NoInput, { visits: Visit[] }>(),
  getReceivableVisits: operation<NoInput, { visits: Visit[] }>(),
  getDepartableVisits: operation<NoInput, { visits: Visit[] }>(),
  getTrainAtLocation: operation<
    { trainId: string; location: string; direction: LoadingDirection },
    Visit
  >(),
  /** `train` is the visit's code. On YZF systems only. */
  getTracksByTrain: operation<{ train: string }, { positions: Position[] }>(),
  getHandlingUnitsOfVisit: operation<
    { visitKey: string; direction: "OUTGOING" | "INCOMING" },
    { handlingUnits?: HandlingUnit[] }
  >(),
  getTransportMeans: operation<NoInput, TransportMeans[]>(),
  getAddtionalServices: operation<NoInput, AdditionalService[]>(),
  /** Names `TallyConfigurationControl`s. */
  getTallyConfigurationDialogConfig: operation<NoInput, DialogConfiguration>(),
  getBargeInfoOfVisit: operation<{ visitKey: string }, BargeInfo>(),
  searchHandlingUnitsTally: operation<{ search: string }, HandlingUnitSearchResult>(),
  handleIncomingTallyScan: operation<{ tallyScanRequest: TallyScanRequest }, TallyScanResult>(),
  handleOutgoingTallyScan: operation<{ tallyScanRequest: TallyScanRequest }, TallyScanResult>(),
  /** `visitKey` is the wagon's key, that is its trip's. */
  handleIncomingWagonCompleted: operation<{ markedVins: string[]; visitKey: string }, void>(),
  /** `visitKey` is the wagon's key, that is its trip's. */
  handleOutgoingWagonCompleted: operation<{ markedVins: string[]; visitKey: string }, void>(),
  handleTrainCompleted: operation<{ trainId: string }, void>(),
  refuseHandlingUnit: operation<{ request: RefuseHandlingUnitRequest }, void>(),
  receiveTrip: operation<{ request: ReceiveTripRequest }, void>(),
  completeVisit: operation<{ visitKey: string; request: NoInput }, void>(),
  visitLeft: operation<{ visitKey: string; request: NoInput }, void>(),
  editVisit: operation<{ visitKey: string; request: EditVisitRequest }, void>(),
  completeSorting: operation<{ completeSortingRequest: { wagons: SortedWagon[] } }, void>(),
  addHandlingUnitToTrip: operation<
    { request: { handlingUnitKey: string; tripKey: string } },
    void
  >(),
  removeHandlingUnitFromTrip: operation<
    { request: { handlingUnitKey: string; tripKey: string } },
    void
  >(),
  getAdditionalDataForArrivalVisit: operation<
    { visitKey: string },
    { additionalData: AdditionalDataDefinition[] }
  >(),
  getAdditionalDataForDepartVisit: operation<
    { visitKey: string },
    { additionalData: AdditionalDataDefinition[] }
  >(),
  receiveVisit: operation<{ request: ReceiveVisitRequest }, void>(),
  departVisit: operation<{ request: DepartVisitRequest }, void>(),
});
